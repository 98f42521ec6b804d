#include "sdk/qsdk_manager.h"

#include "engine/log.h"
#include "sdk/qsdk_control.h"

void QSDKManager::Initialize() {
  engine::Log(engine::LogKind::Error, "scriptDefineSymbol===" + scriptDefineSymbol);
  QSDKControl::Instance().gameChannel = QGameChannel::默认;
}

void QSDKManager::ExitGame() { QSDKControl::getTess().Call("exitGame"); }
