#include "figures/figures.h"

#include <cstring>

// Without a word all of them; "windows" or "items" only those.
int main(int count, char** arguments) {
  if (count > 1 && !std::strcmp(arguments[1], "windows")) return StartFigures(), WindowFigures(), 0;
  if (count > 1 && !std::strcmp(arguments[1], "items")) return ItemFigures(), 0;
  MemoryFigures();  // first: its process begins as this one is now
  EngineFigures();
  FightFigures();
  ItemFigures();
  MapFigures();
  MindFigures();
  MotionFigures();
  PictureFigures();
  SaveFigures();
  ServerFigures();
  StartFigures();
  TableFigures();
  TextFigures();
  WindowFigures();
}
