#include "figures/figures.h"

int main() {
  EngineFigures();
  MotionFigures();
  SaveFigures();
  TableFigures();
  TextFigures();
}
