// A desktop window may change its shape at any moment: then everything stands where it would, had it been so from the
// start.
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "engine/ui/graphic.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

struct Shape {
  int width, height;
};
// Width to height is about 0.56, 0.46 and 0.75, so one change makes the window narrower and the
// other much wider.
constexpr Shape kUsual{720, 1280}, kTall{1080, 2340}, kWide{1536, 2048};

std::string PathOf(const Object& object) {
  std::string path = object.name;
  for (const Object* above = object.Parent(); above; above = above->Parent()) path = above->name + "/" + path;
  return path;
}

using Places = std::map<std::string, std::vector<Rect>>;
// Objects with the same path share one list, in the order they are found, and ExpectSame compares
// them by their position in it. Graphics that are not active are left out.
Places Seen() {
  Places all;
  for (Graphic* one : Scene::Get().FindComponents<Graphic>()) {
    if (one->Active()) all[PathOf(one->GetObject())].push_back(one->GetRect().WorldRect());
  }
  return all;
}

// The same game twice, once in this shape from the start.
void ExpectSame(const std::function<void(Driver&)>& road, Shape before, Shape after, const std::string& where) {
  Places seen[2];
  // Round 0 starts in the final shape and shows what is wanted; round 1 starts in the other and is
  // resized after the road. Both then get the same 90 frames to settle.
  for (int late : {0, 1}) {
    Shape first = late ? before : after;
    Driver play({PACKED_CONTENT, {}, false, first.width, first.height});
    play.Frames(30);
    road(play);
    if (late) Screen::Get().Resize(after.width, after.height);
    play.Frames(90);
    seen[late] = Seen();
    // A run that is still going is released before its Driver is destroyed at the end of the
    // round.
    if (GameLogic::Self()) GameLogic::Release()->Release();
  }
  // Two nearly empty screens would agree about everything.
  EXPECT_GT(seen[0].size(), 20u);
  int wrong = 0;
  for (auto& [path, places] : seen[0]) {
    // A path missing from the second game gets an empty list here, and the empty Rect below then
    // stands for each place it lacks.
    auto& other = seen[1][path];
    // Stops after five differences in all, since one wrong parent moves everything below it.
    for (size_t i = 0; i < places.size() && wrong < 5; ++i) {
      Rect wanted = places[i], is = i < other.size() ? other[i] : Rect();
      // Less than one unit of difference in place and size is taken for rounding.
      bool same = std::abs(wanted.x - is.x) < 1 && std::abs(wanted.y - is.y) < 1 &&
                  std::abs(wanted.width - is.width) < 1 && std::abs(wanted.height - is.height) < 1;
      if (same) continue;
      ++wrong;
      ADD_FAILURE() << where << ", " << after.width << "x" << after.height << ": " << path << " stands at " << is.x
                    << " " << is.y << " (" << is.width << "x" << is.height << ") and not at " << wanted.x << " "
                    << wanted.y << " (" << wanted.width << "x" << wanted.height << ")";
    }
  }
}

void EnterRun(Driver& play) {
  WindowUI::ShowWindow(WindowID_Battle);
  EXPECT_TRUE(play.Until(900, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad); }));
  play.Frames(60);
}

TEST(Resizing, EverythingFollows) {
  struct Case {
    const char* name;
    std::function<void(Driver&)> road;
  };
  // Both roads end while their window has hardly begun to open, so the change of shape falls into
  // its movement.
  const Case cases[] = {
      {"the menu, over which a window just opens",
       [](Driver& play) { WindowUI::ShowWindow(WindowID_StageList), play.Frames(2); }},
      {"a run that is just paused", [](Driver& play) { EnterRun(play), WindowUI::ShowWindow(WindowID_Pause); }},
  };
  for (const Case& c : cases) {
    ExpectSame(c.road, kUsual, kTall, c.name);
    ExpectSame(c.road, kTall, kWide, c.name);
  }
}

}  // namespace
