/*
 * Steps the game by hand and turns scripted gestures into touches. Every gesture ends in Touch,
 * which hands one event to Input and plays one frame, and all frames go through Frame, so onFrame
 * sees them. Tap first asks whether the interface is ready and whether the object can be met;
 * FollowHand and BeginRun are built from taps and waits.
 */
#include "app/driver.h"

#include "engine/clock.h"
#include "engine/graphics/graphics.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "engine/sequence.h"
#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"
#include "screens/guide/guide_manager.h"
#include "ui/button_ctrl.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {
constexpr int64_t kMorning = 637506720000000000 + 8ll * 3600 * 10'000'000;  // 2021-03-07, 8:00
constexpr uint64_t kSeed = 7;
}  // namespace

// listener_ is declared before game_, so faults while the game starts are collected as well. Clock
// and chance are set once the game stands.
Driver::Driver(EngineOptions options, Game::Opening opening)
    : listener_(AddLogListener([this](std::string_view text, std::string_view, LogKind kind, bool fromEngine) {
        if (fromEngine && kind != LogKind::Info) faults_.emplace_back(text);
      })),
      game_(std::move(options), opening) {
  Clock& clock = Clock::Get();
  clock.realTime = [&clock] { return double(clock.Frame()) * Clock::kFixedStep; };
  // Multiplied before dividing, so rounding never adds up: frame 1 is 166,666 ticks after the
  // morning, frame 60 exactly 10,000,000, one second.
  clock.utcTicks = [&clock] { return kMorning + clock.Frame() * 10'000'000 / 60; };
  clock.localOffsetTicks = [](int64_t) { return 0; };
  Random::Get().Seed(kSeed);
  Sequences::Get().random = Generator(kSeed);
}

// Runs before the members go, so the listener is not called while game_ shuts down.
Driver::~Driver() { RemoveLogListener(listener_); }

std::vector<std::string> Driver::TakeFaults() { return std::exchange(faults_, {}); }

void Driver::Frame() {
  game_.Frame();
  if (onFrame) onFrame();
}

void Driver::Frames(int count) {
  for (int i = 0; i < count; ++i) Frame();
}

bool Driver::Until(int frames, const std::function<bool()>& holds) {
  for (int i = 0; i < frames && !holds(); ++i) Frame();
  return holds();
}

void Driver::Touch(int kind, Vec2 at) {
  finger_ = at;
  Vec2 pixel = at / Screen::Get().UnitsPerPixel();
  Input& input = Input::Get();
  if (kind == TouchEvent::Down) input.TouchDown(0, pixel);
  if (kind == TouchEvent::Move) input.TouchMove(0, pixel);
  if (kind == TouchEvent::Up) input.TouchUp(0, pixel);
  Frame();
}

// Plays one frame for the touch, one for each move and one for letting go: with 3 frames, five in
// all. The last move lands on the goal.
void Driver::Slide(Vec2 from, Vec2 to, int frames, bool letGo) {
  Touch(TouchEvent::Down, from);
  for (int i = 1; i <= frames; ++i) Touch(TouchEvent::Move, Lerp(from, to, float(i) / float(frames)));
  if (letGo) LetGo();
}

void Driver::Drag(Vec2 to) { Touch(TouchEvent::Move, to); }
void Driver::LetGo() { Touch(TouchEvent::Up, finger_); }

bool Driver::Tap(const std::string& name) {
  Object* object = Scene::Get().Find(name);
  if (object && object->Active()) return Tap(*object);
  for (ButtonCtrl* one : Scene::Get().FindComponents<ButtonCtrl>()) {  // a closed window may have one, too
    if (one->Active() && one->Name() == name) return Tap(one->GetObject());
  }
  return false;
}
bool Driver::Tap(Object& object) {
  // The wait below plays frames, in which the object may be destroyed; the Ref tells.
  Ref<Object> there(&object);
  while (EventSystem::Get().Resting()) Frames(1);  // after a window has opened or closed
  if (!there || !Reaches(object)) return false;
  if (onTap) onTap(object);
  Vec2 middle = object.GetRect()->WorldRect().Centre();
  Slide(middle, middle, 3);
  Frames(3);  // buttons click two frames after they were let go
  return true;
}

// The topmost graphic must be the object or something below it in the tree, so a button is met
// through its label too.
bool Driver::Reaches(const Object& object) {
  if (!object.Active() || !object.GetRect()) return false;
  Vec2 pixel = object.GetRect()->WorldRect().Centre() / Screen::Get().UnitsPerPixel();
  bool seen = Rect{0, 0, float(Screen::Get().Width()), float(Screen::Get().Height())}.Contains(pixel);
  Graphic* hit = seen ? EventSystem::Get().Topmost(pixel) : nullptr;
  return hit && (&hit->GetObject() == &object || hit->GetObject().IsBelow(object));
}

// 400 rounds in a row without a tap end it, as do 3600 in all. Once a hand was followed, the loop
// outlasts the guide, to close the windows left open behind it.
void Driver::FollowHand() {
  constexpr int kPatience = 400, kMost = 3600;
  auto& guide = GuideManager::Get();
  bool followed = false;
  for (int waited = 0, frames = 0; waited < kPatience && frames < kMost && (guide.Guides() || followed); ++frames) {
    Object* at = guide.PointsAt();
    bool did = at && Tap(*at);
    followed = followed || did;
    for (const char* shown : {"CardLevelUpUIPanel/offset/mCloseCtrl/child/Button_Close", "Title/Button_Close"}) {
      did = did || (!guide.Guides() && Tap(shown));
    }
    waited = did ? 0 : waited + 1;
    Frames(1);
  }
}

bool Driver::BeginRun() {
  constexpr int kTries = 12;
  FollowHand();
  if (!Tap("Play") && Tap("Button_2/child/child/Button")) Frames(60), Tap("Play");  // the page that it stands on
  for (int i = 0; i < kTries; ++i) {
    // The loading window is the sign that a run begins.
    if (WindowUI::IsWindowOpened(WindowID_BattleLoad)) return true;
    Frames(10);
    if (!Tap("Button_Go")) Tap("NewHeroUIPanel/offset/Button_Close");  // somebody has joined on the way
  }
  return WindowUI::IsWindowOpened(WindowID_BattleLoad);
}

Picture Driver::TakePicture() { return Graphics::Get().TakePicture(Screen::Get().Width(), Screen::Get().Height()); }
