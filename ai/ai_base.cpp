/*
 * Runs the actions of one entity in turn, one a frame at most, and starts over after the last.
 * Init hooks it to the frame and builds the list from the script, OnUpdate drives the current
 * action, and DeInit takes everything back. An action may rebuild the list or end the whole
 * behaviour while it runs, so what is used after it has to be held or checked again.
 */
#include "ai/ai_base.h"

#include "ai/ai_move_base.h"
#include "core/chance.h"
#include "core/updater.h"
#include "weapons/entity_attack.h"

using Vyx::Util::Updater;

AIBase::AIBase(const ai::Script& script) : script_(script) {}
AIBase::~AIBase() = default;

// --- life ---

void AIBase::Init(EntityBase& entity) {
  m_Entity = &entity;
  actionTime = Updater::AliveTime();
  mRoomTime = GameLogic::Random(0.5f, 0.7f);
  undo.EachFrame({this, &AIBase::OnUpdate});
  undo.Subscribe(entity, entity.OnDizzy, {this, &AIBase::OnDizzy});
  // Run before Build, so that what they set, such as bReRandom, already counts for the first list.
  for (const ai::Deed& deed : script_.once) deed(*this);
  Build();
}

void AIBase::DeInit() {
  // Set before anything is taken back, so that a call from within does not start this over and
  // IsEnding is already true.
  if (std::exchange(ending_, true)) return;
  RemoveAttack();
  RemoveCurrentAction();
  actionList.clear();
  undo.End();
  memory_.clear();
}

void AIBase::DeadBefore() {
  engine::Keep<AIBase> self = this;  // one that splits is gone at once
  for (const ai::Deed& deed : script_.dead) deed(*this);
}

// --- the list ---

void AIBase::OnUpdate(float) {
  constexpr float kCreateNewTime = 0.3f;  // of one that comes out of another
  if (!m_Entity->GetObject().Active() || m_Entity->GetIsDead()) return;
  float delay = m_Entity->bDivide || m_Entity->bCall ? kCreateNewTime : mRoomTime;
  if (IsDelayTime && Updater::AliveTime() - actionTime < delay) return;
  if (m_Entity->m_EntityData->IsDizzy() || actionList.empty()) return;
  if (actionList[actionIndex]->IsEnd()) Next();  // somebody else has ended it

  engine::Keep<AIBase> self = this;
  ai::Node action = actionList[actionIndex];  // what it does may end the list, or make another
  int build = builds_;
  action->Init();
  action->Update();
  // After a rebuild the index belongs to the new list, and Next would skip its first action.
  if (!ending_ && build == builds_ && action->IsEnd()) Next();
}

void AIBase::Next() {
  if (++actionIndex < actionList.size()) return;
  for (ai::Node& action : actionList) action->Reset();
  actionIndex = 0;
}

// The new list begins with its first action, in the next frame.
void AIBase::ReRandomAI() {
  ++builds_;
  RemoveCurrentAction();
  actionList.clear();
  actionIndex = 0;
  Build();
}
void AIBase::Build() {
  ForgetLostSeed();
  AddSteps(script_.tree);
  // Comes last, so a full pass triggers the rebuild. It clears the list that holds it; the copy in
  // OnUpdate keeps it alive meanwhile.
  if (bReRandom) actionList.push_back(std::make_shared<ActionDelegate>([this] { ReRandomAI(); }));
}

int AIBase::Draw(const std::vector<ai::Pattern>& patterns, int most) {
  // Kept by the address of the patterns, which must not change, and filled on the first draw only;
  // a different `most` later has no effect.
  auto [picker, made] = pickers_.try_emplace(&patterns, most);
  for (size_t i = 0; made && i < patterns.size(); ++i) picker->second.Add(int(i), patterns[i].weight);
  return picker->second.GetRandom();
}

void AIBase::RemoveCurrentAction() {
  if (actionList.empty()) return;
  // A copy, because ending the action may clear the list.
  ai::Node action = actionList[actionIndex];
  action->ForceEnd();
}
void AIBase::RemoveMove() {
  if (!actionList.empty() && dynamic_cast<AIMoveBase*>(actionList[actionIndex].get())) RemoveCurrentAction();
}

// Ends only if each End takes its step out of moving_.
void AIBase::OnDizzy(bool dizzy) {
  while (dizzy && !moving_.empty()) moving_.back()->End();
}

// --- attacks ---

void AIBase::Attack(int AttackID, bool bRotate, bool special) {
  RemoveMove();
  RemoveAttack();
  mEntityAttack = special ? MakeSpecialAttack(AttackID) : MakeAttack();
  if (!mEntityAttack) return;
  mEntityAttack->SetRotate(bRotate);
  mEntityAttack->Init(*m_Entity, AttackID);
}
void AIBase::RemoveAttack() {
  if (auto attack = std::exchange(mEntityAttack, nullptr)) attack->UnInstall();
}
bool AIBase::GetAttackEnd() const {
  return (!mEntityAttack || mEntityAttack->GetIsEnd()) && !m_Entity->m_AttackCtrl->GetAttacking();
}
