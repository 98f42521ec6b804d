// Packs content/ into what the program loads: pack CONTENT PACKED. Prints every mistake with file and line.
#include <chrono>
#include <cstdio>

#include "app/game.h"
#include "engine/assets.h"
#include "engine/class_info.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "tools/pack/packer.h"

namespace {

// Loads everything once, as the game would: what that reports is a mistake in the content.
int Check(const std::string& packed, int& unknown) {
  int faults = 0;
  int listener = engine::AddLogListener([&](std::string_view, std::string_view, engine::LogKind kind, bool ours) {
    faults += ours && kind != engine::LogKind::Info;
  });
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
  for (const std::string& name : engine::UnknownClasses()) {
    ++unknown;
    std::printf("%s is not written yet\n", name.c_str());
  }
  engine::RemoveLogListener(listener);
  return faults;
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) return std::fprintf(stderr, "usage: pack CONTENT PACKED\n"), 2;
  auto start = std::chrono::steady_clock::now();
  std::string content = arguments[1], packed = arguments[2];
  pack::Packer packer(content, packed, pack::Cache::UsualFolder());
  pack::AddAll(packer, content);
  auto faults = packer.Run();
  for (const pack::Fault& fault : faults) {
    std::fprintf(stderr, "content/%s:%d: %s\n", fault.source.c_str(), fault.line, fault.text.c_str());
  }
  int unknown = 0;
  int mistakes = int(faults.size()) + Check(packed, unknown);
  std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
  if (packer.JobsRun() || mistakes) {
    std::printf("content: %d packed, %d mistakes, %d classes still to be written, %.1f s\n", packer.JobsRun(), mistakes,
                unknown, took.count());
  }
  return mistakes ? 1 : 0;
}
