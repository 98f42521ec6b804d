// The windows that do their work in a mediator of their own; all others have a controller on their panel.
#pragma once

#include "ui/window_mediator.h"

const WindowMediators& ScreenMediators();
