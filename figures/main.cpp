#include "figures/figures.h"

int main() {
  EngineFigures();
  MotionFigures();
  PictureFigures();
  SaveFigures();
  StartFigures();
  TableFigures();
  TextFigures();
}
