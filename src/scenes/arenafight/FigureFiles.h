#pragma once

#include <string>

#include "arenafight/data/FightDescription.h"

class RZSSPlayer;

namespace arenafight {

// What a figure can be seen doing; the numbers are those of the motions.
enum class Picture {
    Wait = 1,
    Tired = 2,
    Go = 4,
    Attack = 5,
    Finish = 7,
    Damage = 9,
    Down = 10,
    Skill = 12,
    AttackBack = 13,
};

// An animation of a character, which may only exist for the other side.
struct FigureFile {
    std::string name;
    bool isMirrored = false;
    // The one for the right side, at whose size it is to be drawn.
    std::string original;
};

// The figures of the right side look left. The name is empty if there is no file.
FigureFile figureFile(const FighterDescription& fighter, Picture picture, bool looksLeft);
// To the side that the file is for, as large as the one for the right side.
void turnFigure(RZSSPlayer& player, const FigureFile& file);

}  // namespace arenafight
