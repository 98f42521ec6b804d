// The shop's boxes that open for free: after a while, or because a reward said so.
#pragma once

#include <map>
#include <string>

#include "save/store.h"
#include "tables/drops.h"

namespace LocalSave {

// Diamond boxes and card boxes ("Fiche") go by the same rules.
enum TimeBoxType : int {
  BoxChoose_FicheLarge = 0,
  BoxChoose_FicheNormal = 1,
  BoxChoose_DiamondLarge = 1023,
  BoxChoose_DiamondNormal = 1026,
};
using TimeFicheType = TimeBoxType;

struct TimeBoxOne {
  static constexpr int64_t kNotStarted = INT64_MAX;
  int maxcount = 1;
  int count = 0;  // free boxes waiting
  int64_t time = kNotStarted;

  template <class C>
  void Columns(C& c) {
    c("maxcount", maxcount)("count", count)("time", time);
  }
  bool IsMax() const { return count >= maxcount; }
};

struct TimeBoxData : LocalSaveBase {
  std::map<std::string, TimeBoxOne> list;  // by the names above

  template <class C>
  void Columns(C& c) {
    c("list", list);
  }
};
using TimeFicheData = TimeBoxData;

void InitTimeBoxes();  // start-up

// --- free after a while ---
int64_t GetTimeBoxTime(TimeBoxType type);             // when the wait began
void SetTimeBoxTime(TimeBoxType type, int64_t time);  // 0: now
int GetTimeBoxCount(TimeBoxType type);
void UsserInfo_SetTimeBoxCount(TimeBoxType type, int count);
void Modify_TimeBoxCount(TimeBoxType type, int count, bool over);  // more than the most only with `over`
bool IsTimeBoxMax(TimeBoxType type);
bool IsBoxOpenFree(TimeBoxType type);  // the wait is over; then the next one begins

// --- free because a reward said so; each is a ticket among the player's things, too ---
int GetDiamondExtraCount(TimeBoxType type);
void SetDiamondExtraCount(TimeBoxType type, int count);
void Modify_DiamondExtraCount(TimeBoxType type, int count);

int GetDiamondBoxFreeCount(TimeBoxType type);  // both together

inline constexpr auto& GetTimeFicheTime = GetTimeBoxTime;
inline constexpr auto& SetTimeFicheTime = SetTimeBoxTime;
inline constexpr auto& GetTimeFicheCount = GetTimeBoxCount;
inline constexpr auto& Modify_TimeFicheCount = Modify_TimeBoxCount;
inline constexpr auto& IsTimeFicheMax = IsTimeBoxMax;
inline constexpr auto& IsFicheOpenFree = IsBoxOpenFree;
inline constexpr auto& GetFicheExtraCount = GetDiamondExtraCount;
inline constexpr auto& Modify_FicheExtraCount = Modify_DiamondExtraCount;
inline constexpr auto& GetFicheBoxFreeCount = GetDiamondBoxFreeCount;

void ExcuteModeChest(int dropid);  // rolls a chest and gives it; its window shows it

}  // namespace LocalSave
