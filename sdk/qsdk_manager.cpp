/*
 * Logs the build's define text and hands the wish to quit to the bridge.
 */
#include "sdk/qsdk_manager.h"

#include "engine/log.h"
#include "sdk/qsdk_control.h"

void QSDKManager::Initialize() { engine::Log(engine::LogKind::Error, "scriptDefineSymbol===" + scriptDefineSymbol); }

void QSDKManager::ExitGame() { QSDKControl::getTess().Call("exitGame"); }
