/*
 * Takes in what a player has coming and then spends it, in one pass through Spend. Income comes
 * first, so that the boxes, fusions and levels after it have the whole purse to draw on. The class
 * keeps no state: what is owned lives in LocalSave, and the steps see each other's results there.
 * Many steps simply repeat a purchase until the save refuses it, so a refusal is how they end.
 * Bought counts what went through.
 */
#include "player/spender.h"

#include "engine/numbers.h"
#include "save/gifts.h"
#include "save/growth.h"
#include "save/heroes.h"
#include "save/shop_boxes.h"
#include "save/stage.h"
#include "tables/drops.h"
#include "tables/registry.h"

std::string Spender::Bought::Text() const {
  return std::to_string(chests) + " boxes, " + std::to_string(fused) + " fused, " + std::to_string(equips) +
         " levels, " + std::to_string(cards) + " cards, " + std::to_string(heroes) + " of hero";
}

Spender::Bought Spender::Spend(bool videos) {
  Bought bought;
  TakeRoadBoxes();
  TakeGifts();
  TakeTasks(videos);
  // After the tasks were handed in, as it runs Init on the day's data again, and before the
  // offers, which use the wheel's renewed time.
  Reopen();
  TakeBounties(videos);
  LocalSave::mHarvest().Get_to_pack();
  if (videos) TakeOffers(bought);
  for (auto& [id, hero] : LocalSave::mHeroData().mList) LocalSave::UnlockHero(id);
  // Boxes come before fusing, since their pieces may complete a set.
  OpenBoxes(bought);
  while (Fuse()) ++bought.fused;
  // Fusing uses up pieces, worn ones among them, and makes new ones; the raising below should find
  // the best already worn.
  WearBest();
  // At a price of 1000 it draws from 2000 gold on, and at 1999 it does not. One draw at most,
  // counted if a card came.
  if (2 * LocalSave::CardPrice()[0].count <= LocalSave::GetGold()) bought.cards += LocalSave::DrawCard() != nullptr;
  while (RaiseCheapest()) ++bought.equips;
  // Once more, because RaiseCheapest may have raised a piece that was not worn until it became the
  // stronger one.
  WearBest();
  while (LocalSave::RaiseHero(LocalSave::mHeroData().currentHeroId)) ++bought.heroes;
  return bought;
}

std::string Spender::Owned() {
  std::string text = "wears";
  for (const auto& one : LocalSave::GetHaveEquips(true)) {
    if (one->IsWear()) text += " " + std::to_string(one->Quality()) + ":" + std::to_string(one->Level);
  }
  text += ", cards";
  for (const auto& one : LocalSave::GetHaveSouldCardes(true)) {
    if (one->IsWear()) text += " " + std::to_string(one->Quality()) + ":" + std::to_string(one->Level);
  }
  text += ", left " + std::to_string(LocalSave::GetGold()) + " gold " + std::to_string(LocalSave::GetDiamond()) +
          " diamonds";
  for (int scroll = 30101; scroll <= 30105; ++scroll) {
    auto prop = LocalSave::GetPropByID(scroll);
    text += " " + std::to_string(prop ? prop->Count : 0);
  }
  return text + ", hero " + std::to_string(LocalSave::mHeroData().GetHero(0)->currentLevel);
}

void Spender::TakeRoadBoxes() {
  while (LocalSave::Stage_OpenLayerBox(LocalSave::Stage_GetNextID(), 1)) {
  }
}

void Spender::TakeGifts() {
  LocalSave::ActivityData& campaigns = LocalSave::mActivity();
  campaigns.DrawDownload();
  while (campaigns.DrawLogin()) {
  }
  // Tries each chapter by its place; one that has nothing to give is simply passed over.
  for (size_t i = 0; i < LocalSave::Campaigns().ChanllengeRewards.size(); ++i) campaigns.DrawChapter(i);
  for (const EquipRef& gift : LocalSave::GetHaveEquipsConsumables()) {
    // One gift may be there several times: it is opened until nothing comes out.
    while (!LocalSave::OpenThing(gift->EquipID).empty()) {
    }
  }
}

void Spender::TakeTasks(bool videos) {
  LocalSave::DailyTasks& day = LocalSave::mDailyTasks();
  for (size_t place = 0; place < day.tasks.size(); ++place) day.Claim(place);
  for (size_t box = 0; box < day.boxes.size(); ++box) {
    // The plain prize first, then the one for the video.
    day.OpenBox(box, false);
    if (videos) day.OpenBox(box, true);
  }
}

void Spender::TakeBounties(bool videos) {
  for (int boss = 0; boss < LocalSave::WantedData::kBosses; ++boss) {
    LocalSave::mWanted().Take(boss, false);
    if (videos) LocalSave::mWanted().Take(boss, true);
  }
}

void Spender::Reopen() {
  LocalSave::mDailyTasks().Init();
  LocalSave::Refill& tries = LocalSave::mWanted().ChallengesMake;
  // Keeps the tries that are left and starts the rest of the refill afresh.
  tries = LocalSave::Refill(tries.left);
  LocalSave::mTreasure().adtime = LocalSave::Refill();
}

