/*
 * Turns a weapon's XML into a ShotPattern, and works out how many shots a group has and where each
 * of them heads. Read takes the tree in two passes: plain members and <dash> fill the fields of
 * the pattern, then the other elements become steps, with Steps calling itself for those that hold
 * more steps. Check looks at each step as soon as it is read, and the length of a whole attack is
 * measured last, when the repeat counts are already within their limits.
 */
#include "weapons/shot_pattern.h"

#include "core/heading.h"
#include "engine/resources.h"

namespace shot {

// The longest of the lists and `count` decides: a count of 1 with three angles and five places
// makes 5. A negative count is raised to 0 first, or the cast to size_t would make it huge.
size_t Shots::Count() const {
  return std::max({size_t(std::max(count, 0)), angles.size(), across.size(), places.size()});
}

// A list goes before spread, and spread before even steps. Past its end a list repeats its last
// angle: 0|30 gives 30 for index 4. In even steps, from -30 with step 30 gives 30 for index 2.
float Shots::Angle(size_t index) const {
  if (!angles.empty()) return angles[std::min(index, angles.size() - 1)];
  if (spread != 0 && count > 1) return Vyx::Util::Utils::GetBulletAngle(int(index), count, spread);
  return from + step * float(index);
}

void Shots::Fields(engine::Fields& f) {
  f(FIELDS(angles, count, most, from, step, spread, turn, random, aside, sway, together, axes, at, across, places,
           square, out, further, up, id, bare, bounces, pierces, curve));
}

}  // namespace shot

void ShotPattern::Fields(engine::Fields& f) {
  f(FIELDS(dash, scatter, skill, aura, ratio, attack, follow, lines, hand, muzzle, clips, away, flies, returns));
}

namespace {

using engine::Node;
using shot::Step;

class PatternReader : public engine::RecordReader {
 public:
  using RecordReader::RecordReader;

  std::shared_ptr<ShotPattern> Read() {
    auto pattern = std::make_shared<ShotPattern>();
    // A copy, because each pass strips the members that the other one needs.
    Node root = file_.ReadXml(), own = root;
    auto isStep = [](const Node& member) { return member.element && member.name != "dash"; };
    std::erase_if(own.members, [&](const Node& member) { return member.name == "name" || isStep(member); });
    ReadFields(pattern.get(), engine::RecordFields<ShotPattern>(), own, *this);
    std::erase_if(root.members, [&](const Node& member) { return !isStep(member); });
    // <elite> is no kind of step, so it has to be read and taken out before Steps sees the root
    // and reports it as unknown.
    if (const Node* elite = root.Find("elite")) pattern->elite = Steps(*elite);
    std::erase_if(root.members, [](const Node& member) { return member.name == "elite"; });
    pattern->steps = Steps(root);
    for (auto* steps : {&pattern->steps, &pattern->elite}) {
      if (Length(*steps) <= kLongest) continue;
      Fault(root, "more than " + std::to_string(kLongest) + " steps in one attack");
      steps->clear();
    }
    return pattern;
  }

 private:
  using Reader = void (*)(Step& step, const Node& node, engine::FieldReader& reader);
  // A lambda without captures converts to a plain function pointer, which lets readers of
  // different types share one table.
  template <class What>
  static constexpr Reader As = [](Step& step, const Node& node, engine::FieldReader& reader) {
    What what;
    engine::ReadFields(&what, engine::RecordFields<What>(), node, reader);
    step.what = std::move(what);
  };
  struct Kind {
    std::string_view name;
    Reader read;
    bool holdsSteps = false;
  };

  // How many steps an attack takes.
  static constexpr size_t kLongest = 1000;
  // A step counts as 1 plus what it holds, times the rounds: a <repeat> of 2 around a sound and a
  // shot is 1 + 2 * 2 = 5. The cap at kLongest + 1 in each round of the loop keeps nested repeats
  // from overflowing and still shows that there are too many.
  static size_t Length(const std::vector<Step>& steps) {
    size_t length = 0;
    for (const Step& step : steps) {
      auto* repeat = std::get_if<shot::Repeat>(&step.what);
      length = std::min(length + 1 + Length(step.steps) * size_t(repeat ? repeat->times : 1), kLongest + 1);
    }
    return length;
  }

  std::vector<Step> Steps(const Node& parent) {
    static constexpr Kind kKinds[] = {{"shots", As<shot::Shots>},         {"skills", As<shot::Skills>},
                                      {"summon", As<shot::Summon>},       {"sound", As<shot::Sound>},
                                      {"wait", As<shot::Wait>},           {"repeat", As<shot::Repeat>, true},
                                      {"beside", As<shot::Beside>, true}, {"either", As<shot::Either>, true}};
    std::vector<Step> steps;
    for (const Node& member : parent.members) {
      if (!member.element) continue;
      auto kind =
          std::find_if(std::begin(kKinds), std::end(kKinds), [&](auto& one) { return one.name == member.name; });
      if (kind == std::end(kKinds)) {
        Fault(member, "a weapon does not know <" + member.name + ">");
        continue;
      }
      Node own = member;
      // The inner elements are steps and not fields, so the field reader must not meet them. They
      // are read from `member`, which still has them.
      if (kind->holdsSteps) std::erase_if(own.members, [](const Node& inner) { return inner.element; });
      Step& step = steps.emplace_back();
      kind->read(step, own, *this);
      if (kind->holdsSteps) step.steps = Steps(member);
      if (kind->holdsSteps && step.steps.empty()) Fault(member, "<" + member.name + "> holds no steps");
      Check(step, member);
    }
    return steps;
  }

  void Check(Step& step, const Node& at) {
    constexpr int kMost = 100;
    if (auto* repeat = std::get_if<shot::Repeat>(&step.what); repeat && (repeat->times < 1 || repeat->times > kMost)) {
      Fault(at, "repeats 1 to 100 times");
      repeat->times = 1;
    }
    if (auto* shots = std::get_if<shot::Shots>(&step.what)) {
      // Count falls below 1 when `count` is 0 or less and all the lists are empty.
      if (shots->Count() < 1 || shots->count > kMost || shots->most > kMost) {
        Fault(at, "1 to 100 shots");
        shots->count = 1, shots->most = 0;
      }
      if (!shots->angles.empty() && (shots->step != 0 || shots->spread != 0)) {
        Fault(at, "a list of angles needs neither step nor spread");
      }
    }
  }
};

}  // namespace

std::shared_ptr<ShotPattern> ReadShotPattern(const engine::AssetFile& file) { return PatternReader(file).Read(); }
void AddShotPatterns(engine::Resources& resources) { resources.AddKind<ShotPattern>({"weapon"}, ReadShotPattern); }
