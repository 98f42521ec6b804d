/*
 * Calls the four groups of figures one after another.
 */
#include "bench/figures.h"

int main() {
  EngineFigures();
  MotionFigures();
  SaveFigures();
  TableFigures();
}
