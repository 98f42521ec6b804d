#include "bench/figures.h"

int main() {
  MotionFigures();
  SaveFigures();
  TableFigures();
}
