// Pieces, talents and super skills. Prices are taken first, since windows draw themselves anew when gold changes;
// then comes what was paid for, in the same frame, so that the save has both or neither.
#include "save/growth.h"

#include <algorithm>

#include "save/daily_tasks.h"
#include "save/extra.h"
#include "save/local_save.h"
#include "save/super_skills.h"
#include "tables/config.h"

namespace LocalSave {
namespace {

Refusal ForPrice(const Drops& price) { return Missing(price).empty() ? Refusal::None : Refusal::Price; }

// What they are; nothing when one is missing or stands there twice.
std::vector<EquipRef> Pieces(const std::vector<std::string>& uniqueIDs) {
  std::vector<EquipRef> pieces;
  for (const std::string& id : uniqueIDs) {
    EquipRef one = GetEquipByUniqueID(id);
    if (!one || !one->data() || std::ranges::find(pieces, one) != pieces.end()) return {};
    pieces.push_back(std::move(one));
  }
  return pieces;
}

}  // namespace

// --- pieces and cards that are worn ---

Drops EquipRaisePrice(const EquipOne& one) {
  return {Coins(one.NeedGold()), Thing(one.NeedMatID(), one.NeedMatCount())};
}

Refusal CanRaiseEquip(const EquipOne& one) {
  if (!one.data() || one.Overlying() || !GetEquipByUniqueID(one.UniqueID)) return Refusal::Gone;
  return one.IsMax() ? Refusal::Highest : ForPrice(EquipRaisePrice(one));
}

bool RaiseEquip(const std::string& uniqueID) {
  EquipRef one = GetEquipByUniqueID(uniqueID);
  if (!one || CanRaiseEquip(*one) != Refusal::None || !Pay(EquipRaisePrice(*one))) return false;
  SaveExtra().GetTransID();  // every purchase has a number
  DailyTasks::UpdateTaskProgress(DailyTasks::EquipRaised, 1);
  EquipLevelUp(*one);
  return true;
}

std::vector<EquipRef> Raisable() {
  std::vector<EquipRef> pieces;
  for (const EquipRef& one : GetProps(TableTool::eAll, true)) {
    if (one->IsWear() && CanRaiseEquip(*one) == Refusal::None) pieces.push_back(one);
  }
  std::ranges::stable_sort(pieces, {}, [](const EquipRef& one) { return one->NeedGold(); });
  return pieces;
}

Drops FusePrice(const EquipOne& one) { return {Coins(GameConfig::GetFusePrice(one.Quality()))}; }

Refusal CanFuse(const std::vector<std::string>& uniqueIDs, bool free) {
  std::vector<EquipRef> pieces = Pieces(uniqueIDs);
  if (pieces.empty()) return Refusal::Gone;
  const EquipOne& first = *pieces[0];
  if (first.BreakNeed() < 2 || !first.QualityCanUp()) return Refusal::Highest;
  bool equal = std::ranges::all_of(pieces, [&](auto& one) { return one->EquipID == first.EquipID; });
  if (!equal || int(pieces.size()) != first.BreakNeed()) return Refusal::Gone;
  return free ? Refusal::None : ForPrice(FusePrice(first));
}

std::optional<Fused> Fuse(const std::vector<std::string>& uniqueIDs, bool free) {
  if (CanFuse(uniqueIDs, free) != Refusal::None) return {};
  std::vector<EquipRef> pieces = Pieces(uniqueIDs);
  EquipOne& first = *pieces[0];
  Fused fused{first, {}, {}};
  if (!free && !Pay(FusePrice(first))) return {};
  SaveExtra().GetTransID();
  DailyTasks::UpdateTaskProgress(DailyTasks::EquipFused, 1);
  EquipQualityUp(first);
  Drops back;
  int slot = -1;
  for (size_t i = 1; i < pieces.size(); ++i) {
    if (pieces[i]->IsWear()) slot = pieces[i]->WearIndex;
    pieces[i]->CombineReturn(back);
  }
  if (slot >= 0) EquipWear(first, slot);  // before the others go: the hero is never seen without
  for (size_t i = 1; i < pieces.size(); ++i) Equip_Remove(pieces[i]->UniqueID);
  fused.back = Give(back);
  fused.now = first;
  return fused;
}

// --- talents ---

Drops CardPrice() { return {Coins(Card_GetRandomGold())}; }

Refusal CanDrawCard() {
  if (Card_GetAllMax()) return Refusal::Highest;
  return GetLevel() < Card_GetNeedLevel() ? Refusal::Level : ForPrice(CardPrice());
}

// Nobody pays before there is a card.
CardOne* DrawCard() {
  auto drawn = CanDrawCard() == Refusal::None ? Card_GetRandomOnly() : std::nullopt;
  if (!drawn || !Pay(CardPrice())) return nullptr;
  SaveExtra().GetTransID();  // every draw has a number
  CardOne& card = Card_ReceiveCard(*drawn);
  GetCardSucceed();
  return &card;
}

// --- super skills ---

Drops SuperSkillPrice(int id) {
  const SuperSkillOne* one = mSuperSkillData().GetSuperSkillOne(id);
  if (!one) return {};
  return {one->unlockType == "Currency_Gold" ? Coins(one->unlockPrice) : Diamonds(one->unlockPrice)};
}

Refusal CanUnlockSuperSkill(int id) {
  const SuperSkillOne* one = mSuperSkillData().GetSuperSkillOne(id);
  if (!one) return Refusal::Gone;
  return one->unlock ? Refusal::Highest : ForPrice(SuperSkillPrice(id));
}

bool UnlockSuperSkill(int id) {
  if (CanUnlockSuperSkill(id) != Refusal::None || !Pay(SuperSkillPrice(id))) return false;
  mSuperSkillData().UnlockuperSkillOne(id);
  return true;
}

}  // namespace LocalSave
