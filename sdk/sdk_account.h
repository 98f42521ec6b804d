// The player's account at the first publisher, and what its sign-in answers.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct SDKAccount {
  static constexpr int USER_CACHE = -1, USER_GUEST = 1, USER_ACCOUNT = 2, USER_THIRD = 3;

  std::string uid, nickname;
  int userType = 0;
  bool isUIDChanged = false;
  std::string archiveJson;  // what the publisher has stored for this player
  int isBlack = 0;          // blocked
  int loginStatus = -1;     // 1: signed in, -1: not, others as the publisher says

  static std::optional<SDKAccount> Parse(std::string_view data);  // none when it is no account
};

namespace QSDK::Account {

struct GameServeritem {
  int id = 0;
  std::string name;
  int status = 0;
};

struct GamePlatLoginResult {
  int status = 0;
  std::string black_uid;  // who is blocked
  std::map<std::string, std::string> userAccountMap;
  std::vector<GameServeritem> servers;
  std::optional<GameServeritem> lastLoginServer;
};

struct GameServerLoginResult {
  std::string uid, nickname;
  int64_t regTime = 0;
  std::string archiveTime;
  int64_t serverTime = 0;
};

// Only the makers' editor has somebody to ask; elsewhere the answer is 0 at once. `callback` is called once.
namespace AccountAPI {
template <class Result>
using Callback = std::function<void(int status, const std::string& msg, const std::optional<Result>& result)>;
void doGameLogin(Callback<GamePlatLoginResult> callback);
void doGameServerLogin(std::string_view serverId, std::string_view guid, Callback<GameServerLoginResult> callback);
}  // namespace AccountAPI

}  // namespace QSDK::Account
