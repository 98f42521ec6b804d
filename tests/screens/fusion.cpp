// Equal pieces are chosen, fly into the machine and become a better one.
#include "engine/device.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "save/growth.h"
#include "screens/equip/fusion_manager.h"
#include "screens/equip/fusion_result.h"
#include "screens/equip/fusion_window.h"
#include "tests/harness/game.h"
#include "tests/harness/slow_video.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::EquipRef;

namespace {

// Plays the fusion window by taps and checks the save after them. Tests fill the save with pieces,
// send them into the row by single touches or the quick button, and fuse them for gold or a video.
// The helpers that look at the window search the scene anew at each call, so it has to be open
// first. A test keeps its EquipRef through the fusion and reads the changed piece from it. Later
// tests break in between with pauses, closing, late videos and random presses.
constexpr int kArmour = 1020202, kLevel = 5;

struct Fusion : GameTest {
  Fusion() {
    play.Frames(30);
    LocalSave::UserInfo_SetGold(1'000'000);
  }
  // The new piece is read back from the end of the list, so this relies on AddEquipInternal
  // putting it last.
  static EquipRef Own(int id, int level = 1) {
    LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(id, 1));
    EquipRef one = LocalSave::GetHaveEquips(true).back();
    one->Level = level;
    return one;
  }
  static int Count(int id) {
    return int(std::ranges::count_if(LocalSave::GetHaveEquips(true), [&](auto& one) { return one->EquipID == id; }));
  }
  static int Videos() { return EquipCombineManager::Instance()->Left(); }
  EquipCombineUICtrl& Show() {
    WindowUI::ShowWindow(WindowID_EquipCombine);
    play.Frames(60);
    return *Scene::Get().FindComponent<EquipCombineUICtrl>();
  }
  static std::vector<EquipCombineOne*> Cells() {
    std::vector<EquipCombineOne*> cells;
    for (auto* one :
         Scene::Get().FindComponent<EquipCombineUICtrl>()->mInfinity->GetObject().GetAllBelow<EquipCombineOne>())
      if (one->GetObject().Active()) cells.push_back(one);
    return cells;
  }
  // Goes by the reference and not by EquipID, so that among equal pieces the wanted one gets the
  // tap. It is false when no active cell shows the piece, which makes each EXPECT_TRUE around it a
  // check of the list as well.
  bool Touch(const EquipRef& piece) {
    for (auto* cell : Cells())
      if (cell->Piece() == piece) return play.Tap(cell->ctrl->mButton->GetObject());
    return false;
  }
  // The bar with the fuse button serves as the sign that the row is complete. Find is not checked
  // for null, so the window must have been opened before.
  bool Ready() { return Scene::Get().Find("EquipCombineUIPanel/offset/Bar")->Active(); }
};

