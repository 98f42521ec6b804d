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

void MainWindow::Open() {
  GameLogic::SetInGame(false);
  SoundManager::Get().PlayBackgroundMusic(SoundManager::BackgroundMusicType::eMain);
  if (auto window = ResourceManager::Load<Template>("Main/Window")) window->Instantiate(GameNode::m_UIMain);
}

void MainWindow::Created() {
  Play->GetObject().GetBelow<Text>()->SetText(LanguageManager::Get().GetLanguageByTID("主界面_开始"));
  Play->onClick.Add({this, [this] {
                       SoundManager::Get().PlayAudioSource("UI/play", 1);
                       Destroy(&GetObject());
                       BattleYard::Enter();
                     }});
  Samples->onClick.Add({this, [this] {
                          Destroy(&GetObject());
                          OpenYard();
                        }});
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
