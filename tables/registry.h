// All tables by name; each loads when it is first asked for.
//
//   if (const Weapon_weapon* row = Tables().Weapon_weapon().GetBeanById(1001)) …
//
// Include the header of the rows as well. A table that cannot be read is reported once and stays empty.
#pragma once

#include "engine/service.h"
#include "tables/files.h"
#include "tables/model.h"

namespace TableTool {

#define TABLE(name, record, file) \
  struct record;                  \
  using record##Model = LocalModel<record>;
#define RULES(name, record, file) \
  struct record;                  \
  class record##Model;
#include "tables/tables.inc"

class LocalModelManager : public engine::Service<LocalModelManager> {
 public:
  explicit LocalModelManager(TableFiles files);
  ~LocalModelManager();

#define TABLE(name, record, file) record##Model& name();
#define RULES TABLE
#include "tables/tables.inc"

  // Loads what the start of the game needs, in its order.
  void InitStart();
  void InitializeAll();

  // For tools: a table by its place in this list, or an empty one to be filled.
  struct Entry {
    const char* name;
    const char* file;  // "ExcelData/Exp_exp": without extension
    std::unique_ptr<TableModel> (*make)();

    bool Binary() const { return file[0] == 'E'; }
    const char* FileName() const;  // without the folder
  };
  static std::span<const Entry> Entries();
  TableModel& At(size_t index);

  const TableFiles& Files() const { return files_; }

 private:
  void Load(const Entry& entry, TableModel& table);

  TableFiles files_;
  std::unique_ptr<std::unique_ptr<TableModel>[]> models_;
};

}  // namespace TableTool

inline TableTool::LocalModelManager& Tables() { return TableTool::LocalModelManager::Get(); }
