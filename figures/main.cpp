#include "figures/figures.h"

int main() {
  EngineFigures();
  FightFigures();
  MotionFigures();
  PictureFigures();
  SaveFigures();
  StartFigures();
  TableFigures();
  TextFigures();
}
