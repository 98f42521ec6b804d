// What the doors answer by themselves.
#include "core/ask.h"

#include <mutex>

#include "core/chance.h"
#include "core/error_reports.h"
#include "core/screen_doors.h"
#include "engine/log.h"
#include "engine/random.h"

namespace core {

// The id stands in for the text: "x" with the arguments "3" and "b" gives "x 3 b".
std::string Texts::GetLanguageByTID(std::string_view id, const std::vector<std::string>& arguments) const {
  std::string text(id);
  for (const std::string& argument : arguments) text += " " + argument;
  return text;
}

struct CaughtReports::Kept {
  std::mutex mutex;
  std::vector<Entry> entries;
};

CaughtReports::CaughtReports() : kept_(std::make_unique<Kept>()) {}
// Has to stand here, where Kept is complete, for unique_ptr to delete it.
CaughtReports::~CaughtReports() = default;

std::vector<CaughtReports::Entry> CaughtReports::Take() {
  std::lock_guard lock(kept_->mutex);
  // Emptied under the same lock, so each report is handed out once.
  return std::exchange(kept_->entries, {});
}

// The stack is not kept.
void CaughtReports::Report(std::string_view title, std::string_view message, std::string_view) {
  std::lock_guard lock(kept_->mutex);
  kept_->entries.push_back({std::string(title), std::string(message)});
}

}  // namespace core

void SdkManager::Bugly_Report(std::string_view title, std::string_view message, std::string_view stack) {
  engine::Log(engine::LogKind::Warning, std::string(title) + ": " + std::string(message));
  core::Ask<core::ErrorReports>().Report(title, message, stack);
}

int64_t GameLogic::Random(int64_t min, int64_t max) {
  auto& source = engine::Random::Get();
  // Crossed bounds are swapped and the result moved up by one: 5 and 2 draw from 2 to 4 and give 3
  // to 5.
  return min > max ? source.Long(max, min) + 1 : source.Long(min, max);
}
// The result lies between two ints, so the way back from 64 bits loses nothing.
int GameLogic::Random(int min, int max) { return int(Random(int64_t(min), int64_t(max))); }
float GameLogic::Random(float min, float max) { return engine::Random::Get().Float(min, max); }
