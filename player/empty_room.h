// A real run whose room has been emptied: for fights of one's own making.
//
//   BeginRun(play);        // the hero has landed in the entrance
//   EnterEmptyRoom(play);  // the next room, without anybody and without stones or water
#pragma once

#include "actors/camera_control.h"
#include "app/driver.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "maps/room_map.h"
#include "modes/goods/event_goods.h"
#include "modes/release_mode_manager.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "ui/window_ui.h"
#include "weapons/bullets/bullet_manager.h"

inline bool BeginRun(Driver& play) {
  WindowUI::CloseWindow(WindowID_Main);
  if (!GameLogic::Release()->Mode().Init()) return false;
  if (CameraControlM* camera = CameraControlM::Instance()) camera->PlayStartAnimate();
  return play.Until(200, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; });
}

// And what they have dropped.
inline void RemoveMonsters() {
  EntityManager& all = GameLogic::Release()->Entity();
  auto there = all.GetEntities();
  for (auto& one : there) {
    if (one) all.Remove(*one);
  }
  GameLogic::Release()->Bullet().CacheAll();
  GameLogic::Release()->PlayerBullet().CacheAll();
  if (RoomControlBase* room = GameLogic::Release()->Mode().RoomGenerate()->GetRoomCtrl()) room->ClearGoodsDrop();
}

inline void EnterEmptyRoom(Driver& play) {
  GameLogic::Release()->Mode().RoomGenerate()->EnterDoor();
  play.Frames(30);
  auto open = [](auto& self, engine::Object& object) -> void {
    int layer = object.Layer();
    bool offers = object.Get<EventWindowCtrl>() || object.Get<EventNormalWindowCtrl>();
    if (offers || layer == LayerManager::Get().Stone || layer == LayerManager::Get().Waters) object.SetActive(false);
    for (auto& child : object.Children()) self(self, *child);
  };
  open(open, *GameNode::m_Room);
  GameLogic::Map().Read(CellGrid<int>(11, 17), Tables().Goods_goods());
  RemoveMonsters();
}
