/*
 * Loads packed content once into an engine of its own and reports what does not fit. While that
 * engine lives, a log listener counts every entry that is not Info, and the class names that
 * templates could not resolve are collected after loading. ContentFits turns both into a yes or
 * no, with the reason on stderr.
 */
#include "player/content_check.h"

#include <cstdio>

#include "app/game.h"
#include "engine/assets.h"
#include "engine/class_info.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "tables/registry.h"

ContentFaults CheckContent(const std::string& packed, bool tables) {
  ContentFaults faults;
  int listener = engine::AddLogListener([&](std::string_view text, std::string_view, engine::LogKind kind, bool shown) {
    if (kind == engine::LogKind::Info) return;
    ++faults.mistakes;
    if (!shown) std::fprintf(stderr, "%.*s\n", int(text.size()), text.data());  // of a table
  });
  {
    engine::EngineOptions options;
    options.content = packed;
    engine::Engine engine(options);
    AddGameClasses(engine::Classes::Get());
    auto& resources = engine::Resources::Get();
    // Their sizes do not matter here, and decoding them all takes a while.
    resources.AddKind<engine::Texture>({"png", "runs", "tile", "palette"}, [](const engine::AssetFile&) {
      auto texture = std::make_shared<engine::Texture>();
      texture->width = texture->height = 1;
      return texture;
    });
    resources.LoadEverything();
    if (tables) TableTool::LocalModelManager(TableTool::TableFiles::Packed()).InitializeAll();
    // Asked after the loading, and while the engine still stands.
    faults.unwritten = engine::UnknownClasses();
  }
  // The listener writes into faults by reference, so it has to go before the function ends. It
  // outlasts the engine's block, so mistakes logged while the engine shuts down count too.
  engine::RemoveLogListener(listener);
  return faults;
}

bool ContentFits(const std::string& packed) {
  const ContentFaults faults = CheckContent(packed);
  if (!faults.mistakes && faults.unwritten.empty()) return true;
  for (const std::string& name : faults.unwritten)
    std::fprintf(stderr, "%s is no class of this program\n", name.c_str());
  std::fprintf(
      stderr,
      "%s does not fit this program: it was packed for an older or a newer one. Build the target \"content\" and "
      "take what that has packed.\n",
      packed.c_str());
  return false;
}
