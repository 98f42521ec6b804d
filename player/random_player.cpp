#include "player/random_player.h"

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "engine/ui/event_system.h"
#include "engine/ui/graphic.h"
#include "media/language_manager.h"
#include "modes/map_creator.h"
#include "modes/run_prize.h"
#include "player/eyes.h"
#include "save/local_save.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/guide/guide_manager.h"
#include "tables/config.h"
#include "tables/drops.h"
#include "tables/registry.h"
#include "ui/button_ctrl.h"
#include "ui/window_ui.h"

RandomPlayer::RandomPlayer(Driver& play, unsigned seed) : play_(play), chance_(seed) {
  LocalSave::GoldUpdateEvent().Add({this, [this](int64_t, int64_t change) { gained_.push_back(change); }});
  WindowUI::Get().OnInGameWindowOpen.Add(engine::Bound(this, [this](int id, std::span<const int> open) {
    open_.assign(open.begin(), open.end());
    Opened(WindowID(id));
  }));
  WindowUI::Get().OnInGameWindowClose.Add(
      {this, [this](int, std::span<const int> open) { open_.assign(open.begin(), open.end()); }});
  keys_ = LocalSave::GetKey(), boxes_ = LocalSave::mStage().BoxLayerID;
  paid_ = BattleModuleData::Get().Prize().get();  // of a run that was left, at the start
  auto& clock = engine::Clock::Get();
  clock.utcTicks = [off = clockOff_, usual = clock.utcTicks] { return usual() + *off; };
}
RandomPlayer::~RandomPlayer() { FillDisk(false); }
bool RandomPlayer::Open(WindowID id) { return WindowUI::IsWindowOpened(id); }

bool RandomPlayer::Press(int length) {
  for (int end = frames + length, next = frames + kCheck; frames < end;) {
    Act();
    if (unlucky && Chance(40) == 0) Befall();
    if (engine::Device::Get().QuitAsked()) return false;
    if (frames < next) continue;
    if (!Leave()) return false;
    next = frames + (Chance(3) ? kCheck : 5 * kCheck);  // time for a run
  }
  return true;
}

std::vector<std::string> RandomPlayer::TakeFaults() {
  FillDisk(false);
  for (std::string& fault : play_.TakeFaults()) {
    if (!unlucky || fault.find("settings cannot be stored") == fault.npos) faults.push_back(std::move(fault));
  }
  return std::exchange(faults, {});
}

void RandomPlayer::Disturb(int mode) {
  TestPlayer& other = *others_.emplace_back(std::make_unique<TestPlayer>(play_, TestPlayer::Good, unsigned(chance_())));
  int next = frames + 600;
  other.stop = [] { return engine::Device::Get().QuitAsked() || Open(WindowID_Main); };
  other.onFrame = [this, next](const TestPlayer::Room&, int) mutable {
    ++frames;
    Watch();
    if (frames < next) return;
    for (int deeds = 1 + Chance(5); deeds > 0; --deeds) {
      Act();
      if (unlucky && Chance(5) == 0) Befall();
    }
    LiftAll();
    next = frames + 60 * (1 + Chance(30));
  };
  auto tell = [this](const TestPlayer::Room& room) {
    if (room.end.starts_with("cannot") || room.end.starts_with("never")) Fault(room.map + " " + room.end);
  };
  if (!Leave()) return;
  if (Open(WindowID_Main)) {
    other.PlayRun(mode, tell);
  } else {
    other.PlayOn(tell);  // nobody leaves the tutorial
  }
}

