#pragma once

#include <functional>

#include "data/character/ShownCharacter.h"

class RZNormalScene;

// What is explained of a character when the player taps it.
enum class Explained {
    SpecialSkill,
    SecondSkill,  // of a book
    CaptainSkill,
    MemberSkill,  // with its number, 1 or 2
    ChangeSkill,
    SuperChangeSkill,
    LeaderShift,
    TeamSkill,       // with its slot
    PotentialSkill,  // with the number of its icon
    SupportSkill,
    LastTap,
    SuperCooperation,
    RushAttack,
    SuperCooperationBoost,
    ExceedAttribute,
    ExceedType,
    ExceedMultiple,
    VersusSkill,
    EventBoost,
    LevelLimitBreakAndLuck,
    // In the arena.
    ActiveSkill,
    PassiveSkill,
    Routine,
    Target,
    Resistance,
    GrandParty,
    ArenaEventBoost,
    // Only by help pictures.
    Pair,
    TwoForms,
};

// What was tapped, with the number of a skill that has several.
struct Explanation {
    Explained what;
    int number = 0;
    // Of characters that nobody has raised yet.
    bool hidesArenaLevel = false;
    // Of somebody whom the player hasn't got: his support skill has neither level nor lock.
    bool isOnOffer = false;
};

// Opens the popup over the screen; nothing where the character has no such skill. Its help takes
// its place for a while.
void explain(RZNormalScene& screen, const ShownCharacter& character,
             const Explanation& explanation);

// The help pictures alone. False when there are none, and then nothing opens.
bool showHelp(RZNormalScene& screen, const ShownCharacter& character, Explained what,
              std::function<void()> closed = {});
