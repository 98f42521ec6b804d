#include "tables/pack.h"

#include <set>

#include "engine/files.h"
#include "tables/csv.h"
#include "tables/registry.h"

namespace TableTool {
namespace {

constexpr std::string_view kLanguage = "jsonFromXlsx";

std::vector<CsvFile> ReadFolder(const std::string& folder, Packed& packed) {
  std::vector<std::string> names;
  std::vector<CsvFile> files;
  if (folder.empty()) return files;
  if (auto error = engine::ListFiles(folder, names)) packed.mistakes.push_back(folder + ": " + error.message());
  for (const std::string& name : names) {
    if (!name.ends_with(".csv")) continue;
    files.push_back({folder + "/" + name, ""});
    if (auto error = engine::ReadFile(files.back().name, files.back().text))
      packed.mistakes.push_back(files.back().name + ": " + error.message());
  }
  return files;
}

std::string TableOf(const CsvFile& file) {
  std::string name = file.name.substr(file.name.rfind('/') + 1);
  return name.substr(0, name.find('.'));
}

}  // namespace

Packed PackTables(const std::string& tables, const std::string& texts, const std::string& out) {
  Packed packed;
  std::vector<CsvFile> files = ReadFolder(tables, packed), textFiles = ReadFolder(texts, packed);
  Formulas formulas;
  std::string curves, curvesFile = tables + "/curves.txt";
  if (engine::FileExists(curvesFile)) {
    if (auto error = engine::ReadFile(curvesFile, curves))
      packed.mistakes.push_back(curvesFile + ": " + error.message());
    for (const std::string& mistake : formulas.Read(curves)) packed.mistakes.push_back(curvesFile + ":" + mistake);
  }

  std::set<std::string> known;
  std::vector<std::pair<std::string, std::string>> results;  // path, bytes
  for (const auto& entry : LocalModelManager::Tables()) {
    std::string name = entry.FileName();
    known.insert(name);
    std::vector<CsvFile> own;
    for (const CsvFile& file : files)
      if (TableOf(file) == name) own.push_back(file);
    auto table = entry.make();
    bool language = name == kLanguage;
    auto mistakes = ReadCsv(language ? textFiles : own, language ? nullptr : &formulas, *table,
                            entry.Binary() ? &packed.notes : nullptr);
    packed.mistakes.insert(packed.mistakes.end(), mistakes.begin(), mistakes.end());
    results.emplace_back(out + "/" + entry.file + (entry.Binary() ? ".bytes" : ".json"),
                         entry.Binary() ? WriteBinary(*table) : WriteJson(*table));
  }
  for (const CsvFile& file : files)
    if (!known.contains(TableOf(file))) packed.mistakes.push_back(file.name + ": there is no table " + TableOf(file));
  if (!packed.mistakes.empty()) return packed;

  for (const char* folder : {"/ExcelData", "/JsonCfg"})
    if (auto error = engine::MakeFolders(out + folder)) packed.mistakes.push_back(out + ": " + error.message());
  for (const auto& [path, bytes] : results) {
    std::string old;
    if (!engine::ReadFile(path, old) && old == bytes) continue;
    if (auto error = engine::ReplaceFile(path, bytes)) packed.mistakes.push_back(path + ": " + error.message());
    ++packed.written;
  }
  return packed;
}

}  // namespace TableTool
