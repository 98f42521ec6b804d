/*
 * Plays whole runs of the game by touch, from the menu through every window and room and back to
 * the menu. The ways to begin a run differ, but they all join in PlayOn, whose loop advances the
 * game frame by frame, answers windows, steers the hero and notes what happens. The notes gather
 * in room_, which the hit callback and the per-frame bookkeeping both fill. It is handed to tell
 * and emptied whenever the room changes, and told once more when the run ends or fails.
 */
#include "player/player.h"

#include "actors/entity_hero.h"
#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "battle/release_manager.h"
#include "engine/scene.h"
#include "modes/release_mode_manager.h"
#include "player/activity.h"
#include "save/battle_in.h"
#include "save/guide.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "screens/battle/choose_skill.h"
#include "skills/change_energy_manager.h"
#include "tables/activities.h"
#include "tables/registry.h"
#include "ui/button_ctrl.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_table.h"
#include "ui/window_ui.h"

bool TestPlayer::Open(WindowID id) { return WindowUI::IsWindowOpened(id); }
EntityHero* TestPlayer::Hero() { return GameLogic::Hero(); }
bool TestPlayer::Running() { return GameLogic::Release()->Game().roomState == RoomState::Runing; }
RoomGenerateBase* TestPlayer::Rooms() {
  return GameLogic::Release() ? GameLogic::Release()->Mode().RoomGenerate() : nullptr;
}

// Stages 1 to 6 come first, then the activities without eMatchDefenceTime. PlayRun(mode) tells the
// two kinds apart by the number: below 1001 it is a stage.
std::vector<int> TestPlayer::Modes() {
  std::vector<int> all{1, 2, 3, 4, 5, 6};
  for (auto& row : Tables().Stage_Level_activity().GetAllBeans()) {
    if (row.GetMode() != GameMode::eMatchDefenceTime) all.push_back(row.ID);
  }
  return all;
}

bool TestPlayer::PlayRun(const std::function<void(const Room&)>& tell) {
  if (!ToMenu()) return Fail(tell, "never saw the menu");
  LocalSave::Modify_Key(20, false);                                 // a good while has gone by
  bool began = play_.BeginRun() || (ToMenu() && play_.BeginRun());  // a packet may have come just then
  if (!began) return Fail(tell, "no way to play");
  return PlayOn(tell);
}

bool TestPlayer::PlayRun(int mode, const std::function<void(const Room&)>& tell) {
  constexpr int kFirstActivity = 1001;
  if (mode < kFirstActivity) {
    BattleModuleData::Get().SetLevel_CurrentStage(mode);
    return PlayRun(tell);
  }
  if (!ToMenu()) return Fail(tell, "never saw the menu");
  ChooseActivity(mode);
  WindowUI::ShowWindow(WindowID_Battle);
  return PlayOn(tell);
}

// False means either that the hunt could not begin or that the boss still stands afterwards. A
// refusal before PlayOn is not reported through tell.
bool TestPlayer::Hunt(const std::function<void(const Room&)>& tell) {
  LocalSave::WantedData& board = LocalSave::mWanted();
  const int boss = board.Next();
  if (!LocalSave::mGuideData().IsOpen(LocalSave::Tours::Card) || !board.Hunt(boss)) return false;
  if (board.Chapter() > LocalSave::Stage_GetStage() || !ToMenu()) return false;
  BattleHub::Get().challenge = GameLogic::PlayYarrik_Main();
  return PlayOn(tell) && board.IsBeaten(boss);
}

bool TestPlayer::PlayOn(const std::function<void(const Room&)>& tell) {
  auto began = [] { return Hero() && !Open(WindowID_BattleLoad) && Running(); };
  for (int tries = 0; tries < 20 && !play_.Until(60, began); ++tries) {
    if (Open(WindowID_Pause)) Answer(WindowID_Pause, 0);  // the phone was put away meanwhile
  }
  if (!began()) return Fail(tell, "never began");
  room_ = {};
  Hero()->OnHitted.Add({this, &TestPlayer::Hit});
  int shown = 0;
  for (int frame = 0; !Open(WindowID_GameOver); ++frame) {
    // Without rooms the old ID stands, so a short absence of the generator doesn't count as a new
    // room.
    int id = Rooms() ? Rooms()->GetCurrentRoomID() : room_.id;
    if (id != room_.id) {
      tell(room_);
      room_ = {}, room_.id = id, frame = 0;
    }
    Note(frame);
    // The room under way is not told in this case, and the run stays open.
    if (stop && stop()) return Release(), true;
    // Two conditions, because a long fight is no fault: the room must have lasted beyond
    // kPatience, and gained_ must also lie more than a third of it back. frame restarts with each
    // room, while frame_ runs on through all of them.
    if (frame > kPatience && frame_ > gained_ + kPatience / 3) {
      room_.end = "cannot be left:" + Left();
      tell(room_);
      return false;
    }
    if (frame % 60 == 50 && GameLogic::Paused()) Listen();
    // shown counts only frames with a window open. Frames 1 to 20 look at Window(0), and the 20th
    // answers it with tries 1; the next 20 look at Window(1). So a window has time to settle, and
    // several open ones take turns. Steering rests meanwhile.
    if (WindowID window = Window(shown / 20)) {
      Release();
      if (++shown % 20 == 0) Answer(window, shown / 20);
      play_.Frames(1);
      continue;
    }
    if (frame % 30 == 15) Transform();
    constexpr int kSteers = 10;  // frames: who only walks sees each gap coming
    int wait = Rooms() && Rooms()->IsDoorOpen() ? kSteers : hand_.reaction;
    if ((frame % wait == 0 || frame_ == arrives_) && Hero() && !Hero()->GetIsDead()) Decide();
    play_.Frames(1);
  }
  Release();
  room_.end = BattleModuleData::Get().Win() ? "won" : "died";
  tell(room_);
  return ToMenu() || Fail(tell, "never saw the menu again");
}

