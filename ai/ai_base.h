// What one entity does by itself: a list of actions that begins again when it is through. Its script says which
// (ai/script.h).
//
// A stun freezes the list where it stands; steps that move the entity end then. What runs beside the list (timers,
// marks on the floor, effects) is written into `undo`, and ends with the behaviour.
#pragma once

#include <map>
#include <typeinfo>

#include "ai/script.h"
#include "battle/entity_base.h"
#include "core/undo.h"
#include "core/weight_random.h"

class AIMoveBase;
class EntityAttackBase;

class AIBase : public battle::Mind {
 public:
  explicit AIBase(const ai::Script& script);
  ~AIBase() override;

  // --- as the battle asks ---
  void Init(EntityBase& entity) override;
  void DeInit() override;
  void RemoveMove() override;  // ends the current step, if it moves the entity
  void DeadBefore() override;
  void RemoveCall(int id, engine::Vec3 place) override;  // one that it has summoned is gone

  EntityBase* m_Entity = nullptr;
  bool IsDelayTime = true;                   // begins a moment after the entity
  bool bReRandom = false;                    // the list is made anew after each pass
  bool IsEnding() const { return ending_; }  // its last steps are taken back: no shot any more

  // --- for scripts ---
  core::Undo undo;
  ai::Deed OnBurrow;  // what it does as it goes under the ground, and again above
  void AddSteps(const ai::Step& steps) { steps.AddTo(*this, actionList); }
  void ReRandomAI();
  template <class T>
  T& Memory() {  // what a script keeps beside its list: one of each type, until it ends
    for (auto& [type, kept] : memory_) {
      if (*type == typeid(T)) return *static_cast<T*>(kept.get());
    }
    return *static_cast<T*>(memory_.emplace_back(&typeid(T), std::make_shared<T>()).second.get());
  }
  int Draw(const std::vector<ai::Pattern>& patterns, int most);  // an index

  // --- attacks ---
  void Attack(int AttackID, bool bRotate, bool special = false);
  void RemoveAttack();
  bool GetAttackEnd() const;

  // --- summons (summons.cpp) ---
  static constexpr int kNoLimit = 2147483647;
  struct CallData {
    int CallID = 0, MaxAliveCount = 0, MaxCount = 0, perCount = 0;
    int radiusmin = 0, radiusmax = 0;  // around the entity
    int CurAliveCount = 0, CurAllCount = 0;

    bool GetCanCall() const { return CurAliveCount < MaxAliveCount && CurAllCount < MaxCount; }
    int GetCallCount() const;  // at once
  };
  void InitCallData(int callid, int alivecount, int count, int percount, int radiusmin, int radiusmax);
  bool HasCallData(int callid) const { return mCallList.count(callid) > 0; }
  bool GetCanCall(int callid) const;
  int GetAliveCount(int callid) const;
  void AddCallCount(int callid);
  void Call(int callid);                                              // as many as may come
  void Sow(int callid, int bulletid, engine::Vec3 place);             // the next shot is one, and is counted already
  void CallOne(engine::Vec3 position, bool showcalleffect) override;  // a shot has carried it there
  void CallOneInternal(int callid, engine::Vec3 position, bool showcalleffect);
  engine::Vec3 GetRandomCall(int callid);
  static bool IsCallStand(int callid);                      // it will never walk
  static engine::Vec3 GetNearestEmpty(engine::Vec3 place);  // the place itself, when nothing is free
  void Divide(int entityid, int count);                     // into so many others

 private:
  friend class AIMoveBase;
  void OnUpdate(float delta);
  void Build();
  void Next();
  void RemoveCurrentAction();
  void OnDizzy(bool dizzy);
  engine::Vec3 GetCallPlace(const CallData& data);
  void ForgetLostSeed();

  const ai::Script& script_;
  std::vector<AIMoveBase*> moving_;  // those that run now
  std::vector<ai::Node> actionList;
  size_t actionIndex = 0;
  int builds_ = 0;
  engine::Own<EntityAttackBase> mEntityAttack;
  float actionTime = 0, mRoomTime = 0;
  std::map<int, CallData> mCallList;
  struct {
    int callid = 0, bulletid = 0;
    engine::Vec3 place;
  } seed_;  // until somebody has come out of it
  std::map<const void*, Vyx::Util::WeightRandomCount> pickers_;
  std::vector<std::pair<const std::type_info*, std::shared_ptr<void>>> memory_;
  bool ending_ = false;
};
