/*
 * Carries a run from room to room. GotoNextDoor settles the maps of the current and the next room,
 * shows the room object and has the map built; CheckOpenDoor then opens the door once CanOpenDoor
 * agrees. IsBattleLoad either allows the step to another room or ends the run, and EnterDoor parks
 * the old room, raises the room number and calls GotoNextDoor again. The number itself is kept in
 * BattleModuleData, and roomList_ holds the chosen rooms under it. KeepRun writes the run to
 * LocalSave at the turning points, and a run that goes on is rebuilt from there by the same
 * functions, which ask BattleIn_GetIn.
 */
#include "modes/room_generate_base.h"

#include <stdexcept>

#include "actors/camera_control.h"
#include "actors/entity_hero.h"
#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/hold_manager.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/debugger.h"
#include "core/game_tools.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "core/text.h"
#include "core/updater.h"
#include "core/xrandom.h"
#include "engine/settings.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "modes/goods/event_goods.h"
#include "modes/release_mode_manager.h"
#include "modes/run_prize.h"
#include "save/add_log.h"
#include "save/battle_in.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "save/wanted.h"
#include "sdk/pay_and_ad_utils.h"
#include "skills/change_energy_manager.h"
#include "tables/chapters.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "ui/window_ui.h"

using core::Ask;
using engine::Object;
using Vyx::Util::Updater;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr int kDoorSound = 5000008, kBossBuff = 1100;
constexpr int kAngel = 9001, kDemon = 9008;  // events
constexpr Cell kEventCell{5, 3};
constexpr float kDoorDelay = 1.5f;

BattleModuleData& Run() { return BattleModuleData::Get(); }
ReleaseManager& Battle() { return *GameLogic::Release(); }
MapCreator& Maps() { return Battle().MapCreatorCtrl(); }
bool HasWaves() { return Tables().Stage_Level_stagechapter().is_wave_room(); }
using GameLogic::Hero;

// In its other form it has those that it will have again.
int64_t HumanHP() {
  const battle::Transformation& form = ChangeEnergyManager::Get();
  return form.IsChangeState() ? form.playerChangeHp() : GameLogic::Self()->m_EntityData->CurrentHP;
}

// Whoever reaches a room of a chapter for the first time is told about as such.
void LogRoom() {
  std::string key = FormatString("{0}_{1}", Run().Level_CurrentStage(), Run().GetCurrentRoomID());
  AddLog* log = AddLog::Instance();
  bool known = log && log->checkValueISUse(key);
  if (log && !known) log->modfyKey(key, 1);
  // Without an AddLog nothing is known, so each visit then counts as a first one.
  SDKTool::CountPage(SDKTool::kInRun, (known ? "playSafetyZone_" : "player_bestLevel_Everytime_") + key);
}

}  // namespace

// --- the start of the run ---

void RoomGenerateBase::Init() {
  mCurrentRoomTime_ = Updater::AliveTime();
  LocalSave::BattleIn_Init();
}

void RoomGenerateBase::StartGame() {
  bool goesOn = LocalSave::BattleIn_GetIn();
  // The tutorial starts at room 0 even if a record exists.
  if (!goesOn || Ask<battle::Guide>().GetNeedGuide()) {
    SetCurrentRoomID(0);
    roomList_.emplace(0, MakeRoom(0, OnGetFirstRoomTMX()));
  } else {
    // The recorded map goes into roomList_ before GotoNextDoor, so RandomNextRoom finds the room
    // there and draws no other map for it.
    int id = LocalSave::BattleIn_GetRoomID();
    SetCurrentRoomID(id);
    roomList_.emplace(id, MakeRoom(id, LocalSave::BattleIn_GetTmxID()));
  }
  // Must precede OnStartGame, where a mode may put its own limit in place of this one, and
  // GotoNextDoor, which reads the limit.
  maxRoomID_ = Run().ModeData().GetMaxLayer();
  if (!goesOn) engine::Settings::Get().SetInt("gametime", 0);
  OnStartGame();
  GotoNextDoor();
  OnStartGameEnd();
  KeepRun();
}

