#include "save/save_thread.h"

#include <unistd.h>

#include <filesystem>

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

struct SaveThreadTest : testing::Test {
  using Kind = EThreadWriteType;

  engine::Files files{""};
  engine::Settings settings{files.Path("settings.xml")};
  engine::Clock clock;
  engine::MainQueue queue;
  core::CaughtReports reports;
  FileUtils utils;
  double now = 0;
  Store stores[4];
  std::vector<Kind> copied;  // in the order of writing
  SaveThread thread;

  SaveThreadTest() {
    clock.realTime = [this] { return now; };
    for (Kind kind : {Kind::eBattle, Kind::eEquip, Kind::eNet, Kind::eLocal}) {
      thread.SetFile(kind, {[kind] { return "file" + std::to_string(int(kind)); },
                            [this, kind] {
                              copied.push_back(kind);
                              return CopyOf(stores[int(kind)]);
                            }});
    }
  }
  void Change(Kind kind, int value) {
    stores[int(kind)].value = value;
    thread.DoThreadSave(kind);
  }
  int OnDisk(Kind kind) {
    Store store;
    utils.GetXml("file" + std::to_string(int(kind)), store);
    return store.value;
  }
  // Frames until `count` copies were taken in all, or for a while.
  void RunUntil(size_t count, int frames = 400) {
    for (int i = 0; i < frames && copied.size() < count; ++i) {
      queue.Run();
      usleep(1000);
    }
  }
};

TEST_F(SaveThreadTest, WritesEachMarkedFileOnceInItsOrderWithinTwoSeconds) {
  for (int i = 1; i <= 10; ++i) {
    for (Kind kind : {Kind::eNet, Kind::eLocal, Kind::eEquip}) Change(kind, i);
  }
  now = 1.9;
  RunUntil(1, 20);
  EXPECT_TRUE(copied.empty());
  now = 2;
  RunUntil(3);
  EXPECT_EQ(copied, (std::vector{Kind::eEquip, Kind::eLocal, Kind::eNet}));
  EXPECT_TRUE(thread.Flush());
  EXPECT_EQ(copied.size(), 3u);
  for (Kind kind : {Kind::eNet, Kind::eLocal, Kind::eEquip}) EXPECT_EQ(OnDisk(kind), 10);
}

TEST_F(SaveThreadTest, TheRunIsWrittenShortlyAfterItsLastChange) {
  for (int i = 1; i <= 10; ++i) {
    Change(Kind::eBattle, i);
    now += 0.09;
    queue.Run();
  }
  EXPECT_TRUE(copied.empty());
  now += 0.011;
  RunUntil(1);
  EXPECT_EQ(copied.size(), 1u);
  thread.Flush();
  EXPECT_EQ(OnDisk(Kind::eBattle), 10);
}

TEST_F(SaveThreadTest, AFileThatCannotBeWrittenIsTriedAgainAndHoldsUpNoOther) {
  for (Kind kind : {Kind::eEquip, Kind::eBattle}) {  // the run waited for its next change
    std::string place = utils.GetFullPath("file" + std::to_string(int(kind)));
    ASSERT_FALSE(engine::MakeFolders(place + "/in the way"));
    Change(kind, 1);
    Change(Kind::eLocal, 2);
    EXPECT_FALSE(thread.Flush());
    EXPECT_EQ(OnDisk(Kind::eLocal), 2);
    EXPECT_EQ(reports.Take().size(), 1u);

    std::filesystem::remove_all(place);
    size_t before = copied.size();
    now += 2;
    RunUntil(before + 1);
    EXPECT_EQ(copied.back(), kind);
    EXPECT_TRUE(thread.Flush());
    EXPECT_EQ(OnDisk(kind), 1);
  }
}

}  // namespace
}  // namespace LocalSave
