#pragma once

#include "data/gacha/Drawn.h"

class RZSSPlayer;

// What falls from the sky after a draw: posters of characters, and boxes with other things in them.
// All of these are null where an animation is missing, and play at once.
namespace GashaPosters {

// The animation of a character who gets a poster and a cut-in of his own.
constexpr const char* SPECIAL_APPEARANCE = "common_pickup_character_get_sp.ssd";

// Near posters are large; the last one may be special.
enum class Fall { Near, Far, Middle, Last };
RZSSPlayer* create(const Drawn::One& one, Fall fall);
// A poster of a draw of ten, where each breaks through its own wall; null for a thing.
RZSSPlayer* createOfTen(const Drawn::One& one);

RZSSPlayer* createWall(const Drawn::One& one, size_t index, bool isLast);
RZSSPlayer* createCrash(bool isRare);
// What is left of the wall at the end.
RZSSPlayer* createBrokenWall();

// A small box or poster that opens, for draws that are shown in a row.
RZSSPlayer* createDrop(const CharacterDataLite& character);

}  // namespace GashaPosters
