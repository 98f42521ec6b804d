#include "app/main_window.h"

#include "app/yard/battle_yard.h"
#include "app/yard/yard.h"
#include "battle/game_logic.h"
#include "core/game_node.h"
#include "engine/sequence.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"

using namespace engine;

void MainWindow::OnInit() {
  Play->onClick.Add([] {
    SoundManager::Get().PlayAudioSource("UI/play", 1);
    WindowUI::CloseWindow(WindowID_Main);
    BattleYard::Enter();
  });
  Samples->onClick.Add([] {
    WindowUI::CloseWindow(WindowID_Main);
    OpenYard();
  });
  Button_Language->onClick.Add([] { WindowUI::ShowWindow(WindowID_Language); });
}

void MainWindow::OnOpen() {
  GameLogic::SetInGame(false);
  SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType::eMain);
}

void MainWindow::OnLanguageChange() {
  auto& texts = LanguageManager::Get();
  Play->GetObject().GetBelow<Text>()->SetText(texts.GetLanguageByTID("主界面_开始"));
  Samples->GetObject().GetBelow<Text>()->SetText(texts.GetLanguageByTID("main_samples"));
}

void ShowTip(std::string_view text, float height) {
  constexpr float kShown = 2;  // seconds
  auto made = ResourceManager::Load<Template>("Main/Tip");
  if (!made || !GameNode::m_TipsUI) return;
  if (Object* last = GameNode::m_TipsUI->Find("Tip")) Destroy(last);
  Object& tip = made->Instantiate(GameNode::m_TipsUI);
  tip.GetRect()->SetAnchors({0.5f, height}, {0.5f, height});
  tip.GetBelow<Text>()->SetText(text);
  Sequence::Make(&tip).Wait(kShown).Call([&tip] { Destroy(&tip); }).Unscaled();
}