// --- which map ---

RoomGenerateBase::Room RoomGenerateBase::MakeRoom(int id, const std::string& tmxid) {
  return {.RoomID = id,
          .ResourcesID = Maps().GetRoomResourceID(tmxid),
          .RoomHeight = Maps().GetRoomHeight("RoomGenerateBase", tmxid),
          .TMXID = tmxid,
          .RoomType = CheckTmxID(tmxid)};
}

// Draws among the maps not yet in mUsedMaps_, and falls back on used ones when none is left. With
// maps A and B, A missing: if A is drawn it is marked and reported, the next turn has only B and
// returns it, and a later call draws from B alone.
std::string RoomGenerateBase::RandomTmx(const std::vector<std::string>& tmxids, XRandom* random) {
  auto draw = [](const std::vector<std::string>& list, XRandom* source) {
    int count = int(list.size());
    // Both sources have to leave out the upper bound, as the number is used as an index. The list
    // must not be empty; both callers check that first.
    return list[size_t(source ? source->nextInt(0, count) : GameLogic::Random(0, count))];
  };
  // Within the loop only the first draw uses the given source; after a missing map the redraw
  // comes from GameLogic::Random.
  for (XRandom* source = random;; source = nullptr) {
    std::vector<std::string> unused;
    for (const std::string& id : tmxids) {
      if (mUsedMaps_.find(id) == mUsedMaps_.end()) unused.push_back(id);
    }
    if (unused.empty()) break;
    std::string id = draw(unused, source);
    // Marked before the check, so a missing map cannot be drawn twice and the loop comes to an
    // end.
    mUsedMaps_.insert(id);
    if (Maps().HaveTmx(id)) return id;
    core::Reported("RoomGenerateBase", "stage:{0} RandomTmx[{1}] is dont have!!!", Run().Level_CurrentStage(), id);
  }
  // All have been played: one of them comes again, as where monsters never cease to come.
  std::vector<std::string> playable;
  for (const std::string& id : tmxids) {
    if (Maps().HaveTmx(id)) playable.push_back(id);
  }
  // An empty tmxids falls through here as well; the caller gets a name in any case.
  if (!playable.empty()) return draw(playable, random);
  core::Reported("RoomGenerateBase", "room {0}: none of {1} maps can be played", GetCurrentRoomID() + 1, tmxids.size());
  return "emptyroom";
}

int RoomGenerateBase::GetCurrentRoomID() const { return Run().GetCurrentRoomID(); }
void RoomGenerateBase::SetCurrentRoomID(int id) { Run().EnterRoom(id); }
int RoomGenerateBase::LastRoom() const { return GameLogic::Challenge() ? maxRoomIDtest_ : maxRoomID_; }

// The pointer stays good while further rooms are added, since std::map does not move its elements.
// GotoNextDoor relies on that when it holds the current room by reference.
const RoomGenerateBase::Room* RoomGenerateBase::GetRoom(int id) const {
  auto found = roomList_.find(id);
  return found == roomList_.end() ? nullptr : &found->second;
}

// That of the current room, if it has none yet, and that of the next one.
void RoomGenerateBase::RandomNextRoom() {
  bool wanted = GameLogic::Challenge();
  int now = GetCurrentRoomID();
  if (LastRoom() == 0) core::Reported(Name(), wanted ? "maxRoomIDtest is 0" : "maxRoomID is 0");
  for (int id : {now, now + 1}) {
    // The limit applies to the next room only. With a last room of 10, room 9 still draws a map
    // for 10, but room 10 draws none for 11.
    if (GetRoom(id) || (id != now && id > LastRoom())) continue;
    std::string tmxid = id == 0              ? "emptyroom"
                        : wanted && id > now ? LocalSave::mWanted().GetbossRoomID()
                                             : OnGetTmxID(id);
    roomList_.emplace(id, MakeRoom(id, tmxid));
  }
}

// --- a room is built ---

