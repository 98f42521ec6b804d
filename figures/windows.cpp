// How quickly windows come, and what a long list costs while it scrolls.
#include <map>

#include "engine/clock.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/ui/canvas.h"
#include "figures/figures.h"
#include "tests/battle/allocations.h"
#include "tests/harness/sample_windows.h"
#include "ui/infinity_scroll_group.h"

using namespace engine;

namespace {

// Those of the menu and of runs that somebody may open: the slowest of them counts.
using Openings = std::map<WindowID, double>;  // each at its best
void Take(Openings& times, WindowID id, double ms) {
  auto [known, isNew] = times.try_emplace(id, ms);
  known->second = std::min(known->second, ms);
}
void PrintSlowest(const char* name, const Openings& times) {
  auto [id, ms] = *std::ranges::max_element(times, {}, &Openings::value_type::second);
  Print(name, ms, ("ms (window " + std::to_string(id) + ")").c_str());
}

void OpenAll(bool inRun, Openings& first, Openings& again) {
  Driver play({Resources::UsualFolder(), {}, false, 720, 1280});
  play.Frames(60);
  if (inRun) BeginSampleRun(play);
  for (const auto& row : UIResourceDefine::All()) {
    bool fits = row.State == (inRun ? UIResourceDefine::InBattle : UIResourceDefine::InMenu) ||
                (!inRun && row.State == UIResourceDefine::Anywhere);
    if (!fits || !WindowUI::CanShow(row.id) || WindowUI::IsWindowOpened(row.id) || row.id == WindowID_Battle ||
        row.id == WindowID_BattleLoad || row.id == WindowID_VideoPlay) {  // a film takes its own time
      continue;
    }
    for (Openings* times : {&first, &again}) {
      double ms = BestMs(1, [&] {
        OpenSample(row.id);
        play.Frames(1);
      });
      Take(*times, row.id, ms);
      play.Frames(20);
      WindowUI::CloseWindow(row.id);
      play.Frames(20);
    }
  }
  if (inRun) GameLogic::Release()->Release();
}

double ListAllocations() {
  constexpr int kFrames = 301;
  Engine engine{{}};
  Object& root = Object::Make("UIRoot");
  root.Add<Canvas>();
  auto make = [](const char* name, Object& parent, Vec2 size) -> Object& {
    Object& object = Object::Make(name, &parent);
    auto& rect = object.Add<RectTransform>();
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetPivot({0, 1});
    rect.SetSize(size);
    return object;
  };
  Object& window = make("view", root, {720, 900});
  auto& view = window.Add<ScrollRect>();
  view.content = make("content", window, {720, 900}).GetRect();
  Object& grid = make("grid", view.content->GetObject(), {720, 900});
  auto& list = grid.Add<Vyx::UI::InfinityScrollGroup>();
  list.scrollRect = &view;
  list.Init(12, 1000, &make("cell", root, {100, 100}));
  std::vector<size_t> taken;
  for (int i = 0; i < kFrames; ++i) {
    view.content->SetAnchoredPosition({0, 30.f * float(i)});
    size_t before = Allocations();
    engine.Frame();
    taken.push_back(Allocations() - before);
  }
  std::nth_element(taken.begin(), taken.begin() + kFrames / 2, taken.end());
  return double(taken[kFrames / 2]);
}

}  // namespace

void WindowFigures() {
  constexpr int kRounds = 3;
  Openings first, again;
  for (int i = 0; i < kRounds; ++i) {
    for (bool inRun : {false, true}) OpenAll(inRun, first, again);
  }
  PrintSlowest("window_first_ms", first);
  PrintSlowest("window_again_ms", again);
  Print("list_1000_allocations", ListAllocations(), "a frame");
}
