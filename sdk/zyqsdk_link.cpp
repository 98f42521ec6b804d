/*
 * Receives the messages that the publisher's side sends by name and passes them on to the game.
 * SDKCallbackInf turns each text into numbers, rewards or settings; what is meant for the game
 * goes to the SDKCallback from mInf() and is only logged when there is none. SDKLinkUI holds what
 * must last: the Java classes, the settings from afar and the waiting callbacks, which the rest of
 * the SDK reaches through Made(). The strings in the two Fields methods are the names that
 * messages are addressed to, so they must keep matching the sender's.
 */
#include "sdk/zyqsdk_link.h"

#include "core/text.h"
#include "engine/log.h"
#include "engine/scene.h"
#include "sdk/game_log.h"
#include "sdk/opt_json.h"
#include "sdk/reward_text.h"

using namespace engine;
using Vyx::Util::Utils::GetString;

namespace ZYQSDK {
namespace {

void Say(const std::string& text) { Log(LogKind::Error, "SDKCallbackInf " + text); }

// Only type 3 looks at the id: 1, 0 and -1 choose among the level rewards, while type 3 with id 7
// is a plain AddItem.
GRewardType TypeOf(const sdk::RewardText& reward) {
  if (reward.type == 1) return GRewardType::AddItem;
  if (reward.type == 2) return GRewardType::UpgradeItem;
  if (reward.type != 3) return GRewardType::Unknown;
  switch (reward.id) {
    case 1:
      return GRewardType::UpTo;
    case 0:
      return GRewardType::Next;
    case -1:
      return GRewardType::All;
    default:
      return GRewardType::AddItem;
  }
}

}  // namespace

// An accepted answer with an empty list gives empty Rewards, not nullopt. onGotCDKey and getCDKey
// rely on the difference, since nullopt is how they know a refused code.
std::optional<Rewards> RewardsOf(std::string_view answer) {
  auto read = sdk::ParseRewards(answer);
  if (read.status == 0 || !read.rewards) return std::nullopt;
  Rewards items;
  for (const sdk::RewardText& reward : *read.rewards) {
    items.push_back({reward.id, reward.count, reward.type, TypeOf(reward)});
  }
  return items;
}

// --- what the publisher sends by itself ---

void SDKCallbackInf::onMailCountChanged(const std::string& text) {
  Say("onMailCountChanged:" + text);
  if (auto* game = mInf()) game->OnMailCountChanged(ParseNumber(text, 0));
}

void SDKCallbackInf::giveUserReward(const std::string& text) {
  Say("giveUserReward:" + text);
  auto items = RewardsOf(text);
  if (auto* game = mInf(); game && items) game->OnGotServerData(text, *items);
}

void SDKCallbackInf::reduceUserItems(const std::string& text) {
  Say("reduceUserItems:" + text);
  if (text.find('_') == text.npos) return;
  auto numbers = sdk::NumbersOf(text, 2);
  // The first number is the item and the second its count; typeId stays 0, as no type was sent.
  if (auto* game = mInf()) game->OnGotServerData(text, {{numbers[0], numbers[1], 0, GRewardType::UseItem}});
}

void SDKCallbackInf::commonMethod(const std::string& text) {
  Json json = sdk::ParseObject(text);
  Say("commonMethod:" + sdk::optString(json, "method") + "," + sdk::optString(json, "param"));
}

void SDKCallbackInf::onGotPackListData(const std::string& text) {
  Say("onGotPackListData:" + text);
  SDKLinkUI& own = SDKLinkUI::Made();
  Json json = sdk::ParseObject(text);
  // A key that is sent again replaces its old value, and one that is not mentioned keeps what it
  // had.
  for (const auto& [key, value] : json["param"].Members()) {
    if (key.empty()) continue;
    std::string kept = sdk::TextOf(value);
    Log(LogKind::Error, GetString(key, " => ", kept));
    own.serverDynamicData.insert_or_assign(key, std::move(kept));
  }
  if (own.OnGotPackageListDataEvent.Empty()) return;
  Log(LogKind::Error, "call event");
  // Called after the loop, so that listeners find the new settings already in place.
  own.OnGotPackageListDataEvent(text);
}

void SDKCallbackInf::onGotCDKey(const std::string& text) {
  Say("onGotCDKey:" + text);
  if (RewardsOf(text)) return giveUserReward(text);
  if (auto* game = mInf()) game->ShowTips("Invalid Code");
}

void SDKCallbackInf::jumpPage(const std::string& text) {
  Say("jumpPage : " + text);
  if (auto* game = mInf()) game->JumpPage(text);
}

void SDKCallbackInf::UseUIMode(const std::string& text) {
  Say("UseUIMode:" + text);
  if (auto* game = mInf()) game->UseUIMode(ParseNumber(text, 0));
}

void SDKCallbackInf::Fields(engine::Fields& f) {
  using Me = SDKCallbackInf;
  f.Method("onMailCountChanged", &Me::onMailCountChanged).Method("commonMethod", &Me::commonMethod);
  f.Method("giveUserReward", &Me::giveUserReward).Method("AddItem", &Me::giveUserReward);
  f.Method("reduceUserItems", &Me::reduceUserItems).Method("onGotPackListData", &Me::onGotPackListData);
  f.Method("onGotCDKey", &Me::onGotCDKey).Method("jumpPage", &Me::jumpPage).Method("UseUIMode", &Me::UseUIMode);
}

// --- what is asked, and what lasts ---

SDKLinkUI::SDKLinkUI()
    : user("com.solvane.gp.sdks.account.GPSDK", kUserRows, false),
      log("com.solvane.gp.sdks.account.log.LogAPI", sdk::kLogRows, false),
      analystics("com.solvane.gp.sdks.analysis.Analystics", kAnalysticsRows, false) {}

SDKLinkUI& SDKLinkUI::Made() {
  if (SDKLinkUI* link = Instance()) return *link;
  Object* object = Scene::Get().Find(kName);
  if (!object) object = &Object::Make(kName);
  // Both components sit on the one object, so that a message to kName finds the handlers of
  // either.
  object->Add<SDKCallbackInf>();
  return object->Add<SDKLinkUI>();
}

// The text is ignored: the message only prompts a fresh question. mInf is the member here, not the
// function that the handlers above call.
void SDKLinkUI::getNeverReadMailNum(const std::string&) {
  if (mInf) mInf->OnMailCountChanged(user.Ask<int>("getNeverReadMailNum"));
}
void SDKLinkUI::OnUploadRankScoreResultReceiver(const std::string& text) {
  if (uploadRankCB) uploadRankCB(text);
}
void SDKLinkUI::OnGetRankDataResultReceiver(const std::string& text) {
  if (getRanksDataCB) getRanksDataCB(text);
}

void SDKLinkUI::RefuseStoragePermission(const std::string&) {
  Log(LogKind::Error, GetString("RefuseStoragePermission>>>>", OnRefuseStoragePermissionEvent.Size()));
  // Only a refusal that nobody heard is remembered, for a listener that comes later. It is checked
  // before the call, while the list is still as the message found it.
  if (OnRefuseStoragePermissionEvent.Empty()) isAlreadyRefuseStoragePermission = true;
  OnRefuseStoragePermissionEvent();
}

void SDKLinkUI::Fields(engine::Fields& f) {
  using Me = SDKLinkUI;
  f.Method("getNeverReadMailNum", &Me::getNeverReadMailNum);
  f.Method("OnUploadRankScoreResultReceiver", &Me::OnUploadRankScoreResultReceiver);
  f.Method("OnGetRankDataResultReceiver", &Me::OnGetRankDataResultReceiver);
  f.Method("RefuseStoragePermission", &Me::RefuseStoragePermission);
}

}  // namespace ZYQSDK