void Spender::TakeOffers(Bought& bought) {
  for (auto type : {LocalSave::BoxChoose_DiamondNormal, LocalSave::BoxChoose_DiamondLarge,
                    LocalSave::BoxChoose_FicheNormal, LocalSave::BoxChoose_FicheLarge}) {
    // Free is the one way to pay that is offered, so a box that is not free stays shut and adds 0.
    bought.chests += LocalSave::OpenBox(type, false, {LocalSave::BoxPay::Free}).has_value();
  }
  LocalSave::Give({LocalSave::Diamonds(30), LocalSave::Coins(3000)});
  while (LocalSave::Spin(1, true)) {
  }
}

void Spender::OpenBoxes(Bought& bought) {
  auto open = [&](LocalSave::TimeBoxType type) {
    // Pays in the way NextBox names. The answer tells the loops below when to stop.
    bool opened = LocalSave::OpenBox(type, false, LocalSave::NextBox(type, false, 0, false)).has_value();
    return bought.chests += opened, opened;
  };
  // A reference, so the count of empty places falls as WearBest fills them.
  auto& worn = LocalSave::Player::Get().equips.fichewears;
  while (std::ranges::count(worn, "") > 0 && open(LocalSave::BoxChoose_FicheNormal)) WearBest();
  // Places are still empty but no card box opened: the diamonds are kept for cards.
  if (std::ranges::count(worn, "") > 0) return;
  while (open(LocalSave::BoxChoose_DiamondLarge)) {
  }
}

bool Spender::Fuse() {
  auto pieces = LocalSave::GetHaveEquips(true);
  for (const EquipRef& one : pieces) {
    if (one->BreakNeed() < 2 || !one->CanCombine()) continue;
    std::vector<EquipRef> same;
    std::ranges::copy_if(pieces, std::back_inserter(same), [&](auto& other) { return other->EquipID == one->EquipID; });
    // Highest level first, and at the same level the worn one first: worn 5, loose 5, worn 3. The
    // piece at the front is the one that lives on.
    std::ranges::stable_sort(same, std::greater(), [](auto& one) { return std::pair(one->Level, one->IsWear()); });
    std::vector<std::string> ids;
    for (int i = 0; i < one->BreakNeed(); ++i) ids.push_back(same[size_t(i)]->UniqueID);
    // Stops after one fusion, because the list of pieces is out of date by then; Spend calls again
    // until this returns false.
    if (LocalSave::Fuse(ids, false)) return true;
  }
  return false;
}

float Spender::Power(const LocalSave::EquipOne& one) {
  auto number = [](const std::string& text) { return engine::ParseNumber(text, 0.f); };
  // Level 1 has the first power alone: with 100 and 8 for a level, level 3 has 116. Text that is
  // no number counts as 0.
  return number(one.data()->InitialPower) + float(one.Level - 1) * number(one.data()->AddPower);
}

// An empty place loses to anything. Equal power changes nothing, so two equal pieces do not keep
// trading places.
bool Spender::Better(const EquipRef& one, const EquipRef& worn) { return !worn || Power(*one) > Power(*worn); }

bool Spender::Promises(const EquipRef& one) {
  for (const EquipRef& worn : LocalSave::GetHaveEquips(true)) {
    // Against a worn piece of quality 2, this takes quality 4 or more.
    if (worn->IsWear() && worn->Position() == one->Position() && one->Quality() > worn->Quality() + 1) return true;
  }
  return false;
}

void Spender::WearBest() {
  auto& worn = LocalSave::Player::Get().equips;
  for (int slot = 0; slot < int(LocalSave::EquipPositions.size()); ++slot) {
    for (const EquipRef& one : LocalSave::GetHaveEquips(false)) {
      if (one->Position() != LocalSave::EquipPositions[size_t(slot)] || !LocalSave::Equip_GetCanWear(*one, slot))
        continue;
      // Looks up the worn piece anew for each candidate, so the strongest is left in the place at
      // the end.
      if (Better(one, LocalSave::GetEquipByUniqueID(worn.wears[size_t(slot)]))) LocalSave::EquipWear(*one, slot);
    }
  }
  for (const EquipRef& one : LocalSave::GetHaveSouldCardes(false)) {
    auto slot = LocalSave::Fiche_GetCanWearIndex(*one);
    // Tests whether there is a place at all; place 0 counts as one.
    if (slot && Better(one, LocalSave::GetEquipByUniqueID(worn.fichewears[size_t(*slot)])))
      LocalSave::FicheWear(*one, *slot);
  }
}

bool Spender::RaiseCheapest() {
  auto pieces = LocalSave::Raisable();
  EquipRef heir, piece = pieces.empty() ? nullptr : pieces[0];
  for (const EquipRef& one : LocalSave::GetHaveEquips(false)) {
    if (Promises(one) && (!heir || Power(*one) > Power(*heir))) heir = one;
  }
  // The heir goes before the worn piece only if its next level costs less, or if nothing else can
  // be raised.
  if (heir && LocalSave::CanRaiseEquip(*heir) == LocalSave::Refusal::None &&
      (!piece || heir->NeedGold() < piece->NeedGold())) {
    piece = heir;
  }
  // False when nothing was raised, which ends the loop in Spend.
  return piece && LocalSave::RaiseEquip(piece->UniqueID);
}
