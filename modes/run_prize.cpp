/*
 * Settles a finished run. PayRun works out one RunPrize from the battle data, gives the player
 * gold, experience and finds, and hands a packet of them to the network code. EndRun and
 * PayLeftRun both go through it and then open the result window, which needs the prize to be there
 * already. The prize hangs on the battle data, which is how a second call finds it. Several steps
 * change saved state that others read, so their order counts.
 */
#include "modes/run_prize.h"

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/run_doors.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "save/achieve.h"
#include "save/battle_in.h"
#include "save/challenges.h"
#include "save/guide.h"
#include "save/paid_run.h"
#include "save/purse.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "save/wanted.h"
#include "sdk/pay_and_ad_utils.h"
#include "sdk/sdk_manager.h"
#include "server/net_manager.h"
#include "tables/activities.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "ui/window_ui.h"

using core::Ask;

namespace {

BattleModuleData& Run() { return BattleModuleData::Get(); }
auto& Chapters() { return Tables().Stage_Level_stagechapter(); }

struct Factors {
  int gold = 1, items = 1;
};
// By what the last turntable of the run has promised.
Factors Multiplied(TurnTableType reward) {
  // A reward that is not listed falls to the defaults of Factors, 1 and 1, and changes nothing.
  switch (reward) {
    case TurnTableType::Reward_Gold2:
      return {2, 1};
    case TurnTableType::Reward_Gold3:
      return {3, 1};
    case TurnTableType::Reward_Item2:
      return {1, 2};
    case TurnTableType::Reward_Item3:
      return {1, 3};
    case TurnTableType::Reward_All2:
      return {2, 2};
    case TurnTableType::Reward_All3:
      return {3, 3};
    default:
      return {};
  }
}

// Stacks grow, single pieces come several times.
std::vector<LocalSave::EquipOne> Multiply(const std::vector<LocalSave::EquipOne>& finds, int times) {
  std::vector<LocalSave::EquipOne> all;
  for (LocalSave::EquipOne one : finds) {
    // With times 3, a stack of 5 becomes one entry of 15, while a piece that does not stack
    // becomes three entries with their Count untouched.
    if (one.Overlying()) one.Count = engine::ToInt(double(one.Count) * times);
    all.insert(all.end(), size_t(one.Overlying() ? 1 : times), one);
  }
  return all;
}

// Whoever has won the step of the ladder that was next comes to the one after it, and gets what the first promised.
TableTool::Drops ClimbLadder() {
  // The step must be compared before ChallengeSucceed moves the ladder on. A lost run, or one on
  // another step, ends here with an empty list.
  auto* row = Run().Win() && Run().ActiveID() == LocalSave::Challenge_GetID() ? Run().ActiveData() : nullptr;
  if (!row) return {};
  LocalSave::ChallengeSucceed();
  // The ladder has moved by now even if the row holds fewer than three reward numbers; then there
  // is just nothing to give.
  if (row->Reward.size() < 3) return {};
  return LocalSave::Give({{TableTool::PropType(row->Reward[0]), row->Reward[1], row->Reward[2]}}).list;
}

void Give(RunPrize& won, int exp, bool ofChapter) {
  using Vyx::Net::NetManager;
  if (!won.finds.empty()) LocalSave::mGuideData().check_diamondbox_first_open();
  TableTool::Drops list;
  if (won.gold > 0) list.push_back(LocalSave::Coins(won.gold));
  if (exp > 0) list.push_back(LocalSave::Currency(TableTool::LevelExp, exp));
  for (const LocalSave::EquipOne& one : won.finds) {
    list.push_back(LocalSave::Thing(one.EquipID, one.Count));
    SdkManager::send_event_equipment("GET", one.EquipID, one.Count, 1, EquipSource::EMain_battle, 0);
  }
  // The packet is built from what Give returns and not from the list, because that also holds what
  // new levels have brought.
  won.got = LocalSave::Give(list);
  auto packet = NetManager::GetItemPacket(won.got);
  packet.m_nPacketType = packet.EBattleType;
  packet.m_nExtraInfo = ofChapter ? uint32_t(won.rooms) : 0;  // how far the player has come
  NetManager::SendInternal(std::move(packet), Vyx::Net::SendType::eCache);
}

}  // namespace