bool RandomPlayer::Leave() {
  LiftAll();
  for (int tries = 0; tries < 400; ++tries) {
    Frames(10);
    films += Eyes::EndFilm(true);
    if (Open(WindowID_Main) && Eyes::Windows().empty() && !Open(WindowID_Mask) && !Open(WindowID_BattleLoad)) {
      Frames(240);                             // what still flies lands
      if (!Eyes::Windows().empty()) continue;  // a message has come meanwhile, or a packet
      return Settled();
    }
    if (Open(WindowID_BattleLoad)) continue;
    if (Tap("Button_Sure") || Tap("Button_Home") || (Eyes::Windows().empty() && Tap("Button_Pause"))) continue;
    engine::Object* pause = engine::Scene::Get().Find("Button_Pause");
    if (Eyes::Windows().empty() && GameLogic::Self() && !GameLogic::Paused() && pause && !pause->Active())
      return true;  // learns
    std::vector<ButtonCtrl*> buttons = Eyes::Buttons();
    if (buttons.empty()) continue;
    for (const char* name : {"Take", "Close", "close", "Refuse", "resfus", "Cancel", ""}) {
      auto found = std::find_if(buttons.begin(), buttons.end(), [&](ButtonCtrl* one) {
        return one->Name().find(name) != one->Name().npos && (*name || Chance(3) == 0) && TapOn(*one);
      });
      if (found != buttons.end()) break;
    }
    frames += 8;
  }
  locked = play_.TakePicture();
  return Fault("locked in:" + Eyes::Windows() + (GameLogic::Paused() ? " paused" : ""));
}

void RandomPlayer::FillDisk(bool full) {
  if (std::exchange(diskFull_, full) == full) return;
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit size{};
  getrlimit(RLIMIT_FSIZE, &size);
  size.rlim_cur = full ? 0 : size.rlim_max;
  setrlimit(RLIMIT_FSIZE, &size);
}

bool RandomPlayer::Fault(std::string what) {
  std::string before;
  for (const std::string& deed : lately_) before += " " + deed;
  faults.push_back("frame " + std::to_string(frames) + ": " + std::move(what) + " (after" + before + ")");
  return false;
}

void RandomPlayer::Did(std::string deed) {
  lately_.push_back(std::to_string(frames) + ":" + std::move(deed));
  if (lately_.size() > 14) lately_.pop_front();
}

bool RandomPlayer::Tap(const char* name) {  // closed windows may hold others of that name
  for (ButtonCtrl* one : Eyes::Buttons()) {
    if (one->Name() == name && TapOn(*one)) return frames += 8, Watch(), true;
  }
  return false;
}

bool RandomPlayer::TapOn(ButtonCtrl& one) {
  const std::string name(one.Name());  // what it closes may be gone then
  return play_.Tap(one.GetObject()) && (Did(name + "!"), true);
}

engine::Vec2 RandomPlayer::Somewhere() {
  std::vector<ButtonCtrl*> buttons = Eyes::Buttons();
  if (buttons.empty() || Chance(5) == 0) return {float(Chance(720)), float(Chance(1280))};
  return buttons[size_t(Chance(int(buttons.size())))]->GetObject().GetRect()->WorldRect().Centre();
}

void RandomPlayer::Finger(int id, engine::TouchEvent::Kind kind, engine::Vec2 at) {
  engine::Vec2 pixel = at / engine::Screen::Get().UnitsPerPixel();
  if (kind == engine::TouchEvent::Down && (!GameLogic::Self() || GameLogic::Paused())) {
    engine::Graphic* hit = engine::EventSystem::Get().Topmost(pixel);
    if (hit) Did((id ? "and " : "") + hit->GetObject().name);
  }
  if (kind == engine::TouchEvent::Down) engine::Input::Get().TouchDown(id, pixel);
  if (kind == engine::TouchEvent::Move) engine::Input::Get().TouchMove(id, pixel);
  if (kind == engine::TouchEvent::Up) engine::Input::Get().TouchUp(id, pixel);
  down_[id] = kind != engine::TouchEvent::Up;
  at_[id] = at;
}

bool RandomPlayer::GoAt(engine::Vec2 at) {
  engine::Graphic* hit = engine::EventSystem::Get().Topmost(at / engine::Screen::Get().UnitsPerPixel());
  engine::Object* object = hit ? &hit->GetObject() : nullptr;
  while (object && !object->Get<ButtonCtrl>()) object = object->Parent();
  return object && object->name == "Button_Go" && Open(WindowID_Hero);
}

