#include "figures/figures.h"

int main() {
  EngineFigures();
  FightFigures();
  MapFigures();
  MotionFigures();
  PictureFigures();
  SaveFigures();
  StartFigures();
  TableFigures();
  TextFigures();
}
