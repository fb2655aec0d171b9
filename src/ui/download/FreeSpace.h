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
// Tells the player how much is left, and that he should see to it.
std::string text();

}  // namespace FreeSpace
