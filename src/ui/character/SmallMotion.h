#pragma once

#include <string>

// The animations of the small figures, as battles have them; empty when there is none.
std::string findSmallMotion(int characterId, const char* motion);
// Of somebody who looks to the other side: mirrored by whoever shows it, and drawn for that where
// it matters.
std::string findFacingMotion(int characterId, const char* motion);
