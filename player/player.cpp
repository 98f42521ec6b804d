#include "player/player.h"

#include "actors/entity_hero.h"
#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "modes/release_mode_manager.h"
#include "player/activity.h"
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
#include "weapons/bullets/area_bullets.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/red_lines.h"

bool TestPlayer::Open(WindowID id) { return WindowUI::IsWindowOpened(id); }
EntityHero* TestPlayer::Hero() { return GameLogic::Hero(); }
bool TestPlayer::Running() { return GameLogic::Release()->Game().roomState == RoomState::Runing; }
RoomGenerateBase* TestPlayer::Rooms() {
  return GameLogic::Release() ? GameLogic::Release()->Mode().RoomGenerate() : nullptr;
}
// Counted from this start of the game on, so that a test goes the same way whatever has run before it.
int TestPlayer::Chance(const BulletBase& bullet) {
  return int((bullet.GetObject().Id() - GameNode::m_Root->Id()) * 37 % 100);
}
bool TestPlayer::IsBomb(const BulletBase& bullet) { return bullet.BulletID >= kLaidBomb && bullet.BulletID <= kFire; }

std::vector<int> TestPlayer::Modes() {
  std::vector<int> all{1, 2, 3, 4, 5, 6};
  for (auto& row : TableTool::LocalModelManager::Get().Stage_Level_activity().GetAllBeans()) {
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
    int id = Rooms() ? Rooms()->GetCurrentRoomID() : room_.id;
    if (id != room_.id) {
      tell(room_);
      room_ = {}, room_.id = id, frame = 0;
    }
    Note(frame);
    if (stop && stop()) return Release(), true;
    if (frame > kPatience && frame_ > gained_ + kPatience / 3) {
      room_.end = "cannot be left:" + Left();
      tell(room_);
      return false;
    }
    if (frame % 60 == 50 && GameLogic::Paused()) Listen();
    if (WindowID window = Window(shown / 20)) {
      Release();
      if (++shown % 20 == 0) Answer(window, shown / 20);
      play_.Frames(1);
      continue;
    }
    if (frame % 30 == 15) Transform();
    int wait = Rooms() && Rooms()->IsDoorOpen() ? Good.reaction : hand_.reaction;  // nothing hurries it now
    if ((frame % wait == 0 || frame_ == arrives_) && Hero() && !Hero()->GetIsDead()) Decide();
    play_.Frames(1);
  }
  Release();
  room_.end = BattleModuleData::Get().Win() ? "won" : "died";
  tell(room_);
  return ToMenu() || Fail(tell, "never saw the menu again");
}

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
  for (int id = 1; id < 110; ++id) {
    if (Open(WindowID(id))) text += " window " + std::to_string(id);
  }
  return text;
}

std::string TestPlayer::Place(Vec3 at) {
  return "(" + std::to_string(int(std::lround(at.x))) + "," + std::to_string(int(std::lround(at.z))) + ")";
}

bool TestPlayer::Fail(const std::function<void(const Room&)>& tell, std::string why) {
  room_ = {}, room_.end = why + Left();
  tell(room_);
  return false;
}

void TestPlayer::Hit(EntityBase* by, int64_t change) {
  if (change >= 0) return;
  Room::Hits& hits = room_.hits[by ? by->ClassID : 0];
  ++hits.count, hits.damage -= int(change);
  striker_ = by ? by->ClassID : 0;
}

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
  if (!Rooms()->IsDoorOpen()) room_.fight = room_.total;
  if (frame == 40 * 60) room_.slow = Left();
  NoteHit(Hero()->HittedLastTime);
  if (onFrame) onFrame(room_, frame);
  if (!Hero()) return;  // somebody has left the run
  room_.level = Hero()->m_EntityData->Level;
  room_.health = int(Hero()->m_EntityData->GetHPPercent() * 100);
}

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
  const char* panel = UIResourceDefine::Find(id)->panel;
  engine::Object* window = panel ? engine::Scene::Get().Find(panel) : nullptr;
  if (!window) return;
  auto buttons = window->GetAllBelow<ButtonCtrl>();
  for (const char* name : {"Heal/Button", "buttonok", "Continue", "Close", "close", "Cancel", "Leave", "resfus"}) {
    for (ButtonCtrl* button : buttons) {
      if (tries % 4 < 3 && PathOf(*button).find(name) != std::string::npos && play_.Tap(button->GetObject())) return;
    }
  }
  if (!buttons.empty()) play_.Tap(buttons[chance_() % buttons.size()]->GetObject());
}

