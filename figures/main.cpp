#include "figures/figures.h"

int main() {
  EngineFigures();
  FightFigures();
  MapFigures();
  MindFigures();
  MotionFigures();
  PictureFigures();
  SaveFigures();
  StartFigures();
  TableFigures();
  TextFigures();
}
