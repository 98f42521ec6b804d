// For tests of what must outlive a crash: work in a process that is really killed.
#pragma once

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <type_traits>

namespace test {

using Tell = std::function<void(const std::string&)>;

// Runs `work` in a child process, kills that after so many microseconds and answers what it had told by then. The time
// that it needs to `begin` does not count: a busy machine or the thread checker makes it ten times as long.
template <class F>
std::string RunAndKill(int microseconds, F work, const std::function<void()>& begin = {}) {
  int ends[2];
  if (pipe(ends) != 0) return {};
  pid_t child = fork();
  if (child == 0) {
    close(ends[0]);
    if (begin) begin();
    (void)!write(ends[1], "!", 1);
    if constexpr (std::is_invocable_v<F, Tell>) {
      work([&](const std::string& text) { (void)!write(ends[1], text.data(), text.size()); });
    } else {
      work();
    }
    _exit(0);
  }
  close(ends[1]);
  char begun;
  (void)!read(ends[0], &begun, 1);
  usleep(useconds_t(microseconds));
  kill(child, SIGKILL);
  waitpid(child, nullptr, 0);
  std::string told;
  char buffer[4096];
  for (ssize_t count; (count = read(ends[0], buffer, sizeof(buffer))) > 0;) told.append(buffer, size_t(count));
  close(ends[0]);
  return told;
}

}  // namespace test
