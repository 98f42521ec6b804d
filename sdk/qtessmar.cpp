/*
 * Joins the game to the publisher's bridge in both directions. At the start it readies the items
 * and the bridge, tells the listeners and, depending on the app, signs in or asks for the remote
 * settings. Questions leave through Call; where the answer returns by a named method, the callback
 * waits in waiting_ until Hear finds it, and Fields makes those names known. Rewards granted here
 * pass through giveUserReward, which changes QItemManager and then tells the game through inf_.
 * Until RegisterSDKInf has been called, no tip is shown and no reward is given.
 */
#include "sdk/qtessmar.h"

#include "core/text.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/screen.h"
#include "engine/settings.h"
#include "sdk/channel.h"
#include "sdk/item_store.h"
#include "sdk/opt_json.h"
#include "sdk/player_utils.h"
#include "sdk/qsdk_android.h"
#include "sdk/qsdk_manager.h"
#include "sdk/rank.h"
#include "sdk/reward_text.h"
#include "sdk/zyqsdk.h"

using namespace engine;
using Vyx::Util::Utils::GetString;

namespace {

// The key under which a successful renaming is kept. With another text here, IsNicknameMofifed
// would no longer find renamings already saved.
constexpr const char* kRenamed = "is_user_nickname_has_modify___-1111";

constexpr int kSignInFirst = 307;  // an app whose players sign in before anything is asked

void Say(const std::string& text) { Log(LogKind::Info, text); }

std::vector<QRewardItem> RecordsOf(const std::vector<sdk::RewardText>& rewards) {
  std::vector<QRewardItem> items;
  for (const sdk::RewardText& reward : rewards) {
    // Types 1 to 3 become the enum values 0 to 2, and an unknown type falls back to 0: 3 gives 2,
    // 7 gives 0.
    bool known = reward.type >= 1 && reward.type <= 3;
    items.push_back({reward.id, reward.count, QRewardType(known ? reward.type - 1 : 0)});
  }
  return items;
}

}  // namespace

// --- the start ---

void QTessmar::Created() {
  // A second object does not take the first one's place. FirstRun makes the same comparison and
  // leaves before it starts anything twice.
  if (!Instance()) Single::Created();
}

void QTessmar::FirstRun() {
  if (Instance() != this) return;
  Say(GetString("initAPI: ", appId));
  QItemManager::Instance().LoadConfig();
  bool editor = QSDKControl::Platform() == QSDK::Platform::Editor;
  // The channel set on the object serves the editor alone, so a phone starts with none.
  if (!editor) chanelId.clear();
  QSDK::ITess& tess = QSDKControl::getTess();
  tess.doInitTess();
  // Set before the listeners run, so that one who calls OnInit from inside is answered at once.
  isAlreadyInited_ = true;
  onInit_();
  if (auto* build = QSDKManager::Instance()) build->Initialize();
  QRank::Initialize();
  logSender.Initialize();

  // Three ways to the remote settings: app 307 on a phone asks once the sign-in has ended, well or
  // badly; the editor asks at once, for 307 too; other apps ask at once unless Is307Online holds,
  // and then nothing is asked here.
  if (appId == kSignInFirst && !editor) {
    tess.doInit(0, [self = Self<QTessmar>()](const std::optional<SDKAccount>& account) {
      Log(LogKind::Error, account ? "登录成功" : "登录失败");
      if (self) self->getPackageListData();
    });
  } else if (editor || !Is307Online()) {
    getPackageListData();
  }
}

void QTessmar::getPackageListData() {
  // The answer may come when this object is gone, so the callback holds a handle and tests it
  // before use.
  Call("getPackageListData", {}, [self = Self<QTessmar>()](const std::string& data) {
    if (self) self->onGotPackageListData(data);
  });
}

void QTessmar::OnInit(Callback<void()> listener) {
  if (isAlreadyInited_) listener();
  // A listener who was called at once is added as well, and so hears later rounds too.
  onInit_.Add(std::move(listener));
}
void QTessmar::OnGotPackageListData(Callback<void()> listener) {
  // The settings can arrive more than once, since the publisher's side may call
  // onGotPackageListData itself. A listener added late is called now and again with each later
  // arrival.
  if (isAlreadyGotPacksData_) listener();
  onGotPackageListData_.Add(std::move(listener));
}

