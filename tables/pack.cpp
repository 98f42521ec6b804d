/*
 * Builds the stored form of every registered table from CSV texts and writes those files that
 * differ from what is on disk. PackTables reads the folders and the curves, and passes each
 * registry entry through Pack, which collects bytes and mistakes in one Packed. WriteTables then
 * takes that Packed and does nothing if it holds a mistake. TablesFromCsv goes the same way
 * through Pack, but from memory and into a TableFiles.
 */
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
  // Faults are collected and not thrown, so that one run can show the mistakes of many files.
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
  // Cuts at the first dot of the bare name, so "tables/Exp_exp.part2.csv" belongs to Exp_exp.
  // Without a slash, npos + 1 is 0 and the whole name is used.
  std::string name = file.name.substr(file.name.rfind('/') + 1);
  return name.substr(0, name.find('.'));
}

std::string Pack(const LocalModelManager::Entry& entry, const std::vector<CsvFile>& files, const Formulas* formulas,
                 Packed& packed) {
  auto table = entry.make();
  // Notes are gathered for binary tables alone; a JSON table passes no place for them. The bytes
  // are made even after mistakes, and it is up to the callers not to use them.
  auto mistakes = ReadCsv(files, formulas, *table, entry.Binary() ? &packed.notes : nullptr);
  packed.mistakes.insert(packed.mistakes.end(), mistakes.begin(), mistakes.end());
  return entry.Binary() ? WriteBinary(*table) : WriteJson(*table);
}

}  // namespace

Packed PackTables(const std::string& tables, const std::string& texts) {
  Packed packed;
  std::vector<CsvFile> files = ReadFolder(tables, packed), textFiles = ReadFolder(texts, packed);
  Formulas formulas;
  std::string curves, curvesFile = tables + "/curves.txt";
  // The curves file may be absent, which is no mistake. It has to be read before the loop below,
  // since the tables are packed with these formulas.
  if (engine::FileExists(curvesFile)) {
    if (auto error = engine::ReadFile(curvesFile, curves))
      packed.mistakes.push_back(curvesFile + ": " + error.message());
    for (const std::string& mistake : formulas.Read(curves)) packed.mistakes.push_back(curvesFile + ":" + mistake);
  }

  // Collects the names of all registered tables, so that a CSV with a misspelt name is reported at
  // the end and not silently left out.
  std::set<std::string> known;
  for (const auto& entry : LocalModelManager::Entries()) {
    known.insert(entry.FileName());
    std::vector<CsvFile> own;
    for (const CsvFile& file : files)
      if (TableOf(file) == entry.FileName()) own.push_back(file);
    bool language = entry.FileName() == kLanguage;
    // The language table takes all CSV files of the texts folder whatever they are called, and
    // gets no formulas. The key, such as "ExcelData/Exp_exp", later decides folder and ending in
    // WriteTables.
    packed.files[entry.file] = Pack(entry, language ? textFiles : own, language ? nullptr : &formulas, packed);
  }
  for (const CsvFile& file : files)
    if (!known.contains(TableOf(file))) packed.mistakes.push_back(file.name + ": there is no table " + TableOf(file));
  return packed;
}

void WriteTables(Packed& packed, const std::string& out) {
  if (!packed.mistakes.empty()) return;
  for (const char* folder : {"/ExcelData", "/JsonCfg"})
    if (auto error = engine::MakeFolders(out + folder)) packed.mistakes.push_back(out + ": " + error.message());
  for (const auto& [file, bytes] : packed.files) {
    std::string path = out + "/" + file + (file.starts_with("ExcelData") ? ".bytes" : ".json"), old;
    // A file that cannot be read, for instance because it does not exist yet, counts as changed
    // and is written.
    if (!engine::ReadFile(path, old) && old == bytes) continue;
    if (auto error = engine::ReplaceFile(path, bytes)) packed.mistakes.push_back(path + ": " + error.message());
    ++packed.written;
  }
}

TableFiles TablesFromCsv(const std::map<std::string, std::string>& tables) {
  Packed packed;
  Formulas formulas;
  for (const auto& entry : LocalModelManager::Entries()) {
    std::vector<CsvFile> files;
    if (auto found = tables.find(entry.FileName()); found != tables.end())
      files.push_back({found->first, found->second});
    packed.files[entry.file] = Pack(entry, files, &formulas, packed);
  }
  // Only the first mistake goes into the exception; the notes are dropped.
  if (!packed.mistakes.empty()) throw std::runtime_error(packed.mistakes[0]);
  return TableFiles::InMemory(std::move(packed.files));
}

}  // namespace TableTool