// Gives up after 2999 frames and acts on every 20th. The game over window needs its own taps
// because Window() passes over it.
bool TestPlayer::ToMenu() {
  for (int frame = 1; frame < 3000; ++frame) {
    WindowID window = Window(frame / 20);
    if (window && frame % 20 == 0) Answer(window, frame / 20);
    if (Open(WindowID_GameOver) && frame % 20 == 0 && !play_.Tap("GameOverLevel/Button_Close")) {
      play_.Tap("mCloseCtrl/child/Button_Close");
    }
    play_.Frames(1);
    if (!window && Open(WindowID_Main) && !Open(WindowID_BattleLoad) && !Open(WindowID_Mask)) {
      return play_.FollowHand(), true;
    }
  }
  return false;
}

std::string TestPlayer::Left() const {
  std::string text;
  if (Hero()) text += " hero " + Place(Hero()->position());
  if (Rooms() && Rooms()->IsDoorOpen()) text += " door open";
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) {
    if (one) text += " " + std::to_string(one->ClassID) + Place(one->position());
  }
  // Goes through the IDs instead of asking Window(), so that windows which need no answer can be
  // named too.
  for (int id = 1; id < 110; ++id) {
    if (Open(WindowID(id))) text += " window " + std::to_string(id);
  }
  return text;
}

// Height is dropped and the rest rounded: x 3.6 and z -1.2 give "(4,-1)".
std::string TestPlayer::Place(Vec3 at) {
  return "(" + std::to_string(int(std::lround(at.x))) + "," + std::to_string(int(std::lround(at.z))) + ")";
}

// Always false, so that callers can return it directly. room_ is emptied first, so the report
// carries the reason and what Left() sees, but no notes from an earlier room.
bool TestPlayer::Fail(const std::function<void(const Room&)>& tell, std::string why) {
  room_ = {}, room_.end = why + Left();
  tell(room_);
  return false;
}

// Damage arrives as a negative change: -30 adds 30 to the sum. Healing is ignored, and a hit
// without an attacker goes under 0.
void TestPlayer::Hit(EntityBase* by, int64_t change) {
  if (change >= 0) return;
  Room::Hits& hits = room_.hits[by ? by->ClassID : 0];
  ++hits.count, hits.damage -= change;
  striker_ = by ? by->ClassID : 0;
}

// A changed time of the last hit is the sign of a new one. Hits at 12.0 and 12.3 give a gap of
// 0.3, and if that is the room's shortest so far, pair names the earlier striker, then the later.
// Hits that share one time count as one.
void TestPlayer::NoteHit(float time) {
  float before = std::exchange(hurtAt_, time);
  if (before == time) return;
  if (time - before < room_.closest) {
    room_.closest = time - before;
    room_.pair = std::to_string(lastStriker_) + " " + std::to_string(striker_);
  }
  lastStriker_ = striker_;
}

void TestPlayer::Note(int frame) {
  ++frame_;
  room_.total = float(frame) / 60;
  if (!Hero() || !Rooms()) return;
  if (const RunRoom* room = Rooms()->GetRoom(room_.id)) room_.map = room->TMXID;
  // Stops growing once the door opens, so it keeps the length of the fight while total runs on.
  if (!Rooms()->IsDoorOpen()) room_.fight = room_.total;
  if (frame == 40 * 60) room_.slow = Left();
  NoteHit(Hero()->HittedLastTime);
  if (onFrame) onFrame(room_, frame);
  if (!Hero()) return;  // somebody has left the run
  room_.level = Hero()->m_EntityData->Level;
  room_.health = int(Hero()->m_EntityData->GetHPPercent() * 100);
}

