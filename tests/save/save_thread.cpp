/*
 * Checks when changed data reaches the disk, with simulated time but a real writing thread and
 * real files. A change goes into `stores` and is announced with DoThreadSave; a later run of the
 * queue has the thread copy the value through its callback, and the copy is written in the
 * background. `copied` tells how often that happened, and OnDisk reads the result back from the
 * file. Failures are judged by Flush, the caught reports and GetTrouble.
 */
#include "save/save_thread.h"

#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "core/error_reports.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/settings.h"

namespace LocalSave {
namespace {

struct Store {
  int value = 0;
  template <class C>
  void Columns(C& c) {
    c("value", value);
  }
};

// Members are destroyed from the last to the first, so `thread` goes before the stores, the queue
// and the clock that it works with. It and `utils` are optional so that a test can end them
// earlier, in an order of its own.
struct SaveThreadTest : testing::Test {
  using Kind = EThreadWriteType;
  static constexpr Kind kAll[] = {Kind::eBattle, Kind::eEquip, Kind::eNet, Kind::eLocal};

  engine::Files files{""};
  engine::Settings settings{files.Path("settings.xml")};
  engine::Clock clock;
  engine::MainQueue queue;
  core::CaughtReports reports;
  std::optional<FileUtils> utils{std::in_place};
  double now = 0;
  Store stores[4];
  std::vector<Kind> copied;
  std::optional<SaveThread> thread{std::in_place};