void RoomGenerateBase::GotoNextDoor() {
  bool wanted = GameLogic::Challenge();
  if (!wanted) BattleHub::Get().layers.IsStep = false;
  RandomNextRoom();
  // RandomNextRoom has just made sure of this entry, so the pointer is not null.
  const Room& room = *GetRoom(GetCurrentRoomID());
  if (!wanted) LogRoom();
  // Before CreateMap and Init, which both work on the roomCtrl_ that is set here.
  CreateMapObject(room);
  Maps().CreateMap({.roomctrl = roomCtrl_,
                    .roomid = room.RoomID,
                    .resourcesid = room.ResourcesID,
                    .tmxid = room.TMXID,
                    .created = {this, &RoomGenerateBase::CheckOpenDoor}});
  if (roomCtrl_) {
    // Null in the last room; Init then gets an empty nextroom.
    const Room* next = GetRoom(room.RoomID + 1);
    roomCtrl_->Init({room, next ? std::optional(*next) : std::nullopt});
  }
  if (LocalSave::BattleIn_GetIn()) {
    for (const LocalSave::RoomFigure& one : LocalSave::BattleIn_GetFigures()) Maps().CreateGood(one.id, one.x, one.y);
  }
  // Remembered for CheckOpenDoor, which must tell a door that opened on an empty room from one
  // that was fought for.
  openedEmpty_ = gotonextdoor_canopen();
  if (openedEmpty_) {
    OpenDoorDelay(0);
  } else {
    // Until CheckOpenDoor finds the room cleared, nothing that lies about flies to the hero.
    Absorb(false);
  }
  GameConfig::MapGood().Init();  // nothing of the run before is left
  // The first room needs no placing of the hero, no notice to the game, no camera reset and no
  // preloading.
  if (room.RoomID == 0) return;
  if (EntityHero* hero = Hero()) {
    if (room.IsBossRoom()) hero->OnInBossRoom();
    PlaceHero(room);
  }
  Battle().Game().OnGotoNextRoom();
  if (CameraControlM* camera = CameraControlM::Instance()) camera->ResetCameraPosition();
  GameLogic::Hold()->PreLoad(room.RoomID);
}

// At the near end; in a run that goes on beside the open door.
void RoomGenerateBase::PlaceHero(const Room& room) {
  // If playery() gives -9, a room entered by its door puts the hero at -9, and a run that goes on
  // puts it at 9.
  float z = room.playery();
  GameLogic::Self()->SetPosition({0, 0, LocalSave::BattleIn_GetIn() ? -z : z});
}

void RoomGenerateBase::CreateMapObject(const Room& room) {
  // D2 pads the number to two digits: ResourcesID 7 ends the path with 07.
  std::string path = FormatString("Game/Map/Map{0}{1:D2}", SpriteManager::GetStylePrefix(), room.ResourcesID);
  // A reference into the list, so a newly made object is kept under its path and serves again for
  // later rooms with the same template.
  engine::Ref<Object>& map = mapList_[path];
  if (!map) {
    map = engine::MakeFrom(path, GameNode::m_Room);
    // A bare object with a RoomControl stands in for a template that does not load, so that there
    // is still a roomCtrl_ and the run can go on.
    if (!map) {
      core::Reported("RoomGenerateBase", "CreateMapObject ResourceManager.Load[{0}] is invalid!!!", path);
      map = &Object::Make(path, GameNode::m_Room);
      map->Add<RoomControl>();
    }
  }
  // A reused object comes from the cache node with the name of its former room, so all of this is
  // set each time.
  map->SetParent(GameNode::m_Room);
  map->name = FormatString("{0}_{1}_{2}_{3}", path, room.RoomID, room.ResourcesID, room.TMXID);
  map->SetLocalPosition({});
  map->SetLocalScale({1, 1, GameLogic::RoomScaleZ});
  map->SetActive(true);
  currentMap_ = map;
  roomCtrl_ = map->Get<RoomControlBase>();
  // Drops hang on the room object, which is why ParkMap can clear them along with it.
  Battle().Mode().goodsParent = roomCtrl_ ? &roomCtrl_->GoodsDropParent() : nullptr;
}

