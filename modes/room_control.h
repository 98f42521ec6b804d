// The room one sees: its walls, the door with its gate, the label, clouds that drift over it, and the two objects that
// everything in the room hangs on. It is used again for other rooms of its size.
#pragma once

#include <optional>

#include "engine/object.h"
#include "engine/state_machine.h"
#include "modes/run_room.h"

namespace engine {
class SceneText;
class SpriteRenderer;
}  // namespace engine
class RoomStage;

class RoomControlBase : public engine::Component {
 public:
  struct Mode_LevelData {
    std::optional<RunRoom> room, nextroom;
  };

  void Init(const Mode_LevelData& data);  // it is to show this room; the door is shut

  void OpenDoor(bool value);  // for the hero as well as for the eye
  bool IsDoorOpen() const { return m_bOpenDoor_; }
  void SetText(std::string_view value) { OnSetText(value); }
  void LayerShow(bool value) { OnLayerShow(value); }

  // Goods and water; and what monsters drop. Made when first asked for.
  engine::Object& GoodsParent() { return Parent(goodsParent_, "GoodsParent"); }
  engine::Object& GoodsDropParent() { return Parent(goodsDropParent_, "GoodsDropParent"); }
  void ClearGoods();
  void ClearGoodsDrop();

  void Created() override;

 protected:
  virtual void OnInit(const Mode_LevelData&) {}
  virtual void OnOpenDoor(bool) {}
  virtual void OnLayerShow(bool) {}
  virtual void OnSetText(std::string_view) {}

  bool m_bOpenDoor_ = false;

 private:
  struct Cloud {
    engine::Ref<engine::Object> object;
    float y = 0, time = 0;  // its depth, and how long it takes to cross the room
  };
  engine::Object& Parent(engine::Ref<engine::Object>& parent, const char* name);
  void InitCloud(const Mode_LevelData& data);
  void Drift(int cloud, float from, bool elsewhere);  // at another depth
  float CloudDepth(int cloud) const;

  engine::Ref<engine::Object> door_, up_, upSide_, goodsParent_, goodsDropParent_;
  Cloud clouds_[2];
  float randomheight_ = 9.5f;
  bool bCloudInit_ = false;
};

// The gate in the far wall.
class RoomGateCtrl : public engine::Component {
 public:
  void OpenDoor(bool value);

  engine::Ref<engine::SpriteRenderer> gata1;
  engine::Ref<engine::StateMachine> doorAnimator;  // knows "Open"
  void Fields(engine::Fields& f);

 private:
  engine::Ref<engine::Object> effect_;
};

class RoomControl : public RoomControlBase {
 public:
  void Created() override;
  void FrameStep() override;

 protected:
  void OnInit(const Mode_LevelData& data) override;
  void OnOpenDoor(bool show) override;
  void OnLayerShow(bool value) override;
  void OnSetText(std::string_view value) override;

 private:
  engine::Ref<engine::Object> layerObj_, bossObj_;  // signs: the next room, or a boss in it
  engine::Ref<RoomGateCtrl> mGateCtrl_;
  engine::Ref<RoomStage> stage_;  // where a boss waits
  std::vector<engine::Ref<engine::SceneText>> texts_layer_;
};
