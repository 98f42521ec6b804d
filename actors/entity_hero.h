// The player's hero: walks under the stick, picks up what it reaches, goes through doors and over bridges, learns
// skills, dies, and comes back to life while the run allows it.
//
// One exists in a battle; GameLogic::Hero() finds it. What it learns is in hero_skills.cpp, all else in
// entity_hero.cpp.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "battle/entity_base.h"
#include "core/lists.h"
#include "ui/joy_data.h"

namespace TableTool {
struct Skill_slotin;
}

class EntityHero : public EntityBase {
 public:
  // --- picking up: goods that have reached it ---
  void AbsorbFoods(battle::Food& good);
  void SetAbsorb(bool enable);  // the ring that draws goods; counted

  // --- who wants to know how it moves; a delay in seconds puts the call off ---
  template <class... Args>
  struct MoveEvent {
    engine::Callback<void(Args...)> mEvent;
    float delay = 0;
    bool operator==(const MoveEvent&) const = default;
  };
  using EventMoveStartData = MoveEvent<>;
  using EventMovingData = MoveEvent<const JoyData&>;
  using EventMoveEndData = MoveEvent<>;
  void AddMoveStart(const EventMoveStartData& data) { Add(mMoveStartList_, data); }
  void AddMoving(const EventMovingData& data) { Add(mMovingList_, data); }
  void AddMoveEnd(const EventMoveEndData& data) { Add(mMoveEndList_, data); }
  void RemoveMoveStart(const engine::Callback<void()>& action) { Remove(mMoveStartList_, action); }
  void RemoveMoving(const engine::Callback<void(const JoyData&)>& action) { Remove(mMovingList_, action); }
  void RemoveMoveEnd(const engine::Callback<void()>& action) { Remove(mMoveEndList_, action); }
  void DoMoveStart();
  void DoMoving(const JoyData& data);
  void DoMoveEnd();
  void OnGotoNextRoom();  // calls that were put off are dropped

  engine::Ref<engine::Object> FootDirection;  // the mark at its feet, or none

  // --- after its death ---
  void DoReborn();          // back to life, if the run still allows it; else the end
  void DoRebornInternal();  // back to life in any case
  void Reborn_DeadEnd();    // the run is over

  // --- level-ups: nine skills to choose from, or fewer when there are no more ---
  std::vector<int> GetSkill9();
  std::vector<int> GetFirstSkill9();  // of a run's first choice
  int GetRandomSkill() const;         // of those that may still come; 0 for none
  void LearnSkill(int skillid) override;
  void LearnExtraSkill(int skillid);     // beside the others
  void OnLearned(int skillid) override;  // level-ups do not offer it again in this run
  int GetLearnSkillCount() const { return int(mLearnSkillList_.size()); }
  void LevelUp();                                // seen and felt, once for each choice
  void OnLevelUpEvent(int level);                // gives what cards promise for each level
  void SetLevel(float exp, int level) override;  // of a run that goes on

  // --- the super skill ---
  void OnDoubleClick();  // uses it

  // --- as every entity ---
  void OnInitBefore() override;
  void OnCreateModel() override;
  void OnInit() override;
  void StartInit() override;
  void InitWeapon(int WeaponID) override { EntityBase::InitWeapon(WeaponID == 0 ? kBareHands : WeaponID); }
  void UpdateProcess(float delta) override;
  void UpdateFixed() override;
  HittedData OnHittedData(HittedData data, bool bulletthrough, float bulletangle) override;
  void OnNewForm() override;
  void OnChangeHP(EntityBase* source, int64_t change) override;
  void OnDeadBefore() override {}  // buffs and movement stay for the revival
  void DeadCallBack() override;
  void OnSetPositionBy(engine::Vec3 way) override;
  bool ExcuteLevelUpAttributes(std::string_view name, int64_t value) override;
  void ForgetLevelUpAttributes() override { mLevelUps_.clear(); }
  void OnDeInitLogic() override;
  void OnDeInit() override;
  void TriggerBegin(const engine::Contact& contact) override;
  void TriggerEnd(const engine::Contact& contact) override;

 private:
  void ShowEnd();
  static constexpr int kBareHands = 1000;  // weapon

  template <class Event>
  static void Add(std::vector<Event>& list, const Event& data) {
    if (std::find(list.begin(), list.end(), data) == list.end()) list.push_back(data);
  }
  template <class Event, class Action>
  static void Remove(std::vector<Event>& list, const Action& action) {
    core::EraseFirst(list, action, &Event::mEvent);
  }
  template <class... Args, class... Given>
  void Call(const std::vector<MoveEvent<Args...>>& list, const Given&... args);

  bool ShowsPickUp(int food, int effect);
  void EnterDoor();
  void Reborn_Dead();

  void InitSkillList();
  void InstallLearned(int skillid);
  void InitSuperSkill(int skillid);
  void EndSuperSkill();

  engine::Ref<engine::Object> Coin_Absorb_;
  int mAbsorb_ = 1;
  std::map<int, float> mAbsorbTimes_;  // when each kind of goods was last seen to be picked up
  std::vector<engine::Ref<engine::Sequence>> mSequenceList_;
  std::vector<EventMoveStartData> mMoveStartList_;
  std::vector<EventMovingData> mMovingList_;
  std::vector<EventMoveEndData> mMoveEndList_;
  float mBubbleDistance_ = 0;        // walked since the last one
  std::weak_ptr<void> throughDoor_;  // until it stands in the next room: who changes its form there touches it again

  struct LevelUpData {
    std::string name;
    int64_t value = 0;
  };
  std::vector<LevelUpData> mLevelUps_;
  std::vector<int> equipskills_, mLearnSkillList_, mExtraLearnSkillList_;
  std::vector<const TableTool::Skill_slotin*> mSkillList_;  // what level-ups may still offer
  std::vector<int> knownSkills_, knownExtraSkills_;         // in the form before
  int WeightAll_ = 0;                                       // of these
  engine::Own<battle::SuperSkill> mSuperSkill_;
};

namespace GameLogic {
EntityHero* Hero();  // Self(), as what it is; or none
}
