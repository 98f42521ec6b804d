// Handled errors, reported from everywhere.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/ask.h"

namespace core {

// Handled errors, on their way to a crash report service. From any thread.
class ErrorReports {
 public:
  virtual void Report(std::string_view /*title*/, std::string_view /*message*/, std::string_view /*stack*/) {}
};

// For tests: keeps the error reports made while it exists.
class CaughtReports final : public Answers<ErrorReports> {
 public:
  struct Entry {
    std::string title, message;
  };
  CaughtReports();
  ~CaughtReports();
  std::vector<Entry> Take();  // those since the last call
  void Report(std::string_view title, std::string_view message, std::string_view stack) override;

 private:
  struct Kept;
  std::unique_ptr<Kept> kept_;
};

}  // namespace core

namespace SdkManager {
// Reports a handled error. Sends nothing in this system; the log shows it.
void Bugly_Report(std::string_view title, std::string_view message, std::string_view stack = {});
}  // namespace SdkManager
