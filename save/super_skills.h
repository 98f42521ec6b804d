// The super skills of the transformed hero: which are open, and which one is chosen.
#pragma once

#include <map>
#include <string>

#include "save/store.h"

namespace LocalSave {

struct SuperSkillOne {
  int id = 0;
  std::string name;
  float cd = 0;  // seconds
  std::string info;
  bool unlock = false;
  std::string unlockType;
  int unlockPrice = 0;

  template <class C>
  void Columns(C& c) {
    c("id", id)("name", name)("cd", cd)("info", info)("unlock", unlock)("unlockType", unlockType);
    c("unlockPrice", unlockPrice);
  }
};

struct SuperSkillData : LocalSaveBase {
  std::map<int, SuperSkillOne> mList;
  int currentSuperSkillID = 0;  // 0: none

  template <class C>
  void Columns(C& c) {
    c("mList", mList)("currentSuperSkillID", currentSuperSkillID);
  }

  void Init();  // start-up: copied from the table once
  SuperSkillOne* GetSuperSkillOne(int id);
  bool SuperSkillOneIsUnlock(int id) { return GetSuperSkillOne(id) && GetSuperSkillOne(id)->unlock; }
  void UnlockuperSkillOne(int id);
  void SetSelectSuperSkill(int id);
};

SuperSkillData& mSuperSkillData();

}  // namespace LocalSave
