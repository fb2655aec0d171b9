/*
 * Looks up a character's width and height on the screen from its unit size.
 */
#include "battle/actors/ActorState.h"

#include <algorithm>
#include <array>

namespace Quest {

namespace {

constexpr std::array kWidths{75, 75, 75, 120, 180};
// Needs as many entries as kWidths, whose length alone bounds the index.
constexpr std::array kHeights{65, 75, 90, 120, 128};

// Sizes outside 1 to 5 take the nearest end: 0 gives index 0, 9 gives 4.
size_t sizeIndex(int unitSize) {
    return static_cast<size_t>(std::clamp(unitSize, 1, static_cast<int>(kWidths.size())) - 1);
}

}  // namespace

int CharacterParameter::unitWidth() const {
    return kWidths[sizeIndex(unitSize)];
}

int CharacterParameter::unitHeight() const {
    return kHeights[sizeIndex(unitSize)];
}

}  // namespace Quest
