// How often this program has taken memory.
#pragma once

#include <cstddef>

size_t Allocations();
