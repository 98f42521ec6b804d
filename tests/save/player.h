// A player on a fresh folder, with clocks moved by hand and doors that write down what they are told.
#pragma once

#include "core/error_reports.h"
#include "core/screen_doors.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "tables/equipment.h"
#include "tables/model.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tests/harness/killed.h"

namespace LocalSave {

struct PlayerTest : testing::Test {
  engine::Files files{""};
  engine::Settings settings{files.Path("settings.xml")};
  engine::Clock clock;
  engine::MainQueue queue;
  engine::Device device;
  engine::Random random;
  core::CaughtReports reports;
  TableTool::LocalModelManager tables;
  FileUtils utils;

  double now = 0;
  struct : core::Answers<core::Screens> {
    std::vector<std::string> told;
    void SendNotification(std::string_view name) override { told.emplace_back(name); }
  } screens;

  std::unique_ptr<Player> player;

  explicit PlayerTest(TableTool::TableFiles files = Csv({})) : tables(std::move(files)) {
    clock.realTime = [this] { return now; };
    clock.utcTicks = [this] { return 637506720000000000 + int64_t(now * 1e7); };  // 2021-03-07
  }
  // Tables that are not given are empty, but for the weapon that everybody begins with.
  static TableTool::TableFiles Csv(std::map<std::string, std::string> csv) {
    csv.try_emplace("Equip_equip", "Id\n1010201\n");
    return TableTool::TablesFromCsv(csv);
  }
  // The tables as they are played.
  static TableTool::TableFiles Content() {
    return TableTool::TableFiles::InMemory(TableTool::PackTables("content/tables", "content/text").files);
  }
  void Start() {
    player = std::make_unique<Player>();
    player->InitData();
  }
  template <class Row>
  static void Fill(TableTool::TableModel& table, std::vector<Row> rows) {
    table.Start(rows.size());
    for (Row& row : rows) {
      *static_cast<Row*>(table.NextRow()) = std::move(row);
      table.TakeRow();
    }
    table.ArrangeBeans();
  }
  // Does the same in each frame of a game that is killed so many microseconds after the first deed has reached the
  // disk, which takes a busy machine longer than all the rest.
  template <class F>
  void KillAmongDeeds(int microseconds, F deed) {
    auto frame = [&] { Wait(0.016), deed(); };
    auto play = [&] {
      for (;; usleep(100)) frame();
    };
    test::RunAndKill(microseconds, play, [&] { Start(), frame(), player->thread.Flush(std::chrono::minutes(1)); });
  }
  // For what does more than one thing: it is killed so many microseconds after its start.
  template <class F>
  std::string PlayAndKill(int microseconds, F work) {
    return test::RunAndKill(microseconds, std::move(work), [this] { Start(); });
  }
  // As the next start of the app finds it.
  void Restart() {
    player.reset();
    Start();
  }
  void Wait(double seconds) {
    now += seconds;
    queue.Run();
  }
};

}  // namespace LocalSave
