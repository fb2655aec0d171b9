#pragma once

#include <cstdint>
#include <string>

// What the phone has left for downloads.
namespace FreeSpace {

int64_t megabytes();
// Too little for a usual download.
inline bool isLow() {
    return megabytes() < 100;
}
// How much that is, and that the player should see to it.
std::string text();

}  // namespace FreeSpace