void RandomPlayer::LiftAll() {
  for (int id : {0, 1}) {
    if (down_[id]) Finger(id, engine::TouchEvent::Up, at_[id]);
  }
  Frames(1);
}

void RandomPlayer::Act() {
  int what = Chance(100);
  if (GameLogic::Self() && !GameLogic::Paused() && what < 70) return Steer();
  if (what < 60) {
    TapSomewhere();
  } else if (what < 75) {
    TapTwo();
  } else if (what < 85) {
    Drag();
  } else if (what == 85) {
    engine::Input::Get().KeyDown(engine::Key::Back);
    Frames(Chance(20) ? 130 : 10);  // twice within two seconds ends the app
  } else if (what < 90) {
    engine::Device::Get().SetPaused(true);
    Frames(Chance(2));
    engine::Device::Get().SetPaused(false);
    Frames(1);
  } else {
    Frames(Chance(120));
  }
  if (Chance(12) == 0) films += Eyes::EndFilm(Chance(2) == 0);
}

// Once, or twice as fast as fingers can.
void RandomPlayer::TapSomewhere() {
  using engine::TouchEvent;
  bool overHero = Open(WindowID_Hero) && Eyes::Windows() != " " + std::to_string(WindowID_Hero);
  bool twice = Chance(overHero ? 2 : 4) == 0;
  engine::Object* go = twice && Open(WindowID_Main) ? engine::Scene::Get().Find("Button_Go") : nullptr;
  engine::Vec2 at = go ? go->GetRect()->WorldRect().Centre() : Somewhere();  // there it costs something
  bool covered = !GoAt(at) && !Open(WindowID_Mask) && !Open(WindowID_BattleLoad);
  const int before = LocalSave::GetKey();
  Finger(0, TouchEvent::Down, at);
  Frames(Chance(3));
  Finger(0, TouchEvent::Up, at);
  Frames(Chance(3));
  if (twice) {  // the second half may fall on what the first has uncovered
    Frames(Chance(2) * (8 + Chance(7)));
    bool uncovered = covered && GoAt(at);
    int keys = LocalSave::GetKey();
    Finger(0, TouchEvent::Down, at);
    Frames(Chance(3));
    Finger(0, TouchEvent::Up, at);
    Frames(uncovered ? 90 : Chance(3));  // the key flies for a second
    const bool bought = keys > before;   // then the first half has begun it
    if (uncovered && !bought && LocalSave::GetKey() < keys) Fault("the second half of a double tap began a run");
  }
  Frames(Chance(30));
}

void RandomPlayer::TapTwo() {
  using engine::TouchEvent;
  const engine::Vec2 at = Somewhere();
  const bool inTurn = Chance(2);  // the second thumb down before the first is up
  Finger(0, TouchEvent::Down, at);
  Finger(1, TouchEvent::Down, inTurn ? at : Somewhere());
  Frames(Chance(4));
  int first = Chance(2);
  for (int taps = inTurn ? Chance(12) : 0; taps > 0; --taps, first = 1 - first) {
    Finger(first, TouchEvent::Up, at);
    Frames(Chance(4));
    Finger(first, TouchEvent::Down, at);
    Frames(1 + Chance(4));
  }
  Finger(first, TouchEvent::Up, at_[first]);
  Frames(Chance(3));
  Finger(1 - first, TouchEvent::Up, at_[1 - first]);
  Frames(Chance(10));
}

void RandomPlayer::Drag() {
  using engine::TouchEvent;
  engine::Vec2 from = Somewhere(), to = Somewhere();
  Finger(0, TouchEvent::Down, from);
  for (int i = 1, steps = 2 + Chance(12); i <= steps; ++i) {
    Frames(1);
    Finger(0, TouchEvent::Move, engine::Lerp(from, to, float(i) / float(steps)));
    if (i != steps / 2 || Chance(3)) continue;
    Finger(1, TouchEvent::Down, Somewhere());  // the other hand taps meanwhile
    Frames(1 + Chance(3));
    Finger(1, TouchEvent::Up, at_[1]);
  }
  Finger(0, TouchEvent::Up, to);
  Frames(Chance(10));
}

