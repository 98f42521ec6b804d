/*
 * Checks what becomes of logged lines: the prefix they carry, the last error kept for display, and
 * the warnings passed on as reports. Debug settings are checked as well, for falling back to
 * defaults when their text is no number.
 */
#include "core/debugger.h"
#include "core/error_log.h"
#include "core/error_reports.h"
#include "core/setting_debug.h"
#include "engine/engine.h"
#include "engine/settings.h"

namespace {

TEST(Debugger, LinesCarryTheirPrefix) {
  std::string lines;
  int id = engine::AddLogListener([&](auto text, auto, auto, bool) { lines += std::string(text) + "\n"; });
  Debugger::Log("ready");
  Debugger::Log("net", "ok");
  Debugger::Log(Debugger::Tag::eHTTP, "sent");
  Debugger::LogFormat("{0} rooms", 5);
  Debugger::LogError("plain");
  engine::RemoveLogListener(id);
  // The error line alone comes without the prefix.
  EXPECT_EQ(lines, "Tolvane:ready\nTolvane net : ok\nTolvane:eHTTP : sent\nTolvane:5 rooms\nplain\n");
}

TEST(ErrorLog, KeepsTheLastErrorOnceTheStartIsOver) {
  engine::Engine engine({});
  core::CaughtReports reports;
  auto& log = engine::Object::Make("log").Add<ErrorLog>();
  auto run = [&](int frames) {
    while (frames-- > 0) engine.Frame();
  };
  // At sixty frames a second this is 5 s and still belongs to the start, when errors are ignored;
  // 60 frames more end that time.
  run(300);
  Debugger::LogError("early");
  EXPECT_EQ(log.Message(), "");
  run(60);
  Debugger::LogError("late");
  engine::Log(engine::LogKind::Warning, "something else");
  // The unrelated warning neither replaces the kept error nor, as the next check shows, becomes a
  // report.
  EXPECT_EQ(log.Message(), "      receive an Error log,condition=late,stackTrace=");
  EXPECT_TRUE(reports.Take().empty());
  engine::Log(engine::LogKind::Warning, "SEQUENCE: target is gone");
  EXPECT_EQ(reports.Take().size(), 1u);
  Debugger::Log("all is well");
  EXPECT_EQ(log.Message(), "");
  // Switching the component off must also end its listening, or the next error would fill the
  // message again.
  log.SetEnabled(false);
  Debugger::LogError("unheard");
  EXPECT_EQ(log.Message(), "");
}

TEST(SettingDebug, UnreadableValuesAreTheDefaults) {
  engine::Engine engine({});
  EXPECT_EQ(SettingDebug::DoubleClick(), 0.3f);
  SettingDebug::SetValue(SettingDebug::DoubleClickString, "0.21");
  EXPECT_EQ(SettingDebug::DoubleClick(), 0.21f);
  SettingDebug::SetValue(SettingDebug::AbsorbDelayString, "soon");  // once failed in every frame of every coin
  EXPECT_EQ(SettingDebug::AbsorbDelay(), 0);
  EXPECT_EQ(SettingDebug::JoyRadius(), 100);
}

}  // namespace
