// The monsters of a room: soldiers, elites and bosses. They hurt whom they touch, are pushed by hits, and leave things
// behind. What single ones do beside that: special_entities.h.
#pragma once

#include "battle/doors.h"
#include "battle/entity_call_base.h"

class EntityMonsterBase : public EntityCallBase {
 public:
  const TableTool::Soldier_soldier& m_SoldierData() const { return *soldier_; }
  void StartCall();                             // it has been summoned: its bar appears a little later
  std::vector<BattleDropData> OnGetGoodList();  // what it leaves behind if it dies now

  void OnInitBefore() override;
  void OnCreateModel() override;
  void OnInit() override;
  void StartInit() override;
  void UpdateProcess(float delta) override;
  void UpdateFixed() override;
  HittedData OnHittedData(HittedData data, bool bulletthrough, float bulletangle) override;
  bool SetHitted(const HittedData& data) override;
  bool GetCanPositionBy() const override;
  void OnChangeHP(EntityBase* source, int64_t change) override;
  void DeadCallBack() override;
  int64_t GetBossHP() const override;
  void OnDeInitLogic() override;

  void TriggerBegin(const engine::Contact& contact) override;
  void TriggerEnd(const engine::Contact& contact) override;
  void CollisionBegin(const engine::Contact& contact) override;
  void CollisionEnd(const engine::Contact& contact) override;

 private:
  void ExcuteSoldierUp();
  void CreateDeadGoods(const std::vector<BattleDropData>& list);
  void UpdateTouch();
  void GiveWay();
  void HitEntity(EntityBase& entity);
  void Died();

  const TableTool::Soldier_soldier* soldier_ = nullptr;
  engine::Own<battle::DropBase> mDrop;
  engine::Ref<engine::Sequence> showsBar_;
  engine::Ref<engine::Object> strength_;  // the effect of one that looks strengthened
  engine::Ref<EntityBase> touched_;
  float touchTime_ = -10;  // of the last hit by touch
  int backSteps_ = 0;      // of being pushed
  float backSpeed_ = 0;
};
