#pragma once

#include <string_view>

// The check that every name from outside (server lists, scenarios, animations, addresses) passes
// before it becomes a file name: one path component, nothing that leaves its folder.
bool isSafeFileName(std::string_view name);
