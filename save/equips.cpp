#include "save/equips.h"
#include "core/attribute_doors.h"
#include "core/error_reports.h"
#include "core/screen_doors.h"

#include "core/player_prefs.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "net/equipment_item.h"
#include "save/doors.h"
#include "save/local_save.h"

namespace LocalSave {
namespace {

using core::Ask;
using GameProtocol::CEquipmentItem;
using Vyx::Util::Utils::FormatString, Vyx::Util::Utils::GenerateUUID;

constexpr const char* kFile = "localequip.txt";
constexpr int kStartWeapon = 1010201;
constexpr auto kGuideDelay = std::chrono::milliseconds(500);

EquipData& Store() { return Player::Get().equips; }

void Tell() { Ask<core::Screens>().SendNotification("MainUI_EquipRedCountUpdate"); }

void Save() {
  Store().bRefresh = true;
  Store().mCombines.reset();
  Player::Get().thread.DoThreadSave(EThreadWriteType::eEquip);
}

// --- the file ---

// Reads and writes like a map by unique id, in the order of getting.
struct NamedEquips : std::vector<std::pair<std::string, EquipOne>> {
  using key_type = std::string;
  using mapped_type = EquipOne;
  void insert_or_assign(std::string id, EquipOne one) { emplace_back(std::move(id), std::move(one)); }
};

struct EquipFile {
  NamedEquips list;
  std::vector<std::string> wears, fichewears;
  template <class C>
  void Columns(C& c) {
    c("list", list)("wears", wears)("fichewears", fichewears);
  }
};

// The main thread waits for this copy, so it takes two pieces of memory and not one for every name.
struct Snapshot {
  std::string names;
  std::vector<size_t> ends;
  std::vector<EquipStored> records;
  std::array<std::string, EquipPositions.size()> wears;
  std::array<std::string, FichePositions.size()> fichewears;

