// What falls, what boxes hold and what they cost.
//
// A roll answers a fresh list of rewards. The order of its draws is part of the rules.
#pragma once

#include <functional>
#include <map>
#include <optional>

#include "tables/model.h"
#include "tables/piles.h"
#include "tables/reward.h"

namespace TableTool {

// An entry is "type, id, min, max, weight" or "type, id, count".
struct Drop_Drop : LocalBean {
  int DropID = 0;
  std::string Notes;
  int DropType = 0;               // 1: each group with its chance; 2: the fixed list
  std::vector<std::string> Prob;  // one chance a group, in ten-thousandths
  std::vector<std::string> Rand1, Rand2, Rand3, Rand4, Rand5;
  std::vector<std::string> Fixed;

  void Columns(ColumnList& c) {
    c("DropID", DropID, As::Parsed)("Notes", Notes)("DropType", DropType, As::Parsed)("Prob", Prob)("Rand1", Rand1)(
        "Rand2", Rand2)("Rand3", Rand3)("Rand4", Rand4)("Rand5", Rand5)("Fixed", Fixed);
  }
};

using Drops = std::vector<DropData>;

// One entry of a drop: what, how many, and how likely beside the others of its group.
struct DropSaveOneData {
  int type = 0, id = 0, min = 0, max = 0, weight = 0;

  int RandomCount() const;  // draws even when there is only one answer
  int count() const { return min == max ? min : RandomCount(); }
};

class Drop_DropModel : public LocalModel<Drop_Drop> {
 public:
  Drops GetDropList(int dropid, int time);       // each group `time` times; a fixed list once
  Drops Modify_GetDropList(int dropid, int id);  // of the killed monster `id`; a boss gives twice
  Drops GetGiftWeaponList(int dropid);           // only from the places where a box has its weapons
  std::pair<int, int> GetQualities(int dropid);  // lowest and highest of the things that a roll may bring

  static constexpr int kFicheNormal = 1308, kFicheLarge = 1309;  // what the card boxes hold in every chapter

  // The boxes of the shop and the merchant's gift, by the player's chapter. Of its kind a player's first one does not
  // begin with a weapon.
  Drops GetDiamondBoxNormal(int time);
  Drops GetDiamondBoxLarge(int time);
  Drops GetFicheBoxNormal(int time);
  Drops GetFicheBoxLarge(int time);
  Drops GetGiftWeapon();

  // The factor for gold that lies in the current room. It never falls within a run.
  float GetGoldDropPercent();
  void ClearGoldDrop() { golddroproom_ = -1; }  // the run is over

  // How much of one thing a list gives.
  static int GetDropGold(const Drops& list) { return Sum(list, Gold); }
  static int GetDropDiamond(const Drops& list) { return Sum(list, Diamond); }
  static int GetDropKey(const Drops& list) { return Sum(list, Key); }
  static int GetDropExp(const Drops& list) { return Sum(list, LevelExp); }
  static int GetDropDiamondBoxNormal(const Drops& list) { return Sum(list, DiamondBoxNormal); }
  static int GetDropDiamondBoxLarge(const Drops& list) { return Sum(list, DiamondBoxLarge); }
  static Drops GetDropEquips(const Drops& list);

  // Entries as tables write them. What is no number counts as 0.
  static DropSaveOneData GetDropOne(std::string_view text);
  static DropData GetDropData(std::string_view text);  // "type, id, count"
  static Drops GetDropDatas(const std::vector<std::string>& texts);

  void GetDiamondBox_ExcuteOne(Drops& list, int singleid, int giftid);    // adds a roll and a gift
  static void GetDiamondBox_ExcuteHave(Drops& list, const Drops& gifts);  // equal things join
  static void RandomList(Drops& list);                                    // equipment first, shuffled

 private:
  struct Group {
    int percent = 0;  // in ten-thousandths
    int64_t weight = 0;
    std::vector<DropSaveOneData> entries;

