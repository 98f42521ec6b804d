/*
 * Keeps the timer and the two counts behind each timed box: those that come with time, and extra
 * ones from rewards, which are mirrored by a ticket item. Of maps a box type to references into
 * the save data, and the other functions read and write through them. Timers and their counts are
 * saved with their own store, extra counts with the user info. Changed counts also send the shop's
 * notification.
 */
#include "save/timed_boxes.h"

#include "core/debugger.h"
#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "core/screen_doors.h"
#include "engine/numbers.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "save/purse.h"
#include "tables/config.h"
#include "tables/registry.h"

namespace LocalSave {
namespace {

struct Kind {
  const char* name;
  TimeBoxData& store;
  int& extra;  // free boxes from rewards
  int ticket;  // their item
  // Initialised from `store` and `name`, so it has to be declared after both.
  TimeBoxOne& timer = store.list[name];
};

Kind Of(TimeBoxType type) {
  SaveData& data = Data();
  UserInfo& user = data.userInfo;
  TimeBoxData& boxes = data.mTimeBoxData;
  TimeFicheData& fiches = data.mTimeFicheData;
  switch (type) {
    case BoxChoose_FicheLarge:
      return {"BoxChoose_FicheLarge", fiches, user.FicheLargeExtraCount, 10010};
    case BoxChoose_FicheNormal:
      return {"BoxChoose_FicheNormal", fiches, user.FicheNormalExtraCount, 10011};
    case BoxChoose_DiamondNormal:
      return {"BoxChoose_DiamondNormal", boxes, user.DiamondNormalExtraCount, 10004};
    default:
      return {"BoxChoose_DiamondLarge", boxes, user.DiamondLargeExtraCount, 10003};
  }
}

void Tell() { core::Ask<core::Screens>().SendNotification(NotifyConst::MainUI::ShopRedCountUpdate); }

void SetCount(const Kind& kind, int count) {
  kind.timer.count = count;
  Tell();
  kind.store.Refresh();
}

}  // namespace

void InitTimeBoxes() {
  // The results are dropped: what matters is that Of looks up each timer in its list.
  for (auto type : {BoxChoose_DiamondLarge, BoxChoose_DiamondNormal, BoxChoose_FicheLarge, BoxChoose_FicheNormal})
    Of(type);
}

int64_t GetTimeBoxTime(TimeBoxType type) {
  int64_t time = Of(type).timer.time, now = Vyx::Util::Utils::GetTimeStamp();
  if (time <= now || time == TimeBoxOne::kNotStarted) return time;
  SetTimeBoxTime(type, now);  // begun while a clock was wrong: it would never end
  return now;
}

void SetTimeBoxTime(TimeBoxType type, int64_t time) {
  Kind kind = Of(type);
  // 0 means from now on.
  kind.timer.time = time ? time : Vyx::Util::Utils::GetTimeStamp();
  Debugger::LogFormat("SetTimeBoxTime {0} -> {1}", kind.name, kind.timer.time);
  kind.store.Refresh();
}

int GetTimeBoxCount(TimeBoxType type) { return Of(type).timer.count; }
void UsserInfo_SetTimeBoxCount(TimeBoxType type, int count) { SetCount(Of(type), count); }

void Modify_TimeBoxCount(TimeBoxType type, int count, bool over) {
  Kind kind = Of(type);
  // While the count is full, the start time stands still. Spending from a full count must
  // therefore restart the wait, or the old start would give the box back at once. The test needs
  // the count from before the change.
  if (count < 0 && kind.timer.IsMax()) SetTimeBoxTime(type, 0);
  int sum = kind.timer.count;
  AddTo(sum, count);
  // With a maximum of 1, adding 2 to 0 gives 1, or 2 with `over`. The inner max keeps the clamp's
  // bounds in order if maxcount is negative. Subtractions are not bounded at zero, so callers
  // check first.
  SetCount(kind, count > 0 && !over ? std::clamp(sum, 0, std::max(kind.timer.maxcount, 0)) : sum);
}

bool IsTimeBoxMax(TimeBoxType type) { return Of(type).timer.IsMax(); }

bool IsBoxOpenFree(TimeBoxType type) {
  const TimeBoxOne& timer = Of(type).timer;
  int64_t now = Vyx::Util::Utils::GetTimeStamp();
  if (timer.maxcount == 0 || now - GameConfig::GetBoxChooseTime(type) < GetTimeBoxTime(type)) return false;
  // A true answer uses up the opening, as the wait starts anew.
  SetTimeBoxTime(type, now);
  return true;
}

int GetDiamondExtraCount(TimeBoxType type) { return Of(type).extra; }

void SetDiamondExtraCount(TimeBoxType type, int count) {
  Of(type).extra = count;
  Tell();
  SaveUserInfo(false);
}

void Modify_DiamondExtraCount(TimeBoxType type, int count) {
  Kind kind = Of(type);
  bool normal = type == BoxChoose_DiamondNormal || type == BoxChoose_FicheNormal;
  // Must come before the addition, which changes the zero it looks for.
  if (normal && count > 0 && kind.extra == 0) Data().mGuideData.check_diamondbox_first_open();
  AddTo(kind.extra, count);
  EquipRef stack = GetPropByID(kind.ticket);  // another phone's copy may have come without it
  EquipOne ticket;
  ticket.UniqueID = Vyx::Util::Utils::GenerateUUID();
  ticket.EquipID = kind.ticket;
  // The item gets the difference to the counter, not `count`: with 5 extra and a stack of 2 that
  // is 3, and without a stack 5. Doubles keep the subtraction from overflowing.
  ticket.Count = engine::ToInt(double(kind.extra) - (stack ? stack->Count : 0));
  ticket.Level = 0;
  AddEquipInternal(std::move(ticket));
  // The value is already in place; this call is for the notification and the save.
  SetDiamondExtraCount(type, kind.extra);
}

int GetDiamondBoxFreeCount(TimeBoxType type) {
  int count = Of(type).timer.count;
  AddTo(count, Of(type).extra);
  return count;
}

void ExcuteModeChest(int dropid) { core::Ask<BoxOpen>().Show(Give(Tables().Drop_Drop().GetDropList(dropid, 1)).list); }

}  // namespace LocalSave