void RandomPlayer::Befall() {
  constexpr int64_t kHour = 36'000'000'000;  // in the clock's ticks
  EntityBase* hero = GameLogic::Self();
  int what = Chance(12);
  Did("trouble " + std::to_string(what));
  switch (what) {
    case 0:
      return LanguageManager::Get().ChangeLanguage(LanguageManager::languagedic[size_t(Chance(3))].code);
    case 1:
      *clockOff_ += (Chance(2) ? -1 : 1) * kHour * (Chance(3) ? Chance(30) : 24 * Chance(400));
      return;
    case 2:
      return FillDisk(!diskFull_);
    case 3: {
      constexpr int kShapes[][2] = {{720, 1280}, {1080, 2340}, {1536, 2048}, {480, 800}};
      const int* shape = kShapes[Chance(4)];
      return engine::Screen::Get().Resize(shape[0], shape[1]);
    }
    case 4:
      online_ = !online_;
      engine::Device::Get().reachability = [on = online_] { return engine::Reachability(on ? 2 : 0); };
      return;
    case 5:  // away for long
      engine::Device::Get().SetPaused(true);
      *clockOff_ += kHour * Chance(50);
      return engine::Device::Get().SetPaused(false);
    case 6:
      if (hero && !hero->GetIsDead()) hero->ChangeHP(nullptr, -hero->m_EntityData->MaxHP);
      return;
    case 7:
      if (hero && !hero->GetIsDead()) hero->m_EntityData->AddExp(float(Chance(2000)));
      return;
    case 8:  // the server is back, and tells what it knows
      return GuideManager::Get().Init();
    default:  // somebody writes, or waits with an offer
      if (!hero) return GetLetter();
      if (BattleModuleData::Get().GetMode() != GameMode::eLevel) return;
      if (GameLogic::Release()->Game().roomState != RoomState::Runing) return;
      GameLogic::Release()->MapCreatorCtrl().CreateOneGoods(9001 + Chance(13), 5, 2 + Chance(3));
  }
}

void RandomPlayer::GetLetter() {
  GameProtocol::CMailInfo mail;
  mail.m_nMailID = LocalSave::Mail().mLastMailID + 1;
  mail.m_nMailType = uint16_t(mail.m_nMailID % 5);
  mail.m_nCoins = 100, mail.m_nDiamond = uint16_t(mail.m_nMailID % 2);
  mail.m_strTitle = "Letter";
  LocalSave::Mail().AddMail(mail);
  LocalSave::Mail().CheckMainPop();
}

void RandomPlayer::Steer() {
  const engine::Vec2 rest{360, 300};
  if (!down_[0]) Finger(0, engine::TouchEvent::Down, rest), Frames(1);
  float turn = float(Chance(200) - 100) / 100 * (Chance(3) ? 0.9f : 3.1f);
  Finger(0, engine::TouchEvent::Move, rest + engine::Vec2{std::sin(turn), std::cos(turn)} * 100);
  Frames(5 + Chance(30));
  if (Chance(2)) LiftAll(), Frames(Chance(40));
}

void RandomPlayer::Frames(int count) {
  for (int i = 0; i < count; ++i) {
    play_.Frames(1);
    ++frames;
    Watch();
  }
}

void RandomPlayer::Opened(WindowID id) {
  if (id == WindowID_Battle) ++runs, paidKeys_ = false, modes.insert(BattleModuleData::Get().GetMode());
  windows.insert(id);
  Did("window " + std::to_string(id));
}