void RoomGenerateBase::ParkMap() {
  // Cleared before parking: the same object may return for a later room and would bring the old
  // goods along.
  if (roomCtrl_) {
    roomCtrl_->ClearGoods();
    roomCtrl_->ClearGoodsDrop();
  }
  if (currentMap_) Park(*currentMap_, GameNode::MapCacheNode);
}

// The room number and its roomList_ entry stay as they are, so KeepRun goes on recording the first
// map. No created callback is given either.
void RoomGenerateBase::CreateWave(const std::string& tmxid, RoomType type) {
  Maps().CreateMap({.roomctrl = roomCtrl_,
                    .roomid = GetCurrentRoomID(),
                    .resourcesid = Maps().GetRoomResourceID(tmxid),
                    .tmxid = tmxid,
                    .delay = true,
                    .roomtype = type});
}

void RoomGenerateBase::AddGuildToMap(Object& object) {
  if (currentMap_) GameTools::SetParentNormal(object, *currentMap_);
}

// --- the door opens ---

bool RoomGenerateBase::NobodyLeft() { return Battle().Entity().GetActiveEntityCount() == 0; }

bool RoomGenerateBase::gotonextdoor_canopen() {
  // In a chapter with waves an empty floor proves nothing, as more may come; only room 0 or
  // finished waves open the door at once.
  if (!HasWaves()) return NobodyLeft();
  return GetCurrentRoomID() == 0 || Maps().waveroom_is_clear();
}
bool RoomGenerateBase::CanOpenDoor() {
  if (!HasWaves()) return NobodyLeft();
  // The current wave has to be reported as cleared before waveroom_is_clear is asked. NobodyLeft
  // is then asked anew, because the first answer may no longer hold.
  if (NobodyLeft()) Maps().waveroom_currentwave_clear();
  return Maps().waveroom_is_clear() && NobodyLeft();
}

void RoomGenerateBase::CheckOpenDoor() {
  // Written at each check, so it turns false again if monsters have come since.
  cleared_ = CanOpenDoor();
  if (!cleared_) return;
  Absorb(true);
  // One that opened when the room was built, and was shut again for what came later, opens without ado.
  if (HasOpened() && openedEmpty_) return ShowDoor(true);
  OpenDoorDelay(kDoorDelay);
}

void RoomGenerateBase::Absorb(bool on) {
  if (absorbs_ == on) return;
  absorbs_ = on;
  if (EntityHero* hero = Hero()) hero->SetAbsorb(on);
}

void RoomGenerateBase::OpenDoorDelay(float seconds) {
  // Each room opens its door once. CheckOpenDoor may come here again during the delay or later,
  // and nothing is sounded, drawn or paid twice.
  if (HasOpened()) return;
  // Set before the delay, not after it: HasOpened guards against a second opening from now on, and
  // KeepRun below writes nothing without it.
  opendoorIndex_ = GetCurrentRoomID();
  const Room* room = GetRoom(opendoorIndex_);
  if (room && room->IsBossRoom()) GameLogic::SendBuff(GameLogic::Self(), nullptr, kBossBuff);
  // Whatever becomes of the game on the way to the door.
  if (room && room->IsBossRoom() && GameLogic::Challenge()) LocalSave::mWanted().Finished(true);
  // Records the won fight before the delay, in case the game ends while the door is still waiting.
  // The callback records again what came with the opening.
  KeepRun();
  if (seconds <= 0) return OpenDoorDelayCallBack();
  mSequencePool_.Get().Wait(seconds).Call([this] {
    GameLogic::CameraShake(GameLogic::CameraShakeType::Crit);
    OpenDoorDelayCallBack();
  });
}

void RoomGenerateBase::OpenDoorDelayCallBack() {
  SoundManager::Get().PlayUI(kDoorSound);
  // Before ShowBossDeadEvent: once the door is open, Figures no longer adds a demon of its own but
  // relies on the figures in the room.
  ShowDoor(true);
  ShowBossDeadEvent();
  // The mode may place something here, such as a shop, so KeepRun has to follow it.
  OnOpenDoor();
  KeepRun();
}

