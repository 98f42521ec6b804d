#include "core/platform_helper.h"

// Both come from the project's first lines in CMakeLists.txt.
uint16_t PlatformHelper::GetAppVersionCode() { return TOLVANE_VERSION_CODE; }
const char* PlatformHelper::GetAppVersionName() { return TOLVANE_VERSION; }
