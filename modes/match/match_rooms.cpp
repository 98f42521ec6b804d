/*
 * Sends waves into a single room whose door stays shut. The first comes after the seconds given in
 * row 0; later ones are called from CanOpenDoor once nobody is left and the last wave has had time
 * to stand. Which layouts come is drawn from the list and generator that the challenge hands out,
 * so equal seeds lead to equal draws.
 */
#include "modes/match/match_rooms.h"

#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/notify_const.h"
#include "core/updater.h"
#include "engine/numbers.h"
#include "tables/activities.h"

namespace Event = NotifyConst::MatchDefenceTime;

namespace {

BattleModuleData& Run() { return BattleModuleData::Get(); }

class RoomGenerateMatchDefenceTime : public RoomGenerateBase {
 protected:
  const char* Name() const override { return "RoomGenerateMatchDefenceTime"; }
  void OnStartGame() override {
    auto* row = Run().GetActiveLevelData(0);
    // Without a row or an argument the wait is 0 seconds.
    float seconds = row && !row->Args.empty() ? engine::ParseNumber<float>(row->Args[0], 0) : 0;
    // Until this moment the room is empty, and CanOpenDoor would otherwise call a wave too early.
    comes_ = Vyx::Util::Updater::AliveTime() + seconds;
    sequences_.Get().Wait(seconds).Call([this] { NextWave(); });
  }
  void OnStartGameEnd() override { ShowDoor(false); }
  void OnEnterDoorAfter() override { ShowDoor(false); }
  // Only for the room behind the door, which nobody enters.
  std::string OnGetTmxID(int roomid) override {
    auto* row = Run().GetActiveLevelData(roomid);
    if (roomid == 0 || !row || row->RoomIDs.empty()) return "emptyroom";
    return row->RoomIDs[size_t(GameLogic::Random(0, int(row->RoomIDs.size())))];
  }
  bool CanOpenDoor() override {
    if (NobodyLeft() && Vyx::Util::Updater::AliveTime() > comes_) NextWave();
    // The answer is no in any case; the question serves as the regular check for the next wave.
    return false;
  }
  void OnReceiveEvent(std::string_view name, const std::any& data) override {
    if (name != "Mode_Adventure_CreateNextWave") RoomGenerateBase::OnReceiveEvent(name, data);
  }

 private:
  // The last row comes again and again.
  void NextWave() {
    constexpr float kUntilTheyStand = 0.85f;  // not quite: after those who fall as they come there are others, too
    comes_ = Vyx::Util::Updater::AliveTime() + kUntilTheyStand;
    // With maxRoomID_ 10, wave 9 is followed by 10, and 10 by 10 again.
    wave_ = std::min(wave_ + 1, maxRoomID_);
    Run().EnterRoom(wave_);  // whose numbers the newcomers have
    auto* row = Run().GetActiveLevelData(wave_);
    battle::Challenge* match = Run().GetChallenge();
    if (!row) return;
    // The challenge answers with an int and an XRandom pointer. If either is missing, the first
    // list is used, or no shared generator is passed; index 2 picks RoomIDs2.
    std::any list = match ? match->GetEvent(Event::get_random_roomid_row) : std::any();
    std::any random = match ? match->GetEvent(Event::get_xrandom) : std::any();
    const int* index = std::any_cast<int>(&list);
    XRandom* const* shared = std::any_cast<XRandom*>(&random);
    const std::vector<std::string>* lists[] = {&row->RoomIDs, &row->RoomIDs1, &row->RoomIDs2};
    if (GetRoomCtrl()) GetRoomCtrl()->ClearGoods();
    CreateWave(RandomTmx(*lists[index ? *index : 0], shared ? *shared : nullptr));
  }

  int wave_ = 0;
  float comes_ = 0;  // when the wave that has been called stands there
  Vyx::Util::SequencePool sequences_;
};

}  // namespace

engine::Own<RoomGenerateBase> MakeMatchRooms() { return engine::MakeOwn<RoomGenerateMatchDefenceTime>(); }
