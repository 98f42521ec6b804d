// Achievements: how far each one is, and whether its reward was taken. A record begins with the first look at it.
#pragma once

#include <map>
#include <optional>

#include "save/purse.h"

namespace TableTool {
struct Achieve_Achieve;
}

namespace LocalSave {

struct AchieveDataOne {
  int achieveid = 0, currentcount = 0;
  bool isgot = false;

  template <class C>
  void Columns(C& c) {
    c("achieveid", achieveid)("currentcount", currentcount)("isgot", isgot);
  }

  const TableTool::Achieve_Achieve* mData() const;
  int maxcount() const;  // the goal; -1, and so reached, when the table has none
  bool isfinish() const { return currentcount >= maxcount(); }
};

struct AchieveData : LocalSaveBase {
  std::map<int, AchieveDataOne> list;

  template <class C>
  void Columns(C& c) {
    c("list", list);
  }
};

AchieveDataOne& Achieve_Get(int id);
void Achieve_AddProgress(int id, int count);
bool Achieve_IsFinish(int id);
bool Achieve_Isgot(int id);
std::optional<Got> Achieve_Claim(int id);  // its reward, once it is finished; none: there is nothing to take

void Achieve_ExcuteCurrentStage();  // a run has ended: if it was for an achievement, its progress counts
int Achieve_get_finish_count(int stage);
int Achieve_get_finish_notgot_count(int stage);
int Achieve_get_finish_notgot_count();  // of all chapters

}  // namespace LocalSave
