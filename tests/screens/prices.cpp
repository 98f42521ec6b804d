// Whatever is saved is saved between two frames. So a price and what it buys must change between the same two,
// whichever window sells it: else a game that ends there has taken the one and not given the other.
#include "engine/threads.h"
#include "player/random_player.h"
#include "save/local_save.h"
#include "screens/guide/guide_manager.h"
#include "tests/harness/game.h"
#include "ui/window_table.h"

namespace {

// Takes stock between frames and compares it with the stock before: whatever shrinks while nothing
// else grows was lost, and otherwise it was a price.
struct Prices : GameTest {
  using Owned = std::map<std::string, int64_t>;

  static Owned All() {
    const LocalSave::SaveData& data = LocalSave::Data();
    const LocalSave::UserInfo& user = data.userInfo;
    Owned all{{"gold", user.Gold},
              {"diamonds", user.Diamond},
              {"keys", user.Key},
              {"small boxes", user.DiamondNormalExtraCount},
              {"large boxes", user.DiamondLargeExtraCount},
              {"hunts", data.mWanted.ChallengesMake.left},
              {"potions", std::ssize(LocalSave::BattleIn_GetPotions())}};
    for (auto& one : LocalSave::Player::Get().equips.list) {
      // Adds up, since one thing may be in the list several times: two single ones of the same
      // level give 2, a pile of 500 gives 500. The level is part of the name, so an upgrade takes
      // from one entry and adds to another, which counts as having got something.
      all["thing " + std::to_string(one->EquipID) + " level " + std::to_string(one->Level)] +=
          one->Overlying() ? one->Count : 1;
    }
    for (auto& [id, card] : data.mCardData.mList) all["talent " + std::to_string(id)] = card.level;
    for (auto& [id, hero] : data.mHeroData.mList) all["hero " + std::to_string(id)] = hero.unlock + hero.currentLevel;
    for (auto& [id, skill] : data.mSuperSkillData.mList) all["super skill " + std::to_string(id)] = skill.unlock;
    return all;
  }

  // Notes what has gone for nothing.
  void Look() {
    Owned now = All();
    std::string gone;
    bool came = false;
    // A name not seen before starts at 0 here, so a new thing counts as come. The zero entries do
    // no harm below, as 0 is never more than what is there now.
    for (auto& [what, count] : now) came |= count > before_[what];
    const auto& run = LocalSave::Player::Get().run.record;
    const bool begun = (run && run->bHaveBattle) || LocalSave::mPaidRun().price != LocalSave::PaidRun::Price();
    // A run is bought only in the moment it begins. The exchange is skipped while none is going,
    // and the next line then clears the mark, so a later run counts again.
    came |= begun && !std::exchange(begun_, begun);
    begun_ = begun;
    for (auto& [what, count] : before_) {
      // Potions may go without anything coming in return.
      if (count > now[what] && what != "potions") gone += what + " ";
    }
    before_ = std::move(now);
    if (!gone.empty() && !came) {
      for (auto& row : UIResourceDefine::All()) {
        if (Open(row.id)) gone += std::string("in ") + row.panel + " ";
      }
    }
    if (!gone.empty()) (came ? bought : lost).push_back(gone);
  }

  Prices() {
    play.Frames(150);
    GuideManager::Get().leads = GuideManager::Get().bBattleNeedGuide = false;
    LocalSave::mStage().MaxLevel = 45;
    LocalSave::SetLevel(15);
    TableTool::Drops things{LocalSave::Coins(5'000'000), LocalSave::Diamonds(50'000), LocalSave::Keys(1000)};
    for (int id : {1020101, 1010101}) things.push_back(LocalSave::Thing(id, 9));
    for (int id : {30101, 30102, 30103, 30104, 30105}) things.push_back(LocalSave::Thing(id, 500));
    for (int id : {10005, 10007, 10008, 10009}) things.push_back(LocalSave::Thing(id, 3));
    LocalSave::Give(things);
    // Taken after the gifts and before Look is added, so that they are not mistaken for purchases.
    before_ = All();
    engine::MainQueue::Get().betweenFrames.Add([this] { Look(); });
  }

  std::vector<std::string> bought, lost;

 private:
  Owned before_;
  bool begun_ = false;  // a run, paid for
};

TEST_F(Prices, ComeWithWhatTheyBuy) {
  // Three coins paid for nothing must be noticed, or an empty list at the end would prove nothing.
  // The exchange then clears it for the real test.
  LocalSave::Pay({LocalSave::Coins(3)});
  play.Frames(2);
  ASSERT_EQ(std::exchange(lost, {}).size(), 1u) << "it notices";

  const char* wanted = std::getenv("TOLVANE_SEED");
  RandomPlayer player(play, wanted ? unsigned(std::atoi(wanted)) : 13);
  player.strong = true;
  player.Press(60 * 60 * 8);
  player.Leave();
  EXPECT_EQ(lost, std::vector<std::string>());
  // Enough purchases must have been made for the absence of losses to mean something.
  EXPECT_GT(bought.size(), 5u);
  player.TakeFaults();  // the other presses tell them
}

}  // namespace
