#pragma once

#include <functional>

// How often this thread asks for memory during these steps. Only sanitizers can tell: 0 without
// them.
int countAllocations(const std::function<void()>& steps);
