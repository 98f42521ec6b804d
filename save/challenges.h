// Runs outside the chapters: the challenges one after the other, and the activities with so many runs each.
#pragma once

#include <vector>

#include "save/store.h"

namespace LocalSave {

struct ChallengeData : LocalSaveBase {
  int ChallengeID = 2101;  // the one to be won next
  bool bFirstIn = false;   // it is new
  bool isinit = false;

  template <class C>
  void Columns(C& c) {
    c("ChallengeID", ChallengeID)("bFirstIn", bFirstIn)("isinit", isinit);
  }
};

int Challenge_GetID();
int Challenge_GetPassCount();
bool Challenge_IsFirstIn();
void Challenge_SetFirstIn();  // it has been shown
void ChallengeSucceed();

struct ActiveOne {
  int Index = 0;
  int Count = 0;  // runs left

  template <class C>
  void Columns(C& c) {
    c("Index", Index)("Count", Count);
  }
};

struct ActiveData : LocalSaveBase {
  std::vector<ActiveOne> list;
  int day = 0;  // when they were last given back

  template <class C>
  void Columns(C& c) {
    c("list", list)("day", day);
  }
  void Init();  // a new day gives all runs back
};

std::vector<ActiveOne>& GetActives();
int GetActiveCount(int index);  // 0, with a report, when there is no such activity
void UseActiveCount(ActiveOne& active);
bool BeginActive(int index);     // takes a run of it; false when none is left today
void GiveActiveBack(int index);  // that run; a day that began meanwhile has given it back already

}  // namespace LocalSave