// Windows in kStay belong to the screen or go by themselves and are never returned. Among the
// others tries goes round: with three open, tries 4 gives the second. This way one that won't
// close doesn't block the rest. An empty WindowID means none.
WindowID TestPlayer::Window(int tries) {
  std::vector<WindowID> open;
  static constexpr WindowID kStay[] = {WindowID_Main,     WindowID_Battle,        WindowID_GameOver,
                                       WindowID_Currency, WindowID_CurrencyEquip, WindowID_CurrencyBattleKey,
                                       WindowID_Mask,     WindowID_BattleLoad,    WindowID_Loading,
                                       WindowID_Guide};
  for (const auto& row : UIResourceDefine::All()) {
    if (Open(row.id) && std::find(std::begin(kStay), std::end(kStay), row.id) == std::end(kStay))
      open.push_back(row.id);
  }
  return open.empty() ? WindowID() : open[size_t(tries) % open.size()];
}

// Only while the door is shut. A ready super skill goes first; otherwise a player who knows the
// game saves the change for a challenge or for health below half, and one who doesn't changes as
// soon as he can.
void TestPlayer::Transform() {
  auto& energy = ChangeEnergyManager::Get();
  if (!Hero() || Hero()->GetIsDead() || !Rooms() || Rooms()->IsDoorOpen()) return;
  bool needed = !hand_.knows || BattleModuleData::Get().GetChallenge() || Hero()->m_EntityData->GetHPPercent() < 0.5f;
  bool strikes = energy.IsChangeState() && energy.CanUseSuperSkill();
  if (!strikes && (!needed || !energy.CanChange())) return;
  Release();
  if (strikes) return void(play_.Tap("Button_SuperSkill"));
  for (const char* display : {"BattleLevelPanel", "BattleChallengePanel101", "BattleMatchDefenceTime"}) {
    if (play_.Tap(std::string(display) + "/Button_Change")) return;
  }
}

// The order of names matters: the two that carry on the talk come before the skill buttons, which
// are pressed only after an active talk button has refused the tap.
void TestPlayer::Listen() {
  Release();
  bool taught = false;
  for (const char* name : {"StartChallengeBoss", "ButtonCtrl_TalkNext", "Button_SuperSkill", "Button_Change"}) {
    for (ButtonCtrl* one : engine::Scene::Get().FindComponents<ButtonCtrl>()) {  // other modes have their own
      if (!one->Active() || one->GetObject().name != name) continue;
      if (one->GetObject().name.starts_with("Button_") && !taught) continue;
      if (play_.Tap(one->GetObject())) return;
      taught = true;  // these words wait for another button
    }
  }
}

void TestPlayer::Answer(WindowID id, int tries) {
  if (id == WindowID_ChooseSkill) return void(play_.Tap("Column" + std::to_string(ChooseSkill())));
  const bool free = id == WindowID_BattleReborn && LocalSave::battleInrebornNumber() <= 1;  // a run's first new life
  if (free && play_.Tap("Button_Buy")) return;                                              // diamonds are for chests
  const char* panel = UIResourceDefine::Find(id)->panel;
  engine::Object* window = panel ? engine::Scene::Get().Find(panel) : nullptr;
  if (!window) return;
  auto buttons = window->GetAllBelow<ButtonCtrl>(engine::Object::Which::OnlyActive);
  // Earlier names win over later ones, whichever button comes first in the window. Every fourth
  // try skips the names and presses a button by chance, in case the named one leads nowhere.
  for (const char* name : {"Heal/Button", "buttonok", "Continue", "Close", "close", "Cancel", "Leave", "resfus"}) {
    for (ButtonCtrl* button : buttons) {
      if (tries % 4 < 3 && PathOf(*button).find(name) != std::string::npos && play_.Tap(button->GetObject())) return;
    }
  }
  if (!buttons.empty()) play_.Tap(buttons[chance_() % buttons.size()]->GetObject());
}

// kBest is ordered by preference, and a column is recognised by the number at the end of its
// icon's name. If none of the three is listed, or the player doesn't know the skills, chance
// decides.
int TestPlayer::ChooseSkill() {
  static constexpr int kBest[] = {1000040, 1000021, 1000007, 1000031, 1000033, 1000024, 1000006,
                                  1000050, 1000016, 1000036, 1000002, 1000037, 1000047, 1000013,
                                  1000001, 1000015, 1000004, 1000012, 1000038, 1000042};
  if (hand_.knows) {
    for (int skill : kBest) {
      for (int i = 0; i < 3; ++i) {
        auto* column = engine::Scene::Get().Find("Column" + std::to_string(i));
        auto* icon = column ? column->GetBelow<ChooseSkillColumnCtrl>()->Icon1.get() : nullptr;
        if (icon && icon->GetSprite() && icon->GetSprite()->name.ends_with(std::to_string(skill))) return i;
      }
    }
  }
  return int(chance_() % 3);
}

// Just the parent and the object itself, enough for names such as "Heal/Button"; an object without
// a parent begins with the slash.
std::string TestPlayer::PathOf(const engine::Component& one) {
  const engine::Object& object = one.GetObject();
  return (object.Parent() ? object.Parent()->name : "") + "/" + object.name;
}
