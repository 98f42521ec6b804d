#include "screens/mediators.h"

const WindowMediators& ScreenMediators() {
  static const WindowMediators all{};
  return all;
}
