#include "screens/battle/battle_stage.h"

#include "actors/camera_control.h"
#include "battle/game_logic.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/run_doors.h"
#include "engine/scene.h"
#include "screens/battle/battle_level_ui.h"
#include "screens/battle/choose_skill.h"
#include "ui/window_ui.h"

void BattleStage::CameraPositionZero() {
  if (CameraControlM* camera = CameraControlM::Instance()) camera->CameraPositionZero();
}
void BattleStage::ShowLoading(std::function<void()> covered, std::function<void()> lifts, std::function<void()> gone) {
  auto type = GameLogic::InGame() ? BattleLoadProxy::LoadingType::eMiss : BattleLoadProxy::LoadingType::eFirstBattle;
  auto show = [=] { WindowUI::ShowLoading(covered, lifts, gone, type); };
  auto* display = engine::Scene::Get().FindComponent<BattleLevelUICtrl>();
  display && display->IsOpen() ? display->WhenChosen(show) : show();
}
void BattleStage::SetDoubleClick(engine::Callback<void()> action) {
  BattleLevelUICtrl::OnDoubleClick = std::move(action);
}
void BattleStage::ChooseSkill(int kind) { ChooseSkillProxy::Open(ChooseSkillProxy::ChooseSkillType(kind)); }
void BattleStage::ShowReborn() { WindowUI::ShowWindow(WindowID_BattleReborn); }

bool BattleStage::HasSelf() const { return GameLogic::Self(); }
void BattleStage::PlayTouchEffect(std::string_view path, engine::Vec3 at) {
  engine::Object* effect = GameNode::m_Joy ? GameLogic::EffectGet(path) : nullptr;
  if (!effect) return;
  GameTools::SetParentNormal(*effect, *GameNode::m_Joy);
  effect->SetPosition(at);
}
