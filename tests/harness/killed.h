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

// Runs `work` in a child process, kills that after so many microseconds and answers what it had told by then.
template <class F>
std::string RunAndKill(int microseconds, F work) {
  int ends[2];
  if (pipe(ends) != 0) return {};
  pid_t child = fork();
  if (child == 0) {
    close(ends[0]);
    if constexpr (std::is_invocable_v<F, Tell>) {
      work([&](const std::string& text) { (void)!write(ends[1], text.data(), text.size()); });
    } else {
      work();
    }
    _exit(0);
  }
  close(ends[1]);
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