void RandomPlayer::Watch() {
  for (auto& report : reports_.Take()) {
    bool ownDoing = (unlucky || damaged) && report.title.starts_with("FileUtils");  // or the disk was full
    if (!ownDoing) Fault(report.title + ": " + report.message);
  }
  EntityBase* hero = GameLogic::Self();
  if (strong && hero && std::exchange(blessed_, hero->GetObject().Id()) != hero->GetObject().Id()) {
    hero->m_EntityData->ExcuteAttributes("Attack% + 4000");
    hero->m_EntityData->ExcuteAttributes("HPMax% + 1500");
    hero->m_EntityData->ExcuteAttributes("ExtraSkill + 1");
  }
  const auto& prize = BattleModuleData::Get().Prize();
  auto gained = std::exchange(gained_, {});
  if (std::exchange(paid_, prize.get()) != prize.get() && prize && prize->gold > 0) {
    auto times = size_t(std::count(gained.begin(), gained.end(), prize->gold));
    size_t levels = prize->got.levels.size();  // each may bring just as much
    if (times < 1 || times > 1 + levels)
      Fault("a run's " + std::to_string(prize->gold) + " gold came " + std::to_string(times) + " times");
  }
  int now = LocalSave::mStage().BoxLayerID;
  if (now != boxes_) {
    ++boxes;
    if (now != boxes_ + 1) Fault("box " + std::to_string(now) + " after " + std::to_string(boxes_));
    boxes_ = now;
  }
  int keys = LocalSave::GetKey(), price = GameConfig::GetModeLevelKey();
  if (keys < keys_ && !Open(WindowID_ActivePanel) && !Open(WindowID_ActivityDrawItem)) {  // campaigns take them, too
    if (keys_ - keys != price || paidKeys_) Fault("a run took " + std::to_string(keys_ - keys) + " keys");
    paidKeys_ = !Open(WindowID_Battle);
  }
  keys_ = keys;
  if (keys < 0 || LocalSave::GetGold() < 0 || LocalSave::GetDiamond() < 0) Fault("something below nothing");
  if (Open(WindowID_Battle)) deepest = std::max(deepest, BattleModuleData::Get().GetCurrentRoomID());
  constexpr int kLongest = 600;  // doors, greetings, and a boss who is on its way to its card
  deadStick_ = StickIsDead() ? deadStick_ + 1 : 0;
  if (deadStick_ == kLongest) Fault("the stick is dead");
}

// Though the fight goes on, and nothing waits for an answer.
bool RandomPlayer::StickIsDead() {
  const EntityBase* hero = GameLogic::Self();
  if (!hero || hero->GetIsDead() || GameLogic::Paused() || !GameLogic::Release() || !GameLogic::InGame()) return false;
  const engine::Object* stick = GameLogic::Release()->Game().MoveJoy();
  return stick && !stick->ActiveSelf() && Eyes::Windows().empty();
}

bool RandomPlayer::Settled() {
  const auto& user = LocalSave::GetUserInfo();
  for (auto [what, shown, owned] : {std::tuple("gold", user.Show_Gold, user.Gold),
                                    {"diamonds", user.Show_Diamond, user.Diamond},
                                    {"keys", user.Show_Key, int64_t(user.Key)}}) {
    if (shown != owned) Fault("shown " + std::to_string(shown) + " " + what + ", owned " + std::to_string(owned));
  }
  if (Open(WindowID_Mask)) return Fault("the mask stays");
  if (GameLogic::Paused()) Fault("the menu is paused");
  if (!Open(WindowID_Currency)) Fault("the menu has no bar");
  bool alone = WindowUI::GetOnlyMain() && (open_.empty() || open_ == std::vector<int>{WindowID_Main});
  if (!alone && Eyes::Windows().empty()) {  // a message may have come meanwhile
    std::string listed;
    for (int id : open_) listed += " " + std::to_string(id);
    Fault("the menu does not notice that it is alone:" + listed);
  }
  if (keysComeBack) LocalSave::UserInfo_SetKey(keys_ = std::max(keys_, 20));  // time has gone by
  if (rich) {
    TableTool::Drops all{LocalSave::Coins(60'000), LocalSave::Diamonds(300),
                         LocalSave::Thing(1020101 + Chance(4) * 100, 2)};
    for (int stack = 30101; stack <= 30105; ++stack) all.push_back(LocalSave::Thing(stack, 60));
    LocalSave::Give(all);
  }
  return true;
}
