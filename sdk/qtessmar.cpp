#include "sdk/qtessmar.h"

#include "core/text.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/settings.h"
#include "sdk/opt_json.h"
#include "sdk/qsdk_android.h"
#include "sdk/rank.h"
#include "sdk/reward_text.h"
#include "sdk/zyqsdk.h"

using namespace engine;
using Vyx::Util::Utils::GetString;

namespace {

constexpr const char* kRenamed = "is_user_nickname_has_modify___-1111";

// Apps whose players sign in before anything is asked, and those that never ask on a phone.
constexpr int kSignInFirst = 307, kOnline[] = {120014, 50011};

void Say(const std::string& text) { Log(LogKind::Info, text); }

std::vector<QRewardItem> RecordsOf(const std::vector<sdk::RewardText>& rewards) {
  std::vector<QRewardItem> items;
  for (const sdk::RewardText& reward : rewards) {
    bool known = reward.type >= 1 && reward.type <= 3;
    items.push_back({reward.id, reward.count, QRewardType(known ? reward.type - 1 : 0)});
  }
  return items;
}

}  // namespace

// --- the start ---

void QTessmar::Created() {
  if (!instance_) instance_ = this;
}

void QTessmar::FirstRun() {
  if (instance_ != this) return;
  Say(GetString("initAPI: ", appId));
  bool editor = QSDKControl::Platform() == QSDK::Platform::Editor;
  if (!editor) chanelId.clear();
  QSDK::ITess& tess = QSDKControl::getTess();
  tess.doInitTess();
  isAlreadyInited_ = true;
  onInit_();
  QRank::Initialize();
  logSender.Initialize();

  if (appId == kSignInFirst && !editor) {
    tess.doInit(0, [this](const std::optional<SDKAccount>& account) {
      Log(LogKind::Error, account ? "登录成功" : "登录失败");
      Call("getPackageListData");
    });
  } else if (editor || std::ranges::find(kOnline, appId) == std::end(kOnline)) {
    Call("getPackageListData");
  }
}

void QTessmar::OnInit(Callback<void()> listener) {
  if (isAlreadyInited_) listener();
  onInit_.Add(std::move(listener));
}
void QTessmar::OnGotPackageListData(Callback<void()> listener) {
  if (isAlreadyGotPacksData_) listener();
  onGotPackageListData_.Add(std::move(listener));
}

void QTessmar::onGotPackageListData(const std::string& data) {
  Json json = sdk::ParseObject(data);
  if (sdk::optInt(json, "status") > 0) {
    QSDKControl& told = QSDKControl::Get();
    told.serverControlData = data;
    const Json& param = json["param"];
    for (const auto& [key, value] : param.Members()) {
      if (!key.empty()) told.serverDynamicData.insert_or_assign(key, sdk::TextOf(value));
    }
    if (QSDKControl::Platform() == QSDK::Platform::Editor && !testParamKey.empty()) {
      told.serverDynamicData.insert_or_assign(testParamKey, testParamValue);
    }
    told.isOpenChannelIcon = sdk::optInt(param, "channelIcon", told.isOpenChannelIcon) > 0;
  }
  isAlreadyGotPacksData_ = true;
  onGotPackageListData_();
}

// --- asking ---

void QTessmar::RegisterSDKInf(std::unique_ptr<QSDKInf> inf) {
  Say("RegisterSDKInf");
  inf_ = std::move(inf);
}

bool QTessmar::IsHaveInternet() const { return sdk::inEditor ? testInternetPC : Device::Get().Online(); }

void QTessmar::Call(std::string_view operation, QSDK::ITess::Given given, sdk::Answer callback) {
  std::string_view hearer = QSDK::HearerOf(operation);
  if (!hearer.empty() && callback) {
    auto& waiting = waiting_[hearer];
    if (operation != "GetCDKeyData") waiting.clear();  // a code is used up by asking: what it brings must not be lost
    waiting.push_back(std::move(callback));
    callback = [self = Self<QTessmar>(), hearer](const std::string& answer) {
      if (self) self->Hear(hearer, answer);
    };
  }
  QSDKControl::getTess().Call(operation, given, callback);
}

void QTessmar::Hear(std::string_view hearer, const std::string& answer) {
  auto& waiting = waiting_[hearer];
  if (waiting.empty()) return;
  auto callback = std::move(waiting.front());
  waiting.erase(waiting.begin());
  callback(answer);
}
template <size_t N>
void QTessmar::HeardBy(const std::string& answer) {
  Hear(QSDK::kHearers[N], answer);
}

