// A step of a behaviour that moves its entity: most hold a stick for it, others place it themselves.
//
// It ends by itself, by a stun, or when the behaviour takes it off. Whatever it changes for its time (a stick that is
// held, clips, colliders, timers, objects) is written into `run`, which takes back exactly that, however it ends. What
// else it does when it is over is its OnStop: a behaviour that ends leaves that out.
#pragma once

#include "ai/ai_base.h"
#include "battle/game_logic.h"
#include "core/heading.h"
#include "core/updater.h"
#include "maps/room_map.h"
#include "ui/joy_data.h"

class AIMoveBase : public ActionBase, public engine::Live {
 public:
  using Vec3 = engine::Vec3;
  explicit AIMoveBase(AIBase& ai) : ai(ai), m_Entity(*ai.m_Entity) {
    m_MoveData.name = "MoveJoy";
    m_MoveData.action = "Run";
  }
  ~AIMoveBase() override;
  using ActionBase::End;

 protected:
  virtual void OnInitBase() = 0;
  virtual void OnFrame() {}
  virtual void OnStop() {}

  // --- where and when ---
  static EntityBase* Hero() { return GameLogic::Self(); }
  static RoomMap& Map() { return GameLogic::Map(); }
  static float Now() { return Vyx::Util::Updater::AliveTime(); }
  static float Delta() { return Vyx::Util::Updater::delta(); }
  float Time() const { return Now() - startTime; }                 // since it began
  bool Due(float at) const { return at > last_ && at <= Time(); }  // once, when that time has come
  bool Beat(float every, float from = 0) const;                    // and after each such while since then
  Vec3 At() const { return m_Entity.position(); }
  void FindWay(Vec3 place, std::vector<Cell>& way) const {  // from cell to cell
    Map().FindingPath(At(), place, way, m_Entity.mHitCtrl->GetCollidersSize() > 0.5f);
  }
  float Distance(Vec3 place) const { return (place - At()).Length(); }
  float Facing() const { return m_Entity.m_AttackCtrl->GetCurrentAngle(); }

  // --- the stick ---
  void Steer(Vec3 way, float factor = 1);         // 1 long; the entity turns there too
  void SteerTo(Vec3 place, float factor = 1);     // no way when it is there
  Vec3 WayTo(Vec3 place, bool any = true) const;  // on the ground, 1 long; any one when it is there
  void Walk();                                    // begins
  void GoOn() { m_Entity.m_MoveCtrl->AIMoving(m_MoveData); }
  void Stand() { m_Entity.m_MoveCtrl->AIMoveEnd(m_MoveData); }
  bool Walks() const { return m_Entity.m_MoveCtrl->GetMoving(); }
  bool Blocked();  // it has not got anywhere for a second
  void TurnTo(float angle) { m_Entity.m_AttackCtrl->RotateHero(angle); }

  // --- for the time of this run ---
  void Faster(std::string_view state, float more);            // its clip
  void Plays(std::string_view state, std::string_view clip);  // instead of its own
  void Backwards(std::string_view state, bool backwards = true);
  void NoObstacles();
  void SuperArmor();
  void Flies();  // it stands on the ground afterwards

  // --- at once ---
  void Send(std::string_view state, bool force = false) { m_Entity.m_AniCtrl->SendEvent(state, force); }
  void Place(Vec3 ground, float height) { m_Entity.SetPosition({ground.x, height, ground.z}); }
  void Sound(int id);

  AIBase& ai;
  EntityBase& m_Entity;
  JoyData m_MoveData;
  core::Undo run;
  float startTime = 0;

 private:
  void OnInit() final;
  void OnUpdate() final;
  void OnEnd() final;
  void Leave();
  struct Clip {
    std::string_view state;
    std::string before;
    bool backwards;
    float more;
  };
  Clip& Changed(std::string_view state);
  void TakeBackClips();
  std::vector<Clip> clips_;
  float last_ = 0;  // its time in the frame before
  Vec3 place_;      // where it was when it last got further
  float placeTime_ = 0;
  bool runs_ = false, held_ = false;
};
