/*
 * Holds one slot for each table and fills it the first time the table is asked for. The list in
 * tables.inc is expanded into an index, an entry with file and factory, and an accessor for each
 * table. The accessors end in At, which makes the model, has Load fill it from the download, the
 * current or the built-in file, and then prepares it for lookups. InitStart and InitializeAll call
 * At early so that the loading is done beforehand.
 */
#include "tables/registry.h"

#include <cstring>

#include "engine/log.h"
#include "tables/activities.h"
#include "tables/chapters.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tables/drops.h"
#include "tables/equipment.h"
#include "tables/general.h"
#include "tables/goods.h"
#include "tables/heroes.h"
#include "tables/model.h"
#include "tables/rooms.h"
#include "tables/shop.h"
#include "tables/skills.h"
#include "tables/tasks.h"
#include "tables/weapons.h"

namespace TableTool {
namespace {

// The index and kTables come from the same list in the same order, so a k constant finds its own
// entry. A line added to tables.inc reaches all expansions at once.
enum Index : size_t {
#define TABLE(name, record, file) k##name,
#define RULES TABLE
#include "tables/tables.inc"
  kCount
};

template <class Model>
std::unique_ptr<TableModel> Make() {
  return std::make_unique<Model>();
}

// Each entry holds a pointer to its factory, so listing the tables builds none of them.
constexpr LocalModelManager::Entry kTables[] = {
#define TABLE(name, record, file) {#name, file, Make<record##Model>},
#define RULES TABLE
#include "tables/tables.inc"
};

}  // namespace

#define TABLE(name, record, file) \
  record##Model& LocalModelManager::name() { return static_cast<record##Model&>(At(k##name)); }
#define RULES TABLE
#include "tables/tables.inc"

LocalModelManager::LocalModelManager(TableFiles files)
    : files_(std::move(files)), models_(std::make_unique<std::unique_ptr<TableModel>[]>(kCount)) {}
LocalModelManager::~LocalModelManager() = default;

std::span<const LocalModelManager::Entry> LocalModelManager::Entries() { return kTables; }
// The path must contain a slash: "ExcelData/Exp_exp" gives "Exp_exp".
const char* LocalModelManager::Entry::FileName() const { return std::strchr(file, '/') + 1; }

TableModel& LocalModelManager::At(size_t index) {
  if (!models_[index]) {
    // The slot is filled before loading, so an Init that asks for its own table gets this one and
    // does not start over. ArrangeBeans comes before Init, which may then look rows up by key.
    models_[index] = kTables[index].make();
    Load(kTables[index], *models_[index]);
    models_[index]->ArrangeBeans();
    models_[index]->Init();
  }
  return *models_[index];
}

void LocalModelManager::Load(const Entry& entry, TableModel& table) {
  if (entry.Binary()) {
    std::string name = std::string(entry.FileName()) + ".bytes";
    // A binary table prefers its download. If there is none or it does not read cleanly, the
    // download is forgotten and the built-in file is used.
    if (files_.downloaded) {
      auto bytes = files_.downloaded("data/excel", name);
      if (bytes && ReadBinary(*bytes, table).empty()) return;
    }
    if (files_.forgetDownload) files_.forgetDownload("data/excel/" + name);
  }
  auto read = [&](const std::optional<std::string>& bytes) -> std::string {
    if (!bytes) return "there is no such file";
    return entry.Binary() ? ReadBinary(*bytes, table) : ReadJson(*bytes, table);
  };
  // JSON tables come from the current source if one is set, binary ones from the built-in file at
  // this point.
  std::string fault = read(!entry.Binary() && files_.current ? files_.current(entry.file) : files_.builtIn(entry.file));
  if (fault.empty()) return;
  engine::Log(engine::LogKind::Error, std::string(entry.FileName()) + " load error: " + fault);
  // A binary table keeps the rows read before the fault, unlike a JSON table, which is emptied
  // below.
  if (entry.Binary()) return;
  table.Start(0);  // all or nothing
  // A second try makes sense only if the current source was the one that failed; otherwise the
  // built-in file has just been read. If it fails as well, the table stays empty.
  if (files_.current && !read(files_.builtIn(entry.file)).empty()) table.Start(0);
}

void LocalModelManager::InitStart() {
  // These tables are loaded up front; any other waits for its first use or for InitializeAll.
  for (Index index : {kStage_Level_chapter1,
                      kEquip_equip,
                      kCharacter_Level,
                      kStage_Level_stagechapter,
                      kStage_Level_activitylevel,
                      kStage_Level_activity,
                      kAchieve_Achieve,
                      kdaily_Task,
                      kChanglle_Boss,
                      kGuide_Talk,
                      kTalk_Content,
                      kDrop_Drop,
                      kShop_MysticShop,
                      kHero_book,
                      kHero_detail,
                      kHero_BaseIntro,
                      kHero_AbilityIntro,
                      kHero_BackgroundIntro,
                      kHero_AcquireIntro,
                      kEquip_AcquireIntro})
    At(index);
}

void LocalModelManager::InitializeAll() {
  // Tables that are already loaded are left as they are, so this can follow InitStart.
  for (size_t i = 0; i < kCount; ++i) At(i);
}

}  // namespace TableTool
