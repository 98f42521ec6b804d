/*
 * Runs the change from one scene to another as a chain of timed sequences: Begin leads to Cover,
 * Cover to Uncover, and Uncover closes the window. The three callbacks in loaddata run in turn:
 * once the fall is over, as the lifting starts, and just before the window closes. The sequences
 * are unscaled, so they go on while time_ holds the game.
 */
#include "screens/battle/battle_load.h"

#include "battle/game_logic.h"
#include "battle/resolution.h"
#include "core/game_node.h"
#include "engine/graphics/camera.h"
#include "engine/log.h"
#include "media/sprite_manager.h"
#include "screens/battle/advice.h"
#include "ui/window_ui.h"

using engine::Sequence;

// Nothing may leave the game paused behind the curtain: without its data it closes, and a step that fails ends alone.
void BattleLoadUICtrl::OnOpen() {
  const auto* data = Arguments<BattleLoadProxy>();
  if (!data) return CloseWindow();
  loaddata = *data;
  Image_BattleLoad->SetSprite(SpriteManager::DynamicGetSprite(SpriteManager::SpriteType::MainUI, "BattleLoadUI_Title"));
  Image_BattleLoad->SetNativeSize();
  Text_Content->Set(Advice());
  time_ = GameLogic::HoldTime();
  // Invisible until Cover sets it to 1 together with the start of LoadShow.
  ani_canvasgroup->alpha = 0;
  ani->SetEnabled(true);
  GetObject().Parent()->SetLast();
  if (bSelectHumanComplete) return Begin();
  mFirstGameCtrl->onChosen = [this] {
    bSelectHumanComplete = true;
    Begin();
  };
  mFirstGameCtrl->Begin();
}

void BattleLoadUICtrl::Begin() { Sequence::Make(this).Unscaled().Wait(0.01f).Call({this, &BattleLoadUICtrl::Cover}); }

void BattleLoadUICtrl::Cover() {
  ani_canvasgroup->alpha = 1;
  ani->Play("LoadShow");
  auto change = [this] { engine::Guarded("behind the curtain", [&] { loaddata.LoadingDo(); }); };
  Sequence::Make(this).Unscaled().Wait(anitime).Call(change).Wait(0.1f).Call({this, &BattleLoadUICtrl::Uncover});
}

void BattleLoadUICtrl::SeeScene(bool see) {
  for (SceneNode* node : {&GameNode::m_Camera, &GameNode::m_UICamera}) {
    if (engine::Object* camera = node->get()) {
      if (auto* eye = camera->Get<engine::Camera>()) eye->SetEnabled(see);
    }
  }
}

void BattleLoadUICtrl::Uncover() {
  bool first = loaddata.loadingType == BattleLoadProxy::LoadingType::eFirstBattle;
  Sequence& sequence = Sequence::Make(this).Unscaled();
  // The cameras stay off for 0.03 + 0.1 + 0.03 = 0.16 s, so the resolution is updated and the
  // lifting has started before they draw again.
  if (first) SeeScene(false);
  sequence.Wait(0.03f).Call(&GameLogic::UpdateResolution).Wait(0.1f).Call([this] {
    ani->Play("LoadMiss");
    engine::Guarded("as the curtain lifts", [&] { loaddata.LoadEnd1Do(); });
    // Released after LoadEnd1Do, so that callback still runs under this hold.
    time_.reset();
  });
  sequence.Wait(0.03f).Call([first] {
    if (first) SeeScene(true);
  });
  sequence.Wait(std::max(0.03f, ani->CurrentLength())).Call([this] {
    engine::Guarded("when the curtain is gone", [&] { loaddata.LoadEnd2Do(); });
    CloseWindow();
  });
}