TEST_F(Fusion, ThreePiecesBecomeABetterOneByTheButtons) {
  // Two pieces of other kinds are owned first; otherwise the check that armour leads the list
  // would hold by mere order of arrival.
  Own(1010301), Own(1050201);
  EquipRef main = Own(kArmour, kLevel), second = Own(kArmour, 3), third = Own(kArmour);
  // Gold and price are taken before the tap, because the price is asked of main, and main is
  // another piece afterwards.
  int64_t gold = LocalSave::GetGold(), price = LocalSave::FusePrice(*main)[0].count;
  LocalSave::Drops back;
  // Only the second piece is a material above level 1, so its return alone enters the sum; main
  // keeps its own level.
  second->CombineReturn(back);
  WindowUI::ShowWindow(WindowID_Strengthen);
  play.Frames(30);
  ASSERT_TRUE(play.Tap("Way2/ButtonCtrl_Go"));
  play.Frames(60);
  for (size_t i = 0; i < 3; ++i) EXPECT_EQ(Cells()[i]->Piece()->EquipID, kArmour) << "what can be fused comes first";
  for (const EquipRef& piece : {main, second, third}) {
    // Checked with none, one and two pieces landed: the row must not count as complete before the
    // third.
    EXPECT_FALSE(Ready());
    ASSERT_TRUE(Touch(piece));
    EXPECT_TRUE(Touch(piece)) << "a second tap in its flight means the same";
    EXPECT_FALSE(Ready()) << "it has not landed";
    play.Frames(30);
  }
  ASSERT_TRUE(Ready());
  play.Frames(30);
  ASSERT_TRUE(play.Tap("Bar/Button_Combine"));
  // Two frames are far less than the show takes, so what follows proves that the save changes at
  // once and not at the end of the animation.
  play.Frames(2);
  // The chosen piece is raised in place: the same reference goes from 1020202 to 1020203 and stays
  // at level 5, while the other two leave the save.
  EXPECT_EQ(main->EquipID, kArmour + 1);
  EXPECT_EQ(main->Level, kLevel);
  EXPECT_EQ(Count(kArmour), 0);
  EXPECT_EQ(LocalSave::GetGold(), gold - price + back[0].count);

  ASSERT_TRUE(Open(WindowID_EquipCombineUp));
  EXPECT_FALSE(Ready());
  int shown = 0;
  ASSERT_TRUE(play.Until(600, [] { return Open(WindowID_RewardSimple); }));
  // Active() adds 0 or 1, so this counts the lines that are showing.
  for (auto* line : Scene::Get().FindComponents<EquipCombineAttCtrl>()) shown += line->Active();
  EXPECT_EQ(shown, 5) << "the highest level, three attributes, a new property";
  WindowUI::CloseWindow(WindowID_RewardSimple);
  play.Frames(30);
  EXPECT_TRUE(play.Tap("mCloseCtrl/child/Button_Close"));
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_EquipCombineUp));
  EXPECT_TRUE(Open(WindowID_EquipCombine));
  EXPECT_EQ(LocalSave::GetGold(), gold - price + back[0].count) << "once";
}

TEST_F(Fusion, AWornMaterialHandsItsSlotOn) {
  constexpr int kRing = 1050202, kLeft = 2, kRight = 3;
  EquipRef main = Own(kRing, kLevel), worn = Own(kRing);
  // The third ring is worn nowhere. The quick button has to take the level 5 ring as the one to be
  // raised, or the checks on main would fail.
  Own(kRing);
  LocalSave::EquipWear(*main, kLeft);
  LocalSave::EquipWear(*worn, kRight);
  Show();
  ASSERT_TRUE(play.Tap("Button_QuickCombine"));
  play.Frames(90);
  ASSERT_TRUE(play.Tap("Bar/Button_Combine"));
  EXPECT_EQ(main->EquipID, kRing + 1);
  // Main was worn in slot 2 and the material in slot 3. The result moves to 3, and 2 is left open.
  EXPECT_EQ(main->WearIndex, kRight);
  // The ring asked about is only made for the question and never added to the save.
  EXPECT_TRUE(LocalSave::Equip_GetIsEmpty(LocalSave::GetNewEquipByID(1050101, 1))) << "its own slot is free";
  play.Frames(60);
  EXPECT_TRUE(play.Tap("EquipCombineUpUIPanel/offset/Button_Skip"));
  play.Frames(30);
  EXPECT_TRUE(play.Tap("mCloseCtrl/child/Button_Close")) << "a touch skips to the end; nothing comes back";
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_EquipCombineUp));
}

