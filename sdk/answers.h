// What the lower rooms ask of outside services.
#pragma once

#include "core/error_reports.h"
#include "save/doors.h"

class SdkAnswers : core::Answers<LocalSave::SignIn>,
                   core::Answers<LocalSave::Analytics>,
                   core::Answers<core::ErrorReports> {
  void Login(std::function<void()> done) override;
  void TryLogin(std::function<void(std::string_view id, std::string_view name)> done) override;
  void doSendPageLog(int isPage, std::string_view from, std::string_view to, std::string_view mark) override;
  void Report(std::string_view, std::string_view, std::string_view) override {}  // there is no crash report service
};