    void Add(const std::vector<std::string>& texts);
    std::optional<DropData> GetRandomDrop() const;
  };
  struct Row {
    int type = 0;
    std::vector<Group> groups;
    Group fixed;
  };
  const Row& Parsed(int dropid);
  Drops FixedList(const Row& row) const;
  Drops FirstBox(std::string_view key, const std::function<Drops()>& roll);
  static int Sum(const Drops& list, int currency);

  std::map<int, Row> parsed_;
  int golddroproom_ = -1;
  float golddroppercent_ = 1;
};

// The boxes along the chapter road.
struct Box_ChapterBox : LocalBean {
  int ID = 0;                       // 1, 2, 3 … without a gap
  int Chapter = 0;                  // the overall room from which it opens
  std::vector<std::string> Reward;  // "type, id, count"

  void Columns(ColumnList& c) { c("ID", ID)("Chapter", Chapter)("Reward", Reward); }
};

class Box_ChapterBoxModel : public LocalModel<Box_ChapterBox> {
 public:
  void Init() override;

  Drops GetDrops(int id) const;
  int GetNextLevel(int id) const;  // the room that opens the box; out of reach when there is no such box
  int GetOpenCount(int currentlayer, int openedcount) const;  // boxes that can be opened now
  std::vector<const Box_ChapterBox*> GetCurrentList() const;
  const Box_ChapterBox* GetNext(int id) const { return GetBeanById(id + 1); }

 private:
  int maxID_ = 0;  // of those without a gap before them
};

// The large box of the shop, by chapter.
struct Box_SilverBox : LocalBean {
  int ID = 0;  // the chapter
  int Type = 0;
  std::vector<int> Price1;  // for one box, by how many were opened; the last price holds on
  std::vector<int> Price2;  // for ten
  int Price10 = 0, Time = 0;
  int SingleDrop = 0, GiftDrop = 0, PurpleDrop = 0;

  void Columns(ColumnList& c) {
    c("ID", ID)("Type", Type)("Price1", Price1)("Price2", Price2)("Price10", Price10)("Time", Time)(
        "SingleDrop", SingleDrop)("GiftDrop", GiftDrop)("PurpleDrop", PurpleDrop);
  }
};

// The normal box of the shop, by chapter.
struct Box_SilverNormalBox : LocalBean {
  int ID = 0;
  int Type = 0;
  std::vector<int> Price1, Price2;
  int Time = 0;
  int SingleDrop = 0;

  void Columns(ColumnList& c) {
    c("ID", ID)("Type", Type)("Price1", Price1)("Price2", Price2)("Time", Time)("SingleDrop", SingleDrop);
  }
};

struct Box_TimeBox : LocalBean {
  int ID = 0;  // the chapter
  int Time = 0;
  int DropId = 0;

  void Columns(ColumnList& c) { c("ID", ID)("Time", Time)("DropId", DropId); }
};

// A chain of drops that is walked row by row, so that luck has a script.
struct Drop_FakeDrop : LocalBean {
  int ID = 0;
  int DropID = 0;
  int RandNum = 0;   // rolls on this row
  int JumpDrop = 0;  // the row after it

  void Columns(ColumnList& c) { c("ID", ID)("DropID", DropID)("RandNum", RandNum)("JumpDrop", JumpDrop); }
};

struct Drop_Gold : LocalBean {
  int ID = 0;
  std::vector<std::string> GoldDropLevel;  // piles: "count, weight, min, max"

  void Columns(ColumnList& c) { c("ID", ID)("GoldDropLevel", GoldDropLevel); }
};

class Drop_GoldModel : public LocalModel<Drop_Gold> {
 public:
  std::vector<int> GetDropList(int dropid);  // the gold of each pile

 private:
  std::map<int, Piles> piles_;
};

// What the idle harvest brings a minute, by the level of its talent.
struct Drop_harvest : LocalBean {
  int ID = 0;
  int GoldDrop = 0;
  int EquipExp = 0;  // chance in ten-thousandths

  void Columns(ColumnList& c) { c("ID", ID)("GoldDrop", GoldDrop)("EquipExp", EquipExp); }
};

}  // namespace TableTool