  std::string Text() const {
    EquipFile file;
    file.list.resize(records.size());
    size_t begin = 0;
    for (size_t i = 0; i < records.size(); ++i) {
      file.list[i].first = names.substr(begin, ends[i] - begin);
      static_cast<EquipStored&>(file.list[i].second) = records[i];
      begin = ends[i];
    }
    file.wears.assign(wears.begin(), wears.end());
    file.fichewears.assign(fichewears.begin(), fichewears.end());
    return engine::WriteJson(engine::JsonFrom(file));
  }
};

SaveThread::Text Copy() {
  const EquipData& store = Store();
  auto copy = std::make_shared<Snapshot>();
  copy->names.reserve(store.list.size() * 40);
  copy->ends.reserve(store.list.size());
  copy->records.reserve(store.list.size());
  for (auto& one : store.list) {
    copy->names += one->UniqueID;
    copy->ends.push_back(copy->names.size());
    copy->records.push_back(*one);
  }
  copy->wears = store.wears;
  copy->fichewears = store.fichewears;
  return [copy] { return copy->Text(); };
}

// --- records ---

EquipRef Add(EquipOne one) {
  if (one.UniqueID.empty()) one.UniqueID = GenerateUUID();
  auto added = std::make_shared<EquipOne>(std::move(one));
  if (!Store().byUniqueID.emplace(added->UniqueID, added).second) return nullptr;
  Store().list.push_back(added);
  return added;
}

template <class F>
EquipRef First(F&& fits) {
  auto& list = Store().list;
  auto found = std::find_if(list.begin(), list.end(), [&](auto& one) { return fits(*one); });
  return found == list.end() ? nullptr : *found;
}

template <class F>
std::vector<EquipRef> All(F&& fits) {
  std::vector<EquipRef> found;
  std::copy_if(Store().list.begin(), Store().list.end(), std::back_inserter(found),
               [&](auto& one) { return one->data() && fits(*one); });
  return found;
}

void TakeOver(EquipOne& one, uint64_t rowID, int equipID, int level, int count) {
  one.RowID = rowID;
  one.EquipID = equipID;
  one.Level = level;
  one.Count = count;
}

EquipOne FromServer(const CEquipmentItem& item) {
  EquipOne one;
  one.UniqueID = item.m_nUniqueID;
  TakeOver(one, item.m_nRowID, engine::ToInt(item.m_nEquipID), engine::ToInt(item.m_nLevel),
           engine::ToInt(item.m_nFragment));
  return one;
}

void CanDrop(const EquipOne& one) {
  if (int material = one.NeedMatID(); material > 0) Store().mEquipExpCanDropList.insert(material);
}

// --- slots: the same rules for pieces and for talent cards ---

using Slots = std::span<std::string>;

void CheckSlots(Slots slots) {
  for (size_t i = 0; i < slots.size(); ++i) {
    EquipRef one = GetEquipByUniqueID(slots[i]);
    if (one && std::find(slots.begin(), slots.begin() + long(i), slots[i]) == slots.begin() + long(i)) {
      one->WearIndex = int(i);
    } else {
      slots[i].clear();
    }
  }
}

// A thing stands in one slot at most, and a slot holds only what is owned. What claims to be worn and is in no slot
// could neither be worn nor taken off.
void CheckWears() {
  EquipData& store = Store();
  for (auto& one : store.list) one->WearIndex = -1;
  CheckSlots(store.wears);
  CheckSlots(store.fichewears);
}

bool TakeOff(Slots slots, const std::string& uniqueID) {
  EquipRef one = GetEquipByUniqueID(uniqueID);
  if (!one) return false;
  std::replace(slots.begin(), slots.end(), uniqueID, std::string());
  one->WearIndex = -1;
  return true;
}

bool PutOn(Slots slots, const EquipOne& given, int slot) {
  EquipRef one = GetEquipByUniqueID(given.UniqueID);
  if (!one) {
    SdkManager::Bugly_Report("LocalSave_Equip",
                             FormatString("UniqueID:{0} EquipID:{1} don't int bags.", given.UniqueID, given.EquipID));
    return false;
  }
  if (slot < 0 || size_t(slot) >= slots.size()) return false;
  TakeOff(slots, std::string(slots[size_t(slot)]));
  TakeOff(slots, one->UniqueID);
  slots[size_t(slot)] = one->UniqueID;
  one->WearIndex = slot;
  return true;
}

void Worn(bool tell) {
  Save();
  Store().mUpdateAction();
  if (tell) Tell();
}

template <class F>
std::vector<int> SlotsWhere(F&& fits) {
  std::vector<int> found;
  for (int slot = 0; slot < int(EquipPositions.size()); ++slot) {
    if (fits(slot)) found.push_back(slot);
  }
  return found;
}
bool Free(int slot) { return Store().wears[size_t(slot)].empty(); }

EquipRef InSlot(int slot) { return GetEquipByUniqueID(Store().wears[size_t(slot)]); }

std::vector<EquipRef> WornPieces() {
  std::vector<EquipRef> found;
  for (int slot = 0; slot < int(EquipPositions.size()); ++slot) {
    if (EquipRef one = InSlot(slot); one && one->data()) found.push_back(one);
  }
  return found;
}

int IconIn(size_t slot) {
  EquipRef one = slot < EquipPositions.size() ? InSlot(int(slot)) : nullptr;
  return one ? one->EquipIcon() : 0;
}

void GiveStartWeapon() {
  EquipOne weapon;
  weapon.EquipID = kStartWeapon;
  weapon.Count = 1;
  weapon.bNew = false;
  if (EquipRef added = Add(std::move(weapon))) PutOn(Store().wears, *added, 0);
  Save();
}

// Nobody fights with bare hands: an account that brings no weapon along gets the first one.
void WearBestWeapon() {
  auto weapons = All([](const EquipOne& one) { return one.Position() == EquipPositions[0] && !one.Overlying(); });
  auto worth = [](const EquipRef& one) { return std::pair(one->Quality(), one->Level); };
  auto best = std::max_element(weapons.begin(), weapons.end(),
                               [&](const EquipRef& a, const EquipRef& b) { return worth(a) < worth(b); });
  if (best == weapons.end()) return GiveStartWeapon();
  PutOn(Store().wears, **best, 0);
  Save();
}

void Remove(const std::string& uniqueID) {
  EquipData& store = Store();
  EquipRef one = GetEquipByUniqueID(uniqueID);
  if (!one) return;
  if (one->Overlying()) {
    one->Count = 0;
    return;
  }
  TakeOff(store.wears, uniqueID);
  TakeOff(store.fichewears, uniqueID);
  store.list.erase(std::find(store.list.begin(), store.list.end(), one));
  store.byUniqueID.erase(uniqueID);
}

void DropInvalid(bool knownOnesToo) {
  for (auto& id : std::exchange(Store().invalids, {})) {
    EquipRef one = GetEquipByUniqueID(id);
    if (one && (one->RowID == 0 || knownOnesToo)) Remove(id);
  }
  CheckWears();
}

const std::unordered_map<int, int>& Combines() {
  auto& owned = Store().mCombines;
  if (!owned) {
    owned.emplace();
    for (auto& one : Store().list) {
      if (one->data() && !one->Overlying()) ++(*owned)[one->EquipID];
    }
  }
  return *owned;
}

}  // namespace

void InitEquips() {
  EquipData& store = Store();
  EquipFile file;
  FileUtils::Get().GetXml(kFile, file, FileUtils::Backup::Yes);
  Player::Get().thread.SetFile(EThreadWriteType::eEquip, {[] { return kFile; }, Copy, FileUtils::Backup::Yes});

  int unknown = 0;
  store.list.reserve(file.list.size());
  for (auto& [id, one] : file.list) {
    one.UniqueID = std::move(id);
    EquipRef added = Add(std::move(one));
    if (!added) continue;
    unknown += !added->data();
    CanDrop(*added);
  }
  if (unknown) {
    SdkManager::Bugly_Report("LocalSave_Equip", FormatString("{0} owned things have no row in the table", unknown));
  }
  auto fill = [](Slots slots, const std::vector<std::string>& from) {
    std::copy_n(from.begin(), std::min(from.size(), slots.size()), slots.begin());
  };
  fill(store.wears, file.wears);
  fill(store.fichewears, file.fichewears);
  CheckWears();
  store.bInitWear = !file.wears.empty();
  if (!store.bInitWear || store.list.empty()) GiveStartWeapon();
  Tell();
}

// --- looking up ---

EquipRef GetEquipByUniqueID(const std::string& uniqueID) {
  auto found = Store().byUniqueID.find(uniqueID);
  return found == Store().byUniqueID.end() ? nullptr : found->second;
}
EquipRef GetPropByID(int equipID) {
  return First([&](auto& one) { return one.EquipID == equipID; });
}
EquipRef GetPropShowByID(int equipID) {
  if (EquipRef one = GetPropByID(equipID)) return one;
  auto shown = std::make_shared<EquipOne>();
  shown->EquipID = equipID;
  return shown;
}
EquipRef get_by_row_id(uint64_t rowID) {
  return First([&](auto& one) { return one.RowID == rowID; });
}

std::vector<EquipRef> GetProps(TableTool::EquipType type, bool worn) {
  if (type == TableTool::eAll) return All([](auto& one) { return one.Count > 0; });
  return All([&](auto& one) { return one.PropType() == type && (worn || !one.IsWear()); });
}
std::vector<EquipRef> GetHaveEquips(bool worn) { return GetProps(TableTool::eEquip, worn); }
std::vector<EquipRef> GetHaveSouldCardes(bool worn) { return GetProps(TableTool::eFiche, worn); }
std::vector<EquipRef> GetHaveEquipsMaterials() {
  return All([](auto& one) { return one.PropType() == TableTool::eMaterial && one.Count > 0; });
}
std::vector<EquipRef> GetHaveEquipsConsumables() {
  return All([](auto& one) { return one.PropType() == TableTool::eConsumables && one.Count > 0; });
}
std::vector<EquipRef> GetHaveEquipsByType(TableTool::EquipType type) {
  switch (type) {
    case TableTool::eEquip:
      return GetHaveEquips(true);
    case TableTool::eMaterial:
      return GetHaveEquipsMaterials();
    case TableTool::eConsumables:
      return GetHaveEquipsConsumables();
    case TableTool::eFiche:
      return GetHaveSouldCardes(true);
    default:
      return {};
  }
}

int Equip_GetNewCount() {
  return int(All([](auto& one) { return one.bNew; }).size());
}
int Equip_GetCanWearCount() {
  auto pieces = GetHaveEquips(false);
  return int(std::count_if(pieces.begin(), pieces.end(), [](auto& one) { return Equip_GetIsEmpty(*one); }));
}
int Equip_GetCanUpCount() {
  auto pieces = WornPieces();
  return int(std::count_if(pieces.begin(), pieces.end(), [](auto& one) { return one->CanLevelUp(); }));
}

// --- getting and losing ---

EquipOne GetNewEquipByID(int equipID, int count) {
  EquipOne one;
  one.EquipID = equipID;
  one.Count = count;
  if (!one.data()) {
    SdkManager::Bugly_Report("LocalSave_Equip.GetNewEquipByID", FormatString("Equip_equip dont have [{0}]", equipID));
  }
  return one;
}

void AddEquipInternal(EquipOne one) {
  if (one.UniqueID.empty()) {
    SdkManager::Bugly_Report("AddEquipInternal", FormatString("m_nRowID:{0} uuid is null", one.RowID));
    one.UniqueID = GenerateUUID();
  }
  CanDrop(one);
  if (one.Overlying()) {
    one.bNew = false;
    if (EquipRef stack = GetPropByID(one.EquipID)) {
      stack->Count = engine::ToInt(double(stack->Count) + one.Count);
    } else {
      Add(std::move(one));
    }
  } else {
    EquipRef known = one.RowID ? get_by_row_id(one.RowID) : nullptr;
    if (!known) known = GetEquipByUniqueID(one.UniqueID);
    if (known) {
      TakeOver(*known, one.RowID, one.EquipID, one.Level, one.Count);
    } else {
      Add(std::move(one));
    }
  }
  engine::MainQueue::Get().After(kGuideDelay, [] { Ask<Guides>().StartEquipGuide(); });
  Tell();
  Save();
}

void Equip_Remove(const std::string& uniqueID) {
  if (!GetEquipByUniqueID(uniqueID)) return;
  Remove(uniqueID);
  Worn(true);
}

void UpdatePropByIDNumber(int equipID, int count) {
  for (auto& one : Store().list) {
    if (one->EquipID == equipID) one->Count = engine::ToInt(double(one->Count) + count);
  }
  Save();
}

void UpdateEquip(const EquipOne& one) {
  EquipRef known = GetEquipByUniqueID(one.UniqueID);
  if (!known) return;
  *known = one;
  Save();
}

void EquipLevelUp(const EquipOne& one) {
  EquipRef known = GetEquipByUniqueID(one.UniqueID);
  if (!known) return;
  known->Level = engine::ToInt(known->Level + 1.0);
  Worn(false);
}

void Equip_SetNew(const std::string& uniqueID) {
  EquipRef one = GetEquipByUniqueID(uniqueID);
  if (!one) return;
  one->bNew = false;
  Save();
  Tell();
}

// --- wearing ---

void EquipWear(const EquipOne& one, int slot) {
  if (PutOn(Store().wears, one, slot)) Worn(true);
}
void EquipUnwear(const std::string& uniqueID) {
  if (TakeOff(Store().wears, uniqueID)) Worn(true);
}
void FicheWear(const EquipOne& one, int slot) {
  if (PutOn(Store().fichewears, one, slot)) Worn(false);
}
void FicheUnwear(const std::string& uniqueID) {
  if (TakeOff(Store().fichewears, uniqueID)) Worn(false);
}

std::vector<int> Equip_GetCanWears(int position) {
  return SlotsWhere([&](int slot) { return EquipPositions[size_t(slot)] == position; });
}
std::optional<int> Equip_GetCanWearIndex(const EquipOne& one) {
  auto slots = Equip_GetCanWears(one.Position());
  if (slots.size() == 1) return slots[0];
  auto free = std::find_if(slots.begin(), slots.end(), Free);
  return free == slots.end() ? std::nullopt : std::optional(*free);
}
std::optional<int> Fiche_GetCanWearIndex(const EquipOne& one) {
  auto found = std::find(FichePositions.begin(), FichePositions.end(), one.Position());
  return found == FichePositions.end() ? std::nullopt : std::optional(int(found - FichePositions.begin()));
}
bool Equip_GetCanWear(const EquipOne& one, int slot) {
  if (slot < 0 || slot >= int(EquipPositions.size())) return false;
  return SlotsWhere([&](int other) {
           EquipRef worn = InSlot(other);
           return other != slot && EquipPositions[size_t(other)] == EquipPositions[size_t(slot)] && worn &&
                  worn->EquipID / 100 == one.EquipID / 100;
         })
      .empty();
}
bool Equip_GetIsEmpty(const EquipOne& one) {
  auto slots = Equip_GetCanWears(one.Position());
  return std::any_of(slots.begin(), slots.end(), Free);
}
int Equip_GetPositionCount(int position) { return int(Equip_GetCanWears(position).size()); }
int Fiche_GetPositionCount(int position) {
  return int(std::count(FichePositions.begin(), FichePositions.end(), position));
}

int Equip_GetWeapon() { return IconIn(0); }
int Equip_GetCloth() { return IconIn(1); }
int Equip_GetPet(int index) { return IconIn(size_t(4 + index)); }
std::vector<EquipRef> Equip_get_equip_babies() {
  auto pieces = WornPieces();
  std::erase_if(pieces, [](auto& one) { return !one->IsBaby(); });
  return pieces;
}

std::vector<int> Equip_GetSkills() {
  std::vector<int> all;
  for (auto& one : WornPieces()) {
    auto skills = one->GetSkills();
    all.insert(all.end(), skills.begin(), skills.end());
  }
  return all;
}
void Equip_Attribute2(core::AttributeSet& hero) {
  for (auto& one : WornPieces()) one->EquipWear(hero);
  for (auto& id : Store().fichewears) {
    if (EquipRef one = GetEquipByUniqueID(id)) one->EquipWear(hero);
  }
}

// --- fusing, and materials that may drop ---

bool Equip_can_combine(const EquipOne& one) {
  auto& owned = Combines();
  auto found = owned.find(one.EquipID);
  return found != owned.end() && found->second >= one.BreakNeed();
}
int Equip_can_combine_count() {
  EquipOne kind;
  auto& owned = Combines();
  return int(std::count_if(owned.begin(), owned.end(), [&](auto& entry) {
    kind.EquipID = entry.first;
    return kind.BreakNeed() > 0 && entry.second >= kind.BreakNeed();
  }));
}
bool Get_EquipExp_CanDrop(int materialID) { return Store().mEquipExpCanDropList.contains(materialID); }
bool Equip_can_drop_equipexp(int materialID) {
  return First([&](auto& one) { return one.data() && one.NeedMatID() == materialID; }) != nullptr;
}

bool GetEquipGuide_mustdrop() {
  auto& run = Player::Get().run.record;
  return Ask<Guides>().EquipGuideProcess() <= 0 && GetHaveEquips(true).size() <= 1 && (!run || run->equips.empty()) &&
         SaveExtra().Get_Equip_Drop();
}

// --- the game server ---

void Equip_Set(std::span<const CEquipmentItem> items, bool accountChanged) {
  if (items.empty() && !accountChanged) return;
  EquipData& store = Store();
  std::unordered_map<uint64_t, EquipRef> byRow;
  std::unordered_map<int, EquipRef> stacks;
  std::unordered_map<std::string, EquipRef> unanswered;  // told to the server, which has not told its own name for them
  for (auto& one : store.list) {
    if (one->RowID) byRow.emplace(one->RowID, one);
    if (!one->RowID && !one->Overlying()) unanswered.emplace(one->UniqueID, one);
    if (one->Overlying()) stacks.emplace(one->EquipID, one);
  }
  // What was won since the server made its list is still on its way to it. Another account has nothing on its way here.
  bool waits = !accountChanged && !Ask<Requests>().IsEmpty();
  auto find = [&](const CEquipmentItem& item) {
    auto mine = unanswered.find(item.m_nUniqueID);
    if (mine != unanswered.end() || !waits || items.size() > 1) return mine;
    // The weapon that a new player began with, under the server's name.
    auto first = std::find_if(store.list.begin(), store.list.end(), [&](auto& one) {
      return !one->RowID && one->EquipID == engine::ToInt(item.m_nEquipID);
    });
    return first == store.list.end() ? mine : unanswered.find((*first)->UniqueID);
  };
  std::set<uint64_t> rows;
  for (const CEquipmentItem& item : items) {
    rows.insert(item.m_nRowID);
    EquipOne told = FromServer(item);
    auto known = byRow.find(told.RowID);
    if (known != byRow.end()) {
      TakeOver(*known->second, told.RowID, told.EquipID, told.Level, told.Count);
      continue;
    }
    if (!told.data()) continue;
    if (auto mine = find(item); mine != unanswered.end()) {
      TakeOver(*mine->second, told.RowID, told.EquipID, told.Level, told.Count);
      byRow.emplace(told.RowID, mine->second);
      unanswered.erase(mine);
      continue;
    }
    auto stack = stacks.find(told.EquipID);
    if (stack != stacks.end()) {
      stack->second->RowID = told.RowID;
      stack->second->Count = told.Count;
      continue;
    }
    told.UniqueID.clear();  // of an id that the server made before the device knew the thing
    told.bNew = false;
    EquipRef added = Add(std::move(told));
    byRow.emplace(added->RowID, added);
    if (added->Overlying()) stacks.emplace(added->EquipID, added);
  }

  EquipRef matched;
  store.invalids.clear();
  for (auto& one : store.list) {
    CanDrop(*one);
    if (rows.contains(one->RowID)) {
      matched = one;
    } else {
      store.invalids.push_back(one->UniqueID);
    }
  }
  bool armed = !Free(0);
  if (!waits) DropInvalid(true);
  if (items.size() == 1 && armed && matched && Free(0)) {
    // The weapon that a new player began with has come back with the server's name.
    if (auto slot = Equip_GetCanWearIndex(*matched)) PutOn(store.wears, *matched, *slot);
  }
  store.bInitWear = true;
  CheckWears();
  if (Free(0)) WearBestWeapon();
  Worn(true);
}

void SetEquips(std::span<const CEquipmentItem> items) {
  for (const CEquipmentItem& item : items) {
    EquipOne one = FromServer(item);
    if (one.data() && !one.Overlying()) AddEquipInternal(std::move(one));
  }
}

void Equip_Add(std::span<const CEquipmentItem> items) {
  for (const CEquipmentItem& item : items) AddEquipInternal(FromServer(item));
}

void check_invalid() {
  if (Store().invalids.empty()) return;
  DropInvalid(false);
  Save();
}

// --- changes ---

void Equip_AddUpdateAction(const engine::Callback<void()>& action) { Store().mUpdateAction.Add(action); }
void Equip_RemoveUpdateAction(const engine::Callback<void()>& action) { Store().mUpdateAction.Remove(action); }
bool Equip_GetRefresh() { return Store().bRefresh; }
void Equip_SetRefresh() { Store().bRefresh = false; }

int EquipAchieve_GetNewEquipLocal(int position, int quality) {
  return PlayerPrefsEncrypt::GetInt(FormatString("EquipAcheveCount_{0}_{1}", position, quality));
}
void EquipAchieve_GetNewEquip(int position, int quality) {
  PlayerPrefsEncrypt::SetInt(FormatString("EquipAcheveCount_{0}_{1}", position, quality),
                             EquipAchieve_GetNewEquipLocal(position, quality) + 1);
}

}  // namespace LocalSave
