// Films are lists of pictures with the seconds that each is shown, and a sound:
//
//   <video width="720" height="1280" fade="0.5">
//     <picture of="night.svg" for="3"/>
//     <picture of="morning.svg" for="4"/>
//     <tune beat="0.25"> ... </tune>          or a <sound>; see sounds.cpp and music.cpp
//   </video>
//
// Pictures stand beside the list; each fades into the next. What several show is drawn once and used by its place:
// <use href="cast.svg#hero"/>, in cast.svg itself too.
//
// <picture of="night.svg" for="3" poses="4" every="0.2"/> moves as a flip book does: what has a class p0 to p3 is seen
// in those of its four drawings alone, each for 0.2 s, over and over.
#include <filesystem>

#include "engine/files.h"
#include "engine/numbers.h"
#include "tools/pack/packer.h"

namespace pack {
namespace {

constexpr Recipe kVideo{"video", 6, PackVideo, Recipe::Slow};

struct Shown {
  std::string png;  // without the number of the pose
  float seconds;
  int poses;

  std::string Pose(int index) const { return png + std::to_string(index) + ".png"; }
};

// Empty when it has been drawn.
std::string DrawPose(Job& job, const Shown& shown, int pose, const std::string& size, const std::string& svg) {
  std::string style = shown.png + "css", css;
  for (int i = 0; i < shown.poses; ++i) css += ".p" + std::to_string(i) + "{display:none}";
  css += ".p" + std::to_string(pose) + "{display:inline}";
  if (engine::WriteFile(style, css)) return "cannot write " + style;
  // On a ground: where some drawings of a picture were opaque and some had a hole, ffmpeg would begin again and again.
  std::string fault = RunTool(job, "rsvg-convert " + size + " -b black -s " + Quoted(style) + " -o " +
                                       Quoted(shown.Pose(pose)) + " " + Quoted(svg));
  (void)engine::DeleteFile(style);
  return fault.substr(0, fault.find('\n'));
}

// The film's sound, as the kind of sound that it is.
std::string MakeSound(Job& job, engine::XmlElement sound) {
  Job part = job;
  part.faults.clear();
  part.scratch += ".sound";
  sound.Set("name", "sound");
  part.texts[0] = WriteXml(sound);
  part.firstLine = sound.line - 1;  // a heading is written before it
  (sound.name == "tune" ? PackTune : PackSound)(part);
  job.faults.insert(job.faults.end(), part.faults.begin(), part.faults.end());
  if (part.made.empty()) return {};
  std::string ogg = job.scratch + ".ogg";
  if (engine::WriteFile(ogg, part.made[0].bytes)) throw std::runtime_error("cannot write " + ogg);
  return ogg;
}

std::string Join(const std::vector<Shown>& pictures, float fade, const std::string& size) {
  using engine::ToText;
  std::string filter, last = "[p0]";
  float at = 0;
  for (size_t i = 0; i < pictures.size(); ++i) {
    std::string number = std::to_string(i);
    filter += "[" + number + "]scale=" + size + ",format=yuv420p,fps=30,settb=1/30[p" + number + "];";
  }
  for (size_t i = 1; i < pictures.size(); ++i) {
    at += pictures[i - 1].seconds;
    std::string next = "[f" + std::to_string(i) + "]";
    filter += last + "[p" + std::to_string(i) + "]xfade=duration=" + ToText(fade) + ":offset=" + ToText(at - fade) +
              next + ";";
    last = next;
  }
  return filter + last + "format=yuv420p[film]";
}

}  // namespace

void AddVideo(Packer& packer, const std::string& content, const std::string& file) {
  // Its pictures may use parts of any other beside them.
  std::vector<std::string> sources{file};
  std::string folder = file.substr(0, file.rfind('/') + 1);
  for (auto& entry : std::filesystem::directory_iterator(content + "/" + folder)) {
    if (entry.path().extension() == ".svg") sources.push_back(folder + entry.path().filename().string());
  }
  std::sort(sources.begin() + 1, sources.end());
  packer.Add(kVideo, file.substr(0, file.rfind('.')) + ".mp4", sources);
}

void PackVideo(Job& job) {
  auto film = job.ReadXml();
  if (!film) return;
  int width = engine::ParseNumber(film->Get("width"), 0), height = engine::ParseNumber(film->Get("height"), 0);
  float fade = engine::ParseNumber(film->Get("fade"), 0.f), length = 0;
  if (film->name != "video" || width < 16 || height < 16 || width % 2 || height % 2 || width > 2048 || height > 2048) {
    return job.Fail(film->line, "a film is a <video> with an even width and height, 16 to 2048");
  }
  if (fade <= 0) fade = 1 / 30.f;
  std::vector<Shown> pictures;
  std::string inputs, sound, folder = job.folder + "/" + job.sources[0].substr(0, job.sources[0].rfind('/') + 1);
  auto clean = [&] {
    for (const Shown& one : pictures) {
      for (int i = 0; i < one.poses; ++i) (void)engine::DeleteFile(one.Pose(i));
    }
    if (!sound.empty()) (void)engine::DeleteFile(sound);
  };
  for (const engine::XmlElement& child : film->children) {
    if (child.name != "picture") {
      if (!sound.empty()) job.Fail(child.line, "a film has one sound");
      sound = MakeSound(job, child);
      continue;
    }
    float seconds = engine::ParseNumber(child.Get("for"), 0.f);
    if (seconds <= fade) job.Fail(child.line, "a picture is shown for longer than it fades");
    float every = engine::ParseNumber(child.Get("every"), 1 / 30.f);
    int poses = engine::ParseNumber(child.Get("poses"), 1);
    if (poses < 1 || poses > 30 || every < 1 / 30.f) {
      job.Fail(child.line, "a picture has 1 to 30 poses, each for a thirtieth of a second or longer");
      poses = 1;
    }
    const Shown& shown =
        pictures.emplace_back(Shown{job.scratch + "." + std::to_string(pictures.size()) + ".", seconds, poses});
    std::string fault, drawn = "-w " + std::to_string(width) + " -h " + std::to_string(height);
    for (int i = 0; i < poses && fault.empty(); ++i) fault = DrawPose(job, shown, i, drawn, folder + child.Get("of"));
    if (!fault.empty()) job.Fail(child.line, fault);
    length += seconds;
    inputs += " -loop 1 -framerate " + engine::ToText(1 / every) + " -t " + engine::ToText(seconds + fade) + " -i " +
              Quoted(shown.png + "%d.png");
  }
  if (pictures.empty()) job.Fail(film->line, "a film needs a picture");
  if (!job.faults.empty()) return clean();

  std::string mp4 = job.scratch + ".mp4", bytes;
  std::string size = std::to_string(width) + ":" + std::to_string(height);
  std::string audio = sound.empty() ? "" : " -i " + Quoted(sound);
  std::string fault = RunTool(
      job, "ffmpeg -v error -y" + inputs + audio + " -filter_complex " + Quoted(Join(pictures, fade, size)) +
               " -map '[film]'" + (sound.empty() ? "" : " -map " + std::to_string(pictures.size()) + ":a -b:a 96k") +
               " -t " + engine::ToText(length) + " -c:v libx264 -threads 2 -tune stillimage -r 30 " + Quoted(mp4));
  if (fault.empty() && engine::ReadFile(mp4, bytes)) fault = "ffmpeg wrote nothing";
  (void)engine::DeleteFile(mp4);
  clean();
  if (!fault.empty()) return job.Fail(film->line, fault.substr(0, fault.find('\n')));
  job.made.push_back({AssetPath(job.sources[0]), "mp4", bytes, 1, {}});
}

}  // namespace pack
