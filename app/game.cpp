#include "app/game.h"

#include "ads/classes.h"
#include "ads/local_ads.h"
#include "ads/mediation.h"
#include "app/yard/yard.h"
#include "battle/classes.h"
#include "battle/game_logic.h"
#include "engine/class_info.h"
#include "engine/log.h"
#include "engine/project.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "media/classes.h"
#include "sdk/local_publisher.h"
#include "ui/classes.h"

using namespace engine;

namespace {

Object* Open(const std::string& path, Object* parent = nullptr) {
  auto made = Resources::Get().Load<Template>(path);
  if (!made) Report(LogKind::Error, "there is no template \"" + path + "\"");
  return made ? &made->Instantiate(parent) : nullptr;
}

}  // namespace

void AddGameClasses(Classes& classes) {
  AddAdClasses(classes);
  AddBattleClasses(classes);
  AddMediaClasses(classes);
  AddWidgetClasses(classes);
  AddYardClasses(classes);
}

// In the order in which they are made.
struct Game::Services {
  BattleHub battle;
  LocalAds ads;
  LocalMediation mediation;
  LocalPublisher publisher;
};

Game::Game(EngineOptions options) : engine_(std::move(options)), services_(std::make_unique<Services>()) {
  AddGameClasses(Classes::Get());
  for (const std::string& unknown : UnknownClasses()) Log(LogKind::Warning, unknown + " is not written yet");
  OpenScene(Project::Get().names.start);
  Open("Yard/Room");
  Open("Yard/Stick", Scene::Get().Find("UIRoot/InGame/Joy"));
  Open("Yard/Interface", Scene::Get().Find("UIRoot/Front"));
}

Game::~Game() = default;
