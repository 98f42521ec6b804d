/*
 * Opens a yard to try things out in, a room with an interface of its own, within the running game.
 * OpenYard registers the classes below, adds the templates from two XML files and then makes the
 * room, the stick and the interface from them; this order matters, as a template can be made only
 * once it and its classes are known. In the room the walker follows the stick, the camera follows
 * Hero and the flyer circles, while the panel and the jukebox answer to buttons.
 */
#include "tests/harness/yard.h"

#include "battle/game_logic.h"
#include "core/game_node.h"
#include "core/heading.h"
#include "core/layout_size.h"
#include "engine/class_info.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "engine/xml.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "ui/scroll_circle.h"
#include "ui/window_ui.h"

using namespace engine;

static void AddYardClasses(Classes& classes) {
  classes.Add<YardWalker>();
  classes.Add<YardEye>();
  classes.Add<YardFlyer>();
  classes.Add<YardPanel>();
  classes.Add<YardJukebox>();
}

void PopUp(Object& panel) {
  panel.SetActive(true);
  panel.SetLocalScale({0.8f, 0.8f, 1});
  // From 0.8 to full size in a quarter of a second; OutBack goes a little beyond it and returns.
  Play(ScaleTo(panel, {1, 1, 1}, 0.25f).Ease(Ease::OutBack)).Unscaled();
}

// Its templates are no part of the game's content.
static void AddTemplates(const std::string& file) {
  std::string text;
  if (auto fault = ReadFile(file, text)) return Log(LogKind::Error, file + ": cannot be read");
  auto all = ParseXml(text);
  for (const XmlElement& one : all->children) {
    // Each child of the root becomes a resource by itself: its name attribute, its tag, and its
    // XML written out again, with the file and line that it came from.
    Resources::Get().AddFile({one.Get("name"), one.name, WriteXml(one), file, one.line});
  }
}

void OpenYard() {
  AddYardClasses(Classes::Get());
  for (const char* file : {"tests/harness/yard.xml", "tests/harness/yard_interface.xml"}) AddTemplates(file);
  WindowUI::CloseWindow(WindowID_Main);
  GameLogic::SetInGame(true);
  SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType::eBattle);
  auto open = [](const char* path, Object* parent) {
    if (auto made = ResourceManager::Load<Template>(path)) made->Instantiate(parent);
  };
  // The room may come before the stick: the walker listens to static events of ScrollCircle, not
  // to one stick.
  open("Yard/Room", nullptr);
  open("Game/UI/MoveJoy", GameNode::m_Joy);
  open("Yard/Interface", GameNode::m_Front);
}

// --- the walker ---

void YardWalker::Created() {
  ScrollCircle::On_JoyTouchStart.Add({this, &YardWalker::Steer});
  ScrollCircle::On_JoyTouching.Add({this, &YardWalker::Steer});
  ScrollCircle::On_JoyTouchEnd.Add({this, &YardWalker::Stand});
}

void YardWalker::Steer(const JoyData& joy) {
  way_ = joy.MoveDirection();
  // A stick held in its middle has no direction. Returning before wanted_ is set keeps the walker
  // facing where it last went.
  if (way_.SquareLength() == 0) return Stand(joy);
  wanted_ = joy.angle;
  SoundManager::Get().PlayWalk();
}

void YardWalker::Stand(const JoyData&) {
  way_ = {};
  SoundManager::Get().StopWalk();
}

void YardWalker::FixedStep() {
  // The remainder lies between -180 and 180, so it turns the shorter way: from 10 to 350 gives
  // -20, and this step turns by -6 to 4. It also copes with a heading_ that has left 0 to 360.
  float turn = std::remainder(wanted_ - heading_, 360.f);
  heading_ += turn * 0.3f;
  GetObject().SetLocalEuler({0, heading_, 0});
  bool walks = way_.SquareLength() > 0;
  if (Body) Body->CrossFade(walks ? "Run" : "Idle", 0.15f);
  // It moves along way_ at once, while the heading still catches up.
  if (walks) GetObject().SetLocalPosition(GetObject().LocalPosition() + way_ * (speed * Clock::Get().Delta()));
}

// --- the eye ---