  SaveThreadTest() {
    clock.realTime = [this] { return now; };
    for (Kind kind : kAll) {
      // The kind's number names the file and is also the index into `stores`, so the kinds used
      // here must lie between 0 and 3.
      thread->SetFile(kind, {[kind] { return "file" + std::to_string(int(kind)); },
                             [this, kind] {
                               copied.push_back(kind);
                               return CopyOf(stores[int(kind)]);
                             }});
    }
  }
  void Change(Kind kind, int value) {
    stores[int(kind)].value = value;
    thread->DoThreadSave(kind);
  }
  // Reads into a fresh Store, so that the answer comes from the file and not from the value in
  // memory.
  int OnDisk(Kind kind) {
    Store store;
    utils->GetXml("file" + std::to_string(int(kind)), store);
    return store.value;
  }
  std::string Place(Kind kind) { return utils->GetFullPath("file" + std::to_string(int(kind))); }
  // A frame after so much time; what it begins to write is then on disk.
  void Frame(double seconds) {
    // Simulated time moves once; the waiting below takes real time and keeps running the queue
    // until the thread has nothing under way.
    now += seconds;
    queue.Run();
    while (thread->Writing()) usleep(500), queue.Run();
  }
};

TEST_F(SaveThreadTest, AllThatHasChangedIsCopiedOnceInOneFrameWithinTwoSeconds) {
  for (int i = 1; i <= 10; ++i) {
    for (Kind kind : {Kind::eNet, Kind::eLocal, Kind::eEquip}) Change(kind, i);
  }
  Frame(1.9);
  EXPECT_TRUE(copied.empty());
  now += 0.1;
  // Runs the queue once instead of calling Frame, to show that a single frame makes all three
  // copies. Frame(0) then waits for the writing.
  queue.Run();
  EXPECT_EQ(copied.size(), 3u);
  Frame(0);
  for (Kind kind : {Kind::eNet, Kind::eLocal, Kind::eEquip}) EXPECT_EQ(OnDisk(kind), 10);
  // Without a new change, neither more time nor Flush makes another copy.
  Frame(10);
  EXPECT_TRUE(thread->Flush());
  EXPECT_EQ(copied.size(), 3u);
}

TEST_F(SaveThreadTest, TheRunIsWrittenShortlyAfterItsLastChange) {
  for (int i = 1; i <= 10; ++i) {
    Change(Kind::eBattle, i);
    Frame(0.09);
  }
  EXPECT_TRUE(copied.empty());
  // 0.09 + 0.011 s is just over 0.1 s since the last change. Before that, each change came after
  // 0.09 s and began the short wait anew.
  Frame(0.011);
  EXPECT_EQ(OnDisk(Kind::eBattle), 10);
  // These 30 changes span 2.7 s without a quiet 0.1 s, so a wait that each change restarts would
  // never end within the loop. The file still holds 10 from before, hence the check for more.
  for (int i = 1; i <= 30; ++i) {
    Change(Kind::eBattle, i);
    Frame(0.09);
  }
  EXPECT_GT(OnDisk(Kind::eBattle), 10) << "a long fight is not forgotten for its many changes";
}

// Of 298 games killed while heroes were raised, 113 had paid the stones and not got the level.
TEST_F(SaveThreadTest, WhatChangesInOneFrameReachesTheDiskTogether) {
  for (int i = 1; i <= 40; ++i) {
    Change(Kind::eLocal, i);  // paid, on an answer of the server
    thread->Soon();
    queue.Post([&, i] { Change(Kind::eBattle, i); });
    Frame(0.016);  // what was posted runs in its first step, and the rest of it follows
    Change(Kind::eEquip, i);
    // Asking again and again must not push the write further away.
    for (int often = 0; often < 1000; ++often) thread->Soon();
    int paid = OnDisk(Kind::eLocal);
    // The equipment changes after the frame, so a copy made in round i holds payment i and
    // equipment i - 1. The difference stays 1 however many rounds lie between two writes; max
    // covers the time before the first one.
    EXPECT_EQ(OnDisk(Kind::eEquip), std::max(paid - 1, 0));
    EXPECT_GT(paid, i - 6) << "0.05 s and a frame";
  }
  // Three kinds change in each of the 40 rounds, so copying them every time would give about 120
  // copies.
  EXPECT_LT(copied.size(), 40u) << "a few frames together";
}

TEST_F(SaveThreadTest, AFileThatCannotBeWrittenIsTriedAgainAndHoldsUpNoOther) {
  for (Kind kind : {Kind::eEquip, Kind::eBattle}) {  // the run waited for its next change
    // A folder with something in it now stands where the file belongs, so the file cannot be put
    // there.
    ASSERT_FALSE(engine::MakeFolders(Place(kind) + "/in the way"));
    Change(kind, 1);
    Change(Kind::eLocal, 2);
    EXPECT_FALSE(thread->Flush());
    EXPECT_EQ(OnDisk(Kind::eLocal), 2);
    EXPECT_EQ(reports.Take().size(), 1u);
    EXPECT_EQ(utils->GetTrouble(), FileUtils::Trouble::Refused);

    std::filesystem::remove_all(Place(kind));
    // No new change is announced: the failed write is still owed and is tried again within two
    // seconds.
    Frame(2);
    EXPECT_EQ(OnDisk(kind), 1);
    EXPECT_TRUE(thread->Flush());
    EXPECT_EQ(utils->GetTrouble(), FileUtils::Trouble::None);
  }
}

// Only what changed was written again, and the next start had a piece of a player.
TEST_F(SaveThreadTest, AllComesBackWhenTheFolderHasVanished) {
  for (Kind kind : kAll) Change(kind, 5);
  ASSERT_TRUE(thread->Flush());
  // Only eLocal changes after this, yet the other three files must be written again from memory.
  // The first round gets there by a frame, the second by Flush.
  std::filesystem::remove_all(utils->LocalPath());
  Change(Kind::eLocal, 6);
  Frame(2);
  EXPECT_EQ(OnDisk(Kind::eLocal), 6);
  for (Kind kind : {Kind::eBattle, Kind::eEquip, Kind::eNet}) EXPECT_EQ(OnDisk(kind), 5);
  std::filesystem::remove_all(utils->LocalPath());
  Change(Kind::eLocal, 7);
  EXPECT_TRUE(thread->Flush());
  EXPECT_EQ(OnDisk(Kind::eEquip), 5);
  EXPECT_TRUE(reports.Take().empty());
}

// The save's thread woke in freed memory.
TEST_F(SaveThreadTest, ADiskThatDoesNotAnswerMayWakeWhenNobodyIsThereAnyMore) {
  // The new content is first written beside the file, under the name with ".new". A pipe of that
  // name blocks the writer until somebody opens it for reading.
  std::string pipe = Place(Kind::eLocal) + ".new";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);  // whoever writes there waits for a reader
  Change(Kind::eLocal, 1);
  EXPECT_FALSE(thread->Flush(std::chrono::milliseconds(20)));
  thread.reset();
  EXPECT_EQ(reports.Take().size(), 1u);
  utils.reset();
  std::stringstream written;
  // Only now does the writer get its reader, after `thread` and `utils` are gone. Whatever it
  // still needs must therefore belong to itself; the text that arrives shows that it went on.
  written << std::ifstream(pipe).rdbuf();
  EXPECT_FALSE(written.str().empty());
}

}  // namespace
}  // namespace LocalSave
