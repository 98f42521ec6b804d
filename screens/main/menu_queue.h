// What comes to the menu at the same time is seen one after the other: a new chapter, the wanted board, a packet.
//
//   WhenMenuIsFree([] { WindowUI::ShowWindow(WindowID_RedBag); });
#pragma once

#include "engine/callback.h"

// Calls once the menu stands alone: no window over it, no curtain, nothing that flies, no tour on its way. Who asks
// first comes first. The next run forgets whoever still waits.
void WhenMenuIsFree(engine::Callback<void()> show);
