/*
 * Looks every quarter of a second, in unscaled time, whether the menu is free, then ends its own
 * sequence and calls back once; if a run has begun, it ends without calling.
 */
#include "screens/main/menu_queue.h"

#include "engine/sequence.h"
#include "screens/guide/guide_manager.h"
#include "ui/window_ui.h"

using namespace engine;

void WhenMenuIsFree(Callback<void()> show) {
  constexpr float kBetween = 0.25f;
  Sequence& wait = Sequence::Make().Wait(kBetween).Loop().Unscaled();
  wait.OnRound([wait = Ref<Sequence>(&wait), show] {
    if (WindowUI::Gaming()) return wait->Kill();
    const bool covered = WindowUI::IsWindowOpened(WindowID_BattleLoad) || WindowUI::IsWindowOpened(WindowID_Mask);
    if (covered || !WindowUI::GetOnlyMain() || GuideManager::Get().Guides()) return;
    wait->Kill();
    show();
  });
}
