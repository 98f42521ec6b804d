// The playable heroes and the pages of the hero book. A book row leads to its detail row, and that one to four pages.
#pragma once

#include "tables/record.h"

namespace TableTool {

// What a hero starts with; a new player gets a copy of every row.
struct Hero_hero : LocalBean {
  int HeroID = 0;
  int Unlock = 0;  // not 0: there from the start
  int MaxLevel = 0;
  int BaseAttack = 0, BaseHp = 0;
  int BaseLevelAttack = 0, BaseLevelHp = 0;  // more a level
  int CurrentLevel = 0, StarLevel = 0;
  int GetWay = 0;
  float GetPrice = 0;
  std::vector<int> Skills;
  std::vector<int> SkillsUnlock;  // the hero level from which each of them is there

  void Columns(ColumnList& c) {
    c("HeroID", HeroID)("Unlock", Unlock)("MaxLevel", MaxLevel)("BaseAttack", BaseAttack)("BaseHp", BaseHp)(
        "BaseLevelAttack", BaseLevelAttack)("BaseLevelHp", BaseLevelHp)("CurrentLevel", CurrentLevel)(
        "StarLevel", StarLevel)("GetWay", GetWay)("GetPrice", GetPrice, As::Usual, "Price")("Skills", Skills)(
        "SkillsUnlock", SkillsUnlock);
  }
};

struct Hero_book : LocalBean {
  int ID = 0;  // the hero
  std::string Icon;
  int DetailID = 0;

  void Columns(ColumnList& c) { c("ID", ID)("Icon", Icon)("DetailID", DetailID); }
};

struct Hero_detail : LocalBean {
  int ID = 0;
  std::string Icon, Name;
  int Dps = 0, Def = 0, Cot = 0, Dex = 0, Sup = 0;  // ratings up to 20
  int BaseIntroID = 0, AbilityIntroID = 0, BackgroundID = 0, AcquireID = 0;

  void Columns(ColumnList& c) {
    c("ID", ID)("Icon", Icon)("Name", Name)("Dps", Dps)("Def", Def)("Cot", Cot)("Dex", Dex)("Sup", Sup)(
        "BaseIntroID", BaseIntroID)("AbilityIntroID", AbilityIntroID)("BackgroundID", BackgroundID)("AcquireID",
                                                                                                    AcquireID);
  }
};

// The profile. The texts are text ids.
struct Hero_BaseIntro : LocalBean {
  int ID = 0;
  std::string Name;
  int Height = 0, Weight = 0;
  std::string Role, Identity;
  int Speed = 0;
  std::string Kelvorn, Native, Weapon;

  void Columns(ColumnList& c) {
    c("ID", ID)("Name", Name)("Height", Height)("Weight", Weight)("Role", Role)("Identity", Identity)("Speed", Speed)(
        "Kelvorn", Kelvorn)("Native", Native)("Weapon", Weapon);
  }
};

struct Hero_AbilityIntro : LocalBean {
  int ID = 0;
  std::vector<int> Skills;
  std::vector<int> UnlockLevel;  // as shown beside each of them

  void Columns(ColumnList& c) { c("ID", ID)("Skills", Skills)("UnlockLevel", UnlockLevel); }
};

struct Hero_AcquireIntro : LocalBean {
  int ID = 0;
  std::vector<int> Type;  // ways of getting the hero; 0 has no button that leads there
  std::vector<std::string> Way;

  bool ShowGetButton(size_t index) const { return index < Type.size() && Type[index] != 0; }

  void Columns(ColumnList& c) { c("ID", ID)("Type", Type)("Way", Way); }
};

struct Hero_BackgroundIntro : LocalBean {
  int ID = 0;
  std::string IntroId;  // text id

  void Columns(ColumnList& c) { c("ID", ID)("IntroId", IntroId); }
};

}  // namespace TableTool
