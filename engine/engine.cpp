#include "engine/engine.h"

#include "engine/class_info.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/ui/rect_transform.h"

namespace engine {

struct Engine::Parts {
  explicit Parts(EngineOptions given)
      : options(std::move(given)), files(options.files), settings(files.Path("settings.xml")) {}

  EngineOptions options;
  Files files;
  Settings settings;
  Clock clock;
  Random random;
  Classes classes;
  Scene scene;
};

Engine::Engine(EngineOptions options) : parts_(std::make_unique<Parts>(std::move(options))) {
  parts_->classes.Add<RectTransform>();
}

Engine::~Engine() = default;

bool Engine::Running() const { return true; }

void Engine::Frame() {
  Clock& clock = parts_->clock;
  Scene& scene = parts_->scene;
  clock.Advance(Clock::kFixedStep);
  scene.RunFirstRuns();
  while (clock.TakeFixedStep()) {
    scene.RunSteps(kFixedStep);
  }
  scene.RunFirstRuns();
  scene.RunSteps(kFrameStep);
  scene.RunSteps(kAfterFrameStep);
  scene.Sweep();
  parts_->settings.Step(clock.RealTime());
}

}  // namespace engine
