// Any bytes in a file of content, in JSON, in XML or in a text to be laid out: one report, and the frames go on. The
// first byte of the input chooses the reader.
#include <filesystem>
#include <fstream>

#include "engine/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/clip.h"
#include "engine/clip_player.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/node.h"
#include "engine/numbers.h"
#include "engine/packed_index.h"
#include "engine/picture.h"
#include "engine/resources.h"
#include "engine/state_machine.h"
#include "engine/template.h"
#include "engine/text/text_layout.h"
#include "engine/video/video_player.h"

using namespace engine;

namespace {

// Puts the bytes among the resources as a file and loads it by the usual way. A null result means
// that the content was refused.
template <class T>
std::shared_ptr<T> Read(const char* extension, std::string_view bytes) {
  // Each T has a counter of its own. The paths go round through eight names: the ninth read uses
  // "Fuzz/1" again, so the names don't grow with the number of inputs.
  static int number = 0;
  std::string path = "Fuzz/" + std::to_string(++number % 8);
  Resources::Get().AddFile({path, extension, std::string(bytes), "fuzz", 1});
  return Resources::Get().Load<T>(path);
}

Engine& TheEngine() {
  static Engine engine({.content = PACKED_CONTENT, .files = {}});
  return engine;
}

// Three frames let the components work on what was loaded. The object is destroyed at once and not
// left for a later frame, so that it doesn't reach into the next input.
void Show(const std::function<void(Object&)>& fill) {
  Object& object = Object::Make("Fuzz");
  fill(object);
  for (int i = 0; i < 3; ++i) TheEngine().Frame();
  DestroyNow(&object);
}

struct Reader {
  const char* extension;
  void (*read)(std::string_view bytes);
};
// A reader's place here is the first byte of its seeds, so a new one in the middle changes what
// stored inputs mean. The text reader has to stay last: WriteSeeds marks its own text with the
// last place.
constexpr Reader kReaders[] = {
    {"object",
     [](std::string_view bytes) {
       if (auto made = Read<Template>("object", bytes)) Show([&](Object& object) { made->Instantiate(&object); });
     }},
    {"clip",
     [](std::string_view bytes) {
       auto clip = Read<Clip>("clip", bytes);
       if (!clip) return;
       Show([&](Object& object) {
         auto& player = object.Add<ClipPlayer>();
         player.AddClip(clip);
         player.Play(clip->Name());
       });
     }},
    {"controller",
     [](std::string_view bytes) {
       auto controller = Read<Controller>("controller", bytes);
       // Unlike the clip, the controller is handed on even when it is null.
       Show([&](Object& object) { object.Add<StateMachine>().SetController(controller); });
     }},
    {"model", [](std::string_view bytes) { Read<Model>("model", bytes); }},
    {"png", [](std::string_view bytes) { Read<Texture>("png", bytes); }},
    {"runs", [](std::string_view bytes) { Read<Texture>("runs", bytes); }},
    {"atlas", [](std::string_view bytes) { Read<SpriteAtlas>("atlas", bytes); }},
    {"material", [](std::string_view bytes) { Read<Material>("material", bytes); }},
    {"ogg", [](std::string_view bytes) { Read<AudioClip>("ogg", bytes); }},
    {"mp4",
     [](std::string_view bytes) {
       auto clip = Read<VideoClip>("mp4", bytes);
       if (!clip) return;
       Show([&](Object& object) {
         auto& player = object.Add<VideoPlayer>();
         player.clip = clip;
         player.Play();
       });
     }},
    {"json",
     [](std::string_view bytes) {
       if (auto json = ParseJson(bytes)) WriteJson(*json);
     }},
    {"xml", [](std::string_view bytes) { ParseNode(bytes, nullptr); }},
    {"txt",
     [](std::string_view bytes) {
       TextLayout layout;
       // The length chooses the layout: an odd one turns best fit on, and the remainder by 5 gives
       // the width. 13 bytes mean best fit in a width of 300; a multiple of 5 means no width at
       // all.
       TextStyle style{.outline = 4, .bestFitMin = bytes.size() % 2 ? 12.f : 0.f};
       Fonts::Get().LayOut(bytes, style, {float(bytes.size() % 5) * 100, 300}, layout);
     }},
};

// Small files of each kind from the packed content, whose index says where they lie.
void WriteSeeds(const std::string& folder) {
  std::ifstream index(std::string(PACKED_CONTENT) + "/index");
  std::map<std::string, int> count;
  for (std::string line; std::getline(index, line);) {
    // getline has taken the line end off, so it is put back for the comparison.
    if (line + "\n" == kIndexEnd) break;
    std::vector<std::string> parts;
    // Splits at tabs and keeps empty parts: "a\t" gives "a" and "". The parts used below are the
    // extension (1), the file (2), the offset (3) and the size (4).
    for (size_t at = 0; at <= line.size();) {
      size_t end = std::min(line.find('\t', at), line.size());
      parts.push_back(line.substr(at, end - at));
      at = end + 1;
    }
    size_t size = ParseNumber<size_t>(parts[4], 0);
    for (size_t i = 0; i < std::size(kReaders); ++i) {
      // The order of the conditions matters: only a small file of the right kind raises the count,
      // so large ones don't use up the twenty places.
      if (parts[1] != kReaders[i].extension || size > 60'000 || ++count[parts[1]] > 20) continue;
      std::ifstream file(std::string(PACKED_CONTENT) + "/" + parts[2], std::ios::binary);
      std::string bytes(size, 0);
      file.seekg(ParseNumber<long>(parts[3], 0)).read(bytes.data(), long(size));
      (void)WriteFile(folder + "/" + parts[1] + std::to_string(count[parts[1]]), char(i) + bytes);
    }
  }
  (void)WriteFile(folder + "/text",
                  char(std::size(kReaders) - 1) + std::string("<color=#ff0000>Boss</color> 金 مذهول\n12"));
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int* count, char*** arguments) {
  setenv("TMPDIR", "/dev/shm", 1);
  if (!std::getenv("LOUD")) (void)!std::freopen("/dev/null", "w", stdout);
  // Writing seeds needs no engine, so the process ends before one is made.
  if (*count == 3 && std::string((*arguments)[1]) == "--seeds") {
    WriteSeeds((*arguments)[2]);
    std::exit(0);
  }
  TheEngine();
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size < 1) return 0;
  std::string_view bytes(reinterpret_cast<const char*>(data), size);
  // With 13 readers, byte 14 chooses place 1, the clip.
  kReaders[data[0] % std::size(kReaders)].read(bytes.substr(1));
  return 0;
}
