// Bodies: heroes, monsters, bosses, pets; what they do to others, what they leave behind and how they sound.
#pragma once

#include <optional>

#include "engine/curve.h"
#include "tables/model.h"

namespace TableTool {

// Who is who among their ids: heroes, from there pets and monsters, bosses, towers.
inline constexpr int kFirstMonster = 2000, kFirstBoss = 5001, kLastBoss = 7999;

struct Character_Char : LocalBean {
  int CharID = 0;
  int TypeID = 0;  // EntityType
  std::string ModelID;
  float BodyScale = 0;
  std::string TextureID;  // empty: the model's own
  int WeaponID = 0;
  int Attackrangetype = 0;  // 1 near, 2 far
  int Speed = 0;            // 0: never moves
  int HP = 0;
  int RotateSpeed = 0;
  int BodyAttack = 0;  // damage by touch
  int Divide = 0;      // not 0: splits when it dies
  std::vector<int> Skills;
  float BackRatio = 0;  // knock-back when hit
  // By animation state: Idle Run Hitted AttackPrev AttackEnd Dead Call Skill Continuous Dizzy.
  std::vector<float> ActionSpeed;
  int HittedEffectID = 0, DeadSoundID = 0;
  int Cache = 0;  // dead bodies kept for reuse

  void Columns(ColumnList& c, As skills = As::Usual, As speeds = As::Usual) {
    c("CharID", CharID)("TypeID", TypeID)("ModelID", ModelID, As::TextOrNone)("BodyScale", BodyScale, As::Double)(
        "TextureID", TextureID, As::TextOrNone)("WeaponID", WeaponID)("Attackrangetype", Attackrangetype)(
        "Speed", Speed)("HP", HP)("RotateSpeed", RotateSpeed)("BodyAttack", BodyAttack)("Divide", Divide, As::IfGiven)(
        "Skills", Skills, skills)("BackRatio", BackRatio, As::Double)("ActionSpeed", ActionSpeed, speeds)(
        "HittedEffectID", HittedEffectID)("DeadSoundID", DeadSoundID)("Cache", Cache);
  }
};

// The same bodies as the wanted board has them.
struct Changlle_Boss : Character_Char {
  void Columns(ColumnList& c) { Character_Char::Columns(c, As::Two, As::Ten); }
};

struct Character_Baby : LocalBean {
  using Key = std::string_view;
  std::string BabyID;  // the pet's character id as text
  int AttackValue = 0;

  void Columns(ColumnList& c) { c("BabyID", BabyID)("AttackValue", AttackValue); }
};

struct Character_Level : LocalBean {
  int ID = 0;                        // the player's level
  int Exp = 0;                       // from here to the next
  std::vector<std::string> Rewards;  // for reaching it: "type, id, count"

  void Columns(ColumnList& c) { c("ID", ID)("Exp", Exp)("Rewards", Rewards); }
};

class Character_LevelModel : public LocalModel<Character_Level> {
 public:
  int GetExp(int level) const;  // 1 for a level without a row
  int GetMaxLevel() const { return int(Size()); }
  int GetLevelUpCount(int addexp) const;  // levels that the player would gain
};

struct Buff_alone : LocalBean {
  int BuffID = 0;
  std::string Notes;
  int FxId = 0;
  int OverType = 0;  // what adding it again does
  int BuffType = 0;
  int DizzyChance = 0;
  std::string Attribute;
  std::vector<std::string> FirstEffects, Effects, Attributes;
  std::vector<float> Args;
  std::string ArgsContent;
  int Time = 0;        // milliseconds
  int Delay_time = 0;  // seconds

  void Columns(ColumnList& c) {
    c("BuffID", BuffID)("Notes", Notes)("FxId", FxId)("OverType", OverType)("BuffType", BuffType)(
        "DizzyChance", DizzyChance)("Attribute", Attribute)("FirstEffects", FirstEffects)("Effects", Effects)(
        "Attributes", Attributes)("Args", Args, As::Ten)("ArgsContent", ArgsContent)("Time", Time)("Delay_time",
                                                                                                   Delay_time);
  }
};

struct Curve_curve : LocalBean {
  int ID = 0;
  std::string Notes;
  std::vector<std::string> Values;  // keys: "time, value, in tangent, out tangent"

  const engine::Curve& GetCurve() const;  // made once

  void Columns(ColumnList& c) { c("ID", ID)("Notes", Notes)("Values", Values); }

 private:
  mutable std::optional<engine::Curve> curve_;
};

class Curve_curveModel : public LocalModel<Curve_curve> {
 public:
  const engine::Curve& GetCurve(int id) const;  // without a row a flat 0, and a report
  const engine::Curve& GetSin() const { return GetCurve(200002); }
};

// The share of players beaten at an overall room. Ids from 0 without a gap, scores rising.
struct Beat_beat : LocalBean {
  int ID = 0;
  int Score = 0;
  float Rate = 0;  // 0 to 1

  void Columns(ColumnList& c) { c("ID", ID)("Score", Score)("Rate", Rate); }
};

class Beat_beatModel : public LocalModel<Beat_beat> {
 public:
  std::string GetBeat(int layer) const;  // "62.5%"
};

// What a monster leaves behind.
struct Soldier_soldier : LocalBean {
  int CharID = 0;
  std::string Notes;      // text id of its name
  std::string SkillInfo;  // text id of what a boss can do
  int GoldDropLevel = 0;  // Drop_Gold rows: in chapters,
  int ScrollDropLevel = 0;
  int GoldDropGold1 = 0;  // while a gold carrier is hit,
  int GoldDropGold2 = 0;  // in activities
  int EquipRate = 0;
  int Exp = 0;
  int DropRadius = 0;
  int HPDrop1 = 0, HPDrop2 = 0, HPDrop3 = 0;  // three chances of a heart, 50 is sure
  int BodyHitSoundID = 0;

  void Columns(ColumnList& c) {
    c("CharID", CharID)("Notes", Notes, As::TextOrNone)("SkillInfo", SkillInfo, As::TextOrNone)(
        "GoldDropLevel", GoldDropLevel)("ScrollDropLevel", ScrollDropLevel)("GoldDropGold1", GoldDropGold1)(
        "GoldDropGold2", GoldDropGold2)("EquipRate", EquipRate)("Exp", Exp)("DropRadius", DropRadius)(
        "HPDrop1", HPDrop1)("HPDrop2", HPDrop2)("HPDrop3", HPDrop3)("BodyHitSoundID", BodyHitSoundID);
  }
};

struct Soldier_standard : LocalBean {
  int Level = 0, Integral_Up = 0, Integral_Down = 0, Standard_Attack = 0, Standard_HpMax = 0;
  float Coins_Ratio = 0, Exp_Ratio = 0;
  std::vector<std::string> ScrollRate, ScrollRateBoss;

  void Columns(ColumnList& c) {
    c("Level", Level)("Integral_Up", Integral_Up)("Integral_Down", Integral_Down)("Standard_Attack", Standard_Attack)(
        "Standard_HpMax", Standard_HpMax)("Coins_Ratio", Coins_Ratio)("Exp_Ratio", Exp_Ratio)("ScrollRate", ScrollRate)(
        "ScrollRateBoss", ScrollRateBoss);
  }
};

struct Sound_sound : LocalBean {
  int ID = 0;
  std::string Notes;
  std::string Path;
  float Volumn = 0;

  void Columns(ColumnList& c) { c("ID", ID)("Notes", Notes)("Path", Path)("Volumn", Volumn); }
};

}  // namespace TableTool