void RoomGenerateBase::ShowDoor(bool open) {
  if (roomCtrl_) roomCtrl_->OpenDoor(open);
}

void RoomGenerateBase::PutAway() {
  EntityBase* hero = GameLogic::Self();
  if (!absorbs_ || !HasOpened() || !hero || hero->GetIsDead()) return;
  if (LocalSave::BattleIn_GetIn() || Run().Prize()) return;
  // A copy, taken before TakeDropped, so that BattleIn_Meet can put back the figure that was met
  // earlier.
  const LocalSave::RoomFigure met = LocalSave::Player::Get().run.met;
  Battle().Mode().TakeDropped();
  LocalSave::BattleIn_Meet(met);  // what lay about was not its gift
  KeepRun();
}

bool RoomGenerateBase::EventFollows() {
  const Room* room = GetRoom(GetCurrentRoomID());
  // IsLastRoom is true unless a mode overrides it, so by default no event follows a boss.
  return room && room->IsBossRoom() && !IsLastRoom() && !GameLogic::Challenge();
}

// A demon waits behind a boss, or an angel for whom it has hit.
void RoomGenerateBase::ShowBossDeadEvent() {
  if (!EventFollows()) return;
  EntityBase* hero = GameLogic::Self();
  if (hero) {
    EntityData& data = *hero->m_EntityData;
    data.UpdateShieldValueChange(data.attribute.KillBossShield.Value());
    // A share of the base HP, rounded up: 0.25 of 1002 is 250.5 and gives 251.
    data.UpdateShieldValueChange(
        engine::ToLong(std::ceil(data.attribute.KillBossShieldPercent.Value() * float(data.attribute.GetHPBase()))));
  }
  // The draw runs from 0 to 99, so a ratio of 100 means a demon for certain, and 70 leaves an
  // angel 30 chances in a hundred.
  bool demon = GameLogic::Random(0, 100) < mDemonRatio_ || (hero && hero->m_EntityData->GetOnlyDemon());
  Maps().CreateOneGoods(demon ? kDemon : kAngel, kEventCell.x, kEventCell.y);
}

void RoomGenerateBase::PlayerHitted(int64_t change) {
  // Only a loss lowers the ratio, and not below the minimum. With 20 per hit and a minimum of 30
  // it goes 100, 80, 60, 40, 30. The inner min keeps a ratio already under the minimum from being
  // raised to it.
  if (change < 0) {
    mDemonRatio_ =
        std::max(mDemonRatio_ - GameConfig::GetDemonPerHit(), std::min(mDemonRatio_, GameConfig::GetDemonMin()));
  }
  // Written directly and not through KeepRun, so the HP in the record changes during a fight too.
  LocalSave::BattleIn_UpdateHP(HumanHP());
  OnPlayerHitted(change);
}

// Who sets off in the first second has been there that second longer.
void RoomGenerateBase::PlayerMove() {
  // Entered at 100.0 and moved at 100.4, the time of entry becomes 99.0. The difference is now
  // 1.4, so further moves change nothing.
  if (Updater::AliveTime() - mCurrentRoomTime_ < 1) mCurrentRoomTime_ -= 1;
}

// --- its record ---

// Only a chapter can be taken up again. The tutorial begins anew.
void RoomGenerateBase::KeepRun() {
  if (Ask<battle::Guide>().GetNeedGuide()) return;
  EntityBase* hero = GameLogic::Self();
  const Room* room = GetRoom(GetCurrentRoomID());
  // HasOpened keeps fights out: until this room's door begins to open, the record still names the
  // room before.
  if (Run().GetMode() != GameMode::eLevel || !hero || hero->GetIsDead() || !room || !HasOpened()) return;
  if (LocalSave::BattleIn_GetIn()) return;  // the hero does not stand there yet
  if (Run().Prize()) return;                // it has ended, and is paid
  LocalSave::BattleIn_UpdateStage();
  LocalSave::BattleIn_UpdateRoomID(room->RoomID);
  LocalSave::BattleIn_UpdateTmxID(room->TMXID);
  LocalSave::BattleIn_UpdateResourcesID(room->ResourcesID);
  LocalSave::BattleIn_SetHaveBattle(true);
  LocalSave::BattleIn_UpdateGold(Run().GetGold());
  LocalSave::BattleIn_UpdateHP(HumanHP());
  LocalSave::BattleIn_UpdateExp(hero->m_EntityData->Exp);
  LocalSave::BattleIn_UpdateLevel(hero->m_EntityData->Level);
  LocalSave::BattleIn_UpdateEnd(Run().GetLayer(), int(Run().GetRewardType()));
  LocalSave::BattleIn_UpdateFigures(Figures());
}

