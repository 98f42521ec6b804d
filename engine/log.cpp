/*
 * Writes log lines to stderr and passes them to the registered listeners. Log and Report both go
 * through Send and differ in the fromEngine flag, while Tell skips the listeners and writes
 * straight to stderr. One mutex guards both the listener map and the set of lines already told.
 */
#include "engine/log.h"

#include <atomic>
#include <cstdio>
#include <exception>
#include <map>
#include <memory>
#include <mutex>
#include <set>

namespace engine {
namespace {

std::atomic<bool> output{false};
std::mutex mutex;
std::map<int, std::shared_ptr<LogListener>> listeners;
int lastId = 0;
thread_local bool listening = false;

void Send(LogKind kind, std::string_view text, std::string_view stack, bool fromEngine) {
  static const char* names[] = {"info", "warning", "error", "exception"};
  if (output || (fromEngine && kind != LogKind::Info)) {
    std::string line = std::string(names[int(kind)]) + ": " + std::string(text) + "\n";
    std::fwrite(line.data(), 1, line.size(), stderr);
  }
  if (listening) return;
  // Listeners run from a copy, outside the lock, so one of them may add or remove listeners
  // without a deadlock. The shared pointers keep a listener alive through this round even if it is
  // removed meanwhile.
  std::map<int, std::shared_ptr<LogListener>> snapshot;
  {
    std::lock_guard lock(mutex);
    snapshot = listeners;
  }
  listening = true;
  for (auto& [id, listener] : snapshot) {
    try {
      (*listener)(text, stack, kind, fromEngine);
    } catch (...) {  // a broken listener must not take the others' news
    }
  }
  listening = false;
}

}  // namespace

void Log(LogKind kind, std::string_view text) { Send(kind, text, {}, false); }
void Report(LogKind kind, std::string_view text, std::string_view stack) { Send(kind, text, stack, true); }
void SetLogOutput(bool on) { output = on; }

void Tell(std::string_view text) {
  static std::set<std::string, std::less<>> told;
  std::string line = std::string(text) + "\n";
  std::lock_guard lock(mutex);
  if (told.insert(line).second) std::fwrite(line.data(), 1, line.size(), stderr);
}

int AddLogListener(LogListener listener) {
  std::lock_guard lock(mutex);
  listeners[++lastId] = std::make_shared<LogListener>(std::move(listener));
  return lastId;
}

void RemoveLogListener(int id) {
  std::lock_guard lock(mutex);
  listeners.erase(id);
}

void ReportCurrentException(std::string_view where) {
  std::string text(where);
  try {
    // Rethrows the exception being handled to learn its type, so this must run inside a catch
    // block; elsewhere the process would terminate.
    throw;
  } catch (const std::exception& error) {
    text += std::string(": ") + error.what();
  } catch (...) {
    text += ": unknown error";
  }
  Report(LogKind::Exception, text, where);
}

}  // namespace engine
