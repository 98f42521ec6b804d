// Whatever fights: the hero, monsters, bosses, towers, pets, parts of bosses.
//
// Init makes one from its character row; the row, the numbers, the body and the controls are public to all rooms of the
// run. Each kind of entity overrides the hooks that it needs.
//
//   entity.Init(3001);
//   GameLogic::SendHit_Skill(&entity, -100);
#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/animator_base.h"
#include "battle/entity_ctrl_base.h"
#include "battle/entity_data.h"
#include "battle/entity_hit_ctrl.h"
#include "battle/entity_parts.h"
#include "battle/entity_types.h"
#include "battle/hit_edit.h"
#include "battle/orbits.h"
#include "core/action.h"
#include "engine/sequence.h"

namespace TableTool {
struct Character_Char;
}

class EntityPartBodyBase;

class EntityBase : public engine::Component {
 public:
  EntityBase();
  ~EntityBase() override;

  // --- life ---
  void Init(int id);
  void BSInit(bool transformed);  // the hero takes its other form, or its own again
  void DeInit();
  void DeInitLogic();                // it is no longer part of the fight
  void DeInitMesh(bool showeffect);  // its body goes too, and the object
  void FrameStep() final;
  void FixedStep() final;
  void Destroyed() override;

  // --- what it is made of; parts may be absent ---
  int ClassID = 0;                                    // what Init was given
  const TableTool::Character_Char* m_Data = nullptr;  // none: never initialised
  engine::Own<EntityData> m_EntityData;
  engine::Own<AnimatorBase> m_AniCtrl;
  engine::Own<MoveControl> m_MoveCtrl;
  engine::Own<AttackControl> m_AttackCtrl;
  engine::Own<battle::Weapon> m_Weapon;
  engine::Own<EntityHitCtrl> mHitCtrl;
  engine::Ref<engine::Object> Child;  // the model
  engine::Ref<BodyMask> m_Body;
  engine::Ref<HitEdit> m_HitEdit;
  engine::Ref<HpSlider> m_HPSlider;
  std::string HPSliderName = "HPSlider";
  ActionBasic mAction;

  // --- what it is ---
  bool IsSelf() const;  // the hero
  EntityType Type() const;
  void SetEntityType(EntityType type);
  void SetRoomType(bool bossRoom);      // before Init: whoever is not summoned there is a boss
  void SetEntityDivide(bool bossRoom);  // after Init: a part of one that has split
  bool IsElite() const { return m_bElite; }
  bool m_bElite = false, bCall = false, bDivide = false;  // elite; summoned; a part
  EntityState m_State = EntityState::Normal;
  float AliveTime = 0;    // its own clock, which a stun stops
  bool bSettles = false;  // it gets what it has: as a run begins or goes on, in another form. Not seen, and no heal
  bool GetIsDead() const { return !m_EntityData || m_EntityData->CurrentHP <= 0; }

  // --- commands ---
  template <class T>
  T& AddController();
  template <class T>
  void RemoveController();  // the one added last
  void ExcuteCommend(EBattleAction action, const BattleData& data);
  void DeadBefore() { OnDeadBefore(); }

  // --- place ---
  engine::Vec3 position() const { return GetObject().Position(); }
  void SetPosition(engine::Vec3 position) { GetObject().SetPosition(position); }
  engine::Vec3 eulerAngles;              // where it looks; its object does not turn
  void SetPositionBy(engine::Vec3 way);  // pushed or scripted: as far as obstacles let it
  void SelfMoveBy(engine::Vec3 way);     // its own step: none while stunned
  engine::Vec3 GetMoveDistance(engine::Vec3 way) const;

  // --- shown, flying, touchable: each hide needs its show ---
  void ShowHP(bool show);
  void ShowMesh(bool show);
  void ShowEntity(bool show);
  bool GetMeshShow() const { return showMesh_.On(); }
  bool GetIsInCamera() const { return !m_Body || m_Body->GetIsInCamera(); }
  void SetFlyWater(bool fly);
  void SetFlyStone(bool fly);
  void SetFlying(bool fly);
  bool GetFlying() const { return bFlyStone || overObstacles_; }
  void SetObstacleCollider(bool value);  // false: passes over everything, until it is true again
  void SetBodyScale(float value);
  bool GetColliderEnable() const { return mHitCtrl && mHitCtrl->GetColliderEnable(); }

  // --- whom it fights ---
  EntityBase* GetHatredTarget();
  void SetHatredTarget(EntityBase* target);

