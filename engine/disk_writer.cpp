/*
 * Runs a job on a thread of its own and hands its error code back through a future, which Take
 * polls and empties.
 */
#include "engine/disk_writer.h"

#include <pthread.h>

namespace engine {

DiskWriter::~DiskWriter() {
  // Take joins a job that has finished. One still at work is detached, because destroying a
  // joinable thread would end the program.
  if (!Take() && thread_.joinable()) thread_.detach();
}

void DiskWriter::Start(std::function<std::error_code()> job) {
  std::promise<std::error_code> promise;
  result_ = promise.get_future();
  try {
    thread_ = std::thread([job = std::move(job), promise = std::move(promise)]() mutable {
      pthread_setname_np(pthread_self(), "disk");  // as debuggers show it
      std::error_code error;
      try {
        error = job();
      } catch (const std::exception&) {  // no memory
        error = std::make_error_code(std::errc::not_enough_memory);
      }
      job = {};  // ends here, not while the main thread waits for this one
      promise.set_value(error);
    });
  } catch (const std::system_error& error) {  // no thread
    // The first promise went into the lambda and is gone with it, so a new one carries the error
    // and Take reports it like a job's own.
    std::promise<std::error_code> none;
    result_ = none.get_future();
    none.set_value(error.code());
  }
}

std::optional<std::error_code> DiskWriter::Take(std::chrono::milliseconds limit) {
  if (!Busy() || result_.wait_for(limit) != std::future_status::ready) return {};
  if (thread_.joinable()) thread_.join();
  return result_.get();
}

}  // namespace engine
