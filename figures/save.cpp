// Figures of loading and saving what a player owns: ten thousand things, the state of years.
#include "engine/clock.h"
#include "engine/engine.h"
#include "figures/figures.h"
#include "save/local_save.h"
#include "tables/registry.h"

void SaveFigures() {
  engine::Engine engine{{}};
  TableTool::TableFiles empty;
  empty.builtIn = [](const std::string& path) {
    return path.starts_with("Excel") ? std::string(4, '\0') : std::string("{\"_BeanList\": []}");
  };
  TableTool::LocalModelManager tables{empty};
  FileUtils files;
  {
    LocalSave::Player player;
    player.InitData();
    for (int i = 0; i < 10'000; ++i) {
      LocalSave::EquipOne one;
      one.UniqueID = Vyx::Util::Utils::GenerateUUID();
      one.RowID = uint64_t(i) << 32;
      one.EquipID = 1010201 + i;
      LocalSave::UpdateEquip(one);
      player.equips.list.push_back(std::make_shared<LocalSave::EquipOne>(one));
    }
    LocalSave::EquipLevelUp(*player.equips.list[0]);
    player.thread.Flush();

    // The main thread copies the stores two seconds after a change; the rest happens beside it.
    double now = 0;
    engine::Clock::Get().realTime = [&] { return now; };
    std::vector<double> stalls;
    for (int round = 0; round < 20; ++round) {
      LocalSave::Modify_Gold(1);
      LocalSave::EquipLevelUp(*player.equips.list[0]);
      now += 2;
      stalls.push_back(BestMs(1, [] { engine::MainQueue::Get().Run(); }));
      player.thread.Flush();
    }
    std::nth_element(stalls.begin(), stalls.begin() + 10, stalls.end());
    Print("save_stall_ms", stalls[10], "ms");
  }
  Print("save_load_10000_ms",
        BestMs(5,
               [] {
                 LocalSave::Player player;
                 player.InitData();
               }),
        "ms");
}
