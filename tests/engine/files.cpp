/*
 * Checks that file replacement, folder locks and settings keep their promises when a process is
 * killed, a file is damaged or a disk stalls. The tests with a killed process hand an endless loop
 * to RunAndKill and then read back, in this process, what the loop left on disk. The number passed
 * there grows with the round, so that the kills do not all land at the same point of a write.
 * Calls that answer with an error are tested as false for success.
 */
#include "engine/files.h"

#include <sys/stat.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <thread>

#include "engine/log.h"
#include "engine/settings.h"
#include "tests/harness/killed.h"

namespace engine {
namespace {

using test::RunAndKill;

// Every version is one letter repeated 300,000 times, so a cut-off file or a mix of two versions
// cannot equal a string built from its own first byte.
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

// Of games killed while heroes were raised, every third had paid the stones and not got the level.
TEST(Files, FilesThatBelongTogetherAreAllNewOrAllOld) {
  Files files("");
  const std::vector<std::string> names = {"equipment", "player", "run"};
  auto put = [&](char letter) {
    std::vector<NewFile> all;
    // The files differ in size, 20,000, 40,000 and 80,000 bytes, and one call writes the same
    // letter into all three.
    for (size_t i = 0; i < names.size(); ++i) all.push_back({names[i], std::string(20'000 << i, letter)});
    return ReplaceFiles(files.Folder(), all);
  };
  ASSERT_FALSE(put('a'));
  std::set<char> seen;
  // Goes on past 60 rounds until three different letters were seen, for without a finished
  // replacement the comparison below would prove nothing.
  for (int round = 0; round < 60 || (seen.size() < 3 && round < 600); ++round) {  // a busy machine takes more
    RunAndKill(500 + round * 500, [&] {
      for (char letter = 'b'; !put(letter); letter = letter == 'z' ? 'a' : char(letter + 1)) {
      }
    });
    // A kill can leave a set half replaced, so this has to run before the files are read and
    // compared.
    ASSERT_FALSE(FinishReplacing(files.Folder()));
    std::string bytes[3];
    for (size_t i = 0; i < names.size(); ++i) ASSERT_FALSE(ReadFile(files.Path(names[i]), bytes[i]));
    seen.insert(bytes[0][0]);
    for (size_t i = 0; i < names.size(); ++i) {
      ASSERT_EQ(bytes[i], std::string(20'000 << i, bytes[0][0])) << "round " << round << ", " << names[i];
    }
  }
  EXPECT_GE(seen.size(), 3u);
}

TEST(Files, OneThatHasNoPlaceHoldsUpNoOther) {
  Files files("");
  // A folder that is not empty now stands where the file "a" should go, so replacing "a" fails
  // each time while "b" still gets its value.
  ASSERT_FALSE(MakeFolders(files.Path("a/in the way")));
  std::string bytes;
  for (std::string value : {"1", "2"}) {
    EXPECT_TRUE(ReplaceFiles(files.Folder(), {{"a", value}, {"b", value}}));
    ASSERT_FALSE(ReadFile(files.Path("b"), bytes));
    EXPECT_EQ(bytes, value);
  }
  std::filesystem::remove_all(files.Path("a"));
  ASSERT_FALSE(ReplaceFiles(files.Folder(), {{"b", "3"}}));
  ASSERT_FALSE(ReadFile(files.Path("b"), bytes));
  EXPECT_EQ(bytes, "3");
}

TEST(Files, ErrorsAreAnswered) {
  Files files("");
  std::string bytes = "old";
  // A failed read also empties the string, so the caller cannot take old bytes for the file's.
  EXPECT_EQ(ReadFile(files.Path("none"), bytes), std::errc::no_such_file_or_directory);
  EXPECT_EQ(bytes, "");
  EXPECT_EQ(ReplaceFile(files.Path("none/save"), "x"), std::errc::no_such_file_or_directory);
  EXPECT_EQ(ReadFile(files.Path("."), bytes), std::errc::is_a_directory);
  ASSERT_FALSE(WriteFile(files.Path("größe"), "12345"));
  EXPECT_EQ(ReadFile(files.Path("größe"), bytes, 4), std::errc::file_too_large);
  EXPECT_FALSE(DeleteFile(files.Path("none")));

  ASSERT_FALSE(LinkFile(files.Path("größe"), files.Path("twin")));
  ASSERT_FALSE(LinkFile(files.Path("größe"), files.Path("twin"))) << "over what is there";
  ASSERT_FALSE(ReplaceFile(files.Path("größe"), "new"));
  ASSERT_FALSE(ReadFile(files.Path("twin"), bytes));
  EXPECT_EQ(bytes, "12345") << "a second name keeps what was";
  std::vector<std::string> names;
  ASSERT_FALSE(ListFiles(files.Path(""), names));
  // Also shows that neither the replacement nor the failed calls left any other file behind.
  EXPECT_EQ(names, (std::vector<std::string>{"größe", "twin"}));
}

TEST(Settings, KeepKindsAndExactTexts) {
  Files files("");
  // White space, markup characters and a carriage return are what an XML reader would change if
  // they were written unescaped.
  std::string odd = " \n\t<&\"'> 金 \r";
  {
    // The block ends this object before the file is read again, so the values have to reach the
    // disk without a call to Flush.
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

TEST(Files, OnePlaysInAFolderThatIsItsOwn) {
  Files files("");
  // Opened up on purpose, so that the 0700 below can only come from the lock.
  chmod(files.Folder().c_str(), 0755);
  auto first = std::make_unique<FolderLock>(files.Folder());
  EXPECT_FALSE(first->Taken());
  EXPECT_TRUE(FolderLock(files.Folder()).Taken());
  struct stat folder {};
  ASSERT_EQ(stat(files.Folder().c_str(), &folder), 0);
  EXPECT_EQ(folder.st_mode & 0777, 0700u) << "everybody could read the settings";
  std::thread dying([&] {  // of twelve games that were started right after a kill, three refused
    usleep(200'000);
    first.reset();
  });
  // The lock is still held when this one is asked for, so it has to wait for the release instead
  // of refusing at once.
  EXPECT_FALSE(FolderLock(files.Folder()).Taken());
  dying.join();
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
    // Only whole lines count, as the kill may cut the last one: "12\n13\n1" gives 13.
    if (size_t end = told.rfind('\n'); end != std::string::npos) {
      size_t begin = told.rfind('\n', end - 1);
      known = std::stoi(told.substr(begin == std::string::npos ? 0 : begin + 1));
    }
    Settings settings(path);
    // The value may be higher than the last one told, because the kill can fall between Flush and
    // tell.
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

// Counts the errors logged while it lives. The listener keeps this object's address, so the
// destructor must remove it and the object must not be copied or moved.
struct ErrorCount {
  int errors = 0;
  int listener = AddLogListener([this](auto, auto, LogKind kind, bool) { errors += kind == LogKind::Error; });
  ~ErrorCount() { RemoveLogListener(listener); }
};

TEST(Settings, ADamagedFileIsSetAsideAndReportedAndItsBackupTakesItsPlace) {
  for (std::string bytes : {"", "<settings><entry name='a' type=", "\xff\x01garbage", "<a><b></a>"}) {
    Files files("");
    std::string path = files.Path("settings");
    ASSERT_FALSE(WriteFile(path, bytes));
    ErrorCount told;
    {
      Settings settings(path);
      EXPECT_EQ(told.errors, 1) << bytes;
      EXPECT_EQ(settings.GetInt("a", 3), 3);
      std::string aside;
      EXPECT_FALSE(ReadFile(path + ".broken", aside));
      EXPECT_EQ(aside, bytes);
      // Two flushes leave 5 in the file and 4 in its backup, which is why 4 is expected once the
      // file is damaged again.
      for (int value : {4, 5}) {
        settings.SetInt("a", value);
        ASSERT_FALSE(settings.Flush());
      }
    }
    ASSERT_FALSE(WriteFile(path, bytes));
    EXPECT_EQ(Settings(path).GetInt("a", 3), 4);
    EXPECT_EQ(told.errors, 2);
  }
}

// They were replaced, and used gift codes worked again.
TEST(Settings, WhatCannotBeReadForAMomentIsLeftAlone) {
  Files files("");
  std::string path = files.Path("settings");
  // A link to itself exists but cannot be opened, which is neither a missing nor a damaged file.
  std::filesystem::create_symlink(path, path);
  ErrorCount told;
  {
    Settings settings(path);
    settings.SetInt("a", 1);
    settings.Step(10);
    EXPECT_TRUE(settings.Flush());
    EXPECT_EQ(settings.GetInt("a"), 1);
  }
  // A replacement would have put a plain file where the link was.
  EXPECT_TRUE(std::filesystem::is_symlink(path));
  EXPECT_EQ(told.errors, 1);
}

TEST(Settings, ADiskThatDoesNotAnswerHoldsNobody) {
  Files files("");
  std::string path = files.Path("settings"), pipe = path + ".new";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);  // whoever writes there waits for a reader
  auto settings = std::make_unique<Settings>(path);
  settings->SetInt("a", 1);
  settings->Step(10);
  settings->SetInt("a", 2);
  EXPECT_EQ(settings->Flush(std::chrono::milliseconds(20)), std::errc::timed_out);
  // Has to return although the write is still stuck in the pipe.
  settings.reset();
  std::stringstream written;  // the disk answers again, and nobody is there any more
  // Opening the reading end frees the waiting writer, and the copy ends when the writer closes the
  // pipe.
  written << std::ifstream(pipe).rdbuf();
  EXPECT_NE(written.str().find("entry"), std::string::npos);
}

}  // namespace
}  // namespace engine