bool QTessmar::IsShowLottery() { return QBaseData::GetServerParamB("ShowCjGifts", false); }
// The four stores named below show the page whatever the remote setting says; elsewhere the
// setting decides, and without one the page is shown.
bool QTessmar::UseValidateUI() { return IsForceValidateUIChannel() || QBaseData::GetServerParamB("ShowBtUI", true); }
bool QTessmar::IsForceValidateUIChannel() {
  using namespace QChannelID;
  return IsOppo() || Is4399() || IsHuawei() || IsVIVO();
}

void QTessmar::onGotPackageListData(const std::string& data) {
  Json json = sdk::ParseObject(data);
  // Without a positive status the earlier data and settings stay as they were, yet the listeners
  // below are still told that the asking is over.
  if (sdk::optInt(json, "status") > 0) {
    QSDKControl& told = QSDKControl::Instance();
    told.serverControlData = data;
    const Json& param = json["param"];
    for (const auto& [key, value] : param.Members()) {
      // Settings are merged: a key that the new answer lacks keeps its earlier value.
      if (!key.empty()) told.serverDynamicData.insert_or_assign(key, sdk::TextOf(value));
    }
    // Comes after the loop, so that the test value wins over one of the same name from the
    // publisher.
    if (QSDKControl::Platform() == QSDK::Platform::Editor && !testParamKey.empty()) {
      told.serverDynamicData.insert_or_assign(testParamKey, testParamValue);
    }
    if (!param["appLog"].IsNull()) QPlayerUtils::Save("appLog", sdk::optInt(param, "appLog"));
    // The present value is the default, so an answer without channelIcon leaves the icon as it
    // was.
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

std::string QTessmar::UID() { return QSDKControl::getTess().Ask<std::string>("getUID"); }
std::string QTessmar::NickName() { return QSDKControl::getTess().Ask<std::string>("GetNickName"); }
std::string QTessmar::getChannelID() { return QSDKControl::getTess().Ask<std::string>("getChannelID"); }

// An operation with a hearer may be answered in two ways: to the call itself, which carries its
// number, or to the named method, which carries none. The first to arrive takes the callback out
// of waiting_, so it runs once. Operations without a hearer hand the callback straight to the
// bridge.
void QTessmar::Call(std::string_view operation, QSDK::ITess::Given given, sdk::Answer callback) {
  std::string_view hearer = QSDK::HearerOf(operation);
  if (!hearer.empty() && callback) {
    auto& waiting = waiting_[hearer];
    if (operation != "GetCDKeyData") waiting.clear();  // a code is used up by asking: what it brings must not be lost
    // Numbers start at 1, which leaves 0 free to mean an answer that names no call.
    waiting.emplace(++calls_, std::move(callback));
    callback = [self = Self<QTessmar>(), hearer, call = calls_](const std::string& answer) {
      if (self) self->Hear(hearer, answer, call);
    };
  }
  QSDKControl::getTess().Call(operation, given, callback);
}

void QTessmar::Hear(std::string_view hearer, const std::string& answer, int call) {
  auto& waiting = waiting_[hearer];
  // The map is sorted by call number, so begin() is the oldest. With calls 4 and 5 waiting, an
  // answer without a number goes to 4 and the next one to 5.
  auto found = call ? waiting.find(call) : waiting.begin();
  // Nobody waits any more: a newer call has pushed this one out, or it was answered the other way.
  if (found == waiting.end()) return;
  // Taken out and erased before it runs, because the callback may itself use Call for the same
  // hearer and change this map.
  auto callback = std::move(found->second);
  waiting.erase(found);
  callback(answer);
}
// The method called by name receives only the answer; N restores which name it was, and so whose
// callbacks to look through.
template <size_t N>
void QTessmar::HeardBy(const std::string& answer) {
  Hear(QSDK::kHearers[N], answer);
}

void QTessmar::Tip(const std::string& text) {
  if (inf_) inf_->ShowAlertTip(text);
}

// --- gift codes ---

void QTessmar::GetCDKeyDataAndDealByGame(std::string_view cdKey, CDKeyResult callback) {
  Say("GetCDKeyDataAndDealByGame");
  if (!IsHaveInternet()) return callback(false, {});
  Call("GetCDKeyData", {std::string(cdKey)}, [callback = std::move(callback)](const std::string& answer) {
    auto read = sdk::ParseRewards(answer);
    // Success needs both status 1 and a readable list; otherwise the game gets false with no
    // rewards.
    bool ok = read.status == 1 && read.rewards;
    callback(ok, ok ? RecordsOf(*read.rewards) : std::vector<QRewardItem>());
  });
}

void QTessmar::GetCDKeyData(std::string_view cdKey, Result callback) {
  Say("GetCDKeyData");
  if (!IsHaveInternet()) {
    Tip("网络异常，请检查你的网络！");
    return callback(false, "网络异常");
  }
  Call("GetCDKeyData", {std::string(cdKey)},
       [self = Self<QTessmar>(), callback = std::move(callback)](const std::string& answer) {
         Json json = sdk::ParseObject(answer);
         bool ok = sdk::optInt(json, "status") == 1;
         if (ok && self) {
           // Marks the source for the game, which receives this text in OnGotServerItemReward. The
           // callback below still gets the answer unchanged.
           json.Set("from", "cdkey");
           self->giveUserReward(WriteJson(json));
         }
         callback(ok, answer);
       });
}

// What is said of it.
std::string QTessmar::Give(const sdk::RewardText& reward) {
  auto [type, id, count] = reward;
  auto& items = QItemManager::Instance();
  const QItem* item = items.GetItem(id);
  std::string said;
  if (type == 1) {
    if (item && count >= 1) said = GetString("恭喜你获得", item->name, "x", count, "\n");
    if (item) items.DealChangeItem(id, count);
    inf_->ChangeItemCount(id, count, true);
  } else if (type == 2) {
    if (item && count >= 1) said = GetString("恭喜你升级", item->name, " x ", count, "级\n");
    if (item) items.UpgradeItem(id, count);
    inf_->UpgradeItem(id, count, true);
  } else if (type == 3 && id == -1) {
    inf_->OpenLevel(-1, QOpenLevelType::All);
    said = "恭喜你解锁所有关卡\n";
  } else if (type == 3 && id == 0) {
    inf_->OpenLevel(count, QOpenLevelType::Next);
    // Here the count is a number of further levels, while with id 1 below it is the level to
    // reach.
    said = GetString("恭喜你解锁了", count, "关卡\n");
  } else if (int level = inf_->GetGameLevel(true); type == 3 && id == 1 && level < count) {
    inf_->OpenLevel(count, QOpenLevelType::UpTo);
    said = GetString("恭喜你解锁了", int64_t(count) - level, "关卡\n");
  }
  return said;
}

void QTessmar::giveUserReward(const std::string& data) {
  Say("giveUserReward");
  Json json = sdk::ParseObject(data);
  // An empty text or status 0 is refused with a tip; other text that is no object is dropped
  // silently.
  if (data.empty() || (json.IsObject() && sdk::optInt(json, "status") == 0)) return Tip("无效的操作！");
  if (!json.IsObject() || !inf_) return;
  // Tips are gathered into one message for the whole list. When no list can be read, the game is
  // told only if data is null; any other data ends here.
  if (auto rewards = sdk::ParseRewards(data).rewards) {
    std::string said;
    for (const sdk::RewardText& reward : *rewards) said += Give(reward);
    Tip(said);
  } else if (!json["data"].IsNull()) {
    return Say("data value null?");
  }
  inf_->OnGotServerItemReward(data);
}

void QTessmar::reduceUserItems(const std::string& value) {
  auto numbers = sdk::NumbersOf(value, 2);
  auto& items = QItemManager::Instance();
  // The text "5002_30" uses 30 of item 5002. The tip follows only if UseItem agrees, which is also
  // why the item is looked up without a test.
  if (numbers[0] <= 0 || !items.UseItem(numbers[0], numbers[1])) return;
  Tip(GetString("消耗", items.GetItem(numbers[0])->name, " x ", std::abs(int64_t(numbers[1]))));
}

// --- the player ---

void QTessmar::Login(const char* operation, int type, LoginResult callback) {
  // The callback keeps the bare pointer to the operation's name, so callers must pass text that
  // outlives the answer, as the two literals below do.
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
         // A bare number is a refusal, but 1 would look like the success set below, so it becomes
         // -1: "1" gives -1, "3" gives 3, a readable account gives 1. Anything else leaves the
         // account empty.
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
    Tip("网络无连接!");
    return callback(false, "网络无连接");
  }
  Call("UpdateNickName", {std::string(nickName), std::string(phoneNum)},
       [self = Self<QTessmar>(), callback = std::move(callback)](const std::string& answer) {
         Json json = sdk::ParseObject(answer);
         std::string status = sdk::optString(json, "status");
         // Status 0 is the one refusal that gets its own tip; the callback hears of every outcome.
         if (status == "0" && self) self->Tip("用户名带有敏感词，请重新输入！");
         if (status == "1") Settings::Get().SetInt(kRenamed, 1);
         if (status == "1" && sdk::inEditor) Settings::Get().SetText("nickname", sdk::optString(json, "nickname"));
         callback(status == "1", answer);
       });
}
bool QTessmar::IsNicknameMofifed() { return Settings::Get().GetInt(kRenamed) == 1; }

// --- the publisher's pages ---

void QTessmar::TellHowItGoes() {
  if (!inf_) return;
  QSDKControl::getTess().SetParamJson(QRank::highestScore(), inf_->GetGameLevel(true), inf_->getPackageData());
}

void QTessmar::OpenWebPage(const std::string& linkType) {
  if (!IsHaveInternet()) return Tip("网络异常");
  // The publisher gets the state of the game before the page opens, first through SetParamJson and
  // then through setPlayerData. Without inf_ the page data lacks dropCount and level.
  TellHowItGoes();
  Json::Object page{{"distance", QRank::highestDistance()}, {"score", QRank::highestScore()}};
  if (inf_) page.push_back({"dropCount", inf_->getPackageData()}), page.push_back({"level", inf_->GetGameLevel(true)});
  page.push_back({"linkType", linkType});
  Call("setPlayerData", {WriteJson(page)});
  Call("showWebPage", {linkType});
}

bool QTessmar::ShowActivityPage(bool autoAlertTip) {
  TellHowItGoes();
  // Ask gives false also when the bridge returns something other than a bool.
  bool shown = QSDKControl::getTess().Ask<bool>("ShowActivityPage");
  if (!shown && autoAlertTip) Tip(IsHaveInternet() ? "活动暂未开启，敬请期待" : "数据异常，请检查你的网络");
  return shown;
}

QPhoneScreenInfo QTessmar::getPhoneScreenInfo() const {
  const Screen& screen = Screen::Get();
  constexpr float kUsualDpi = 160;
  // The engine's figures serve when the bridge has none. Density is relative to 160 dpi: 320 dpi
  // gives 2.
  return QSDKControl::getTess().getPhoneScreenInfo().value_or(
      QPhoneScreenInfo{screen.Width(), screen.Height(), int(screen.Dpi()), screen.Dpi() / kUsualDpi});
}

// Replaces an earlier listener; an empty function ends the reports.
void QTessmar::SetMailCountListener(std::function<void(int unread)> listener) {
  mailCountListener_ = std::move(listener);
  GetNeverReadMailNum();
}
void QTessmar::GetNeverReadMailNum(const std::string&) {
  if (mailCountListener_) mailCountListener_(QSDKControl::getTess().Ask<int>("GetUnReadMailNum"));
}

void QTessmar::delMail(const std::vector<std::string>& ids, sdk::Answer callback) {
  std::string all;
  // The ids travel as one text: "a" and "b" become "a|b".
  for (const std::string& id : ids) all += (all.empty() ? "" : "|") + id;
  Call("delMail", {all}, std::move(callback));
}

void QTessmar::getResVersion(const std::string& name, const std::string& resVersion,
                             std::function<void(const std::optional<QResModel>&)> callback) {
  Call("getResVersion", {name, resVersion},
       [callback = std::move(callback)](const std::string& answer) { callback(QResModel::parse(answer)); });
}

// --- what the publisher's side says by itself ---

void QTessmar::OnUIDChanged(const std::string& accounts) {
  Json json = sdk::ParseObject(accounts);
  // Each account is JSON text inside the JSON, hence the second parse. Either side may come out
  // empty.
  OnAccountChangedListener(SDKAccount::Parse(sdk::optString(json, "old")),
                           SDKAccount::Parse(sdk::optString(json, "new")));
}
// Text that is no number counts as 0, so as not signed in.
void QTessmar::OnChannelLogin(const std::string& status) { OnChannelLoginListener(ParseNumber(status, 0) == 1); }
void QTessmar::OnChannelSuccess(const std::string&) { OnChannelLoginListener(true); }
void QTessmar::JumpActivity(const std::string& url) { OnActivityJumpEvent(url); }

void QTessmar::CertificatioinCallback(const std::string& person) {
  Json json = sdk::ParseObject(person);
  OnRealNameCallbackForVersion(sdk::optString(json, "username"), sdk::optString(json, "sfcard"),
                               sdk::optInt(json, "age"));
}

// The text is stored before the listeners hear it, so that one added later can be given the
// latest.
void QTessmar::OnGuestPlayTimeLimit(const std::string& left) { onGuestPlayTimeLimit_(guestPlayTime_ = left); }
void QTessmar::OnGuestPlayTimeLimitEvent(Callback<void(const std::string& left)> listener) {
  if (!guestPlayTime_.empty()) listener(guestPlayTime_);
  onGuestPlayTimeLimit_.Add(std::move(listener));
}

void QTessmar::SDKDialogShow(const std::string& shown) {
  // Anything but "1" counts as a closing, and the count stops at 0: "1", "1", "0", "0", "0" gives
  // 1, 2, 1, 0, 0.
  dialogs_ = std::max(0, dialogs_ + (shown == "1" ? 1 : -1));
  OnSDKDialogShowEvent2(shown == "1", dialogs_);
}

void QTessmar::Fields(engine::Fields& f) {
  f(FIELDS(appId, testParamKey, testParamValue, testUidOnPC, chanelId, testInternetPC));
  // These names are called from outside as text, so they must stay even if the functions are
  // renamed. Several names may share one function.
  f.Method("onGotPackageListData", &QTessmar::onGotPackageListData);
  f.Method("giveUserReward", &QTessmar::giveUserReward).Method("AddItem", &QTessmar::giveUserReward);
  f.Method("addUserItem", &QTessmar::giveUserReward).Method("GetNeverReadMailNum", &QTessmar::GetNeverReadMailNum);
  f.Method("reduceUserItems", &QTessmar::reduceUserItems).Method("OnUIDChanged", &QTessmar::OnUIDChanged);
  f.Method("LeShiLoginStatus", &QTessmar::OnChannelLogin).Method("JumpActivity", &QTessmar::JumpActivity);
  f.Method("LoginQHSuccess", &QTessmar::OnChannelSuccess).Method("LoginAZSuccess", &QTessmar::OnChannelSuccess);
  f.Method("CertificatioinCallback", &QTessmar::CertificatioinCallback);
  f.Method("OnGuestPlayTimeLimit", &QTessmar::OnGuestPlayTimeLimit);
  f.Method("SDKDialogShow", &QTessmar::SDKDialogShow);
  // Adds one method for each entry of kHearers, so a new entry there needs no line here.
  [&]<size_t... N>(std::index_sequence<N...>) { (f.Method(QSDK::kHearers[N], &QTessmar::HeardBy<N>), ...); }
  (std::make_index_sequence<std::size(QSDK::kHearers)>());
}
