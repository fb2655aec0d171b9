#pragma once

#include "ui/widgets/TwoButtonRow.h"

// How much of a battle the player wants to see.
enum class OptionSwitch {
    SkillMoviesOnceADay,
    ActionSkillMoviesOnceADay,
    ActionSkillsJudgeThemselves,
    SupportEffects,
    // In the arena.
    ActionOrder,
    SkillGauges,
};

// The switch writes what the player chooses. Null for one that the app's configuration leaves out.
TwoButtonRow* createOptionSwitch(OptionSwitch which, float width, int priority);

// For all rows of options: their captions are long.
TwoButtonRow::Look getOptionLook(float width, int priority);
