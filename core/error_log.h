// Keeps the last error of the log and reports what the sequences warn of.
#pragma once

#include <memory>
#include <string>

#include "engine/object.h"

class ErrorLog : public engine::Component {
 public:
  std::string Message() const;  // the last line of the log if it was an error, else empty; a warning leaves it

  void FirstRun() override;
  void FrameStep() override;
  void Deactivated() override;

 private:
  struct Heard;
  std::shared_ptr<Heard> heard_;  // the log may be told from any thread
  float start_ = 0;
  int listener_ = 0;
};
