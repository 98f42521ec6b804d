#include "ui/power_update.h"

#include "core/screen_doors.h"
#include "engine/scene.h"
#include "tests/harness/game.h"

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

}  // namespace
