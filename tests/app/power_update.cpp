/*
 * Checks the banner that tells of a change in power: in front it counts to the new value and
 * removes itself, behind a window it waits and takes in the changes that follow, until the window
 * has closed.
 */
#include "ui/power_update.h"

#include "core/screen_doors.h"
#include "engine/scene.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

namespace {

struct PowerTest : GameTest {};

TEST_F(PowerTest, ABannerCountsToTheNewPowerAndGoes) {
  play.Frames(2);
  core::Ask<core::Screens>().ShowPowerUpdate(2400, 2150);
  auto* banner = engine::Scene::Get().FindComponent<PowerUpdateCtrl>();
  ASSERT_TRUE(banner);
  EXPECT_EQ(banner->Text_Change->GetText(), "-250");
  play.Frames(40);
  play.Frames(30);
  EXPECT_TRUE(banner->Text_Value->GetText().ends_with(" 2150")) << banner->Text_Value->GetText();
  play.Frames(30);
  EXPECT_FALSE(engine::Scene::Get().FindComponent<PowerUpdateCtrl>());
}

// Ten levels of a piece were ten banners on top of each other, behind the window that sells them.
TEST_F(PowerTest, WhatComesBehindAWindowIsToldTogether) {
  play.Frames(2);
  WindowUI::ShowWindow(WindowID_EquipInfo);
  // Three changes of 50, each beginning where the last one ended, 2400 to 2550: one banner has to
  // show them as +150.
  for (int power : {2400, 2450, 2500}) core::Ask<core::Screens>().ShowPowerUpdate(power, power + 50);
  play.Frames(90);
  auto banners = engine::Scene::Get().FindComponents<PowerUpdateCtrl>();
  ASSERT_EQ(banners.size(), 1u);
  EXPECT_EQ(banners[0]->Text_Change->GetText(), "+150");
  EXPECT_FALSE(banners[0]->Comes());
  WindowUI::CloseWindow(WindowID_EquipInfo);
  play.Frames(2);
  EXPECT_TRUE(banners[0]->Comes());
}

}  // namespace
