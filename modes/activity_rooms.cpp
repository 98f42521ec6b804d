/*
 * Decides for the special modes which map a room gets, when its door opens and how monsters
 * arrive. MakeActivityRooms picks a subclass of RoomGenerateBase, whose hooks do the rest:
 * OnGetTmxID names the map, OnEnterDoorAfter prepares the room, and CanOpenDoor says whether the
 * way on is free. Gold and chest rooms bring monsters through Waves and hold the door until those
 * have ended, while an EndlessRoom plans its next wave itself.
 */
#include "modes/activity_rooms.h"

#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/tips_manager.h"
#include "core/chance.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "tables/activities.h"
#include "ui/facade.h"

using engine::Own;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr int kChestTable = 18;  // WindowID of the turntable that a chest room has

BattleModuleData& Run() { return BattleModuleData::Get(); }

void Explain(const char* name, const char* rule) {
  auto& texts = LanguageManager::Get();
  TipsManager::Show(texts.GetLanguageByTID(name), texts.GetLanguageByTID(rule));
}

// Maps that are added to a room one after the other.
class Waves {
 public:
  // `args`: how many, and the seconds between them; otherwise it is one.
  void Start(float first, const std::vector<std::string>& args, engine::Callback<void()> create,
             engine::Callback<void()> over) {
    // With "3" and "5" and a first wait of 0, maps come at 0, 5 and 10 seconds, and the end is
    // called at 11. Any other number of arguments gives a single map.
    int count = args.size() == 2 ? engine::ParseNumber<int>(args[0], 1) : 1;
    float seconds = args.size() == 2 ? engine::ParseNumber<float>(args[1], 0) : 0;
    left_ = count;
    // A sequence still waiting from an earlier start must go, or its last step would set left_ to
    // 0 while the new maps are still coming.
    sequences_.Clear();
    engine::Sequence& sequence = sequences_.Get().Wait(first);
    for (int i = 0; i < count; ++i) {
      if (i > 0) sequence.Wait(seconds);
      sequence.Call(create);
    }
    sequence.Wait(kUntilOver).Call([this, over] {
      // Cleared before the callback, because the callers pass CheckOpenDoor there and their
      // CanOpenDoor asks IsEnd. left_ does not count down map by map: it keeps the full number
      // until this step.
      left_ = 0;
      over();
    });
  }
  bool IsEnd() const { return left_ == 0; }
  void Stop() { sequences_.Clear(); }

 private:
  static constexpr float kUntilOver = 1;  // the last ones have come by then
  int left_ = 0;
  Vyx::Util::SequencePool sequences_;
};

// --- one map after the other ---

struct Kind {
  const char* name;
  bool staysShut = false;       // the first room is played; others have monsters, whose death opens the door
  bool opensEmpty = false;      // a room without monsters can be left at once
  const char* first = nullptr;  // the first room's maps, numbered from 1 to 2
};

class Rooms : public RoomGenerateBase {
 public:
  explicit Rooms(const Kind& kind) : kind_(kind) {}

 protected:
  const char* Name() const override { return kind_.name; }
  std::string OnGetFirstRoomTMX() override {
    // The upper bound is excluded, so the draw is 1 or 2: "bombdodge{0:D2}" becomes bombdodge01 or
    // bombdodge02.
    return kind_.first ? FormatString(kind_.first, GameLogic::Random(1, 3)) : RoomGenerateBase::OnGetFirstRoomTMX();
  }
  std::string OnGetTmxID(int roomid) override { return RandomTmx(Run().ModeData().GetTmxIds(roomid, 0)); }
  void OnStartGameEnd() override {
    if (kind_.staysShut) ShowDoor(false);
  }
  void OnEnterDoorAfter() override {
    // Shut on entering, so that the room has to be won first; kinds with opensEmpty leave the door
    // as the base class has set it.
    if (!kind_.opensEmpty) ShowDoor(false);
  }

 private:
  // A reference, not a copy: the kind must outlive the rooms, as the constants below do.
  const Kind& kind_;
};