std::vector<LocalSave::RoomFigure> RoomGenerateBase::Figures() {
  // The demon is put down whichever of the two would come, because the draw is made only in
  // ShowBossDeadEvent.
  std::vector<LocalSave::RoomFigure> waiting;
  // The boss has fallen, and the door is about to open: nobody else will bring who comes with it.
  if (EventFollows() && !IsDoorOpen()) waiting.push_back({kDemon, kEventCell.x, kEventCell.y});
  for (auto* one :
       roomCtrl_ ? roomCtrl_->GoodsParent().GetAllBelow<EventWindowCtrl>() : std::vector<EventWindowCtrl*>()) {
    if (one->Waits()) waiting.push_back(one->place);
  }
  return waiting;
}

// If the game ends now, the next start pays for what there is.
void RoomGenerateBase::PlayerDead() {
  if (Run().GetMode() != GameMode::eLevel) return;
  // KeepRun sets this to true again if the hero rises and a door opens later; while the hero is
  // dead it writes nothing.
  LocalSave::BattleIn_SetHaveBattle(false);
  LocalSave::BattleIn_UpdateGold(Run().GetGold());
  LocalSave::BattleIn_UpdateEnd(Run().GetLayer(), int(Run().GetRewardType()));
}

void RoomGenerateBase::EventClose(const EventCloseTransfer& data) {
  OnEventClose(data);
  KeepRun();
}

// --- through the door ---

bool RoomGenerateBase::IsBattleLoad() {
  if (absorbs_) Battle().Mode().TakeDropped();  // it must not be lost with the room
  // Before OnEnd, so that the room just finished is counted when the run is closed.
  Run().SetLayer(GetCurrentRoomID());
  if (GetCurrentRoomID() < LastRoom()) return true;
  OnEnd();
  return false;
}

void RoomGenerateBase::EnterDoor() {
  // Each room starts with a demon for certain; hits taken in an earlier one do not count.
  mDemonRatio_ = 100;
  if (HasWaves()) Maps().waveroom_killseq();
  // While currentMap_ and roomCtrl_ still mean the old room; GotoNextDoor replaces both.
  ParkMap();
  Battle().Entity().MonstersClear();
  GameNode::DestroyMonsterNode();
  Battle().Mode().LeaveRoom();  // before anybody of the next one brings something
  // Raising the number is also what makes HasOpened false for the new room, as opendoorIndex_
  // keeps the old one.
  SetCurrentRoomID(GetCurrentRoomID() + 1);
  mCurrentRoomTime_ = Updater::AliveTime();
  if (GetCurrentRoomID() <= LastRoom()) GotoNextDoor();
  // After the new room is built, so that the mode finds the new roomCtrl_.
  OnEnterDoorAfter();
}

// --- the end ---

void RoomGenerateBase::OnReceiveEvent(std::string_view name, const std::any&) {
  throw std::runtime_error(FormatString("{0}.OnReceiveEvent Receive [{1}] is not expected!", Name(), name));
}

void RoomGenerateBase::OnEnd() { EndRun(); }

void RoomGenerateBase::Ended() {
  ParkMap();
  // A door may still be waiting for its delay; its callback would act on a run that is over.
  mSequencePool_.Clear();
  if (BattleModuleData::Exists()) Run().LeaveRooms();  // not when the app quits in the middle of a run
}
