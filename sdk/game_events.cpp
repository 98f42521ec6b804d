/*
 * Turns moments of the game into reports for the second publisher. Most go out three ways: as a
 * toast, as a stream event and as a social event. Tell, TellOnce and TellLevel bundle these for
 * plain, one-time and level events, while TellJson sends a stream event with named values and
 * nothing else. The public functions below choose the names and texts.
 */
#include "sdk/game_events.h"

#include "core/text.h"
#include "engine/json.h"
#include "engine/settings.h"
#include "sdk/zyqsdk.h"

using engine::Json;
using engine::Settings;
using Vyx::Util::Utils::GetString;

namespace GameEvents {
namespace {

void Toast(const std::string& text) { ZYQSDK::User().Call("showTestToast", {text}); }
void Social(const std::string& name, const std::string& data = "") { ZYQSDK::User().Call("sendFBEvent", {name, data}); }

void Tell(const std::string& name, const char* toast) {
  Toast(toast);
  ZYQSDK::SendStreamEvent(name, "", false);
  Social(name);
}
// The mark is kept in the settings under the event's name, such as "tag_FirstLoginRole", and is
// set before sending. Renaming an event would therefore send it once more on installations that
// already sent it.
void TellOnce(const std::string& name, const char* toast) {
  std::string sent = "tag_" + name;
  if (Settings::Get().GetInt(sent) == 1) return;
  Settings::Get().SetInt(sent, 1);
  Tell(name, toast);
}
// The level travels differently on the two ways: for level 7 of "zLevelStart" the stream event
// keeps its name and carries "lv_7", while the social event is named "zLevelStart_7".
void TellLevel(const std::string& name, int level, const std::string& toast) {
  Toast(toast);
  ZYQSDK::SendStreamEvent(name, GetString("lv_", level), false);
  Social(GetString(name, "_", level));
}
void TellJson(std::string_view name, Json::Object data) { ZYQSDK::SendStreamEventJson(name, WriteJson(data), false); }

}  // namespace

void sendEnterMainPage() { TellOnce("FirstLoginScreen", "进入选人界面日志发送"); }
void sendEnterLevelPage() { TellOnce("FirstLoginLevel", "进入关卡选择界面日志发送"); }
void sendEnterRolePage() { TellOnce("FirstLoginRole", "进入选人界面日志发送"); }

void sendStartTutorial() { Tell("StartTutorial", "开始教学日志发送"); }
void sendEndTutorial() {
  Tell("EndTutorial", "教学结束日志发送");
  Social("fb_mobile_tutorial_completion");
}

void sendGameStart(int level) { TellLevel("zLevelStart", level, GetString("开始关卡(", level, ")日志发送")); }
void sendGameResult(int level, bool result) {
  // Only a win sends this additional event, with the level as text: level 7 gives "fb_level" the
  // value "7".
  if (result) Social("fb_mobile_level_achieved", WriteJson(Json::Object{{"fb_level", GetString(level)}}));
  // A lost level 7 goes out as "zLevelFail" with "lv_7", and as the social event "zLevelFail_7".
  TellLevel(result ? "zLevelSuccess" : "zLevelFail", level, GetString("关卡结束(", level, ", ", result, ")日志发送"));
}

void sendLevelUp(std::string_view character, int64_t level) {
  Toast(GetString("升级事件(", character, ", ", level, ")日志发送"));
  TellJson("level_up", {{"character", character}, {"level", level}});
}
void sendSpendVirtualCurrency(std::string_view itemName, std::string_view virtualCurrencyName, double value) {
  Toast(GetString("消耗虚拟货币事件(", itemName, ", ", virtualCurrencyName, ", ", value, ")日志发送"));
  TellJson("spend_virtual_currency",
           {{"item_name", itemName}, {"value", value}, {"virtual_currency_name", virtualCurrencyName}});
}
void sendEarnVirtualCurrency(std::string_view virtualCurrencyName, double value) {
  TellJson("earn_virtual_currency", {{"value", value}, {"virtual_currency_name", virtualCurrencyName}});
}

}  // namespace GameEvents
