// Packs content/ into what the program loads: pack CONTENT PACKED. Prints mistakes with file and line.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <map>

#include "player/content_check.h"
#include "tools/pack/packer.h"

int main(int count, char** arguments) {
  if (count != 3) return std::fprintf(stderr, "usage: pack CONTENT PACKED\n"), 2;
  auto start = std::chrono::steady_clock::now();
  std::string content = arguments[1], packed = arguments[2];
  pack::Packer packer(content, packed, pack::Cache::UsualFolder());
  pack::AddAll(packer, content);
  auto faults = packer.Run();
  constexpr int kTold = 5;  // of a file: a column that is missing at its top is a mistake in each of its lines
  std::map<std::string, int> told;
  for (const pack::Fault& fault : faults) {
    if (++told[fault.source] > kTold) continue;
    std::fprintf(stderr, "content/%s:%d: %s\n", fault.source.c_str(), fault.line, fault.text.c_str());
  }
  for (auto& [source, count] : told) {
    if (count > kTold) std::fprintf(stderr, "content/%s: and %d more like these\n", source.c_str(), count - kTold);
  }
  const bool tables = std::ranges::none_of(faults, [](const pack::Fault& fault) {
    return fault.source.starts_with("tables") || fault.source.starts_with("text");
  });
  const ContentFaults loaded = CheckContent(packed, tables);
  for (const std::string& name : loaded.unwritten) std::printf("%s is not written yet\n", name.c_str());
  const int mistakes = int(faults.size()) + loaded.mistakes;
  std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
  if (packer.JobsRun() || mistakes) {
    std::printf("content: %d packed, %d mistakes, %d classes still to be written, %.1f s\n", packer.JobsRun(), mistakes,
                int(loaded.unwritten.size()), took.count());
  }
  return mistakes ? 1 : 0;
}
