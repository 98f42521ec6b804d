/*
 * Checks that the log makes a key for the rooms of its chapters and cools a shop offer down frame
 * by frame, and that a stored preference reaches the settings when it is flushed, not when it is
 * set.
 */
#include "save/add_log.h"

#include "core/player_prefs_mgr.h"
#include "engine/engine.h"
#include "engine/settings.h"

namespace {

TEST(AddLog, KnowsTheRoomsReachedAndCoolsTheFreeShopDown) {
  engine::Engine engine{{}};
  engine::Settings::Get().SetInt("2_1", 1);
  engine::Object& object = engine::Object::Make("AddLog");
  object.SetActive(false);
  AddLog& log = object.Add<AddLog>();
  // The object sleeps until the counts are in place. They are the last room numbers, counted from
  // 0: 2 gives 1_0 to 1_2, but no 1_3.
  log.levelCount = {2, 3};
  object.SetActive(true);
  engine.Frame();
  ASSERT_EQ(AddLog::Instance(), &log);
  for (auto key : {"1_0", "1_2", "2_3"}) EXPECT_TRUE(engine::Settings::Get().Has(key)) << key;
  EXPECT_FALSE(engine::Settings::Get().Has("1_3"));
  EXPECT_TRUE(log.checkValueISUse("2_1"));
  EXPECT_FALSE(log.checkValueISUse("2_2"));
  log.modfyKey("2_2", 1);
  EXPECT_TRUE(log.checkValueISUse("2_2"));
  EXPECT_EQ(engine::Settings::Get().GetInt("2_2"), 1);

  EXPECT_EQ(log.FreeShopRed(), 3);
  log.AdKeytime = 3;
  log.keyAdBtnColled = false;
  // Three seconds of cooling end between frame 175 and frame 185.
  for (int i = 0; i < 175; ++i) engine.Frame();
  EXPECT_EQ(log.FreeShopRed(), 2);
  for (int i = 0; i < 10; ++i) engine.Frame();
  EXPECT_EQ(log.FreeShopRed(), 3);
}

TEST(PlayerPrefsMgr, KeepsInMemoryUntilFlushed) {
  engine::Engine engine{{}};
  PlayerPrefsMgr::Instance().gametime.value = 5;
  EXPECT_FALSE(PlayerPrefsEncrypt::HasKey("PlayerPrefsMgr_gametime"));
  PlayerPrefsMgr::Instance().gametime.flush();
  EXPECT_EQ(PlayerPrefsEncrypt::GetInt("PlayerPrefsMgr_gametime"), 5);
}

}  // namespace
