/*
 * Builds the picture data for one mask. The number has to be from 1 to 5: mask 3 gives "03" in the
 * names and, at index 2, the place {28, 65}.
 */
#include "battle/presentations/MaskedPortrait.h"

#include <array>

namespace Quest {

CutInPicture maskedPortrait(const std::string& picture, int mask) {
    // Where the face stands behind each of the masks.
    constexpr std::array<engine::Point, 5> kPlaces{
        {{17, 160}, {52, 65}, {28, 65}, {110, 107}, {115, 70}}};
    const std::string number = "0" + std::to_string(mask);
    return {.file = picture,
            .path = {{"chara" + number + "_core", "mask_null_" + number}},
            .mask = "quest_combination_mask_" + number + ".png",
            .place = kPlaces[static_cast<size_t>(mask - 1)]};
}

}  // namespace Quest
