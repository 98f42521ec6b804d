/*
 * Keeps the records of what is owned, loads and writes them, and answers what is there and what
 * can be fused. Each record sits in a list, which holds the order of getting, and in a map by
 * unique id; Add and Remove change the two together. A file is first read into plain lists, then
 * Fill makes records of them, checks the slots and sees to a weapon. Operations such as
 * AddEquipInternal end in Save, which raises the refresh flag, drops the cached counts and asks
 * the save thread to write. The text is made from a snapshot, so later changes to the store cannot
 * disturb it.
 */
#include "save/equips.h"

#include "core/notify_const.h"
#include "core/player_prefs.h"
#include "core/report.h"
#include "core/screen_doors.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "save/doors.h"
#include "save/equips_store.h"
#include "save/local_save.h"

namespace LocalSave {

using namespace equips;
using core::Ask;
using Vyx::Util::Utils::FormatString, Vyx::Util::Utils::GenerateUUID;

namespace {

constexpr const char* kFile = FileUtils::kEquipFile;
constexpr auto kGuideDelay = std::chrono::milliseconds(500);

// --- the file ---

// Reads and writes like a map by unique id, in the order of getting.
struct NamedEquips : std::vector<std::pair<std::string, EquipOne>> {
  using key_type = std::string;
  using mapped_type = EquipOne;
  // Does not look for an id that is already there, whatever the name promises. A repeated id
  // survives until Fill, where Add refuses the second one, so the first in the file wins.
  void insert_or_assign(std::string id, EquipOne one) { emplace_back(std::move(id), std::move(one)); }
};

// One Columns serves reading and writing, so a renamed column would no longer find what older
// files hold. The slots are plain vectors here because a file may list fewer or more than the
// store has.
struct EquipFile {
  NamedEquips list;
  std::vector<std::string> wears, fichewears;
  std::vector<int> known;
  template <class C>
  void Columns(C& c) {
    c("list", list)("wears", wears)("fichewears", fichewears)("known", known);
  }
};

// The main thread waits for this copy, so it takes two pieces of memory and not one for every name.
struct Snapshot {
  // All unique ids in one string without separators; ends[i] is where the id of records[i] stops.
  // The ids "ab" and "cde" give names "abcde" and ends 2 and 5, which Text cuts as substr(0, 2)
  // and substr(2, 3).
  std::string names;
  std::vector<size_t> ends;
  std::vector<EquipStored> records;
  std::array<std::string, EquipPositions.size()> wears;
  std::array<std::string, FichePositions.size()> fichewears;
  std::vector<int> known;

