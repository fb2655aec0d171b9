#pragma once

// The pictures in the bars that the game's 320 x 480 points leave on other screens.
namespace UtilityForFillinSpace {

void setFillinSpaceImage(bool isDark);

}  // namespace UtilityForFillinSpace
