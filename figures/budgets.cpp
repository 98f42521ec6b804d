// What the figures may come to on one core of a build machine. The others help whoever works on their subject.
#include <cstring>

#include "figures/figures.h"

namespace {

struct Budget {
  const char* name;
  double most, least = 0;
};

// Most figures only have an upper bound; room_speedup is better when high, so its least is 300 and
// its most is out of the way at 1e9.
constexpr Budget kBudgets[] = {
    {"fight_frame_mean_ms", 0.7}, {"fight_frame_worst_ms", 2}, {"fight_allocations", 0}, {"fight_prepare_ms", 1.2},
    {"fight_draw_calls", 100},    {"room_speedup", 1e9, 300},  {"tables_load_ms", 20},   {"start_picture_ms", 500},
    {"start_menu_ms", 1000},      {"window_first_ms", 20},     {"window_again_ms", 2},   {"menu_draw_calls", 60},
    {"list_1000_allocations", 0}, {"memory_mb", 350},          {"save_stall_ms", 1},     {"objects_1000_frame_ms", 0.1},
    {"clone_20_us", 50},          {"pool_take_us", 5},         {"box_sweeps_300_ms", 1},
};

int over = 0;

}  // namespace

// A figure without a budget is printed and never counts as missed.
void Print(const char* name, double value, const char* unit) {
  std::printf("%s %.4g %s", name, value, unit);
  for (const Budget& budget : kBudgets) {
    if (std::strcmp(budget.name, name) != 0) continue;
    // The full value counts, not the four digits printed: 0.70001 against 0.7 shows as 0.7 and is
    // missed.
    bool good = value <= budget.most && value >= budget.least;
    over += !good;
    std::printf(budget.least > 0 ? ", budget %g or more%s" : ", budget %g%s",
                budget.least > 0 ? budget.least : budget.most, good ? "" : "  <-- MISSED");
  }
  std::printf("\n");
  // Out at once, so the figures so far remain if a later measurement crashes.
  std::fflush(stdout);
}

int MissedBudgets() { return over; }
