// The well-known objects of the scene, by the names that the whole game uses:
//
//   GameTools::SetParentNormal(bar, *GameNode::m_HP);
//
// Some stand in the start scene, others are made when first asked for. Each is looked up once, and again when it has
// been destroyed.
#pragma once

#include "engine/object.h"

class SceneNode {
 public:
  enum Kind { Found, Made };
  constexpr SceneNode(const char* path, SceneNode* parent = nullptr, Kind kind = Found)
      : path_(path), parent_(parent), kind_(kind) {}

  engine::Object* get();  // none when the scene has no such object
  operator engine::Object*() { return get(); }
  engine::Object* operator->() { return get(); }
  engine::Object& operator*() { return *get(); }
  engine::Object* Existing() { return found_.get(); }  // if it was asked for and still stands

 private:
  const char* path_;
  SceneNode* parent_;
  Kind kind_;
  engine::Ref<engine::Object> found_;
};

namespace GameNode {

// --- the interface, back to front ---
inline SceneNode m_Root{"UIRoot"};
inline SceneNode m_UIMain{"Main", &m_Root};
inline SceneNode m_InGame{"InGame/GameUI", &m_Root}, m_InGame2{"InGame/GameUI2", &m_Root};
inline SceneNode m_Joy{"InGame/Joy", &m_Root};
inline SceneNode m_HP{"InGame/HPParent", &m_Root};  // health bars and floating numbers
inline SceneNode m_Tips{"InGame/Tips"};
inline SceneNode m_Front{"Front"}, m_Front2{"Front2"}, m_Front3{"Front3"}, m_FrontMask{"FrontMask"};
inline SceneNode m_FrontNet{"FrontNet"}, m_FrontEvent{"FrontEvent"}, m_TipsUI{"FrontTips"};

// --- cameras, lights, music ---
inline SceneNode m_CameraAni{"CameraControlM"};  // its clips are the camera's shakes
inline SceneNode m_Camera{"CameraControlM/Child/Camera"}, m_UICamera{"CameraControlM/Child/UICamera"};
inline SceneNode BackgroundMusic{"CameraControlM/backgroundmusic"};
inline SceneNode m_Light{"lightBattle"}, m_LightChar{"lightMain"};

// --- a battle, and what is kept for later use ---
inline SceneNode m_Battle{"BattleRoot", nullptr, SceneNode::Made};
inline SceneNode m_Room{"Room", &m_Battle, SceneNode::Made};
inline SceneNode m_Monster{"Monster", &m_Room, SceneNode::Made};
inline SceneNode m_PoolParent{"PoolParent", nullptr, SceneNode::Made};
inline SceneNode m_PoolMapParent{"PoolMapParent", nullptr, SceneNode::Made};
inline SceneNode m_PlayerBullet{"PlayerBullet", nullptr, SceneNode::Made};
inline SceneNode m_BulletParent{"BulletParent", nullptr, SceneNode::Made};
inline SceneNode SoundNode{"SoundNode", nullptr, SceneNode::Made};
inline SceneNode MapCacheNode{"MapCache", nullptr, SceneNode::Made};
inline SceneNode m_Net{"NetNode", nullptr, SceneNode::Made};

}  // namespace GameNode