// Fields that are not named keep their defaults. The first room's map comes from the base class
// wherever `first` is not given.
constexpr Kind kChallenge101{.name = "RoomGenerateChallenge101"},
    kBombDodge{.name = "RoomGenerateBombDodge", .staysShut = true, .first = "bombdodge{0:D2}"},
    kFlyDodge{.name = "RoomGenerateFlyDodge", .staysShut = true},
    kChallenge104{.name = "RoomGenerateChallenge104", .opensEmpty = true},
    kChallenge102{.name = "RoomGenerateChallenge102", .staysShut = true},
    kChallenge103{.name = "RoomGenerateChallenge103", .staysShut = true};

// --- one room, into which monsters come until the challenge ends: by the clock, or when nobody is left ---

class EndlessRoom : public Rooms {
 public:
  EndlessRoom(const Kind& kind, bool byClock) : Rooms(kind), byClock_(byClock) {}

 protected:
  void OnStartGame() override { StartWave(); }
  // Answers no in either mode, so the door is never opened through this question. Without the
  // clock it also serves as the signal for the next wave: once nobody is left, one is planned.
  // coming_ keeps further questions during the wait from planning a second.
  bool CanOpenDoor() override {
    if (!byClock_ && NobodyLeft() && !coming_) StartWave();
    return false;
  }
  void OnReceiveEvent(std::string_view name, const std::any& data) override {
    // Swallowed, since the waves are timed here; passed on, it would leave the base class to act
    // on it as well.
    if (name != "Mode_Adventure_CreateNextWave") Rooms::OnReceiveEvent(name, data);
  }

 private:
  void StartWave() {
    constexpr float kSoon = 0.5f;
    auto* row = Run().GetActiveLevelData(waveid_);
    // The row of the wave before sets the wait for the next one. By the clock, "12" gives 12
    // seconds and "0.2" is raised to 0.5; a missing row or the other mode gives 0.5 too.
    float seconds = byClock_ && row && !row->Args.empty() ? engine::ParseNumber<float>(row->Args[0], kSoon) : kSoon;
    coming_ = true;
    sequences_.Get().Wait(std::max(seconds, kSoon)).Call([this] { CreateNext(); });
  }
  // The last row comes again and again.
  void CreateNext() {
    coming_ = false;
    // With a highest layer of 5 the ids run 1, 2, 3, 4, 5, 5, 5. waveid_ starts at 0, so the first
    // wave is 1.
    waveid_ = std::min(waveid_ + 1, Run().ModeData().GetMaxLayer());
    CreateWave(RandomTmx(Run().ModeData().GetTmxIds(waveid_, 0)));
    // By the clock the next wave is planned at once, whether the monsters of this one are dead or
    // not.
    if (byClock_) StartWave();
  }

  bool byClock_, coming_ = false;
  int waveid_ = 0;
  Vyx::Util::SequencePool sequences_;
};

// --- gold: every room fills several times ---

class GoldRooms : public RoomGenerateBase {
 protected:
  const char* Name() const override { return "RoomGenerateGold1"; }
  void OnStartGameEnd() override { Explain("active_gold", "active_gold_rule"); }
  std::string OnGetTmxID(int roomid) override {
    auto maps = Run().ModeData().GetTmxIds(roomid, 0);
    // The upper bound is excluded, so the draw stays within the list. The empty list is caught
    // before it, as there would be nothing to index.
    return maps.empty() ? "emptyroom" : maps[size_t(GameLogic::Random(0, int(maps.size())))];
  }
  void OnEnterDoorAfter() override {
    ShowDoor(false);
    auto* row = Run().ActiveLevelData();
    if (!row) return;
    // Room 3 gets the map "03" in each wave. The check at the end is needed because the last
    // monster may die while the waves still run, when CanOpenDoor says no; without it no later
    // death would ask again.
    waves_.Start(
        0, row->Args, [this] { CreateWave(FormatString("{0:D2}", GetCurrentRoomID())); }, [this] { CheckOpenDoor(); });
  }
  bool CanOpenDoor() override { return waves_.IsEnd() && NobodyLeft(); }
  void OnReceiveEvent(std::string_view name, const std::any& data) override {
    if (name != "Mode_Adventure_CreateNextWave") RoomGenerateBase::OnReceiveEvent(name, data);
  }

