/*
 * Puts the game's mark before informational lines and hands them to the engine's log; errors pass
 * through unmarked.
 */
#include "core/debugger.h"

using Vyx::Util::Utils::FormatString;

namespace Debugger {

void Log(std::string_view text) { engine::Log(engine::LogKind::Info, "Tolvane:" + std::string(text)); }
void Log(std::string_view tag, std::string_view text) {
  engine::Log(engine::LogKind::Info, FormatString("Tolvane {0} : {1}", tag, text));
}
void Log(Tag tag, std::string_view text) {
  // Indexed by the tag's number, so the order must follow the enum.
  static const char* names[] = {"eHTTP", "ePurchase", "eTest"};
  engine::Log(engine::LogKind::Info, FormatString("Tolvane:{0} : {1}", names[int(tag)], text));
}
void LogError(std::string_view text) { engine::Log(engine::LogKind::Error, text); }

}  // namespace Debugger
