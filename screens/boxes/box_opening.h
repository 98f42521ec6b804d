// Opening a box of the shop, from its cell there or from the window that shows what was in the last one.
//
//   auto one = std::make_shared<BoxOpening>(BoxOpening{&BoxKind::Of(type)});
//   one->paid = 0;                     a new row of openings begins with the first price
//   OpenNext(one);                     for a video, tickets or diamonds; then its window shows one->data
//
// What was in it is the player's before the window opens, and also when none can.
#pragma once

#include <memory>

#include "save/shop_boxes.h"
#include "sdk/sdk_manager.h"
#include "ui/window_id.h"

// What sets the four apart on the screen.
struct BoxKind {
  LocalSave::TimeBoxType type;
  EquipSource source;
  WindowID one, many;  // their windows
  int video;           // its placement
  // How the buttons are counted: a video is asked for, and what paid in the end.
  const char *asks, *free, *ticket, *diamonds, *tickets, *manyDiamonds;

  bool Cards() const { return source == EquipSource::EFiche_box_normal || source == EquipSource::EFiche_box_large; }
  bool Large() const { return source == EquipSource::EDiamond_box_large || source == EquipSource::EFiche_box_large; }
  static const BoxKind& Of(int type);
};

// One of the two buttons of a box. The cell and the result window share it.
struct BoxOpening {
  const BoxKind* kind;
  bool many = false;
  int paid = 0;        // with diamonds, in a row: they get dearer
  bool videos = true;  // false once one did not come to its end; then tickets or diamonds open the box
  bool again = false;  // from the result window
  LocalSave::Drops data = {};

  // Its video is on its way. Until it has ended, that no other can be shown says nothing about videos.
  static inline std::weak_ptr<BoxOpening> awaited;

  LocalSave::BoxOffer Next() const { return LocalSave::NextBox(kind->type, many, paid, videos); }
  int StartPrice() const { return LocalSave::BoxPrice(LocalSave::BoxPrices(kind->type, many), 0); }
};
using BoxOpeningRef = std::shared_ptr<BoxOpening>;

struct BoxResultProxy {
  static constexpr const char* NAME = "BoxResultProxy";
  using Transfer = BoxOpeningRef;
};

bool OpenNext(const BoxOpeningRef& opening);  // false: the player has been told what is missing