TEST_F(Fusion, WhateverComesBetweenLeavesNothingHalfDone) {
  EquipRef first = Own(kArmour), other = Own(1050201);
  Own(kArmour), Own(kArmour);
  int64_t gold = LocalSave::GetGold();
  // Eight rounds, at 0, 7, 14 and so on to 49 frames, so that the interruption meets the pieces at
  // different points of their way.
  for (int frames = 0; frames < 50; frames += 7) {
    SCOPED_TRACE(frames);
    EquipCombineUICtrl& window = Show();
    ASSERT_TRUE(play.Tap("Button_QuickCombine"));
    play.Frames(frames);
    // The game is sent away and brought back, each for two frames, before the window is closed on
    // the unfinished row.
    for (bool away : {true, false}) {
      Device::Get().SetPaused(away);
      play.Frames(2);
    }
    WindowUI::CloseWindow(WindowID_EquipCombine);
    play.Frames(30);
    Show();
    EXPECT_FALSE(Ready());
    // The reference dates from before the closing, so this relies on the window object outliving
    // it. A piece still active here would be a leftover of the broken flight.
    for (auto* flying : window.mMaskparent->GetAllBelow<EquipOneCtrl>()) EXPECT_FALSE(flying->GetObject().Active());
    EXPECT_TRUE(Touch(first));
    play.Frames(frames);
    EXPECT_TRUE(Touch(other)) << "does not fit, and says so";
    EXPECT_TRUE(play.Tap("Button_QuickCombine")) << "begins anew";
    play.Frames(80);
    EXPECT_TRUE(Ready());
    EXPECT_TRUE(Touch(first)) << "gives all back";
    play.Frames(30);
    EXPECT_FALSE(Ready());
    WindowUI::CloseWindow(WindowID_EquipCombine);
    play.Frames(30);
  }
  // Checked after all rounds, so a piece or coin lost in a single one would still show.
  EXPECT_EQ(Count(kArmour), 3);
  EXPECT_EQ(LocalSave::GetGold(), gold);
}