int TestPlayer::ChooseSkill() {
  static constexpr int kBest[] = {1000006, 1000007, 1000002, 1000001, 1000013, 1000004, 1000031, 1000016,
                                  1000017, 1000012, 1000009, 1000014, 1000018, 1000008, 1000003};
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

std::string TestPlayer::PathOf(const engine::Component& one) {
  const engine::Object& object = one.GetObject();
  return (object.Parent() ? object.Parent()->name : "") + "/" + object.name;
}

void TestPlayer::Touch(Vec3 way) {  // on the ground; none: the thumb is lifted
  engine::Input& input = engine::Input::Get();
  const engine::Vec2 rest{360, 300};
  float scale = 1 / engine::Screen::Get().UnitsPerPixel();
  if (way.SquareLength() < 0.01f) {
    if (down_) input.TouchUp(0, rest * scale);
    down_ = false;
    return;
  }
  // A stick that was hidden for a moment has its middle where it then finds the thumb: it is set down anew at times.
  if (down_ && ++held_ > 20) input.TouchUp(0, rest * scale), down_ = false;
  if (!down_) input.TouchDown(0, rest * scale), held_ = 0;
  down_ = true;
  engine::Vec2 pull{way.x, way.z / RoomMap::kDepth};
  float trembles = 98 + float(chance_() % 5);  // no thumb is ever still
  input.TouchMove(0, (rest + pull * (trembles / pull.Length())) * scale);
}

bool TestPlayer::Blocked(Vec3 at, int outside) {
  const RoomMap& map = GameLogic::Map();
  return map.Width() > 0 && map.GetFindPathRect().At(map.GetRoomXY(at), outside) != 0;
}

bool TestPlayer::OnTrap(Vec3 at) {
  const RoomMap& map = GameLogic::Map();
  int good = map.Width() > 0 ? map.GetGoodID(map.GetRoomXY(at)) : 0;
  return good >= 1002 && good <= 1005;  // embers, vents, spikes, blades
}

bool TestPlayer::Free(Vec3 from, Vec3 to) {
  Vec3 way = Vec3{to.x - from.x, 0, to.z - from.z}.Normalized(), side{way.z * 0.35f, 0, -way.x * 0.35f};
  for (float gone = 0.3f; gone < Flat(from, to); gone += 0.3f) {
    if (Blocked(from + way * gone + side, 0) || Blocked(from + way * gone - side, 0)) return false;
  }
  return true;
}

TestPlayer::Vec3 TestPlayer::Towards(Vec3 from, Vec3 to) {
  RoomMap& map = GameLogic::Map();
  Vec3 next = to;
  if (map.Width() > 0 && !Free(from, to)) {
    auto way = map.FindingPath(from, to);
    size_t last = std::min<size_t>(way.size(), 8);
    while (last > 2 && !Free(from, map.GetWorldPosition(way[last - 1]))) --last;
    if (last == 2 && Flat(from, map.GetWorldPosition(way[0])) > 0.5f) last = 1;
    if (last > 0) next = map.GetWorldPosition(way[last - 1]);
  }
  return Vec3{next.x - from.x, 0, next.z - from.z}.Normalized();
}

TestPlayer::Vec3 TestPlayer::OpenPlace(Vec3 it, Vec3 me) {
  Vec3 best = it;
  float least = 1e9f;
  for (int i = 0; i < 16; ++i) {
    float turn = float(i) * 3.14159265f / 8, reach = 3 + float(chance_() % 3);
    Vec3 way{std::sin(turn), 0, std::cos(turn)};
    float free = 0.8f;  // whoever stands in a stone's place is hit there too
    while (free < reach && !Blocked(it + way * free)) free += 0.3f;
    Vec3 place = it + way * free;
    float costs = Flat(place, me) + (Free(it + way, place) ? 0.f : 10.f) + (Flat(place, me) < 1.5f ? 20.f : 0.f);
    if (free >= reach && Edge(place) > 0.6f && costs < least) least = costs, best = place;
  }
  return best;
}

void TestPlayer::Decide() {
  EntityHero& hero = *Hero();
  Vec3 me = hero.position(), goal{};
  EntityBase* near = nullptr;
  bool shoots = false;
  auto monsters = GameLogic::Release()->Entity().GetEntities();
  int64_t left = 0;
  for (auto& one : monsters) {
    if (!one || one->GetIsDead()) continue;
    left += one->m_EntityData->CurrentHP;
    if (!near || Flat(one->position(), me) < Flat(near->position(), me)) near = one.get();
    shoots = shoots || (one->GetIsInCamera() && one->GetColliderEnable() && GameLogic::GetCanHit(hero, one.get()));
  }
  room_.foes = std::max(room_.foes, left);
  if (left < std::exchange(last_, left)) gained_ = frame_;
  // A thin line may pass a stone where a shot does not, and those far off are hit only by chance: whoever achieves
  // next to nothing in four seconds goes where nothing stands between them, and tries again from there.
  if (near && frame_ > judged_ + 240) {
    seeks_ = left_ - left < left / 50;
    judged_ = frame_, left_ = left, cornered_ = false;
    if (seeks_) stand_ = OpenPlace(near->position(), me);
  }
  // In a corner nobody gets away: past them, at any price.
  if (near && !cornered_ && Flat(near->position(), me) < 2.2f && Edge(me) < 1) {
    seeks_ = cornered_ = true;
    stand_ = Blocked({}) ? OpenPlace({}, me) : Vec3{};
  }
  seeks_ = seeks_ && Flat(stand_, me) > 0.4f;
  cornered_ = cornered_ && seeks_;
  if (seeks_) shoots = false;
  bool leaves = Rooms()->IsDoorOpen();
  stays_ = shoots && !leaves;
  bool attacks = BattleModuleData::Get().Rules().AttackEnable;
  if (!leaves && (!attacks || Bombs())) {
    goal = FindSafety(me);
    shoots = shoots && attacks && goal.SquareLength() < 2;  // out of the fire first
  } else if (leaves || !near) {                             // where nobody is, somebody may wait for the hero to come
    const RunRoom* room = Rooms()->GetRoom(Rooms()->GetCurrentRoomID());
    float door = room ? -room->playery() : 0;
    // Who has run past somebody before that one was ready to talk comes back.
    if (!leaves && room_.total > 20 && frame_ / 300 % 2) door = 0;
    goal = leaves && me.z > door - 0.7f && std::abs(me.x) < 0.6f ? Vec3{0, 0, 1} : Towards(me, {0, 0, door});
  } else if (near && !shoots) {
    goal = Towards(me, seeks_ ? stand_ : near->position());
  }
  if (chance_() % 100 < unsigned(hand_.blind) / 3) goal = {};

  // Whoever gets nowhere dares more and more.
  float dares = cornered_ ? 40 : seeks_ ? 5 + float(frame_ - gained_) / 120 : 2;
  lanes_.clear();
  if (!near) falls_.clear();
  for (auto& one : monsters) {
    // A boss in the air comes down where the hero stood as it took off: the floor shows it.
    bool falls = one && !one->GetIsDead() && one->Type() == EntityType::Boss && one->position().y > 0.3f;
    if (falls)
      falls_.try_emplace(one.get(), me);
    else if (one)
      falls_.erase(one.get());
    if (!one || one->GetIsDead() || !Charges(*one)) continue;
    lanes_.push_back({one->position(), one->eulerAngles.y, 1 + one->mHitCtrl->GetCollidersSize(), 10});
  }
  for (auto& root : engine::Scene::Get().Roots()) {
    if (root.get() == GameNode::m_Root || !root->Active() || Bombs())
      continue;  // what those will burn is known already
    for (auto* line : root->GetAllBelow<BulletRedLineCtrl>(engine::Object::Which::OnlyActive)) {
      AddLane(line->GetObject().Position(), line->GetObject().Euler().y);
    }
  }
  for (auto& bullet : GameLogic::Release()->Bullet().All()) {
    if (!dynamic_cast<BulletBeamBase*>(bullet.get()) || bullet->Ended() || IsBomb(*bullet)) continue;
    if (Chance(*bullet) < hand_.blind) continue;
    if (GameLogic::IsSameTeam(bullet->GetEntity(), &hero)) continue;
    AddLane(bullet->GetObject().Position(), bullet->bulletAngle);
  }
  Vec3 best{};
  float least = 1e9f;
  for (int i = -1; i < 16; ++i) {
    float turn = float(i) * 3.14159265f / 8;
    Vec3 way = i < 0 ? Vec3{} : Vec3{std::sin(turn), 0, std::cos(turn)};
    float cost = Danger(hero, way, monsters) - dares * (way.x * goal.x + way.z * goal.z);
    if (i >= 0 && !leaves && shoots) cost += 0.8f;  // it shoots only while it stands
    if (cost < least) least = cost, best = way;
  }
  Touch(best);
}

bool TestPlayer::Bombs() {
  auto& all = GameLogic::Release()->Bullet().All();
  return std::any_of(all.begin(), all.end(), [](auto& one) { return one && !one->Ended() && IsBomb(*one); });
}

TestPlayer::Vec3 TestPlayer::FindSafety(Vec3 me) {
  RoomMap& map = GameLogic::Map();
  const CellGrid<int>& room = map.GetRects();
  burns_ = room;
  for (auto& bullet : GameLogic::Release()->Bullet().All()) {
    if (!bullet || !IsBomb(*bullet) || bullet->Ended()) continue;
    if (Chance(*bullet) < hand_.blind * hand_.blind / 400) continue;  // the floor shows it
    bool lies = bullet->BulletID == kLaidBomb, burns = bullet->BulletID == kFire;
    Cell bomb = map.GetRoomXY(bullet->GetObject().Position());
    for (Cell way : {Cell{-1, 0}, Cell{1, 0}, Cell{0, -1}, Cell{0, 1}}) {
      float turn = bullet->bulletAngle * 3.14159265f / 180;
      if (burns && std::sin(turn) * float(way.x) - std::cos(turn) * float(way.y) < 0.5f) continue;
      int left = lies ? 6 : 99;
      for (Cell at = bomb; left-- > 0 && room.Has(at) && (lies || room[at] <= 1); at = at + way) {
        burns_[at] = 1;
        for (Cell beside : {Cell{at.x - 1, at.y}, Cell{at.x + 1, at.y}}) {  // its fire is wider than a column
          if (lies && way.x == 0 && room.Has(beside)) burns_[beside] = 1;
        }
      }
    }
  }
  Vec3 best = me;
  float least = 1e9f;
  burns_.ForEach([&](Cell cell) {
    Vec3 place = map.GetWorldPosition(cell);
    float costs = Flat(place, me) + 0.2f * Flat(place, {});
    if (burns_[cell] == 0 && costs < least) least = costs, best = place;
  });
  if (Flat(best, me) < 0.25f) return {};
  arrives_ = frame_ + int(Flat(best, me) / Hero()->m_EntityData->GetSpeed() * 60) +
             int(chance_() % unsigned(hand_.reaction / 4));
  return Towards(me, best) * (Burns(me) ? 4.f : 1.f);
}

bool TestPlayer::Burns(Vec3 me) const {
  Cell cell = GameLogic::Map().GetRoomXY(me);
  return burns_.Has(cell) && burns_[cell] == 1;
}

float TestPlayer::Edge(Vec3 me) {
  float deep = (GameLogic::Map().GetWorldPosition({0, 0}).z - me.z) / RoomMap::kDepth;
  return std::min({5.5f - std::abs(me.x), deep + 0.5f, float(GameLogic::Map().Height()) - 0.5f - deep});
}

bool TestPlayer::Charges(const EntityBase& one) {
  const engine::Object* body = one.m_Body ? one.m_Body->AnimatorBodyObj.get() : nullptr;
  const engine::Object* lane = body ? body->Find("Might/Lane") : nullptr;
  return lane && lane->Active();
}

void TestPlayer::AddLane(Vec3 from, float heading) {
  lanes_.push_back({from, heading, 0.9f, RayCastManager::CastMinDistance(from, heading, 0.5f, false)});
}

float TestPlayer::Danger(const EntityHero& hero, Vec3 way, const EntityManager::List& monsters) {
  float cost = 0, speed = hero.m_EntityData->GetSpeed();
  Vec3 me = hero.position();
  for (float time = 0.1f; time <= hand_.sight; time += 0.1f) {
    Vec3 next = me + way * (speed * 0.1f);
    if (way.SquareLength() > 0 && !Rooms()->IsDoorOpen() && Blocked(next))
      cost += 0.5f;
    else
      me = next;
    float weight = 1.2f - time;
    if (stays_ && OnTrap(me)) cost += 2 * weight;  // one may run across, but not stand there
    for (auto& bullet : GameLogic::Release()->Bullet().All()) {
      if (!bullet || bullet->Ended() || GameLogic::IsSameTeam(bullet->GetEntity(), &hero)) continue;
      if (Chance(*bullet) < hand_.blind || IsBomb(*bullet)) continue;
      Vec3 at = bullet->GetObject().Position();
      float heading = bullet->bulletAngle * 3.14159265f / 180;
      if (at.y > 1.5f)
        at = bullet->TargetPosition;  // it falls there
      else
        at += Vec3{std::sin(heading), 0, std::cos(heading)} * (bullet->Speed * time);
      float distance = Flat(at, me);
      if (distance < 1.1f) cost += 8 * weight * (1.3f - distance);
    }
    for (auto& [who, place] : falls_) {
      constexpr float kWave = 2.6f;
      if (float distance = Flat(place, me); distance < kWave) cost += 4 * weight * (kWave + 0.2f - distance);
    }
    for (const Lane& lane : lanes_) {
      float turn = lane.heading * 3.14159265f / 180;
      Vec3 to = me - lane.from;
      float along = to.x * std::sin(turn) + to.z * std::cos(turn);
      float beside = std::fabs(to.x * std::cos(turn) - to.z * std::sin(turn));
      if (along > 0 && along < lane.far && beside < lane.wide) cost += 6 * weight * (lane.wide + 0.2f - beside);
    }
    for (auto& one : monsters) {
      if (!one || one->GetIsDead()) continue;
      float distance = Flat(one->position(), me);
      float apart = 1.8f + (one->mHitCtrl ? one->mHitCtrl->GetCollidersSize() : 0.4f);
      if (distance < apart) cost += 2 * weight * (apart + 0.2f - distance);
    }
  }
  // In a corner nobody gets away.
  float edge = Edge(me);
  bool hunted = std::any_of(monsters.begin(), monsters.end(), [&](auto& one) {
    return one && !one->GetIsDead() && Flat(one->position(), hero.position()) < 4;
  });
  if (hunted && edge < 2.5f) cost += 0.6f * (2.5f - edge);
  return cost;
}