std::shared_ptr<const RunPrize> PayRun() {
  if (Run().Prize()) return Run().Prize();
  auto prize = std::make_shared<RunPrize>();
  RunPrize& won = *prize;
  // Stored before anything is paid, so that whoever asks from here on gets this object. The rest
  // is filled in through won, which refers to the same one.
  Run().SetPrize(prize);
  LocalSave::BattleIn_DeInit();
  LocalSave::mPaidRun().Over();
  // These two end with an empty prize: the saved run is closed, but nothing is given and no packet
  // is made.
  if (Run().GetSource() == BattleSource::eMatch || Run().GetMode() == GameMode::eMatchDefenceTime) return prize;
  won.wanted = GameLogic::Challenge();
  won.killed = won.wanted && Run().GetKillBoss() > 0 &&  // nobody is in the entrance either
               GameLogic::Release() && GameLogic::Release()->Entity().GetActiveEntityCount() == 0;
  if (Run().Challenge_ismainchallenge()) {
    won.achieve = Run().ActiveID();
    // The achievement has to be carried out first, as the next line asks whether it is finished.
    LocalSave::Achieve_ExcuteCurrentStage();
    won.reached = LocalSave::Achieve_IsFinish(won.achieve);
  } else if (Run().GetMode() != GameMode::eLevel) {
    won.activity = Run().ActiveID();
    won.reached = Run().Win();
  }

  won.chapter = Run().Level_CurrentStage();
  won.layer = Run().GetLayer();
  // After leaving room 4 the layer is 4: without rooms this gives 5, with rooms the current
  // number, but not less than 4.
  won.room =
      std::max(won.layer, Run().HasRooms() ? Run().GetCurrentRoomID() : won.layer + 1);  // or died before a start
  // In chapter 3 at layer 7, with 40 levels in the chapters before, this is 47.
  won.rooms = Chapters().GetAllMaxLevel(won.chapter - 1) + won.layer;
  const int exp = Chapters().GetExp();                                        // the next chapter may open now
  const bool ofChapter = Run().GetMode() == GameMode::eLevel && !won.wanted;  // others go through rooms of their own
  if (ofChapter) {
    LocalSave::Stage_CheckUnlockNext(won.layer);
    LocalSave::mStage().UpdateMaxLevel(won.rooms);
  }
  // Reads the mark and lowers it at once, or the next prize would report this record again.
  won.best = std::exchange(LocalSave::mStage().bNewBestLevel, false);

  Factors times = Multiplied(Run().GetRewardType());
  won.gold = engine::ToInt(engine::Times(engine::ToInt(Run().GetGold()), times.gold));
  won.finds = Multiply(Run().GetEquips(), times.items);
  Give(won, exp, ofChapter);
  // What the ladder gives is kept apart in climbed; it is neither in got nor in the packet that
  // Give has made.
  won.climbed = ClimbLadder();
  if (won.wanted) LocalSave::mWanted().Finished(won.killed);
  if (won.killed) {
    SDKTool::CountPage(SDKTool::kInRun,
                       Vyx::Util::Utils::FormatString("playerWinBoss{0}", LocalSave::mWanted().Hunted() + 1));
  }
  return prize;
}

void EndRun() {
  PayRun();
  WindowUI::ShowWindow(WindowID_GameOver);
}

// It is shown as every other one, over an empty battle.
bool PayLeftRun() {
  const LocalSave::BattleInBase* ended = LocalSave::BattleIn_GetEnded();
  if (!ended) return false;
  // PayRun reads the run from the battle data alone, so the saved one has to be put back there
  // first.
  Run().Recall(*ended);
  PayRun();
  WindowUI::ShowLoading(
      [] {
        WindowUI::GameBegin();
        WindowUI::ShowWindow(WindowID_GameOver);
      },
      {}, {}, BattleLoadProxy::LoadingType::eMiss);
  return true;
}