TEST_F(Fusion, GoesOnWithTheGoldThatWasMissing) {
  for (int i = 0; i < 3; ++i) Own(kArmour);
  // Replaces the million from the fixture with less than the price, so the tap on the fuse button
  // leads to the purchase instead.
  LocalSave::UserInfo_SetGold(100);
  LocalSave::UserInfo_SetDiamond(100'000);
  Show();
  ASSERT_TRUE(play.Tap("Button_QuickCombine"));
  play.Frames(90);
  ASSERT_TRUE(play.Tap("Bar/Button_Combine"));
  play.Frames(60);
  EXPECT_EQ(Count(kArmour), 3);
  ASSERT_TRUE(play.Tap("GoldBuyUIPanel/offset/Panel/Button_Buy"));
  // The fuse button is not tapped again: buying the gold has to carry on the fusion that was
  // waiting for it.
  EXPECT_TRUE(play.Until(120, [] { return Count(kArmour + 1) == 1; }));
  EXPECT_TRUE(play.Until(600, [] { return Scene::Get().Find("mCloseCtrl/child")->Active(); }));
  EXPECT_FALSE(Open(WindowID_GoldBuy));
  // The purchase covers just what was missing: the 100 and the bought gold together make up the
  // price.
  EXPECT_EQ(LocalSave::GetGold(), 0);
  EXPECT_TRUE(play.Tap("mCloseCtrl/child/Button_Close"));
}

// It once fused whatever lay in the row by then, and the next fusion was free.
TEST_F(Fusion, ALateVideoFindsItsRowOrChangesNothing) {
  // Keeps the video open until End is called, which gives the test time to change the row
  // meanwhile.
  SlowVideo video;
  auto seen = [&] {
    ASSERT_TRUE(video.Plays());
    video.End(true);
    play.Frames(5);
  };
  for (int i = 0; i < 4; ++i) Own(kArmour, i + 1);
  int64_t gold = LocalSave::GetGold();
  int videos = Videos();
  ASSERT_GT(videos, 0);
  Show();
  // An ASSERT inside a lambda leaves only the lambda; the test itself runs on after it.
  auto watch = [&] {
    play.Tap("Button_QuickCombine");
    play.Frames(90);
    ASSERT_TRUE(Ready());
    EXPECT_TRUE(play.Tap("Button_AdComine"));
  };
  watch();
  // Touching a chosen piece breaks up the row while its video still runs. The reward then finds no
  // row, so four pieces remain and no video is used up.
  EXPECT_TRUE(Touch(Cells()[0]->Piece()));
  seen();
  EXPECT_EQ(Count(kArmour), 4);
  EXPECT_EQ(Videos(), videos);
  play.Frames(200);

  // The same again with the row left alone: now one better piece appears and exactly one video is
  // counted.
  watch();
  seen();
  EXPECT_EQ(Count(kArmour + 1), 1);
  EXPECT_GE(LocalSave::GetGold(), gold) << "free, and levels come back";
  EXPECT_EQ(Videos(), videos - 1);
}

TEST_F(Fusion, ALateVideoLeavesTheNextRowAlone) {
  constexpr int kRing = 1050202;
  SlowVideo video;
  std::vector<EquipRef> first, next;
  for (int i = 0; i < 3; ++i) first.push_back(Own(kArmour)), next.push_back(Own(kRing));
  Show();
  auto choose = [&](const std::vector<EquipRef>& row) {
    for (auto& piece : row) {
      EXPECT_TRUE(Touch(piece));
      play.Frames(30);
    }
    ASSERT_TRUE(Ready());
    play.Frames(30);
  };
  const int videos = Videos();
  choose(first);
  EXPECT_TRUE(play.Tap("Button_AdComine"));
  ASSERT_TRUE(video.Plays());
  // The first row is given back and another one chosen, all before the video ends. A complete row
  // lies there again, but not the one the video was started for.
  EXPECT_TRUE(Touch(first[0]));
  play.Frames(30);
  choose(next);
  video.End(true);
  play.Frames(5);
  EXPECT_EQ(Count(kArmour), 3);
  EXPECT_EQ(Count(kRing), 3);
  EXPECT_EQ(Videos(), videos);
  // The second row must still lie there complete, not merely unfused.
  EXPECT_TRUE(Ready());
}

// Two fingers at once, strokes, pauses of any length, videos that are left or seen.
TEST_F(Fusion, NothingIsLostOrPaidTwiceHoweverItIsPressed) {
  // A fixed seed repeats the same presses in every run, so a failure can be played again.
  Generator chance(3);
  auto worth = [] {  // in pieces of the lowest quality
    int sum = 0;
    // Three equal pieces weigh as much as the one they become: three of quality 2 are 3 * 3 = 9,
    // and one of quality 3 is 3 * 3 = 9. The sum therefore stays the same through any correct
    // fusion.
    for (auto& one : LocalSave::GetHaveEquips(true)) sum += int(std::pow(3, one->Quality() - 1));
    return sum;
  };
  // The upper bound of Int is left out, as its use as an index below shows. That gives 4 * 2 = 8
  // different ids for 40 pieces, so some id is sure to come up at least three times.
  for (int i = 0; i < 40; ++i) Own(1010101 + 100 * chance.Int(0, 4) + chance.Int(0, 2));
  const int before = worth();
  int64_t gold = LocalSave::GetGold();
  size_t pieces = LocalSave::GetHaveEquips(true).size();
  Input& input = Input::Get();
  for (int i = 0; i < 3000; ++i) {
    if (!Open(WindowID_EquipCombine)) WindowUI::ShowWindow(WindowID_EquipCombine);
    std::vector<Vec2> places;
    // Takes the active buttons of the whole scene, so other windows that open on the way are
    // pressed too.
    for (auto* button : Scene::Get().FindComponents<ButtonCtrl>()) {
      if (button->Active()) places.push_back(button->GetObject().GetRect()->WorldRect().Centre());
    }
    auto any = [&] { return places[size_t(chance.Int(0, int(places.size())))]; };
    Vec2 at = any(), other = any();
    input.TouchDown(0, at);
    input.TouchDown(1, other);
    play.Frames(chance.Int(1, 4));
    input.TouchUp(0, at);
    input.TouchUp(1, other);
    play.Frames(chance.Int(1, 12));
    if (AdFilm* film = AdFilm::Shown()) {
      // An even chance between a video seen to its end and one that is closed early.
      chance.Int(0, 2) ? film->Film->onEnd() : film->Close->onClick();
    }
    ASSERT_EQ(worth(), before);
    // Compared with the step before and not with the start, so gold that comes back after being
    // spent is noticed too.
    ASSERT_LE(LocalSave::GetGold(), gold);
    gold = LocalSave::GetGold();
  }
  // Without this the test would also pass if no press had ever led to a fusion.
  EXPECT_LT(LocalSave::GetHaveEquips(true).size(), pieces) << "some have fused";
}

}  // namespace
