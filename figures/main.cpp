#include "figures/figures.h"

#include <cstring>

// Without a word all of them; "windows" only those.
int main(int count, char** arguments) {
  if (count > 1 && !std::strcmp(arguments[1], "windows")) return StartFigures(), WindowFigures(), 0;
  MemoryFigures();  // first: its process begins as this one is now
  EngineFigures();
  FightFigures();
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
