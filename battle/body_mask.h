// The rig of a body: the points of a model that the whole run asks for, and what the body shows when it is hit, burns,
// freezes or dies. It stands on the model's own object and finds its nodes by their names:
//
//   <object name="Game/Models/3001">
//     <BodyMask/>
//     <object name="Scaled"> EffectMask, HeadMask, FootMask, BulletHitMask, BodyCenter, ... </object>
//     <object name="Bar"><object name="HPMask" position="0 1.6 0"/></object>
//     <object name="RotateMask"> AnimatorBodyObj, Body, LeftWeapon, RightWeapon, LeftBullet, ... </object>
//   </object>
//
// The parent of EffectMask and RotateMask both get the body's size, so neither lies below the other; the parent of
// HPMask gets another one. The MeshRenderer of Body holds the material of all parts below it.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "battle/body_shader.h"
#include "battle/hits.h"
#include "battle/pause_object.h"
#include "engine/object.h"

namespace engine {
class ClipPlayer;
}

class BodyMask : public PauseObject {
 public:
  using Node = engine::Ref<engine::Object>;
  Node Body, AnimatorBodyObj;  // what is drawn; what plays the clips
  Node RotateMask;             // turns with the heading
  Node EffectMask, HPMask;     // effects and the health bar hang there
  Node HeadMask, FootMask, BulletHitMask, SpecialHitMask, HeadTopEffect;
  Node LeftWeapon, RightWeapon;
  Node LeftBullet;                                            // the muzzle
  std::vector<Node> BulletList;                               // more of them
  Node BodyCenter;                                            // where it bursts; none: the rig's own place
  std::vector<engine::Ref<engine::MeshRenderer>> Body_Extra;  // parts that are not below Body but look like it
  Node ZeroMask;                                              // made here: the ground below the body

  void SetEntity(EntityBase& entity);
  void DeInit();

  // --- looks ---
  void Hitted();                       // flashes
  void AddElement(EElementType type);  // fire and ice, each counted; fire is seen first
  void RemoveElement(EElementType type);
  void SetStrengh() { shader_.SetStrengh(); }
  void SetTexture(const std::string& id) { shader_.SetTexture(id); }
  void SetTextureWithoutInit(const std::string& id);  // of a bare model in a menu
  void DeadDown();                                    // keeps its look, and sinks to the ground
  void CacheEffect();                                 // effects on it go back to their pool

  // --- size and order ---
  void AddScale(float scale);  // to that of its row
  void SetBodyScale(float value);
  float GetBodyScale() const { return GetObject().LocalScale().x; }
  void SetOrder();             // who stands nearer covers who stands behind; to be called when it has moved
  void SetFlyStone(bool fly);  // over everything
  void SetLocalPosition(float x, float z) { GetObject().SetLocalPosition({x, 0, z}); }

  // --- on the screen, as of the last look a tenth of a second ago ---
  bool GetIsInCamera() const { return bVisible_; }
  void SetIsVislble(bool value) { bVisible_ = value; }

  // --- places ---
  engine::Object* GetWeaponNode(int index, const engine::Object& at);  // stays where it is first asked for
  engine::Object* GetBullet(int index) const;
  engine::Object& DeadNode() const { return BodyCenter ? *BodyCenter : GetObject(); }

  // --- marks that circle over the head, each of one skill effect ---
  void AddHeadTop(int skillaloneid, engine::Object& mark);
  void RemoveHeadTop(int skillaloneid);
  engine::Vec3 GetHeadPosition(int skillaloneid) const;

  void Created() override;
  void Activated() override;
  void Deactivated() override;
  void Fields(engine::Fields& f);

 protected:
  void UpdateProcess() override;

 private:
  struct Element {
    EElementType type;
    const char* look;
    int count = 0;  // of what keeps it burning or frozen
  };
  engine::MeshRenderer* Renderer() const;
  Element* Find(EElementType type);
  void UpdateElement();
  void UpdateFlash();
  void UpdateVisible();
  void PlaceHeadTops();

  engine::Ref<EntityBase> m_Entity;
  engine::Ref<engine::ClipPlayer> ani_;
  BodyShader shader_;
  std::array<Element, 2> elements_{{{EElementType::eFire, "Look/Fire"}, {EElementType::eIce, "Look/Ice"}}};
  std::vector<std::pair<int, Node>> headTops_, weaponNodes_;
  float addScale_ = 0;
  float hitTime_ = 0, lookTime_ = 0;
  bool flashes_ = false, watched_ = false, bFlyStone_ = false, bVisible_ = true;
};