 private:
  Waves waves_;
};

// --- chests: a turntable says whether a boss has to be beaten ---

class ChestRooms : public RoomGenerateBase {
 protected:
  const char* Name() const override { return "RoomGenerateChest1"; }
  void OnStartGameEnd() override { Explain("active_chest", "active_chest_rule"); }
  std::string OnGetTmxID(int) override { return "0_0001"; }
  void OnEnterDoorAfter() override {
    ShowDoor(false);
    // The row's texts become the turntable's two drops, so they have to be registered before it
    // reads them.
    if (auto* row = Run().ActiveLevelData()) Facade::Instance().RegisterProxy<EventChest1Proxy>(row->Args);
  }
  void OnReceiveEvent(std::string_view name, const std::any& data) override {
    if (name != "Event_TurnTable_Monster" && name != "Event_TurnTable_Boss") {
      // Events other than the turntable's two keep their usual handling.
      return RoomGenerateBase::OnReceiveEvent(name, data);
    }
    auto* row = Run().ActiveLevelData();
    // Without a row there is nobody to send, so the door opens instead of holding the player in.
    if (!row) return ShowDoor(true);
    waves_.Start(
        0.5f, row->Args, [this, row] { CreateWave(RandomTmx(row->RoomIDs), RoomType::eBoss); },
        [this] { CheckOpenDoor(); });
  }
  bool CanOpenDoor() override { return waves_.IsEnd() && NobodyLeft(); }
  void OnEventClose(const EventCloseTransfer& data) override {
    // Closing the turntable with any result but the boss frees the way at once. After the boss
    // result the door waits for CanOpenDoor, that is for the end of the waves and of the fight.
    if (data.windowid == kChestTable && data.data != int(TurnTableType::Boss)) ShowDoor(true);
  }

 private:
  Waves waves_;
};

// --- the tutorial ---

class GuideRooms : public RoomGenerateBase {
 protected:
  const char* Name() const override { return "RoomGenerateLevelGuide"; }
  void OnStartGame() override { maxRoomID_ = 10; }
  // Room 3 is Level_M_0_9903, and the last one, room 10, is Level_M_0_99010.
  std::string OnGetTmxID(int roomid) override { return FormatString("Level_M_0_990{0}", roomid); }
  void OnEnterDoorAfter() override {
    RoomControlBase* room = GetRoomCtrl();
    if (!room) return;
    bool last = GetCurrentRoomID() >= maxRoomID_;
    // The text is set to empty in the earlier rooms too, so the word for the exit stands in the
    // last one alone.
    room->SetText(last ? LanguageManager::Get().GetLanguageByTID("关卡_退出") : "");
    room->LayerShow(last);
  }
  // Left empty so that no event reaches the base class: the tutorial's rooms do not react to any.
  void OnReceiveEvent(std::string_view, const std::any&) override {}
  void OnEnd() override {
    if (mGuidEndAction_) mGuidEndAction_();
  }
};

}  // namespace

// Bomb run and challenge 101 share one kind of rooms. A mode that is not listed gives an empty
// owner, which the caller has to check before using it.
Own<RoomGenerateBase> MakeActivityRooms(int mode) {
  switch (mode) {
    case GameMode::eGold1:
      return engine::MakeOwn<GoldRooms>();
    case GameMode::eChest1:
      return engine::MakeOwn<ChestRooms>();
    case GameMode::eChallenge101:
    case GameMode::eBombRun:
      return engine::MakeOwn<Rooms>(kChallenge101);
    case GameMode::eChallenge102:
      return engine::MakeOwn<EndlessRoom>(kChallenge102, true);
    case GameMode::eChallenge103:
      return engine::MakeOwn<EndlessRoom>(kChallenge103, false);
    case GameMode::eChallenge104:
      return engine::MakeOwn<Rooms>(kChallenge104);
    case GameMode::eBombDodge:
      return engine::MakeOwn<Rooms>(kBombDodge);
    case GameMode::eFlyDodge:
      return engine::MakeOwn<Rooms>(kFlyDodge);
    default:
      return {};
  }
}
Own<RoomGenerateBase> MakeGuideRooms() { return engine::MakeOwn<GuideRooms>(); }
