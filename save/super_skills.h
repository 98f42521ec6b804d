// The super skills of the transformed hero: which are open, and which one is chosen.
#pragma once

#include <map>
#include <string>

#include "save/store.h"

namespace LocalSave {

// All but whether it is open is as its row says now.
struct SuperSkillOne {
  int id = 0;
  bool unlock = false;

  std::string name, info;  // text ids
  float cd = 0;            // seconds
  std::string unlockType;  // what it costs: "Currency_Gold" or "Currency_Diamond", as their pictures are called
  int unlockPrice = 0;

  template <class C>
  void Columns(C& c) {
    c("id", id)("unlock", unlock);
  }
};

struct SuperSkillData : LocalSaveBase {
  std::map<int, SuperSkillOne> mList;
  int currentSuperSkillID = 0;  // 0: none

  template <class C>
  void Columns(C& c) {
    c("mList", mList)("currentSuperSkillID", currentSuperSkillID);
  }

  void Init();  // start-up: those of the table join, and all are as it says
  SuperSkillOne* GetSuperSkillOne(int id);
  bool SuperSkillOneIsUnlock(int id) { return GetSuperSkillOne(id) && GetSuperSkillOne(id)->unlock; }
  int InRuns();  // the chosen one; before anybody has chosen, the one that everybody has
  void UnlockuperSkillOne(int id);
  void SetSelectSuperSkill(int id);
};

SuperSkillData& mSuperSkillData();

}  // namespace LocalSave
