#include "save/login.h"

#include "core/debugger.h"
#include "core/game_time.h"
#include "core/run_doors.h"
#include "core/screen_doors.h"
#include "engine/numbers.h"
#include "net/login.h"
#include "save/local_save.h"
#include "tables/equipment.h"
#include "tables/registry.h"
#include "tables/skills.h"

namespace LocalSave {
namespace {

using core::Ask;
using GameProtocol::CEquipmentItem, GameProtocol::CRespUserLoginPacket;

constexpr uint32_t kLastCard = 999;  // equipment has higher ids

// Changes with everything that the player gets, pays or raises.
int64_t Owned() {
  const UserInfo& user = GetUserInfo();
  uint64_t sum = 1;
  auto add = [&](auto... values) { ((sum = sum * 1'000'003 + uint64_t(values)), ...); };
  add(user.Gold, user.Diamond, user.Exp, user.Level);
  for (auto& one : Player::Get().equips.list) add(one->EquipID, one->Level, one->Count);
  for (auto& [id, card] : GetCards()) add(card.level);
  return int64_t(sum);
}

void TakeOverItems(const std::vector<CEquipmentItem>& items) {
  auto& tables = Tables();
  std::vector<CEquipmentItem> equips, cards;
  for (const CEquipmentItem& item : items) {
    int id = engine::ToInt(item.m_nEquipID);
    if (item.m_nEquipID > kLastCard) {
      if (tables.Equip_equip().GetBeanById(id)) equips.push_back(item);
    } else if (tables.Skill_slotout().GetBeanById(id)) {
      cards.push_back(item);
    }
  }
  // Every account has things: without any, the list is missing.
  if (!equips.empty()) Equip_Set(equips);
  Card_Set(cards);
}

void TakeOverAmounts(const CRespUserLoginPacket& reply) {
  UserInfo& user = GetUserInfo();
  user.Gold = user.Show_Gold = reply.m_nCoins;
  user.Diamond = user.Show_Diamond = reply.m_nDiamonds;
  user.Exp = user.Show_Exp = reply.m_nExperince;
  if (auto* keys = reply.GetRestore(CRespUserLoginPacket::ELifeItemIndex)) {
    UserInfo_SetKeyTime(keys->m_i64Timestamp);
    user.Key = user.Show_Key = keys->m_nMin;
  }
  user.Level = reply.m_nLevel;
  user.reborncount = reply.m_nBattleRebornCount;
  user.DiamondNormalExtraCount = reply.m_nExtraNormalDiamondItem;
  user.DiamondLargeExtraCount = reply.m_nExtraLargeDiamondItem;
  user.FicheNormalExtraCount = user.FicheLargeExtraCount = 0;
  int draws = engine::ToInt(reply.m_nTreasureRandomCount);
  DropCard_Init(draws);
  Data().mFakeCardCost.InitCount(draws);
  Stage_InitNextID(reply.m_nLayerBoxID);
  mStage().InitMaxLevel(reply.m_nMaxLayer);
  mHarvest() = {};
  SaveUserInfo(true);
}

// A wait for a free box. One that has begun here is not disturbed.
void TakeOverBox(TimeBoxType type, const GameProtocol::CRestoreItem* item, bool whole) {
  if (!item) return;
  if (whole) UsserInfo_SetTimeBoxCount(type, item->m_nMin);
  if (whole || GetTimeBoxTime(type) == TimeBoxOne::kNotStarted) SetTimeBoxTime(type, item->m_i64Timestamp);
}

// What it has reached elsewhere.
bool Further(const CRespUserLoginPacket& reply) {
  return std::pair<int, int>(reply.m_nMaxLayer, reply.m_nLevel) > std::pair(mStage().MaxLevel, GetLevel());
}

void Apply(const CRespUserLoginPacket& reply) {
  using Reply = CRespUserLoginPacket;
  // Not the account's id: who knows it can speak for the player.
  for (auto [name, value] : std::initializer_list<std::pair<const char*, int64_t>>{
           {"m_nCoins", reply.m_nCoins},
           {"m_nDiamonds", reply.m_nDiamonds},
           {"m_nExperince", reply.m_nExperince},
           {"m_nLevel", reply.m_nLevel},
           {"m_nMaxLayer", reply.m_nMaxLayer},
           {"m_lHarvestTimestamp", reply.GetHarvestTime()},
           {"m_nExtraNormalDiamondItem", reply.m_nExtraNormalDiamondItem},
           {"m_nExtraLargeDiamondItem", reply.m_nExtraLargeDiamondItem}})
    Debugger::LogFormat("{0} : {1}", name, value);

  const uint64_t before = GetServerUserID();
  bool whole = TakesOver(reply), known = true;
  if (before && before != reply.m_nUserRawId) {
    known = Player::Get().ChangeAccount(reply.m_nUserRawId);
    whole = !known || Further(reply);
  }
  if (whole && known && before != reply.m_nUserRawId) Player::Get().BeginAnew();
  mGuideData().SetGameSystemMask(mGuideData().mGameSystemMask | reply.m_nGameSystemMask);
  if (auto& run = Player::Get().run.record; run && !before) {
    run->serveruserid = reply.m_nUserRawId;  // what was begun before the first login goes on as this account's
    Player::Get().thread.DoThreadSave(EThreadWriteType::eBattle);
  }
  if (!before && !GetUserInfo().UserID_Temp.empty()) RefreshUserIDFromTemp();  // there was no other to choose between
  SetServerUserID(reply.m_nUserRawId);
  GetUserInfo().bLogined = true;
  core::ServerClock::Get().SetNetTime(reply.GetServerTime());  // before anything that begins now
  SaveExtra().InitTransID(reply.m_nTransID);
  if (auto* item = reply.GetRestore(Reply::EAdGetLifeItemIndex)) UserInfo_SetAdKeyCount(item->m_nMin);
  if (auto* item = reply.GetRestore(Reply::EAdGetLuckyItemIndex)) BattleAd_Set(item->m_nMin);

  if (whole) {
    TakeOverAmounts(reply);
    TakeOverItems(reply.m_arrayEquipData);
    SaveExtra().Init();  // who knows how to play needs no first battle
    GetUserInfo().IncompleteCopy = Ask<Requests>().IsEmpty() ? 0 : Owned();
  } else {
    SetEquips(reply.m_arrayEquipData);
  }
  // The other player chose that one.
  if (before && before != reply.m_nUserRawId) Ask<core::RunState>().SetLevel_CurrentStage(Stage_GetStage());
  TakeOverBox(BoxChoose_DiamondNormal, reply.GetRestore(Reply::ENormalDiamondItemIndex), whole);
  TakeOverBox(BoxChoose_DiamondLarge, reply.GetRestore(Reply::ELargeDiamondItemIndex), whole);
  if (mHarvest().startservertime <= 0) mHarvest().init_last_time(reply.GetHarvestTime());
  if (GetKey() > 0) TrustCount_Refresh();
  mShop().bRefresh = true;
  Ask<Guides>().Init();
  SetUserInfoInit();
}

}  // namespace

// Of an account that has won something here which it has not told yet, the server's copy lacks that. It is taken over
// once more when all has been told, if the player has not changed anything meanwhile.
bool TakesOver(const CRespUserLoginPacket& reply) {
  const UserInfo& user = GetUserInfo();
  if (!user.ServerUserID) return Further(reply);
  if (user.ServerUserID != reply.m_nUserRawId) return true;
  return user.IncompleteCopy && Ask<Requests>().IsEmpty() && user.IncompleteCopy == Owned();
}

void DoLogin_Start(Done done) {
  Ask<SignIn>().Login([done = std::move(done)] { DoLogin(GameServer::Mode::eLoop, done); });
}

void DoLogin(GameServer::Mode mode, Done done) {
  Ask<GameServer>().Login(mode, [done = std::move(done)](const CRespUserLoginPacket* reply) {
    bool accountChanged = reply && GetServerUserID() != 0 && GetServerUserID() != reply->m_nUserRawId;
    // The player is still being asked whose game is to go on.
    if (accountChanged && !GetUserInfo().UserID_Temp.empty()) reply = nullptr, accountChanged = false;
    DoLoginCallBack(reply, [&] {
      if (done) done();
      if (accountChanged) Ask<core::Screens>().ReOpenMain();
    });
  });
}

void DoLoginCallBack(const CRespUserLoginPacket* reply, const Done& done) {
  if (reply) Apply(*reply);
  if (done) done();
  Mail().SendMail();
}

void TryLogin(LoginTried done) {
  Ask<SignIn>().TryLogin([done = std::move(done)](std::string_view id, std::string_view name) {
    SetUserTemp(id, name);
    TryLoginServer(done);
  });
}

void TryLoginServer(LoginTried done) {
  Ask<GameServer>().Login(GameServer::Mode::eUDP, [done = std::move(done)](const CRespUserLoginPacket* reply) {
    bool same = reply && reply->m_nUserRawId == GetServerUserID();
    if (!reply || same) SetUserTemp("", "");  // there is nothing to choose
    if (!reply) return;
    done(same, same ? nullptr : reply);
  });
}

}  // namespace LocalSave
