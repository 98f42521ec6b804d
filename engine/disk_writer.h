// Writes files beside the main thread, one job at a time.
//
//   writer.Start([path, bytes] { return ReplaceFile(path, bytes); });
//   if (auto result = writer.Take()) …                                  // in a later frame
//
// A job holds everything that it needs: whoever ends while the disk does not answer leaves it alone.
#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <optional>
#include <system_error>
#include <thread>

namespace engine {

class DiskWriter {
 public:
  DiskWriter() = default;
  DiskWriter(const DiskWriter&) = delete;
  DiskWriter& operator=(const DiskWriter&) = delete;
  ~DiskWriter();

  void Start(std::function<std::error_code()> job);  // when none is busy
  bool Busy() const { return result_.valid(); }      // until its result has been taken
  // What the job answered, once; none while it is still at work. Waits for it no longer than this.
  std::optional<std::error_code> Take(std::chrono::milliseconds limit = {});

 private:
  std::future<std::error_code> result_;
  std::thread thread_;
};

}  // namespace engine
