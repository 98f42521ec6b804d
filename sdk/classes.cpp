/*
 * Enters the publishers' four component types in the engine's class list; a further component
 * needs its line here.
 */
#include "sdk/classes.h"

#include "engine/class_info.h"
#include "sdk/pay_and_ad_utils.h"
#include "sdk/qsdk_manager.h"
#include "sdk/qtessmar.h"
#include "sdk/server_test.h"

void AddSdkClasses(engine::Classes& classes) {
  classes.Add<QSDKManager>();
  classes.Add<QServerTest>();
  classes.Add<QTessmar>();
  classes.Add<SDKTool::PayAndAdUtils>();
}
