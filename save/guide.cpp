/*
 * Keeps the open systems and the tours as bits and the hints as a counter, and asks for a save
 * after storing them. A new system mask goes through SetGameSystemMask, from login and system_open
 * alike. CheckDiamondBox shows the hint that mDiamondBox points to, and SetIndex moves that
 * counter on by one.
 */
#include "save/guide.h"

#include "core/ask.h"
#include "core/debugger.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "save/shop_boxes.h"

namespace LocalSave {
namespace {

// An index outside 0 to 63 gives no bit, since such a shift is undefined: is_system_open then says
// false and system_open leaves the mask as it is.
uint64_t Bit(int index) { return index >= 0 && index < 64 ? uint64_t(1) << index : 0; }

}  // namespace

GuideData& mGuideData() { return Data().mGuideData; }

void GuideData::SetGameSystemMask(int64_t mask) {
  mGameSystemMask = mask;
  Refresh();
}
bool GuideData::is_system_open(int index) const { return uint64_t(mGameSystemMask) & Bit(index); }
void GuideData::system_open(int index) { SetGameSystemMask(int64_t(uint64_t(mGameSystemMask) | Bit(index))); }

bool GuideData::IsOpen(Tours::Tour tour) {
  const int opened = mTours | (core::Ask<Tours>().Process(tour) == Tours::Idle ? 0 : 1 << tour);
  if (std::exchange(mTours, opened) != opened) Refresh();
  return opened >> tour & 1;
}

void GuideData::check_diamondbox_first_open() {
  if (is_system_open(GAME_SYSTEM_DIAMONDBOX)) return;
  Debugger::Log("发送给服务器 钻石宝箱系统开启");
  system_open(GAME_SYSTEM_DIAMONDBOX);
  for (auto type : {BoxChoose_DiamondNormal, BoxChoose_DiamondLarge, BoxChoose_FicheNormal, BoxChoose_FicheLarge})
    SetTimeBoxTime(type, 0);
  core::Ask<GameServer>().SendSystemOpen(GAME_SYSTEM_DIAMONDBOX);
}

bool GuideData::CheckDiamondBox(engine::Object& target, int index) {
  if (index != mDiamondBox || index < 0 || index > 1 || FreeBoxes(BoxChoose_DiamondNormal) < 1) return false;
  core::Ask<Guides>().ShowHint(&target);
  return true;
}

void GuideData::SetIndex(int index) {
  // From 0 it takes only 1, then 2, after which CheckDiamondBox shows no more hints.
  if (index != mDiamondBox + 1) return;
  mDiamondBox = index;
  core::Ask<Guides>().ShowHint(nullptr);
  Refresh();
}

}  // namespace LocalSave
