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
    NAMED(c, HeroID, Unlock, MaxLevel, BaseAttack, BaseHp, BaseLevelAttack, BaseLevelHp, CurrentLevel, StarLevel,
          GetWay),
        c("GetPrice", GetPrice, As::Usual, "Price"), NAMED(c, Skills, SkillsUnlock);
  }
};

struct Hero_book : LocalBean {
  int ID = 0;  // the hero
  std::string Icon;
  int DetailID = 0;

  void Columns(ColumnList& c) { NAMED(c, ID, Icon, DetailID); }
};

struct Hero_detail : LocalBean {
  int ID = 0;
  std::string Icon, Name;
  int Dps = 0, Def = 0, Cot = 0, Dex = 0, Sup = 0;  // ratings up to 20
  int BaseIntroID = 0, AbilityIntroID = 0, BackgroundID = 0, AcquireID = 0;

  void Columns(ColumnList& c) {
    NAMED(c, ID, Icon, Name, Dps, Def, Cot, Dex, Sup, BaseIntroID, AbilityIntroID, BackgroundID, AcquireID);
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

  void Columns(ColumnList& c) { NAMED(c, ID, Name, Height, Weight, Role, Identity, Speed, Kelvorn, Native, Weapon); }
};

struct Hero_AbilityIntro : LocalBean {
  int ID = 0;
  std::vector<int> Skills;
  std::vector<int> UnlockLevel;  // as shown beside each of them

  void Columns(ColumnList& c) { NAMED(c, ID, Skills, UnlockLevel); }
};

struct Hero_AcquireIntro : LocalBean {
  int ID = 0;
  std::vector<int> Type;  // ways of getting the hero; 0 has no button that leads there
  std::vector<std::string> Way;

  bool ShowGetButton(size_t index) const { return index < Type.size() && Type[index] != 0; }

  void Columns(ColumnList& c) { NAMED(c, ID, Type, Way); }
};

struct Hero_BackgroundIntro : LocalBean {
  int ID = 0;
  std::string IntroId;  // text id

  void Columns(ColumnList& c) { NAMED(c, ID, IntroId); }
};

}  // namespace TableTool