  // --- weapon and skills ---
  void ChangeWeapon(int WeaponID);
  void PlayAttack();  // the wind-up is over
  void WeaponHandUpdate();
  void WeaponHandShow(bool show);
  engine::Object* WeaponHand() const { return weaponHand_.get(); }        // what it holds, or none
  void AddSkill(int skillId, const SkillArgs& args = {});                 // learned: once, and kept with the run
  void BattleInInitSkill(int skillId) { Install(Learned, skillId, {}); }  // again, in a run that goes on
  void AddSkillAuto(int skillId, const SkillArgs& args = {}) { Install(Innate, skillId, args); }
  void AddSkillOverLying(int skillId, const SkillArgs& args = {}) { Install(Stacking, skillId, args); }
  void AddSkillTest(int skillId) { Install(Stacking, skillId, {}), skillidList_.push_back(skillId); }  // of the bench
  void AddSkillBaby(int skillId, const SkillArgs& args) { Install(Stacking, skillId, args); }
  void AddSkillAttribute(int skillId, const SkillArgs& args = {}) { Install(Attribute, skillId, args); }
  void RemoveSkill(int skillId) { Uninstall(Learned, skillId); }
  void RemoveSkillAttribute(int skillId) { Uninstall(Attribute, skillId); }
  void UnInstallAllSkills();
  const std::vector<int>& GetSkillList() const { return skillidList_; }  // learned, in order
  bool HasLearned(int skillId) const;
  bool HasSkill(int skillId) const;  // also from the beginning, or by what it wears
  void GetGoods(int goodid);         // takes food, kept with the run
  void BattleInGetGoods(int goodid);

  // --- effects and sounds ---
  engine::Object* PlayEffect(int fxId, engine::Vec3 position = {}, engine::Quat rotation = {});
  engine::Object* GetKetNode(int index) const;           // of its body, as effect rows number them; or none
  engine::Object* GetBulletCreateNode(int index) const;  // likewise weapons
  void PlaySound(int soundid);

  // --- hits and death ---
  HittedData GetHittedData(const battle::Bullet& bullet);  // by a bullet that reaches it
  HittedData GetHittedData(bool bulletthrough, float bulletangle);
  bool GetCanHitted() const;
  void SetSuperArmor(bool value) { superArmor_.Set(value); }  // nothing knocks it back
  bool GetSuperArmor() const { return superArmor_.On(); }
  void SetCanHit(bool value);                                    // whether the hero's line of fire is free
  void ChangeHP(EntityBase* source, int64_t HP);                 // not when it is dead
  void ChangeHPMust(EntityBase* source, int64_t HP);             // in any case
  float HittedX = 0, HittedY = 0, HittedAngle = 0, HittedV = 0;  // the last knock-back, and its speed now
  engine::Vec3 GetHittedDirection() const { return {HittedX, 0, HittedY}; }
  float HittedLastTime = 0;
  engine::Ref<engine::Object> CantHitTarget, HitTarget;  // marks
  int GetEndedBoss() const;  // the boss that its death has ended; 0: none, or others of it still live
  void StartDeadOffSet() { deadSlide_ = kDeadHold + kDeadSlide; }
  void AddDebuff(int debuffid) { debuffs_.push_back(debuffid); }
  void RemoveDebuff(int debuffid);
  const std::vector<int>& GetDebuffList() const { return debuffs_; }  // of its bullets

  // --- one that splits ---
  const std::string& GetDivideID() const { return divideID_; }
  void SetDivideID(std::string id);  // the first one stays
  void DivideAction(float x, float z);

  // --- numbers for its pets, in the order of arrival ---
  void SetBabyArgs(int64_t value) { babyArgs_.push_back(value); }
  int64_t GetBabyArgs(int index) const;  // 0, and a report, for one that never came

  // --- its pets and other companions ---
  void AddBabySkillID(int id);  // a skill that has just made a pet
  void RemoveBabySkillID(int id);
  void BabiesClone();  // one more pet of each such skill
  int GetBabyGroundIndex() { return babyGroundIndex_++; }
  static engine::Vec3 GetBabyGroundPos(int index);  // where the pets that walk stand, beside it
  // None when as many of this id live as may. Without a time it stays until the hero leaves the room.
  EntityPartBodyBase* CreatePartBody(int partbodyid, engine::Vec3 pos, float time);
  Orbits m_Orbits{*this};
  int CallID = 0;           // whom it summons next
  engine::Vec3 CallEndPos;  // and where that one goes
  void SetCallID(int callid, engine::Vec3 endpos) { CallID = callid, CallEndPos = endpos; }

  // --- lightning that jumps from a target to all around it ---
  void AddThunder2Round(EntityBase& target, int debuffid, float ThunderRatio) {
    AddThunder2Round(target, debuffid, 6, ThunderRatio);
  }
  void AddThunder2Round(EntityBase& target, int debuffid, float range, float ThunderRatio);

  // --- what happens to it ---
  engine::CallbackList<void()> Event_OnAttack, OnSkillActionEnd, OnWillDead, OnMissAngel, OnMissDemon, OnInBossRoom,
      OnFullHP, OnMiss;
  engine::CallbackList<void(bool)> OnPlayHittedAction, OnMoveEvent, OnDizzy;
  engine::CallbackList<void(int64_t)> Shield_CountAction, OnCrit;
  engine::CallbackList<void(int)> OnLevelUp;
  engine::CallbackList<void(int64_t before, int64_t max)> OnMaxHpUpdate;
  engine::CallbackList<void(int64_t current, int64_t max, float ratio, int64_t change)> OnChangeHPAction;
  engine::CallbackList<void(EntityBase*)> OnMonsterDeadAction, OnLight45;
  engine::CallbackList<void(EntityBase*, int64_t)> OnHitted;                        // by whom, and how much
  engine::CallbackList<void(EntityBase*, engine::Vec3)> OnKillAction, OnHitAction;  // whom it hit, and which way
  engine::CallbackList<void(engine::Vec3)> Event_PositionBy;

