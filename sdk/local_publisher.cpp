#include "sdk/local_publisher.h"

#include "engine/device.h"

using namespace engine;

LocalPublisher::LocalPublisher()
    : service_(kClass, {{"exitGame", [](BridgeArguments) {
                           Device::Get().Quit();
                           return BridgeValue();
                         }}}) {}
