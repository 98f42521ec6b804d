#include "engine/files.h"

#include "engine/log.h"
#include "engine/settings.h"
#include "tests/harness/killed.h"

namespace engine {
namespace {

using test::RunAndKill;

TEST(Files, AKilledWriterLeavesTheOldFileOrTheNewOne) {
  Files files("");
  std::string path = files.Path("save");
  constexpr size_t size = 300'000;
  ASSERT_FALSE(ReplaceFile(path, std::string(size, 'a')));
  for (int round = 0; round < 60; ++round) {
    RunAndKill(round * 150, [&] {
      for (char letter = 'b';; letter = letter == 'z' ? 'a' : char(letter + 1)) {
        if (ReplaceFile(path, std::string(size, letter))) return;
      }
    });
    std::string bytes;
    ASSERT_FALSE(ReadFile(path, bytes));
    ASSERT_EQ(bytes, std::string(size, bytes[0])) << "round " << round;
  }
}

TEST(Files, ErrorsAreAnswered) {
  Files files("");
  std::string bytes = "old";
  EXPECT_EQ(ReadFile(files.Path("none"), bytes), std::errc::no_such_file_or_directory);
  EXPECT_EQ(bytes, "");
  EXPECT_EQ(ReplaceFile(files.Path("none/save"), "x"), std::errc::no_such_file_or_directory);
  EXPECT_EQ(ReadFile(files.Path("."), bytes), std::errc::is_a_directory);
  ASSERT_FALSE(WriteFile(files.Path("größe"), "12345"));
  EXPECT_EQ(ReadFile(files.Path("größe"), bytes, 4), std::errc::file_too_large);
  EXPECT_FALSE(DeleteFile(files.Path("none")));

  ASSERT_FALSE(AppendFile(files.Path("größe"), "67"));
  ASSERT_FALSE(LinkFile(files.Path("größe"), files.Path("twin")));
  ASSERT_FALSE(LinkFile(files.Path("größe"), files.Path("twin"))) << "over what is there";
  ASSERT_FALSE(ReplaceFile(files.Path("größe"), "new"));
  ASSERT_FALSE(ReadFile(files.Path("twin"), bytes));
  EXPECT_EQ(bytes, "1234567") << "a second name keeps what was";
  std::vector<std::string> names;
  ASSERT_FALSE(ListFiles(files.Path(""), names));
  EXPECT_EQ(names, (std::vector<std::string>{"größe", "twin"}));
}

TEST(Settings, KeepKindsAndExactTexts) {
  Files files("");
  std::string odd = " \n\t<&\"'> 金 \r";
  {
    Settings settings(files.Path("settings"));
    settings.SetInt(odd, -2147483647 - 1);
    settings.SetFloat("f", 0.1f);
    settings.SetText(" ", odd);
    settings.SetText("empty", "");
    settings.SetText("gone", "x");
    settings.Delete("gone");
  }
  Settings settings(files.Path("settings"));
  EXPECT_EQ(settings.GetInt(odd), -2147483647 - 1);
  EXPECT_EQ(settings.GetFloat("f"), 0.1f);
  EXPECT_EQ(settings.GetText(" "), odd);
  EXPECT_TRUE(settings.Has("empty"));
  EXPECT_FALSE(settings.Has("gone"));
  EXPECT_EQ(settings.GetInt("f", 5), 5) << "another kind reads as the default";
}

TEST(Files, OnePlaysInAFolder) {
  Files files("");
  auto first = std::make_unique<FolderLock>(files.Folder());
  EXPECT_FALSE(first->Taken());
  EXPECT_TRUE(FolderLock(files.Folder()).Taken());
  first.reset();
  EXPECT_FALSE(FolderLock(files.Folder()).Taken());
}

TEST(Settings, SurviveAKilledProcessAfterFlush) {
  Files files("");
  std::string path = files.Path("settings");
  int known = 0;
  for (int round = 0; round < 30 || (known == 0 && round < 300); ++round) {  // a busy machine takes more
    std::string told = RunAndKill(1000 + round * 200, [&](test::Tell tell) {
      Settings settings(path);
      for (int value = known + 1;; ++value) {
        settings.SetInt("one", value);
        settings.SetText("other", std::to_string(value));
        if (settings.Flush()) return;
        tell(std::to_string(value) + "\n");
      }
    });
    if (size_t end = told.rfind('\n'); end != std::string::npos) {
      size_t begin = told.rfind('\n', end - 1);
      known = std::stoi(told.substr(begin == std::string::npos ? 0 : begin + 1));
    }
    Settings settings(path);
    ASSERT_GE(settings.GetInt("one"), known);
    ASSERT_EQ(settings.GetText("other", "0"), std::to_string(settings.GetInt("one")));
    known = settings.GetInt("one");
  }
  EXPECT_GT(known, 0);
}

TEST(Settings, AreWrittenByThemselvesSoonAfterAChange) {
  Files files("");
  Settings settings(files.Path("settings"));
  settings.SetInt("a", 1);
  settings.Step(10);
  for (int i = 0; i < 500 && !FileExists(files.Path("settings")); ++i) usleep(10'000);
  settings.SetInt("a", 2);
  settings.Step(10.1);  // too soon for another write
  EXPECT_TRUE(Settings(files.Path("settings")).Has("a"));
}

TEST(Settings, ADamagedFileIsSetAsideAndReported) {
  for (std::string bytes : {"", "<settings><entry name='a' type=", "\xff\x01garbage", "<a><b></a>"}) {
    Files files("");
    std::string path = files.Path("settings");
    ASSERT_FALSE(WriteFile(path, bytes));
    int reports = 0;
    int listener = AddLogListener([&](auto, auto, LogKind kind, bool) { reports += kind == LogKind::Error; });
    Settings settings(path);
    RemoveLogListener(listener);
    EXPECT_EQ(reports, 1) << bytes;
    EXPECT_EQ(settings.GetInt("a", 3), 3);
    std::string aside;
    EXPECT_FALSE(ReadFile(path + ".broken", aside));
    EXPECT_EQ(aside, bytes);
  }
}

}  // namespace
}  // namespace engine