  std::string Text() const {
    EquipFile file;
    file.list.resize(records.size());
    size_t begin = 0;
    for (size_t i = 0; i < records.size(); ++i) {
      file.list[i].first = names.substr(begin, ends[i] - begin);
      // Only the stored part is copied. The UniqueID inside the record stays empty, because the id
      // is written as the key beside it.
      static_cast<EquipStored&>(file.list[i].second) = records[i];
      begin = ends[i];
    }
    file.wears.assign(wears.begin(), wears.end());
    file.fichewears.assign(fichewears.begin(), fichewears.end());
    file.known = known;
    return engine::WriteJson(engine::JsonFrom(file));
  }
};

void Fill(EquipFile file);

}  // namespace

// Reads the store without a lock, so it has to run where the store is changed. The function it
// returns holds only the snapshot and does the slow work of building the JSON; the shared pointer
// lets copies of that function use one snapshot.
SaveThread::Text CopyOfEquips() {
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
  copy->known.assign(store.known.begin(), store.known.end());
  return [copy] { return copy->Text(); };
}

namespace {

// --- records ---

template <class F>
EquipRef First(F&& fits) {
  auto& list = Store().list;
  auto found = std::find_if(list.begin(), list.end(), [&](auto& one) { return fits(*one); });
  return found == list.end() ? nullptr : *found;
}

// Leaves out things whose row is gone, so lists and counts built on it never show them. First
// makes no such check; whoever needs a row there asks for it in the condition.
template <class F>
std::vector<EquipRef> All(F&& fits) {
  std::vector<EquipRef> found;
  std::copy_if(Store().list.begin(), Store().list.end(), std::back_inserter(found),
               [&](auto& one) { return one->data() && fits(*one); });
  return found;
}

// Counts records by equip id, leaving out stackables and things without a row. The result is kept
// until Save resets it, so a change that skips Save leaves old numbers here.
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

// --- what the files of the store share ---

EquipData& equips::Store() { return Player::Get().equips; }

void equips::Tell() { Ask<core::Screens>().SendNotification(NotifyConst::MainUI::EquipRedCountUpdate); }

// Needed after every change to a record or slot: without the reset, Equip_can_combine would go on
// answering from the old counts.
void equips::Save() {
  Store().bRefresh = true;
  Store().mCombines.reset();
  Player::Get().thread.DoThreadSave(EThreadWriteType::eEquip);
}

EquipRef equips::Add(EquipOne one) {
  if (one.UniqueID.empty()) one.UniqueID = GenerateUUID();
  auto added = std::make_shared<EquipOne>(std::move(one));
  // The map is asked first, so a refused duplicate leaves the list untouched. Both then share one
  // record, and a change through either is seen by both.
  if (!Store().byUniqueID.emplace(added->UniqueID, added).second) return nullptr;
  Store().list.push_back(added);
  return added;
}

// UniqueID, WearIndex and bNew stay as they are, so a worn thing keeps its slot when the server's
// numbers replace its own.
void equips::TakeOver(EquipOne& one, uint64_t rowID, int equipID, int level, int count) {
  one.RowID = rowID;
  one.EquipID = equipID;
  one.Level = level;
  one.Count = count;
}

// The set of materials is not in the file. Fill calls this for each record it adds and so rebuilds
// it, while the known ids are saved, since a fused piece leaves no record to learn them from.
void equips::Know(const EquipOne& one) {
  if (!one.Overlying()) Store().known.insert(one.EquipID);
  if (int material = one.NeedMatID(); material > 0) Store().mEquipExpCanDropList.insert(material);
}

void equips::Remove(const std::string& uniqueID) {
  EquipData& store = Store();
  // This reference keeps the record alive to the end, even if uniqueID is the string inside it.
  EquipRef one = GetEquipByUniqueID(uniqueID);
  if (!one) return;
  if (one->Overlying()) {
    one->Count = 0;
    return;
  }
  // Has to come before the erasing: TakeOff finds the record by its id and would do nothing once
  // the map has forgotten it.
  TakeOff(store.wears, uniqueID);
  TakeOff(store.fichewears, uniqueID);
  store.list.erase(std::find(store.list.begin(), store.list.end(), one));
  store.byUniqueID.erase(uniqueID);
}

// --- start-up ---

void InitEquips() {
  EquipFile file;
  FileUtils::Get().GetXml(kFile, file, FileUtils::Backup::Yes);
  // Set up before Fill, because Fill may already save when it hands out a weapon.
  Player::Get().thread.SetFile(EThreadWriteType::eEquip, {[] { return kFile; }, CopyOfEquips, FileUtils::Backup::Yes});
  Fill(std::move(file));
}

void ReplaceEquips(const engine::Json& theirs) {
  EquipData& store = Store();
  store.list.clear(), store.byUniqueID.clear();
  // Fill writes only as many slots as the file lists. With two listed, the other four would keep
  // the former player's ids if they were not emptied here.
  store.wears = {}, store.fichewears = {};
  store.known.clear(), store.mEquipExpCanDropList.clear();
  EquipFile file;
  // Anything but an object leaves the file empty, and Fill then gives the starting weapon as it
  // does to a new player.
  if (theirs.IsObject()) engine::ReadJson(theirs, file);
  Fill(std::move(file));
  Worn(true);
}

namespace {

void Fill(EquipFile file) {
  EquipData& store = Store();
  store.known.insert(file.known.begin(), file.known.end());
  int unknown = 0;
  store.list.reserve(file.list.size());
  for (auto& [id, one] : file.list) {
    one.UniqueID = std::move(id);
    EquipRef added = Add(std::move(one));
    if (!added) continue;
    // A thing without a row is kept and only counted, so one report covers them all.
    unknown += !added->data();
    Know(*added);
  }
  if (unknown) {
    core::Reported("LocalSave_Equip", "{0} owned things have no row in the table", unknown);
  }
  auto fill = [](std::span<std::string> slots, const std::vector<std::string>& from) {
    // Takes the shorter length: seven ids for six slots lose the last one, and four ids leave two
    // slots empty.
    std::copy_n(from.begin(), std::min(from.size(), slots.size()), slots.begin());
  };
  fill(store.wears, file.wears);
  fill(store.fichewears, file.fichewears);
  // Has to be read before CheckWears, which empties slot 0 when its id is unknown or not a piece.
  // Only a slot that was filled and then emptied gets another weapon; one that the file left empty
  // stays so.
  bool armed = !Free(0);
  CheckWears();
  if (file.wears.empty() || store.list.empty()) {
    GiveStartWeapon();
  } else if (armed && Free(0)) {
    WearBestWeapon();  // it held something else: the hero would never attack
  }
  Tell();
}

}  // namespace

// --- looking up ---

EquipRef GetEquipByUniqueID(const std::string& uniqueID) {
  auto found = Store().byUniqueID.find(uniqueID);
  return found == Store().byUniqueID.end() ? nullptr : found->second;
}
EquipRef GetPropByID(int equipID) {
  return First([&](auto& one) { return one.EquipID == equipID; });
}
// The made-up record is not in the store and has no unique id, so changes to it are neither found
// nor saved.
EquipRef GetPropShowByID(int equipID) {
  if (EquipRef one = GetPropByID(equipID)) return one;
  auto shown = std::make_shared<EquipOne>();
  shown->EquipID = equipID;
  return shown;
}
// An id of 0 would match the first record that the server has not named yet; rule it out before
// asking, as AddEquipInternal does.
EquipRef get_by_row_id(uint64_t rowID) {
  return First([&](auto& one) { return one.RowID == rowID; });
}

std::vector<EquipRef> GetProps(TableTool::EquipType type, bool worn) {
  // For eAll the worn argument has no effect, and emptied stacks are left out. The line below does
  // not look at Count, so a single type may include a stack of 0.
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

int Equip_GetNewCount(TableTool::EquipType type) {
  return int(All([type](auto& one) { return one.bNew && one.PropType() == type; }).size());
}

// --- getting and losing ---

EquipOne GetNewEquipByID(int equipID, int count) {
  EquipOne one;
  one.EquipID = equipID;
  one.Count = count;
  if (!one.data()) {
    core::Reported("LocalSave_Equip.GetNewEquipByID", "Equip_equip dont have [{0}]", equipID);
  }
  return one;
}

void AddEquipInternal(EquipOne one) {
  if (one.UniqueID.empty()) {
    core::Reported("AddEquipInternal", "m_nRowID:{0} uuid is null", one.RowID);
    one.UniqueID = GenerateUUID();
  }
  Know(one);
  if (one.Overlying()) {
    one.bNew = false;
    if (EquipRef stack = GetPropByID(one.EquipID)) {
      // Added as doubles, because an int sum past 2147483647 would be undefined before ToInt ever
      // saw it.
      stack->Count = engine::ToInt(double(stack->Count) + one.Count);
    } else {
      Add(std::move(one));
    }
  } else {
    // The server's name is tried first, then the unique id. A piece that is already here takes
    // over the new numbers, so getting it again makes no second record.
    EquipRef known = one.RowID ? get_by_row_id(one.RowID) : nullptr;
    if (!known) known = GetEquipByUniqueID(one.UniqueID);
    if (known) {
      TakeOver(*known, one.RowID, one.EquipID, one.Level, one.Count);
    } else {
      Add(std::move(one));
    }
  }
  engine::MainQueue::Get().After(kGuideDelay, [] { Ask<Tours>().StartGuide(Tours::Equipment); });
  Tell();
  Save();
}

void Equip_Remove(const std::string& uniqueID) {
  if (!GetEquipByUniqueID(uniqueID)) return;
  Remove(uniqueID);
  Worn(true);
}

// The count is a difference, not a new total: a stack of 5 with -2 becomes 3.
void UpdatePropByIDNumber(int equipID, int count) {
  for (auto& one : Store().list) {
    if (one->EquipID == equipID) one->Count = engine::ToInt(double(one->Count) + count);
  }
  Save();
}

// Overwrites the whole record, slot and bNew included, so the given copy must be up to date.
// Whoever holds the shared record sees the new values.
void UpdateEquip(const EquipOne& one) {
  EquipRef known = GetEquipByUniqueID(one.UniqueID);
  if (!known) return;
  *known = one;
  Save();
}

// Raises the stored record, not the one passed in, and does not compare with the highest level;
// ask CanLevelUp first.
void EquipLevelUp(const EquipOne& one) {
  EquipRef known = GetEquipByUniqueID(one.UniqueID);
  if (!known) return;
  known->Level = engine::ToInt(known->Level + 1.0);
  Worn(false);
}

// Changes just the given object and the book of known pieces. Nothing is saved here, so the caller
// still has to, for instance through UpdateEquip.
void EquipQualityUp(EquipOne& one) {
  one.QualityUp();
  Know(one);
}

void Equip_SetNew(const std::string& uniqueID) {
  EquipRef one = GetEquipByUniqueID(uniqueID);
  if (!one) return;
  one->bNew = false;
  Save();
  Tell();
}

void Equip_SetSeen(TableTool::EquipType type) {
  // Without anything new there is nothing to write, so opening a screen costs no save.
  if (!Equip_GetNewCount(type)) return;
  for (const EquipRef& one : GetProps(type, true)) one->bNew = false;
  Save();
  Tell();
}

// --- fusing, and materials that may drop ---

bool Equip_can_combine(const EquipOne& one) {
  auto& owned = Combines();
  auto found = owned.find(one.EquipID);
  return found != owned.end() && found->second >= one.BreakNeed();
}
int Equip_can_combine_count() {
  // A scratch record: BreakNeed is asked of a record, so it takes on each id in turn. Kinds with a
  // need of 0 are not counted.
  EquipOne kind;
  auto& owned = Combines();
  return int(std::count_if(owned.begin(), owned.end(), [&](auto& entry) {
    kind.EquipID = entry.first;
    return kind.BreakNeed() > 0 && entry.second >= kind.BreakNeed();
  }));
}
bool Equip_EverOwned(int equipID) { return Store().known.contains(equipID); }
bool Get_EquipExp_CanDrop(int materialID) { return Store().mEquipExpCanDropList.contains(materialID); }
// Looks at what is owned now, whereas Get_EquipExp_CanDrop also remembers materials of pieces long
// gone.
bool Equip_can_drop_equipexp(int materialID) {
  return First([&](auto& one) { return one.data() && one.NeedMatID() == materialID; }) != nullptr;
}

bool GetEquipGuide_mustdrop() {
  auto& run = Player::Get().run.record;
  return Ask<Tours>().Process(Tours::Equipment) == Tours::Idle && GetHaveEquips(true).size() <= 1 &&
         (!run || run->equips.empty()) && SaveExtra().Get_Equip_Drop();
}

// --- changes ---

void Equip_AddUpdateAction(const engine::Callback<void()>& action) { Store().mUpdateAction.Add(action); }
void Equip_RemoveUpdateAction(const engine::Callback<void()>& action) { Store().mUpdateAction.Remove(action); }
bool Equip_GetRefresh() { return Store().bRefresh; }
void Equip_SetRefresh() { Store().bRefresh = false; }

int EquipAchieve_GetNewEquipLocal(int position, int quality) {
  // Position 1 and quality 3 give the key "EquipAcheveCount_1_3". The spelling is part of what is
  // stored; correcting it would start every count at 0 again.
  return PlayerPrefsEncrypt::GetInt(FormatString("EquipAcheveCount_{0}_{1}", position, quality));
}
void EquipAchieve_GetNewEquip(int position, int quality) {
  PlayerPrefsEncrypt::SetInt(FormatString("EquipAcheveCount_{0}_{1}", position, quality),
                             EquipAchieve_GetNewEquipLocal(position, quality) + 1);
}

}  // namespace LocalSave
