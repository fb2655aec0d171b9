#pragma once

#include <cstdint>
#include <string>

class CharacterDataLite;
class RZSSPlayer;

// Some characters can stand in several illustrations. This is the one in which the player sees him
// everywhere: his choice, or else the first. Below 1 for a character with pictures of his own.
int64_t getShownIllust(const CharacterDataLite& character);

// The pictures that belong to it: the whole figure, and as the effect pencil has painted it, which
// is null without a step or an animation.
std::string getFigureFile(int characterId, int64_t illust);
RZSSPlayer* createPaintedFigure(int characterId, int64_t illust, int step);
