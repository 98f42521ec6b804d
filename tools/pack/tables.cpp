// Designers' tables, and the texts of all languages: English and simplified Chinese are written by people,
// traditional Chinese is made of the simplified where its cell is empty, other gaps show English.
#include "tables/pack.h"

#include <filesystem>

#include "engine/files.h"
#include "engine/numbers.h"
#include "tables/general.h"
#include "tables/model.h"
#include "tools/pack/packer.h"

namespace pack {
namespace {

using TableTool::Language_lauguage;

// One call for all texts: each takes one line, with its own line ends written as a sign that no text uses.
std::vector<std::string> MakeTraditional(const Job& job, const std::vector<const std::string*>& simplified) {
  // The tool's output is matched to the texts line by line, so a line end inside a text must not
  // look like the end of that text.
  constexpr char kLineEnd = '\x01';
  std::string all, in = job.scratch + ".cn_s", out = job.scratch + ".cn_t";
  for (const std::string* text : simplified) {
    std::string line = *text;
    std::replace(line.begin(), line.end(), '\n', kLineEnd);
    all += line + "\n";
  }
  // WriteFile, like ReadFile, returns true on failure.
  if (engine::WriteFile(in, all)) throw std::runtime_error("cannot write " + in);
  std::string fault = RunTool(job, "opencc -c s2twp.json -i " + Quoted(in) + " -o " + Quoted(out));
  if (fault.empty() && engine::ReadFile(out, all)) fault = "opencc wrote nothing";
  (void)engine::DeleteFile(in);
  (void)engine::DeleteFile(out);
  // Thrown after both scratch files are deleted, so a failed run does not leave them behind.
  if (!fault.empty()) throw std::runtime_error(fault);
  std::vector<std::string> lines(1);
  for (char c : all) {
    if (c == '\n') {
      lines.emplace_back();
    } else {
      lines.back() += c == kLineEnd ? '\n' : c;
    }
  }
  // The line end after the last text opens one empty line too many: "a\nb\n" splits into three.
  // Cutting to the number of inputs keeps results and inputs paired by index, as CompleteTexts
  // needs.
  lines.resize(simplified.size());
  return lines;
}

// Where a text stands, for messages.
std::string PlaceOf(const Job& job, const std::string& id) {
  for (size_t i = 0; i < job.sources.size(); ++i) {
    if (!job.sources[i].starts_with("text/")) continue;
    // The line end put in front lets an id on the first line match too, and shifts the text by
    // one, so at is the id's position in the unshifted text. The comma keeps "AB" from matching
    // "ABC,".
    size_t at = ("\n" + job.texts[i]).find("\n" + id + ",");
    if (at == std::string::npos) continue;
    auto line = 1 + std::count(job.texts[i].begin(), job.texts[i].begin() + long(at), '\n');
    return job.folder + "/" + job.sources[i] + ":" + std::to_string(line) + ": ";
  }
  return job.folder + "/text:1: ";
}

// Fills the gaps in place and returns the mistakes in the form that ReadMistake takes apart.
std::vector<std::string> CompleteTexts(const Job& job, TableTool::TableModel& table) {
  std::vector<std::string> mistakes;
  std::vector<const std::string*> simplified;
  std::vector<std::string*> traditional;
  for (size_t i = 0; i < table.Size(); ++i) {
    auto& row = *static_cast<Language_lauguage*>(table.Row(i));
    if (row.EN.empty()) mistakes.push_back(PlaceOf(job, row.TID) + row.TID + " has no English text");
    if (row.CN_s.empty()) mistakes.push_back(PlaceOf(job, row.TID) + row.TID + " has no Chinese text");
    if (row.CN_t.empty()) {
      // Both lists grow together, so the same index means the same row. They point into the table,
      // whose rows must stay where they are until the results are written back.
      simplified.push_back(&row.CN_s);
      traditional.push_back(&row.CN_t);
    }
    for (auto text : {&Language_lauguage::ALB, &Language_lauguage::FR, &Language_lauguage::DE, &Language_lauguage::ID,
                      &Language_lauguage::JP, &Language_lauguage::KR, &Language_lauguage::PT_BR, &Language_lauguage::RU,
                      &Language_lauguage::ES_ES}) {
      if ((row.*text).empty()) row.*text = row.EN;
    }
  }
  // Without a gap to fill, opencc is not run at all.
  if (simplified.empty()) return mistakes;
  std::vector<std::string> made = MakeTraditional(job, simplified);
  for (size_t i = 0; i < made.size(); ++i) *traditional[i] = made[i];
  return mistakes;
}

// "folder/tables/Exp_exp.csv:12: what" as a fault.
Fault ReadMistake(const Job& job, std::string_view text) {
  if (text.starts_with(job.folder + "/")) text.remove_prefix(job.folder.size() + 1);
  // For "tables/Exp_exp.csv:12: what" colon is 18 and next is 21, with the 12 between them.
  // Without any colon, the whole text is taken as the source.
  size_t colon = std::min(text.find(':'), text.size()), next = text.find(": ", colon + 1);
  auto line = next == text.npos ? std::nullopt : engine::ParseNumber<int>(text.substr(colon + 1, next - colon - 1));
  std::string source(text.substr(0, colon));
  if (line) return {source, *line, std::string(text.substr(next + 2))};
  return {source, 1, std::string(text.substr(std::min(colon + 2, text.size())))};
}

}  // namespace

void PackTables(Job& job) {
  auto folder = [&](const char* name) {
    std::string path = job.folder + name;
    return std::filesystem::exists(path) ? path : "";
  };
  auto packed = TableTool::PackTables(folder("/tables"), folder("/text"));
  // A reference into packed.files, so the completed texts written to it below replace the first
  // version before the files are handed on.
  std::string& language = packed.files["JsonCfg/jsonFromXlsx"];
  TableTool::LocalModel<Language_lauguage> table;
  // Texts are completed just when the tables themselves have no mistakes.
  if (packed.mistakes.empty() && TableTool::ReadJson(language, table).empty()) {
    packed.mistakes = CompleteTexts(job, table);
    language = WriteJson(table);
  }
  for (const std::string& mistake : packed.mistakes) job.faults.push_back(ReadMistake(job, mistake));
  // One mistake is enough for the job to make nothing, though all of them are reported first.
  if (!packed.mistakes.empty()) return;
  for (auto& [name, bytes] : packed.files) {
    job.made.push_back({name, name.starts_with("JsonCfg") ? "json" : "bytes", std::move(bytes), 1, {}});
  }
}

}  // namespace pack
