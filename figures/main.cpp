#include "figures/figures.h"

#include <cstring>

// Without a word all of them; "fights", "windows" or "items" only those. Ends with an error when a budget is missed.
int main(int count, char** arguments) {
  auto asked = [&](const char* word) { return count > 1 && !std::strcmp(arguments[1], word); };
  if (asked("fights")) return FightFigures(), MissedBudgets() > 0;
  if (asked("windows")) return StartFigures(), WindowFigures(), MissedBudgets() > 0;
  if (asked("items")) return ItemFigures(), MissedBudgets() > 0;
  int missed = MemoryFigures();  // first: its process begins as this one is now
  EngineFigures();
  FightFigures();
  ItemFigures();
  MapFigures();
  MindFigures();
  MotionFigures();
  SaveFigures();
  ServerFigures();
  StartFigures();
  TableFigures();
  TextFigures();
  WindowFigures();
  missed += MissedBudgets();
  if (missed > 0) std::fprintf(stderr, "%d budgets are missed\n", missed);
  return missed > 0;
}