void YardEye::Created() {
  if (GameNode::m_Camera) battle_ = GameNode::m_Camera->Get<Camera>();
  if (!battle_) return;
  home_ = battle_->GetObject().LocalPosition();
  // The view meets the floor height / tan(tilt) ahead of the camera. At height 10 and a tilt of 45
  // degrees z becomes -10, so that it looks at z 0.
  home_.z = -home_.y / std::tan(battle_->GetObject().Euler().x * kDegToRad);  // over the middle of the room
}

void YardEye::AfterFrameStep() {
  if (!battle_ || !Hero) return;
  battle_->size = 6 * GameLogic::HeightScale();
  // A slanting view covers more floor than its size: 6 at a tilt of 30 degrees reaches 12 each
  // way.
  float half = battle_->size / std::sin(battle_->GetObject().Euler().x * kDegToRad);  // on the floor
  // With near -20, far 20 and half 12 the view's middle may go from -8 to 8. If the view is longer
  // than the yard, room is 0 and the camera rests in the middle; a negative room would give clamp
  // its bounds in the wrong order.
  float middle = (far + near) / 2, room = std::max(0.f, (far - near) / 2 - half);
  float at = std::clamp(Hero->Position().z, middle - room, middle + room);
  battle_->GetObject().SetLocalPosition(home_ + Vec3{0, 0, at});
}

// --- the flyer ---

void YardFlyer::FrameStep() {
  time_ += Clock::Get().Delta();
  float angle = time_ / secondsARound * 360;
  Vec3 way = Quat::Euler({0, angle, 0}) * Vec3{0, 0, radius};
  GetObject().SetLocalPosition(round + way + Vec3{0, height + 0.12f * std::sin(time_ * 3), 0});
  // A quarter turn ahead of the line from the centre, so it looks along its circle.
  GetObject().SetLocalEuler({0, angle + 90, 0});
}

// --- the panel ---

void YardPanel::Created() {
  // The buttons and the window must be set before Created runs, as they are used unchecked.
  Open->onClick.Add([this] { Show(true); });
  Close->onClick.Add([this] { Show(false); });
  TuneStick->onClick.Add([this] {
    Show(false);
    WindowUI::ShowWindow(WindowID_SettingDebug);
  });
  Count->onClick.Add([this] {
    ++presses_;
    Counted->SetText("Pressed " + ToText(presses_) + (presses_ == 1 ? " time" : " times"));
    if (presses_ == 5) Count->interactable = false;
  });
  // The pages are counted here, once; children added later do not change the number.
  Pages->SetWhole(*Pages->content->GetObject().Get<GridLayout>(), int(Pages->content->GetObject().Children().size()));
}

// Opening is animated, closing takes effect at once.
void YardPanel::Show(bool shown) {
  if (shown) return PopUp(*Window);
  Window->SetActive(false);
}

// --- the jukebox ---

void YardJukebox::Created() {
  NextTune->onClick.Add({this, &YardJukebox::PlayTune});
  NextSound->onClick.Add({this, &YardJukebox::PlaySound});
}

void YardJukebox::PlayTune() {
  // eChange serves as the end of the list: the tunes before it take turns, and it is not played
  // itself.
  tune_ = (tune_ + 1) % int(SoundManager::BackgroundMusicType::eChange);
  SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType(tune_));
  // Read after the change, so that the tip names the clip now in the source; without one there is
  // no tip.
  auto* music = GameNode::BackgroundMusic ? GameNode::BackgroundMusic->Get<AudioSource>() : nullptr;
  if (music && music->clip) TipsUIManager::Get().Show(music->clip->path);
}

void YardJukebox::PlaySound() {
  auto rows = Tables().Sound_sound().GetAllBeans();
  // Also keeps the remainder below from dividing by zero.
  if (rows.empty()) return;
  const TableTool::Sound_sound& row = rows[sound_++ % rows.size()];
  SoundManager& sounds = SoundManager::Get();
  // A row whose path leads to no clip of its own counts as a family and is played by PlayGetGoods;
  // the others go to PlayHitted.
  bool family = !ResourceManager::Load<AudioClip>("Sound/" + row.Path);  // its clips carry the id
  family ? sounds.PlayGetGoods(row.ID, {}) : sounds.PlayHitted(row.ID, {});
  TipsUIManager::Get().Show(ToText(row.ID) + "  " + row.Path);
}
