// Sounds are written as what the sound program shall do:
//
//   <sound name="Sound/UI/Click" volume="0.8">
//     <layer>synth 0.05 sine 900:500 fade 0 0.05 0.04</layer>
//     <layer after="0.02" volume="0.3">synth 0.03 noise fade 0 0.03 0.03</layer>
//   </sound>
//
// Layers sound together, each as loud as its volume says: noise as well as tones.
#include "engine/files.h"
#include "engine/numbers.h"
#include "tools/pack/packer.h"

namespace pack {

void PackSound(Job& job) {
  auto sound = job.ReadXml();
  if (!sound) return;
  std::string name = sound->Get("name"), layers;
  if (name.empty()) return job.Fail(1, "<" + sound->name + "> needs a name");
  auto number = [&](const engine::XmlElement& element, const char* attribute, float otherwise) {
    auto value = engine::ParseNumber<float>(element.Get(attribute, engine::ToText(otherwise)));
    if (!value) job.Fail(element.line, std::string(attribute) + " is no number");
    return engine::ToText(value.value_or(otherwise));
  };
  for (const engine::XmlElement& layer : sound->children) {
    std::string text = layer.text;
    std::replace(text.begin(), text.end(), '\n', ' ');
    if (text.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789 .,:%+-/") != text.npos) {
      return job.Fail(layer.line, "a layer consists of words and numbers");
    }
    // The same noise in every packing, but another one in each layer: the nth takes that of the nth channel.
    std::string channel =
        std::to_string(text.find("noise") == text.npos ? 1 : 1 + std::count(layers.begin(), layers.end(), '|'));
    layers += " " + Quoted("|sox -R -r 44100 -c " + channel + " -n -p " + text + " remix " + channel + " norm -1 vol " +
                           number(layer, "volume", 1) + " pad " + number(layer, "after", 0));
  }
  if (sound->children.empty()) return job.Fail(1, name + " has no layer");
  if (!job.faults.empty()) return;
  MakeOgg(job, name, (sound->children.size() > 1 ? "-m" : "") + layers,
          // As loud as it can be without clipping, then as loud as its author wants it.
          " norm -1 vol " + number(*sound, "volume", 1));
}

void MakeOgg(Job& job, const std::string& name, const std::string& inputs, const std::string& effects) {
  std::string ogg = job.scratch + ".ogg", bytes;
  std::string fault = RunTool(job, "sox -R " + inputs + " -C 4 " + Quoted(ogg) + effects);
  if (engine::ReadFile(ogg, bytes) && fault.empty()) fault = "sox wrote nothing";
  (void)engine::DeleteFile(ogg);
  if (!fault.empty()) return job.Fail(1, fault.substr(0, fault.find('\n')));
  job.made.push_back({name, "ogg", bytes, job.firstLine, {}});
}

void PackFont(Job& job) {
  std::string path = job.texts[0].substr(0, job.texts[0].find('\n')), bytes;
  if (engine::ReadFile("/usr/share/fonts/" + path, bytes)) return job.Fail(1, "no font /usr/share/fonts/" + path);
  job.made.push_back({AssetPath(job.sources[0]), "font", bytes, 1, {}});
}

}  // namespace pack
