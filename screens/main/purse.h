// The purse as windows use it: paying, with a way on for who has too little, and showing what has been given.
//
//   Buy(piece.Price(), {this, [this] { Raise(); }});
//   ShowGot(LocalSave::Give(prize), Button_Get->GetObject().Position());
#pragma once

#include "engine/math.h"
#include "save/purse.h"
#include "ui/window_proxies.h"

// Goes on with who can pay this; what follows pays itself. Who lacks only gold is offered it for diamonds, who lacks
// keys is offered keys, and then it goes on, too. Everybody else is told what is missing.
void Afford(const TableTool::Drops& price, engine::Callback<void()> then);
// The same, and pays.
void Buy(const TableTool::Drops& price, engine::Callback<void()> then);

// Coins, diamonds and keys fly from there into their bar, new levels have their window, everything else has one
// together. Nothing of it decides anything: it is the player's already.
void ShowGot(const LocalSave::Got& got, engine::Vec3 from);
void ShowGot(const LocalSave::Got& got);  // from the middle of the screen
