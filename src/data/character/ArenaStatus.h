#pragma once

#include "data/character/CharacterDataLite.h"

// The arena has figures of its own, made from those of quests and from what the player has done for
// a character.
struct ArenaFigures {
    int health = 0;
    int attackDamage = 0;
    int restoration = 0;
    int defense = 0;
    int speed = 0;
};

enum PIRATES_LIMIT_BREAK_STATUS : int {
    PIRATES_LIMIT_BREAK_NONE = 0,
    PIRATES_LIMIT_BREAK_LEVEL_TOO_LOW = 1,
    PIRATES_LIMIT_BREAK_READY = 2,
    PIRATES_LIMIT_BREAK_READY_FOR_SOME = 3,  // only together with certain characters
    PIRATES_LIMIT_BREAK_DONE = 4,
    PIRATES_LIMIT_BREAK_DONE_FOR_SOME = 5,
};

ArenaFigures getArenaFigures(const CharacterDataLite& character);
// With what the rules of a season or an event add or take; none falls below 0.
ArenaFigures addRuleEffects(const ArenaFigures& figures, const ArenaFigures& effects);
// One number for all of them, by which lists are sorted and crews made up.
int getCombatPower(const CharacterDataLite& character, const ArenaFigures& figures);
int getCombatPower(const CharacterDataLite& character);

// Derives the status from the character's level. "isDone" is what the server says.
void updatePiratesLimitBreakStatus(CharacterDataLite& character, bool isDone);
// The grand party's captain: 0 who can't be one, 1 with the common ability, 2 with a better one.
int getGpLeaderPriority(const CharacterDataLite& character);
