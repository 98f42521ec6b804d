// Figures of the designers' tables: all of them, what the start needs, and one look-up by key.
#include "figures/figures.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tables/weapons.h"

void TableFigures() {
  using namespace TableTool;
  TableFiles files = TableFiles::InMemory(PackTables("content/tables", "content/text").files);
  Print("tables_load_ms", BestMs(5, [&] { LocalModelManager(files).InitializeAll(); }), "ms");
  Print("tables_start_ms", BestMs(5, [&] { LocalModelManager(files).InitStart(); }), "ms");

  LocalModelManager tables(files);
  int found = 0;
  double took = BestMs(5, [&] {
    for (int i = 0; i < 1'000'000; ++i) found += tables.Weapon_weapon().GetBeanById(1001 + i % 100) != nullptr;
  });
  if (found) Print("table_lookup_ns", took, "ns");
}
