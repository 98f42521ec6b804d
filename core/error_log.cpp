/*
 * Listens to the engine's log once the start is over, keeps the latest error as one line and
 * passes marked sequence warnings on as error reports. Listener and component share one message
 * behind a mutex, since lines can come from other threads.
 */
#include "core/error_log.h"

#include <mutex>

#include "core/error_reports.h"
#include "core/updater.h"
#include "engine/log.h"
#include "engine/sequence.h"

namespace {

constexpr float kQuietStart = 5.5f;  // seconds; what goes wrong while starting is not kept

}  // namespace

struct ErrorLog::Heard {
  std::mutex mutex;
  std::string message;

  void Listen(std::string_view text, std::string_view stack, engine::LogKind kind) {
    if (kind == engine::LogKind::Warning) {
      constexpr const char* kMark = engine::Sequence::kWarning;
      // The mutex is not held here: the report itself shows up in the log, which may lead back
      // into Listen.
      if (text.find(kMark) != text.npos) SdkManager::Bugly_Report(kMark, text, stack);
      return;
    }
    std::string line;
    if (kind != engine::LogKind::Info) {
      line = kind == engine::LogKind::Error ? "      receive an Error log" : "      receive an Exception log";
      line += ",condition=" + std::string(text) + ",stackTrace=" + std::string(stack);
    }
    std::lock_guard lock(mutex);
    message = std::move(line);
  }
};

std::string ErrorLog::Message() const {
  if (!heard_) return {};
  std::lock_guard lock(heard_->mutex);
  return heard_->message;
}

void ErrorLog::FirstRun() { start_ = Vyx::Util::Updater::AliveTime(); }

void ErrorLog::FrameStep() {
  if (heard_ || Vyx::Util::Updater::AliveTime() - start_ < kQuietStart) return;
  heard_ = std::make_shared<Heard>();
  // The listener holds its own share of Heard, so mutex and message last as long as a call that
  // still uses them.
  listener_ =
      engine::AddLogListener([heard = heard_](std::string_view text, std::string_view stack, engine::LogKind kind,
                                              bool) { heard->Listen(text, stack, kind); });
}

void ErrorLog::Deactivated() { engine::RemoveLogListener(std::exchange(listener_, 0)); }
