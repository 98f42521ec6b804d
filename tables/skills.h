// Skills of a run, the pools they are drawn from, talents and super skills.
#pragma once

#include "tables/model.h"

namespace TableTool {

struct Skill_skill : LocalBean {
  int SkillID = 0;
  int SkillIcon = 0;                    // also names its texts; two with one icon are the same skill
  std::vector<std::string> Attributes;  // while it is learned
  std::vector<int> Effects;             // Skill_alone rows
  std::vector<int> Buffs, Debuffs;
  int LearnEffectID = 0;
  std::vector<std::string> Args;

  void Columns(ColumnList& c) {
    c("SkillID", SkillID)("SkillIcon", SkillIcon)("Attributes", Attributes)("Effects", Effects)("Buffs", Buffs)(
        "Debuffs", Debuffs)("LearnEffectID", LearnEffectID)("Args", Args);
  }
};

// A part of a skill.
struct Skill_alone : LocalBean {
  int SkillID = 0;
  std::string Notes;
  std::vector<std::string> Attributes;
  std::vector<int> DeBuffs;
  int CreateEffectID = 0;
  std::vector<std::string> Args;
  std::string ArgsNote;

  void Columns(ColumnList& c) {
    c("SkillID", SkillID)("Notes", Notes)("Attributes", Attributes)("DeBuffs", DeBuffs)(
        "CreateEffectID", CreateEffectID)("Args", Args)("ArgsNote", ArgsNote);
  }
};

// What a level-up offers.
struct Skill_slotin : LocalBean {
  int SkillID = 0;
  int Weight = 0;       // below 1: never
  int UnlockStage = 0;  // from this chapter on

  void Columns(ColumnList& c) { c("SkillID", SkillID)("Weight", Weight)("UnlockStage", UnlockStage); }
};

class Skill_slotinModel : public LocalModel<Skill_slotin> {
 public:
  std::vector<int> GetSkillsByStage(int stage) const;  // those that a chapter adds, each skill once
  static bool is_have_same_skill(const std::vector<int>& skills, int skillid);
  static bool IsWeaponSkillID(int id) { return (id >= 1000031 && id <= 1000033) || id == 1000036; }
};

// What the first level-up of a run offers.
struct Skill_slotfirst : LocalBean {
  int SkillID = 0;

  void Columns(ColumnList& c) { c("SkillID", SkillID); }
};

struct Skill_dropin : LocalBean {
  int ID = 0, Weight = 0;

  void Columns(ColumnList& c) { c("ID", ID)("Weight", Weight); }
};

struct Skill_greedyskill : LocalBean {
  int SkillID = 0;
  std::string Notes;
  int Type = 0;  // 0 the big list, 2 none, others the small one
  int Weight = 0;
  int Gold = 0;

  void Columns(ColumnList& c) {
    c("SkillID", SkillID)("Notes", Notes, As::TextOrNone)("Type", Type)("Weight", Weight)("Gold", Gold);
  }
};

struct Skill_Noob : LocalBean {
  int SkillID = 0, Weight = 0;

  void Columns(ColumnList& c) { c("SkillID", SkillID)("Weight", Weight); }
};

// Super skills of the transformed hero.
struct Skill_super : LocalBean {
  int SkillID = 0;
  std::string Name;
  float CD = 0;  // seconds
  std::string Info;
  bool Unlock = false;
  std::string UnlockType;
  int UnlockPrice = 0;
  std::vector<float> Args;

  void Columns(ColumnList& c) {
    c("SkillID", SkillID)("Name", Name)("CD", CD)("Info", Info)("Unlock", Unlock)("UnlockType", UnlockType)(
        "UnlockPrice", UnlockPrice)("Args", Args, As::Ten);
  }
};

// Talents.
struct Skill_slotout : LocalBean {
  int GroupID = 0;  // the card
  int Type = 0, Quality = 0;
  std::vector<std::string> BaseAttributes;  // at level 1
  std::vector<float> AddAttributes;         // more a level, each; whole percent for percents
  int LevelLimit = 0;
  std::string InitialPower, AddPower;

  void Columns(ColumnList& c) {
    c("GroupID", GroupID)("Type", Type)("Quality", Quality)("BaseAttributes", BaseAttributes)(
        "AddAttributes", AddAttributes)("LevelLimit", LevelLimit)("InitialPower", InitialPower)("AddPower", AddPower);
  }
};

class Skill_slotoutModel : public LocalModel<Skill_slotout> {
 public:
  std::vector<std::string> GetAttributes(int card, int level) const;  // modifiers
};

// What a talent costs, by tier.
struct Skill_slotoutcost : LocalBean {
  int Id = 0;
  int UpperLimit = 0, LowerLimit = 0;  // from LowerLimit draws on the next tier holds
  int CoinCost = 0, TimeCost = 0, NeedLevel = 0;

  void Columns(ColumnList& c) {
    c("Id", Id)("UpperLimit", UpperLimit)("LowerLimit", LowerLimit)("CoinCost", CoinCost)("TimeCost", TimeCost)(
        "NeedLevel", NeedLevel);
  }
};

}  // namespace TableTool
