// The log. From any thread.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogKind { Info, Warning, Error, Exception };

// What the game says. Silent until start-up switches the output on, but listeners always hear it.
void Log(LogKind kind, std::string_view text);
// What the engine layer itself has to say about a fault: always goes out, and fails a test that does not expect it.
void Report(LogKind kind, std::string_view text, std::string_view stack = {});

// What whoever plays or tests should know: always stands on the console, once.
void Tell(std::string_view text);

void SetLogOutput(bool on);

using LogListener = std::function<void(std::string_view text, std::string_view stack, LogKind kind, bool fromEngine)>;
// Called on the thread that logs. A listener may log itself: that text goes out but comes back to no listener.
int AddLogListener(LogListener listener);
void RemoveLogListener(int id);

// Runs `work`; an error that escapes it is logged as an exception, named by `where`, and ends only that call.
template <class F>
void Guarded(std::string_view where, F&& work);
void ReportCurrentException(std::string_view where);

template <class F>
void Guarded(std::string_view where, F&& work) {
  try {
    work();
  } catch (...) {
    ReportCurrentException(where);
  }
}

}  // namespace engine
