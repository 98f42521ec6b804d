/*
 * Adds the guide's five component types to the engine's class registry, one call per type.
 */
#include "screens/classes.h"

#include "engine/class_of.h"
#include "screens/guide/pointer.h"

void AddGuideScreens(engine::Classes& classes) {
  classes.Add<CircleShaderController>();
  classes.Add<GuideArrowCtrl>();
  classes.Add<GuideNoMaskCtrl>();
  classes.Add<GuideOneCtrl>();
  classes.Add<HighLightMask>();
}
