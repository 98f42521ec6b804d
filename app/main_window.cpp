#include "app/main_window.h"

#include "app/yard/battle_yard.h"
#include "app/yard/yard.h"
#include "battle/game_logic.h"
#include "ui/window_ui.h"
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