  void Fields(engine::Fields& f);

  // --- hooks, in the order of a life ---
  virtual void OnInitBefore() {}  // the row and the kind are known
  virtual void InitCharacter();
  virtual void OnCreateModel() {}
  virtual void OnInit() {}     // there is a body: makes the controls
  virtual void StartInit() {}  // all is there
  virtual void InitWeapon(int WeaponID);
  virtual void UpdateProcess(float delta);
  virtual void UpdateFixed() {}
  virtual void SetCollider(bool enable);  // counted
  virtual HittedData OnHittedData(HittedData data, bool /*bulletthrough*/, float /*bulletangle*/) { return data; }
  virtual bool SetHitted(const HittedData& data);  // knock-back; false when nothing moves it
  virtual void OnNewForm() {}                      // it has the skills of the run's record again
  virtual void OnChangeHP(EntityBase* /*source*/, int64_t /*change*/) {}
  virtual void OnDeadBefore();
  virtual void RemoveMove() {}
  virtual void DeadCallBack();
  virtual int64_t GetBossHP() const;
  virtual bool GetCanPositionBy() const { return true; }
  virtual void OnSetPositionBy(engine::Vec3 /*way*/) {}
  virtual void OnSetFlying(bool /*fly*/) {}
  virtual bool ExcuteLevelUpAttributes(std::string_view /*name*/, int64_t /*value*/) { return false; }  // the hero's
  virtual void ForgetLevelUpAttributes() {}
  virtual void LearnSkill(int /*skillid*/) {}             // by its own choice
  virtual void OnLearned(int /*skillid*/) {}              // in whatever way
  virtual void SetLevel(float /*exp*/, int /*level*/) {}  // of a run that goes on
  virtual EntityBase* Parent() const { return nullptr; }  // of a pet, a part or a summoned one
  virtual void OnDeInitLogic() {}
  virtual void OnDeInit() {}

 protected:
  void UpdateHittedTime();
  engine::Ref<engine::Sequence> mDeadSeq;  // until its body goes

 private:
  enum SkillKind { Learned, Innate, Stacking, Attribute };  // the order in which they end
  struct Skill {
    SkillKind kind;
    int id;
    engine::Own<battle::Skill> skill;
    SkillArgs args;
  };
  void Install(SkillKind kind, int skillId, const SkillArgs& args);
  void Uninstall(SkillKind kind, int skillId);
  void AddInitSkills();
  void CreateModel();
  void MakeModel(float scale, int closeId);
  void CreateHP();
  void OnInitAfter();
  void InitBossHP();
  void MissBossHP();
  void UpdateName();
  void Join(engine::Own<EntityCtrlBase> controller);
  void TakeOut(size_t index);
  void RemoveControllers();
  void HideFarFromHero();
  void ShowFall();
  void CryOut();  // heard as its body goes
  void UpdateDead();
  void OnDivideUpdate(float delta);
  void RemoveDivideUpdate();

  static constexpr int kDeadHold = 3, kDeadSlide = 10, kDivideFrames = 5;
  EntityType type_ = EntityType::Invalid;
  std::vector<engine::Own<EntityCtrlBase>> controllers_;
  std::vector<Skill> skills_;
  std::vector<int> skillidList_, debuffs_;
  std::vector<int64_t> babyArgs_;
  std::vector<std::pair<int, SkillArgs>> babySkills_;
  std::map<int, int> partBodies_;  // how many live, by id
  int babyGroundIndex_ = 0;
  SwitchCount showHP_{1}, showMesh_{1}, collider_{1}, superArmor_;
  bool shownToHero_ = true, canHit_ = true;
  void SetFlying();
  bool bFlyWater = false, bFlyStone = false, overObstacles_ = false;
  float bodyScale_ = 1;
  enum class Fall { Usual, Last, Boss } fall_ = Fall::Usual;
  int deadSlide_ = 0;  // frames left
  int divideFrame_ = 0;
  engine::Vec3 divideMove_;
  std::string divideID_;
  engine::Ref<EntityBase> hatredTarget_;
  engine::Ref<engine::Object> weaponHand_;
};

template <class T>
T& EntityBase::AddController() {
  auto made = engine::MakeOwn<T>();
  T& controller = *made;
  Join(std::move(made));
  return controller;
}
template <class T>
void EntityBase::RemoveController() {
  for (size_t i = controllers_.size(); i-- > 0;) {
    if (dynamic_cast<T*>(controllers_[i].get())) return TakeOut(i);
  }
}
