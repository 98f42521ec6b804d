/*
 * Puts the game together and takes it apart. The constructor brings up the engine, then the
 * services, then makes the component classes known, and opens the start scene last, because the
 * components made there reach for all of these. Services live as members of one struct, so the
 * order of their lines is the order of their making, and they go in reverse.
 */
#include "app/game.h"

#include "actors/classes.h"
#include "ads/classes.h"
#include "ads/local_ads.h"
#include "ads/mediation.h"
#include "ai/classes.h"
#include "app/application_event.h"
#include "app/game_launcher.h"
#include "battle/battle_hub.h"
#include "battle/classes.h"
#include "battle/game_logic.h"
#include "core/collider_enable.h"
#include "core/error_log.h"
#include "core/time_manager.h"
#include "engine/class_info.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/project.h"
#include "engine/template.h"
#include "media/classes.h"
#include "media/language_manager.h"
#include "media/remote_tags.h"
#include "modes/challenge/achieve_condition.h"
#include "modes/challenge/challenge_mode.h"
#include "modes/classes.h"
#include "modes/drops.h"
#include "modes/match/match_client.h"
#include "save/add_log.h"
#include "save/gifts.h"
#include "save/local_save.h"
#include "save/login.h"
#include "screens/battle/battle_stage.h"
#include "screens/boxes/chest_list.h"
#include "screens/classes.h"
#include "screens/guide/guide_manager.h"
#include "screens/mail/letter.h"
#include "screens/main/currency_fly.h"
#include "screens/mediators.h"
#include "sdk/answers.h"
#include "sdk/classes.h"
#include "sdk/local_publisher.h"
#include "server/classes.h"
#include "server/net_manager.h"
#include "skills/classes.h"
#include "tables/registry.h"
#include "ui/classes.h"
#include "ui/window_ui.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/bullets/classes.h"
#include "weapons/classes.h"

using namespace engine;

namespace {

// A downloaded table beats the one that came with the game. One that cannot be read is to be fetched again.
TableTool::TableFiles ContentTables() {
  auto files = TableTool::TableFiles::Packed();
  // FileUtils is looked up when a table is asked for, not when the hook is set.
  files.downloaded = [](const std::string& folder, const std::string& name) {
    return FileUtils::Get().GetFileBytes(folder, name);
  };
  files.forgetDownload = [](const std::string& path) {
    // A path without a local tag has nothing to be cleared.
    if (!IAMazonS3Manager::GetLocalTag(path).empty()) IAMazonS3Manager::ClearFileName(path);
  };
  return files;
}

}  // namespace

// Must come before a scene is opened, since templates name their components by these classes. A
// game component class not added here or in one of the groups stays unknown to them.
void AddGameClasses(Classes& classes) {
  AddAdClasses(classes);
  AddActorClasses(classes);
  AddBattleClasses(classes);
  AddBulletClasses(classes);
  AddMediaClasses(classes);
  AddModeClasses(classes);
  AddScreenClasses(classes);
  AddSdkClasses(classes);
  AddServerClasses(classes);
  AddSkillClasses(classes);
  AddWidgetClasses(classes);
  AddWeaponClasses(classes);
  classes.Add<AddLog>();
  classes.Add<ApplicationEvent>();
  classes.Add<ColliderEnable>();
  classes.Add<DailyTaskManager>();
  classes.Add<TreasureManger>();
  classes.Add<WantedManager>();
  classes.Add<ErrorLog>();
  classes.Add<GameLauncher>();
  classes.Add<StoreManager>();
  classes.Add<TimeManager>();
}

// In the order in which they are made.
struct Game::Services {
  explicit Services(Opening opening) : guide(opening == Opening::Shown) {}
  FileUtils files;
  // Stands below files, which its hook for downloads reads from.
  TableTool::LocalModelManager tables{ContentTables()};
  LanguageManager languages;
  LocalSave::Player player;
  WindowUI windows;
  Vyx::Net::NetManager server;
  BattleHub battle;
  BattleBullets bullets;
  Armoury weapons;
  DropManager drops;
  ChallengeModes challenges;
  AchieveConditions achievements;
  MatchDefenceTimeSocketCtrl match;
  Minds minds;
  LocalAds ads;
  LocalMediation mediation;
  LocalPublisher publisher;
  SdkAnswers outside;
  SkillServices skills;
  BattleStage stage;
  ChestOfRun chest;
  LetterOpener letters;
  GuideManager guide;  // who skips the opening has seen it
};

// Members are made in the order of the header: opening, engine_, services_. The services can thus
// count on the engine, and GameLauncher on opening.
Game::Game(EngineOptions options, Opening opening)
    : opening(opening), engine_(std::move(options)), services_(std::make_unique<Services>(opening)) {
  AddGameClasses(Classes::Get());
  // An unknown class is only a warning; the start goes on.
  for (const std::string& unknown : UnknownClasses()) Log(LogKind::Warning, unknown + " is not written yet");
  OpenScene(Project::Get().names.start);  // its launcher does the rest
}

// While all services are there.
Game::~Game() {
  // Told first, while the components still exist to hear it; clearing the scene then destroys them
  // before services_ and engine_ go.
  Device::Get().TellQuitting();
  Scene::Get().Clear();
}
