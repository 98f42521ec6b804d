/*
 * Opens the windows a run asks for and hands the double click to the display. The curtain and the
 * question of a pending choice go through the display that is open at the moment: it can put the
 * curtain off until a skill is chosen. Without an open display the curtain is asked for at once
 * and no choice waits.
 */
#include "screens/battle/battle_stage.h"

#include "actors/camera_control.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/run_doors.h"
#include "engine/scene.h"
#include "screens/battle/battle_level_ui.h"
#include "screens/battle/choose_skill.h"
#include "ui/window_ui.h"

namespace {

// Some kinds of runs have their own; those of earlier runs are still there.
BattleLevelUICtrl* OpenDisplay() {
  const auto displays = engine::Scene::Get().FindComponents<BattleLevelUICtrl>();
  auto open = std::ranges::find_if(displays, &BattleLevelUICtrl::IsOpen);
  return open == displays.end() ? nullptr : *open;
}

}  // namespace

void BattleStage::CameraPositionZero() {
  if (CameraControlM* camera = CameraControlM::Instance()) camera->CameraPositionZero();
}
void BattleStage::ShowLoading(std::function<void()> covered, std::function<void()> lifts, std::function<void()> gone) {
  // Decided at the call, not when the curtain falls; show copies it and the callbacks, since the
  // display may keep show until a skill is chosen.
  auto type = GameLogic::InGame() ? BattleLoadProxy::LoadingType::eMiss : BattleLoadProxy::LoadingType::eFirstBattle;
  auto show = [=] { WindowUI::ShowLoading(covered, lifts, gone, type); };
  BattleLevelUICtrl* display = OpenDisplay();
  display ? display->WhenChosen(show) : show();
}
void BattleStage::SetDoubleClick(engine::Callback<void()> action) {
  BattleLevelUICtrl::OnDoubleClick = std::move(action);
}
void BattleStage::ChooseSkill(int kind) { ChooseSkillProxy::Open(ChooseSkillProxy::ChooseSkillType(kind)); }
bool BattleStage::ChoiceWaits() const {
  const BattleLevelUICtrl* display = OpenDisplay();
  return display && display->LevelWaits();
}
// Its seconds do not run behind another window.
void BattleStage::ShowReborn() {
  constexpr float kAgain = 0.1f;
  if (!GameLogic::Paused()) return void(WindowUI::ShowWindow(WindowID_BattleReborn));
  // Asks again by calling itself until no pause is left.
  engine::Sequence::Make(GameLogic::Self()).Wait(kAgain).Call({this, &BattleStage::ShowReborn});
}

bool BattleStage::HasSelf() const { return GameLogic::Self(); }
void BattleStage::PlayTouchEffect(std::string_view path, engine::Vec3 at) {
  // Without m_Joy no effect is fetched, as it would have no parent.
  engine::Object* effect = GameNode::m_Joy ? GameLogic::EffectGet(path) : nullptr;
  if (!effect) return;
  GameTools::SetParentNormal(*effect, *GameNode::m_Joy);
  // Set after the new parent, so the given point decides where it ends up.
  effect->SetPosition(at);
}
