/*
 * Turns the XML of clips into tracks, each a curve for one channel of one part. Read offers every
 * member first to AddCurve, which takes written curves, then to AddStep, which works a ready-made
 * movement out into keys; both end in Add, which also stretches the clip's length. A recogniser
 * returns true once it knows the name, even if the value was bad and a fault was reported, so that
 * no other one tries it. AddClipKinds registers the loaders for single clips and for sets.
 */
#include "engine/clip.h"

#include "engine/numbers.h"
#include "engine/resources.h"

namespace engine {
namespace {

using Channel = Clip::Channel;

struct ChannelName {
  std::string_view name;
  Channel channel;
};
constexpr ChannelName kChannels[] = {
    {"x", Channel::X},           {"y", Channel::Y},         {"z", Channel::Z},           {"pitch", Channel::Pitch},
    {"yaw", Channel::Yaw},       {"roll", Channel::Roll},   {"scaleX", Channel::ScaleX}, {"scaleY", Channel::ScaleY},
    {"scaleZ", Channel::ScaleZ}, {"shown", Channel::Shown}, {"alpha", Channel::Alpha},
};

// The ready-made movements. A shape runs from 0 to 1 in time and is multiplied by how far the step goes; each of its
// channels takes its share of that. Sizes begin at 1.
struct Step {
  std::string_view name;
  float by;
  const char* shape;
  struct {
    std::string_view what;
    float share;
  } moves[3];
};
constexpr const char* kThereAndBack = "0 0 | 0.5 1 | 1 0";
constexpr const char* kBothSides = "0 0 0 6 | 0.25 1 0 0 | 0.75 -1 0 0 | 1 0 6 0";
constexpr const char* kThere = "0 0 | 1 1";
constexpr Step kSteps[] = {
    // up and down in an arc
    {"hop", 0.3f, "0 0 0 4 | 0.5 1 0 0 | 1 0 -4 0", {{"y", 1}}},
    // flat and wide, then a little too tall, then at rest
    {"squash", 0.2f, "0 0 | 0.3 1 | 0.65 -0.4 | 1 0", {{"scaleY", -1}, {"scaleX", 0.5f}, {"scaleZ", 0.5f}}},
    {"stretch", 0.2f, "0 0 | 0.3 1 | 0.65 -0.4 | 1 0", {{"scaleY", 1}, {"scaleX", -0.5f}, {"scaleZ", -0.5f}}},
    {"breathe", 0.04f, kThereAndBack, {{"scaleY", -1}, {"scaleX", 0.5f}, {"scaleZ", 0.5f}}},
    // degrees to one side and the other
    {"sway", 6, kBothSides, {{"roll", 1}}},
    {"swing", 30, kBothSides, {{"pitch", 1}}},  // arms and legs; the other one with a negative `by`
    {"twist", 10, kBothSides, {{"yaw", 1}}},
    // degrees forward and back, or forward for good
    {"nod", 15, kThereAndBack, {{"pitch", 1}}},
    {"lean", 20, kThere, {{"pitch", 1}}},
    {"spin", 360, "0 0 1 1 | 1 1 1 1", {{"yaw", 1}}},
    // forward and back
    {"lunge", 0.3f, "0 0 | 0.25 1 | 1 0", {{"z", 1}}},
    {"shake", 0.05f, "0 0 | 0.1 1 | 0.3 -1 | 0.5 0.7 | 0.7 -0.5 | 0.85 0.2 | 1 0", {{"x", 1}}},
    // from nothing to full size with a little too much on the way, and back to nothing
    {"appear", 1, "0 -1 0 3 | 0.65 0.12 | 1 0", {{"scale", 1}}},
    {"vanish", 1, "0 0 | 0.3 0.1 | 1 -1 -3 0", {{"scale", 1}}},
};

// True for "scale" as well as for a single axis such as "scaleX"; AddStep lets these rest at 1
// instead of 0.
bool IsScale(std::string_view what) { return what.starts_with("scale"); }

}  // namespace

// For a path without a slash, npos + 1 wraps to 0 and the whole path is the name.
std::string_view Clip::Name() const { return std::string_view(path).substr(path.rfind('/') + 1); }

void Clip::Add(std::string_view part, std::string_view what, const Curve& curve) {
  length = std::max(length, curve.End());
  // One uniform scale becomes three tracks, as there is no channel for all axes together.
  if (what == "scale") {
    for (const char* axis : {"scaleX", "scaleY", "scaleZ"}) Add(part, axis, curve);
    return;
  }
  for (auto& [name, channel] : kChannels) {
    if (name == what) return tracks.push_back({std::string(part), channel, {}, curve});
  }
  constexpr std::string_view kMaterial = "material.";
  // "material._Factor" becomes a Material track with the field "_Factor"; "Image.colour.r" becomes
  // a Field track and keeps its whole name.
  bool material = what.starts_with(kMaterial);
  tracks.push_back({std::string(part), material ? Channel::Material : Channel::Field,
                    std::string(material ? what.substr(kMaterial.size()) : what), curve});
}

bool Clip::AddCurve(std::string_view part, const Node& source, RecordReader& reader) {
  // Any name with a dot counts as a field or material value. Whether it exists is not checked
  // here.
  bool known = source.name == "scale" || source.name.find('.') != std::string::npos;
  for (auto& one : kChannels) known |= one.name == source.name;
  if (!known) return false;
  auto curve = Curve::Parse(source.text);
  if (curve && !curve->Empty()) {
    Add(part, source.name, *curve);
  } else {
    reader.Fault(source, "\"" + source.text + "\" is no curve for \"" + source.name + "\"");
  }
  return true;
}

bool Clip::AddStep(const Node& source, RecordReader& reader) {
  auto step =
      std::find_if(std::begin(kSteps), std::end(kSteps), [&](const Step& one) { return one.name == source.name; });
  if (step == std::end(kSteps)) return false;
  // A missing attribute gives the default silently; an unreadable one gives it too, but with a
  // fault.
  auto number = [&](std::string_view name, float otherwise) {
    const Node* given = source.Find(name);
    if (!given) return otherwise;
    auto value = ParseNumber<float>(given->text);
    if (!value) reader.Fault(*given, "\"" + given->text + "\" is no number");
    return value.value_or(otherwise);
  };
  for (const Node& member : source.members) {
    static constexpr std::string_view kKnown[] = {"part", "by", "at", "for", "times"};
    if (std::find(std::begin(kKnown), std::end(kKnown), member.name) == std::end(kKnown)) {
      reader.Fault(member, "a step has no \"" + member.name + "\"");
    }
  }
  float by = number("by", step->by), at = number("at", 0), lasts = number("for", 0.4f);
  // At least 1, because the duration is divided by it below; the upper bound limits how many keys
  // are made.
  int times = std::clamp(ToInt(number("times", 1)), 1, 1000);
  if (lasts <= 0) return reader.Fault(source, "a step takes some time"), true;
  // The parse is not checked, so every shape in kSteps must be a valid curve with keys.
  const std::vector<CurveKey> shape = Curve::Parse(step->shape)->Keys();
  for (auto& [what, share] : step->moves) {
    if (what.empty()) continue;
    // Squash with by 0.2 has far = -0.2 for scaleY: the shape's 1 gives 1 - 0.2 = 0.8, its -0.4
    // gives 1.08. For scaleX far is 0.1, and the same keys give 1.1 and 0.96.
    float far = by * share, scale = lasts / float(times), rest = IsScale(what) ? 1.f : 0.f;
    std::vector<CurveKey> keys;
    for (int round = 0; round < times; ++round) {
      for (const CurveKey& key : shape) {
        // Slopes are value per time, so they grow with `far` and shrink with `scale`. A hop by 0.3
        // for 0.4 and times 2 has scale 0.2: its second peak lies at 1.5 * 0.2 = 0.3 after `at`,
        // and its first slope of 4 becomes 0.3 * 4 / 0.2 = 6.
        CurveKey placed{at + (float(round) + key.time) * scale, rest + far * key.value, far * key.in / scale,
                        far * key.out / scale};
        // Where one round meets the next there is one key; a spin goes on from where it is.
        if (round && key.time == 0) {
          // The shared key keeps the slope and value with which the last round arrived and takes
          // only the new round's way out.
          keys.back().out = placed.out;
          continue;
        }
        // Only a shape that starts at 0 and ends elsewhere adds up over the rounds: the second
        // round of a spin by 360 ends at 360 + 360 = 720. Appear ends at 0, so each of its rounds
        // is alike.
        if (shape.back().value != 0 && shape.front().value == 0)
          placed.value += far * shape.back().value * float(round);
        keys.push_back(placed);
      }
    }
    Add(source.Text("part"), what, Curve(std::move(keys)));
  }
  return true;
}

void Clip::Read(const Node& source, RecordReader& reader, const std::function<bool(const Node&)>& other) {
  bool lengthGiven = false;
  for (const Node& member : source.members) {
    // The order counts: a name that is both a curve and a step would be taken as a curve.
    if (member.name == "name" || AddCurve({}, member, reader) || AddStep(member, reader)) continue;
    if (member.name == "part") {
      for (const Node& curve : member.members) {
        if (curve.name != "name" && !AddCurve(member.Text("name"), curve, reader)) {
          reader.Fault(curve, "a part has no \"" + curve.name + "\"");
        }
      }
    } else if (member.name == "loop") {
      loops = member.text == "true";
    } else if (member.name == "length") {
      // The fallback of 0 makes unreadable text fail the same test as zero or a negative length.
      lengthGiven = ParseNumber(member.text, 0.f) > 0;
      if (!lengthGiven) reader.Fault(member, "\"" + member.text + "\" is no length");
    } else if (!other || !other(member)) {
      reader.Fault(member, "a clip has no \"" + member.name + "\"");
    }
  }
  // Set last, since every Add may have raised the length: with length="0.5" and keys up to 1.6 the
  // clip still lasts 0.5.
  if (lengthGiven) length = ParseNumber(source.Text("length"), 0.f);
}

void ClipSet::Put(std::shared_ptr<Clip> clip) {
  for (auto& known : clips) {
    // The old clip goes into the parameter and is let go on return; the new one keeps its place in
    // the order.
    if (known->Name() == clip->Name()) return known.swap(clip);
  }
  clips.push_back(std::move(clip));
}

void AddClipKinds(Resources& resources) {
  resources.AddKind<Clip>({"clip"}, [](const AssetFile& file) {
    auto clip = std::make_shared<Clip>();
    RecordReader reader(file);
    clip->Read(file.ReadXml(), reader, {});
    return clip;
  });
  resources.AddKind<ClipSet>({"clips"}, [](const AssetFile& file) {
    auto set = std::make_shared<ClipSet>();
    RecordReader reader(file);
    Node root = file.ReadXml();
    // The base is taken before the loop, wherever it stands in the element, so that the set's own
    // clips replace inherited ones.
    if (const Node* base = root.Find("base")) {
      if (auto found = std::static_pointer_cast<ClipSet>(reader.LoadAsset(*base, typeid(ClipSet)))) {
        // Copies the list but shares the clips; a Put here leaves the base's list as it was.
        set->clips = found->clips;
      }
    }
    for (const Node& member : root.members) {
      if (member.name == "name" || member.name == "base") continue;
      if (member.name != "clip" || member.Text("name").empty()) {
        reader.Fault(member, "a set holds clips with names");
        continue;
      }
      auto clip = std::make_shared<Clip>();
      // Put compares names, and those come from the path: "Motion/Slime" and "Idle" give
      // "Motion/Slime/Idle", whose Name() is "Idle".
      clip->path = file.path + "/" + std::string(member.Text("name"));
      clip->Read(member, reader, {});
      set->Put(std::move(clip));
    }
    return set;
  });
}

}  // namespace engine
