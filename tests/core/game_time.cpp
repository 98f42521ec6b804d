/*
 * Checks the time functions against a clock whose device time and running time are set by hand. It
 * follows the server's time through logins and restarts, then ages, dates, durations and the
 * once-a-day check. Settings live in a temporary file that is removed before and after each test,
 * so what one start saves reaches the next start only within the same test.
 */
#include "core/game_time.h"

#include <filesystem>

#include "core/time_manager.h"
#include "engine/clock.h"
#include "engine/settings.h"

namespace Vyx::Util::Utils {
namespace {

constexpr int64_t kUnixEpochTicks = 621355968000000000, kSecond = 10'000'000;

struct GameTime : testing::Test {
  GameTime() : path((std::filesystem::temp_directory_path() / "tolvane_game_time.xml").string()) {
    std::filesystem::remove(path);
    settings.emplace(path);
    clock.realTime = [this] { return real; };
    clock.utcTicks = [this] { return kUnixEpochTicks + device * kSecond; };
    clock.localOffsetTicks = [](int64_t) { return 3600 * kSecond; };
  }
  ~GameTime() {
    // The settings go first, so that nothing they write while ending can bring the file back after
    // its removal.
    settings.reset();
    std::filesystem::remove(path);
  }
  std::string path;
  engine::Clock clock;
  std::optional<engine::Settings> settings;
  double real = 0;
  int64_t device = 1'000'000'000;
};

TEST_F(GameTime, FollowsTheServerOverLoginsAndStarts) {
  // Stamps once jumped by the time zone at the first login, which held up boxes and keys.
  EXPECT_EQ(GetLocalTime(), device + 3600);
  EXPECT_EQ(GetTimeStamp(), device);
  {
    core::ServerClock server;
    real = 100;
    device += 100;
    server.SetNetTime(device + 50);
    EXPECT_EQ(GetTimeStamp(), device + 50);
    EXPECT_EQ(StartUpTime(), device + 50);
    // 10.6 s after the login, with the server 50 s ahead, 60.6 s are to be added: one function
    // gives 61, the other 60.
    real = 110.6;
    EXPECT_EQ(GetTimeStamp(), device + 61);
    EXPECT_EQ(CurrentTime(), device + 60) << "the time before the login counts once";
  }
  // Stands for a new start without a login, so the 50 s lead can only come from what the previous
  // clock saved.
  core::ServerClock nextStart;
  EXPECT_EQ(GetTimeStamp(), device + 50);
  EXPECT_EQ(CurrentTime(), device + 50);
}

TEST_F(GameTime, OneLoginWithAWrongClockTurnsNoOtherStartWrong) {
  // The device is a billion seconds slow, then 400 days fast. A difference that large must not be
  // carried into the next start, which goes by the device instead.
  for (int64_t wrong : {-1'000'000'000, 86400 * 400}) {
    { core::ServerClock().SetNetTime(device - wrong); }
    core::ServerClock nextStart;
    EXPECT_EQ(GetTimeStamp(), device);
  }
}

TEST_F(GameTime, TellsHowLongAgo) {
  constexpr int64_t kDay = 86400;
  std::pair<int64_t, const char*> cases[] = {{400 * kDay, "几年前 1"}, {45 * kDay, "几月前 1"}, {kDay, "几天前 1"},
                                             {90 * 60, "几小时前 1"},  {60, "几分钟前 1"},      {30, "几秒前 30"},
                                             {-500, "几秒前 0"}};
  for (auto& [age, text] : cases) EXPECT_EQ(GetTimeGo(double(device - age)), text);
  // An absurdly large stamp lies in the future like the -500 above and must also end as 0 seconds,
  // without overflowing.
  EXPECT_EQ(GetTimeGo(1e300), "几秒前 0");
}

TEST_F(GameTime, DatesAndDurations) {
  EXPECT_EQ(GetSecond3String(3725), "01:02:05");
  EXPECT_EQ(GetSecond3String(360000), "100:00:00");
  EXPECT_EQ(GetSecond2String(3700), "61:40");
  EXPECT_EQ(NormalizeTimpstamp0(1'000'000'000), "2001-09-09");
  EXPECT_EQ(ConvertDateTimeInt(GetCurrentDataTime()), double(device));
  // The true asks for milliseconds: 12345.6 has to be rounded to 12346, not cut.
  EXPECT_EQ(DateTimeToUnixTimestamp(ConvertIntDateTime(12.3456), true), 12346);
}

TEST_F(GameTime, ADayIsNewOnce) {
  EXPECT_TRUE(TimeManager::CheckIsNewDay("dailyTask"));
  EXPECT_FALSE(TimeManager::CheckIsNewDay("dailyTask"));
  EXPECT_TRUE(TimeManager::CheckIsNewDay("other"));
  device += 86400;
  EXPECT_TRUE(TimeManager::CheckIsNewDay("dailyTask"));

  int tenth = 10;  // of September, as older saves keep it
  EXPECT_FALSE(TimeManager::CheckIsNewDay(tenth));
  // Thirty days after 10 September is 10 October, so the day number is the same and comparing it
  // alone would miss the change.
  device += 30 * 86400;
  EXPECT_TRUE(TimeManager::CheckIsNewDay(tenth)) << "a month later";
}

}  // namespace
}  // namespace Vyx::Util::Utils
