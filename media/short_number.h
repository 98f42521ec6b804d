// Numbers of a fight, where there is no time to read: from a million on "1.2M", or as people write it.
#pragma once

#include <cstdint>
#include <string>

std::string ShortNumber(int64_t number);
