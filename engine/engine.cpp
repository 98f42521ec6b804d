/*
 * Owns the services in one Parts object, connects them and drives them through a frame. The
 * constructor registers component classes and asset kinds, reads the project's names and opens
 * window and sound if asked to. From then on data flows one way through Frame: events and finished
 * work come in, the clock moves, scene, physics, routines and tweens act on it, and the picture
 * goes out last. Pausing and quitting reach the components through the device's callback lists.
 */
#include "engine/engine.h"

#include "engine/assets.h"
#include "engine/audio/audio_source.h"
#include "engine/bridge.h"
#include "engine/class_info.h"
#include "engine/clip_player.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/graphics/graphics.h"
#include "engine/http.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/physics.h"
#include "engine/project.h"
#include "engine/random.h"
#include "engine/resources.h"
#include "engine/routine.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "engine/sequence.h"
#include "engine/settings.h"
#include "engine/state_machine.h"
#include "engine/template.h"
#include "engine/text/text_layout.h"
#include "engine/threads.h"
#include "engine/ui/event_system.h"
#include "engine/ui/layout.h"
#include "engine/video/video_player.h"
#include "engine/websocket.h"
#include "engine/window.h"

namespace engine {

// Members are made from top to bottom and destroyed from bottom to top, so a service may rely on
// those above it for its whole life. The initialisers depend on this too: settings asks files for
// its path, and files reads options. Graphics stands below window and so ends before it.
struct Engine::Parts {
  explicit Parts(EngineOptions given)
      : options(std::move(given)),
        files(options.files),
        settings(files.Path("settings.xml")),
        screen(options.width, options.height),
        resources(options.content),
        fonts(options.content + "/fonts") {}

  EngineOptions options;
  Files files;
  Settings settings;
  Screen screen;
  Input input;
  Clock clock;
  MainQueue queue;
  Bridge bridge;
  Device device;
  Http http;
  WebSockets webSockets;
  Random random;
  Classes classes;
  Layers layers;
  Layouts layouts;
  EventSystem events;
  Project project;
  Resources resources;
  Fonts fonts;
  Mixer mixer;
  Physics physics;
  Routines routines;
  Sequences sequences;
  Scene scene;
  std::unique_ptr<Window> window;
  double frameStart = 0;
  Graphics graphics;
};

Engine::Engine(EngineOptions options) : parts_(std::make_unique<Parts>(std::move(options))) {
  Classes& classes = parts_->classes;
  classes.Add<BoxCollider>();
  classes.Add<SphereCollider>();
  classes.Add<CapsuleCollider>();
  classes.Add<Body>();
  classes.Add<ClipPlayer>();
  classes.Add<StateMachine>();
  classes.Add<AudioSource>();
  classes.Add<VideoPlayer>();
  AddInterfaceClasses(classes);
  // The handlers may keep `this`, since an Engine can be neither copied nor moved.
  parts_->device.onPaused.Add([this](bool paused) {
    // Components hear of the pause before the settings are flushed, so what they store in
    // AppPaused is still part of that flush.
    parts_->scene.ForEachActive([&](Component& component) { component.AppPaused(paused); });
    parts_->mixer.SetPaused(paused);
    if (paused) (void)parts_->settings.Flush();  // it reports its errors itself
  });
  parts_->device.onQuitting.Add(
      [this] { parts_->scene.ForEachActive([](Component& component) { component.AppQuitting(); }); });
  AddSoundKind(parts_->resources);
  AddVideoKind(parts_->resources);
  AddModelKind(parts_->resources);
  AddPictureKinds(parts_->resources);
  AddGraphicsClasses(parts_->classes);
  AddGraphicsKinds(parts_->resources);
  AddClipKinds(parts_->resources);
  AddControllerKind(parts_->resources);
  AddTemplateKind(parts_->resources);
  if (auto names = parts_->resources.BuiltInText("project")) {  // no download may change what the program is
    AssetFile file{"project", "xml", names->text, "content/project.xml", 1};
    RecordReader(file).Read(&parts_->project.names, RecordFields<ProjectNames>());
    parts_->layers.Set(parts_->project.names.layers);
  }
  auto setPixelScale = [this] {
    const Screen& screen = parts_->screen;
    parts_->fonts.SetPixelScale(float(std::min(screen.Width(), parts_->graphics.mostWidth)) / Screen::kDesignWidth);
  };
  // Called once by hand, so that the fonts have a scale before the first resize. Above the
  // graphics' mostWidth a wider screen no longer raises it.
  setPixelScale();
  parts_->screen.onResize.Add(setPixelScale);
  const EngineOptions& given = parts_->options;
  // Without a window no sound device is opened either, but Frame still advances the mixer.
  if (!given.window) return;
  parts_->window = std::make_unique<Window>("Tolvane", given.width, given.height);
  if (!parts_->mixer.OpenDevice()) Log(LogKind::Info, "there is no sound device: all is silent");
}

// The body runs before parts_ is destroyed, so components that hear AppQuitting still find all
// services in place.
Engine::~Engine() { parts_->device.TellQuitting(); }

bool Engine::Running() const { return !parts_->device.QuitAsked(); }

void Engine::Frame() {
  Clock& clock = parts_->clock;
  Scene& scene = parts_->scene;
  Window* window = parts_->window.get();
  if (window) window->ReadEvents();
  parts_->queue.Run();
  parts_->input.NextFrame();
  parts_->resources.Frame();
  // The exchange stores this frame's start and yields the previous one. Without a window the
  // measured time is ignored, which makes runs repeatable in their time steps.
  double start = clock.RealTime(), last = std::exchange(parts_->frameStart, start);
  clock.Advance(window ? FrameDelta(start - last) : Clock::kFixedStep);
  parts_->mixer.Advance(clock.UnscaledDelta());
  scene.RunFirstRuns();
  // Runs as often as the scaled time that has gathered allows, perhaps not at all in a frame.
  // Hooks come before the physics step, so what they move counts in the same step.
  while (clock.TakeFixedStep()) {
    scene.RunSteps(kFixedStep);
    parts_->physics.Step();
  }
  parts_->events.Run();
  // What fixed steps, contacts or interface events have just made gets its first run before its
  // first frame step.
  scene.RunFirstRuns();
  scene.RunSteps(kFrameStep);
  parts_->routines.Step();
  scene.RunSteps(kMotionStep);
  parts_->sequences.Step();
  scene.MoveNewcomers();
  scene.RunSteps(kAfterFrameStep);
  parts_->routines.EndFrame();
  if (clock.Frame() == 1) parts_->device.SetPaused(false);  // every app begins with "resumed"
  // Comes after all steps and callbacks of the frame, so that objects marked by them are gone
  // before the picture is drawn.
  scene.Sweep();
  parts_->settings.Step(clock.RealTime());
  if (window) {
    window->Flip(parts_->graphics.Show(window->Width(), window->Height()));
  }
}

}  // namespace engine