void QTessmar::ShowPage(std::string_view operation, QSDK::ITess::Given given) {
  if (inf_) QSDKControl::getTess().SetParamJson(0, inf_->GetGameLevel(true), inf_->getPackageData());
  Call(operation, given);
}

// --- gift codes ---

void QTessmar::GetCDKeyDataAndDealByGame(std::string_view cdKey, CDKeyResult callback) {
  Say("GetCDKeyDataAndDealByGame");
  if (!IsHaveInternet()) return callback(false, {});
  Call("GetCDKeyData", {std::string(cdKey)}, [callback = std::move(callback)](const std::string& answer) {
    auto read = sdk::ParseRewards(answer);
    bool ok = read.status == 1 && read.rewards;
    callback(ok, ok ? RecordsOf(*read.rewards) : std::vector<QRewardItem>());
  });
}

void QTessmar::giveUserReward(const std::string& data) {
  if (inf_) inf_->OnGotServerItemReward(data);
}

// --- the player ---

void QTessmar::Login(const char* operation, int type, LoginResult callback) {
  Call(operation, {type}, [operation, callback = std::move(callback)](const std::string& answer) {
    Say(std::string(operation) + " Result >>> ");
    callback(sdk::optInt(sdk::ParseObject(answer), "status"), answer);
  });
}
void QTessmar::doPlatLogin(int logType, LoginResult callback) { Login("doPlatLogin", logType, std::move(callback)); }
void QTessmar::doAutoPlatLogin(int lastLgType, LoginResult callback) {
  Login("doAutoPlatLogin", lastLgType, std::move(callback));
}

void QTessmar::doGameServerLogin(std::string_view serverId, std::string_view guid,
                                 QSDK::ITess::AccountResult callback) {
  Call("doGameServerLogin", {std::string(serverId), std::string(guid)},
       [callback = std::move(callback)](const std::string& answer) {
         Say("doGameServerLogin Result >>> ");
         std::optional<SDKAccount> account;
         if (auto refused = ParseNumber<int>(answer)) {
           account.emplace().loginStatus = *refused == 1 ? -1 : *refused;
         } else if ((account = SDKAccount::Parse(answer))) {
           account->loginStatus = 1;
         }
         callback(account);
       });
}

void QTessmar::UpdateNickName(std::string_view nickName, std::string_view phoneNum, Result callback) {
  if (!IsHaveInternet()) {
    if (inf_) inf_->ShowAlertTip("网络无连接!");
    return callback(false, "网络无连接");
  }
  Call("UpdateNickName", {std::string(nickName), std::string(phoneNum)},
       [self = Self<QTessmar>(), callback = std::move(callback)](const std::string& answer) {
         std::string status = sdk::optString(sdk::ParseObject(answer), "status");
         if (status == "0" && self && self->inf_) self->inf_->ShowAlertTip("用户名带有敏感词，请重新输入！");
         if (status == "1") Settings::Get().SetInt(kRenamed, 1);
         callback(status == "1", answer);
       });
}
bool QTessmar::IsNicknameMofifed() { return Settings::Get().GetInt(kRenamed) == 1; }

// --- mails ---

void QTessmar::SetMailCountListener(std::function<void(int unread)> listener) {
  mailCountListener_ = std::move(listener);
  GetNeverReadMailNum();
}
void QTessmar::GetNeverReadMailNum(const std::string&) {
  if (mailCountListener_) mailCountListener_(QSDKControl::getTess().Ask<int>("GetUnReadMailNum"));
}

// --- messages ---

void QTessmar::Fields(engine::Fields& f) {
  f("appId", appId)("testParamKey", testParamKey)("testParamValue", testParamValue)("testUidOnPC", testUidOnPC);
  f("chanelId", chanelId)("testInternetPC", testInternetPC);
  f.Method("onGotPackageListData", &QTessmar::onGotPackageListData);
  f.Method("giveUserReward", &QTessmar::giveUserReward).Method("AddItem", &QTessmar::giveUserReward);
  f.Method("addUserItem", &QTessmar::giveUserReward).Method("GetNeverReadMailNum", &QTessmar::GetNeverReadMailNum);
  [&]<size_t... N>(std::index_sequence<N...>) { (f.Method(QSDK::kHearers[N], &QTessmar::HeardBy<N>), ...); }
  (std::make_index_sequence<std::size(QSDK::kHearers)>());
}
