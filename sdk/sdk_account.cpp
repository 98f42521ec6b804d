/*
 * Reads the publisher's JSON into plain structs and runs the two sign-ins of the editor. Both go
 * through Login, which sets up a receiver and gives its name to the editor. When the answer comes,
 * PlatformResult or ServerResult turns its `data` part into a result. Status and message reach the
 * callback even when there is no result.
 */
#include "sdk/sdk_account.h"

#include "core/text.h"
#include "engine/log.h"
#include "sdk/java_class.h"
#include "sdk/opt_json.h"

using engine::Json;
using namespace sdk;

std::optional<SDKAccount> SDKAccount::Parse(std::string_view data) {
  engine::Log(engine::LogKind::Error, "SDKAccount Parse >> ");  // whose it is stays out of the log
  Json json = ParseObject(data);
  if (!json.IsObject()) return std::nullopt;
  SDKAccount account;
  account.uid = optString(json, "uid");
  account.nickname = optString(json, "nickname");
  // Kept as JSON text, whatever its shape; when it is missing or null the text stays empty.
  if (const Json& archive = json["archive"]; !archive.IsNull()) account.archiveJson = WriteJson(archive);
  // -2 marks a type that was not sent, apart from USER_CACHE, which is -1.
  account.userType = optInt(json, "userType", -2);
  account.isBlack = optInt(json, "is_black");
  account.isUIDChanged = optInt(json, "changed") == 1;
  // `loginStatus` is not read from the data and is still -1 here.
  return account;
}

namespace QSDK::Account {
namespace {

constexpr int kBlocked = 1001;

std::optional<GameServeritem> ServerOf(const Json& json) {
  if (!json.IsObject()) return std::nullopt;
  return GameServeritem{optInt(json, "id"), optString(json, "name"), optInt(json, "status")};
}

std::optional<GamePlatLoginResult> PlatformResult(int status, const std::string& msg, const Json& data) {
  GamePlatLoginResult result{status, {}, {}, {}, {}};
  // With this status the uid stands in the message between the first and the second colon:
  // "blocked: 42 :x" gives "42". Without a second colon all the rest is taken.
  if (size_t colon = msg.find(':'); status == kBlocked && colon != msg.npos) {
    std::string_view behind = std::string_view(msg).substr(colon + 1);
    result.black_uid = Trimmed(behind.substr(0, behind.find(':')));
  }
  for (const auto& [key, value] : data["map"].Members()) result.userAccountMap[key] = TextOf(value);
  for (const Json& server : data["servers"].Items()) {
    // Entries that are no objects are left out, so the list may be shorter than the one that was
    // sent.
    if (auto item = ServerOf(server)) result.servers.push_back(std::move(*item));
  }
  // An id of 0 or less counts as no last server, and the field stays unset.
  if (auto last = ServerOf(data["last_login_server"]); last && last->id > 0) result.lastLoginServer = std::move(last);
  return result;
}

std::optional<GameServerLoginResult> ServerResult(int, const std::string&, const Json& data) {
  const Json& user = data["user"];
  // Without a user there is no result, unlike PlatformResult, which gives one for whatever data it
  // gets.
  if (!user.IsObject()) return std::nullopt;
  return GameServerLoginResult{optString(user, "uid"), optString(user, "nickname"), optNumber<int64_t>(user, "regTime"),
                               optString(user["archive"], "time"), optNumber<int64_t>(user, "time")};
}

// What the makers' editor is asked, and how its answer is read.
template <class Result>
void Login(const char* method, std::vector<engine::BridgeValue> given, const char* nobody,
           std::optional<Result> (*read)(int, const std::string&, const Json&), AccountAPI::Callback<Result> callback) {
  // Outside the editor the callback is called before this returns, with `nobody` as its message.
  if (!inEditor) return callback(0, nobody, std::nullopt);
  auto& receiver = OnStringResult::Wait(Vyx::Util::Utils::GetString(method, "_Result_Callback_"),
                                        [read, callback = std::move(callback)](const std::string& text) {
                                          // -1 and -2 are made here, for no answer and for one
                                          // that cannot be read; other statuses are passed on as
                                          // they came.
                                          if (text.empty()) return callback(-1, "服务器获取数据失败", std::nullopt);
                                          Json answer = ParseObject(text);
                                          if (!answer.IsObject())
                                            return callback(-2, "服务器数据解析失败", std::nullopt);
                                          int status = optInt(answer, "status");
                                          std::string msg = optString(answer, "msg", "0");
                                          callback(status, msg, read(status, msg, answer["data"]));
                                        });
  constexpr std::string_view kEditor = "QSDK_Account";
  // When the editor lacks the method, an empty answer takes the usual way: the callback hears -1
  // and the receiver is removed.
  if (!engine::Bridge::Get().Has(kEditor, method)) return receiver.OnResult("");
  // The name goes last, behind the method's own arguments: server id, guid, name.
  given.push_back(std::string(receiver.Name()));
  engine::Bridge::Get().CallWith(kEditor, method, given);
}

}  // namespace

void AccountAPI::doGameLogin(Callback<GamePlatLoginResult> callback) {
  Login<GamePlatLoginResult>("doGameLogin", {}, "not impl", PlatformResult, std::move(callback));
}
void AccountAPI::doGameServerLogin(std::string_view serverId, std::string_view guid,
                                   Callback<GameServerLoginResult> callback) {
  Login<GameServerLoginResult>("doGameServerLogin", {std::string(serverId), std::string(guid)}, "", ServerResult,
                               std::move(callback));
}

}  // namespace QSDK::Account
