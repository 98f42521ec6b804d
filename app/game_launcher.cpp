#include "app/game_launcher.h"

#include "ads/ads_request_helper.h"
#include "app/game.h"
#include "battle/resolution.h"
#include "core/game_node.h"
#include "core/layout_size.h"
#include "core/player_prefs_mgr.h"
#include "engine/assets.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/graphics/camera.h"
#include "engine/input.h"
#include "engine/resources.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "media/sound_manager.h"
#include "save/local_save.h"
#include "save/login.h"
#include "screens/guide/guide_manager.h"
#include "screens/mediators.h"
#include "sdk/sdk_manager.h"
#include "sdk/zyqsdk.h"
#include "server/net_manager.h"
#include "tables/registry.h"
#include "ui/window_ui.h"

namespace {

constexpr const char* kFilmSeen = "first_cg";
constexpr double kSecondPress = 2;  // seconds

// All of the interface is seen, whatever the screen's shape.
void FitInterface() {
  auto* camera = GameNode::m_UICamera ? GameNode::m_UICamera->Get<engine::Camera>() : nullptr;
  if (!camera) return;
  float height = engine::Screen::Get().DesignHeight();
  camera->size = height / 2;
  camera->GetObject().SetLocalPosition({GameLogic::Width / 2, height / 2, -100});
}

// A new player sees the film first; everybody else signs in behind the first window. Whose save cannot be read is not
// new, and is told so there.
void OpenFirstWindow() {
  bool opening = Game::Get().opening == Game::Opening::Shown;
  bool unread = FileUtils::Get().GetTrouble() == FileUtils::Trouble::Unread;
  if (!unread && !PlayerPrefsEncrypt::HasKey(kFilmSeen)) {
    SoundManager::Get().StopBackgroundMusic();
    if (opening && WindowUI::ShowWindow(WindowID_VideoPlay)) return PlayerPrefsEncrypt::SetInt(kFilmSeen, 0);
  }
  LocalSave::DoLogin_Start({});
  if (!opening || !WindowUI::ShowWindow(WindowID_Login)) WindowUI::ShowWindow(WindowID_Main);
}

}  // namespace

void GameLauncher::Created() {
  GameLogic::ResetMaxResolution();
  FitInterface();
  engine::Screen::Get().onResize.Add({this, FitInterface});
}

void GameLauncher::FirstRun() {
  ResourceManager::Init();
  firstGotoGame = SdkManager::set_first_setup_time();
  SdkManager::send_event("app_start");
  Tables().InitStart();
  PlayerPrefsMgr::Instance();  // reads its counters
  AdsRequestHelper::Init();
  AdsRequestHelper::getRewardedAdapter();  // asks for the first video
  LocalSave::Player::Get().InitData();
  LocalSave::BattleIn_CheckInit();
  GuideManager::Get().Init();
  Vyx::Net::NetManager::Get().mNetCache.Init();
  WindowUI::Get().Init(ScreenMediators());
  OpenFirstWindow();
  for (const char* atlas : {"equips", "dynamicui", "dynamicui_5card", "dynamicui_4card", "dynamicui_3card",
                            "dynamicui_2card", "dynamicui_1card"}) {
    ResourceManager::GetAtlas(std::string("atlas/") + atlas);
  }
  // The largest one comes after the first picture, and before a window needs it.
  engine::Resources::Get().LoadAsync<engine::SpriteAtlas>("Atlas/skillicon", {});
}

void GameLauncher::FrameStep() {
  if (!engine::Input::Get().WentDown(engine::Key::Back)) return;
  double now = engine::Clock::Get().RealTime();
  if (now - touchtime_ > kSecondPress) {
    touchtime_ = now;
    TipsUIManager::Get().Show(LanguageManager::Get().GetLanguageByTID("再按一次退出游戏"),
                              0.12f * float(GameLogic::Height()));
    return;
  }
  ZYQSDK::ExitGame();
  engine::Device::Get().Quit();
}
