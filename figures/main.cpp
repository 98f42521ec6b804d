#include "figures/figures.h"

int main() {
  EngineFigures();
  MotionFigures();
  PictureFigures();
  SaveFigures();
  TableFigures();
  TextFigures();
}
