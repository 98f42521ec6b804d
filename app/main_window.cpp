/*
 * Ties the three buttons to their actions in OnInit, and in OnOpen marks the game as outside a run
 * and starts the menu music.
 */
#include "app/main_window.h"

#include "app/yard/battle_yard.h"
#include "app/yard/yard.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "media/sound_manager.h"
#include "save/user_info.h"
#include "tables/config.h"
#include "ui/window_ui.h"

using namespace engine;

void MainWindow::OnInit() {
  Play->onClick.Add([] {
    // Too few keys for a run: the tip is shown and nothing starts.
    if (LocalSave::GetKey() < GameConfig::GetModeLevelKey()) return TipsUIManager::Get().Show(ETips::Tips_KeyNotEnough);
    GameLogic::PlayBattle_Main();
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
