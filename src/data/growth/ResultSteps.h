#pragma once

#include <deque>
#include <vector>

#include "data/growth/GrowthGuide.h"
#include "data/growth/ReinforceContext.h"

// What a power-up has brought, one thing after the other. All of it is the player's already, but
// for the two choices; so whatever is shown may be cut short.
struct ResultStep {
    enum Kind {
        Materials,
        Success,
        LevelLimitBreak,
        PencilPrice,
        LimitBreakDetails,
        Levels,
        SameCharacter,
        PotentialSkill,
        Skill,
        NewSupportSkill,
        SupportSkill,
        Luck,
        Plus,
        ChooseTeamSkills,
        DivideArenaPoints,
        Finish,
        Final,
        Gifts,
        Guide,
        Leave,
    };
    // Of a level, the number of compositions, luck, a price.
    struct Rise {
        int before = 0;
        int after = 0;
        int most = 0;  // the highest level of a skill
        int id = 0;    // of a potential skill's group

        bool isAtMost() const { return after >= most; }
    };
    Kind kind;
    // Told of one after the other.
    std::vector<Rise> rises = {};
    GrowthGuide guide = {};
    // What the panel shows before this step, and from then on.
    ReinforceResult::Character from = {};
    ReinforceResult::Character state = {};
};

// "stored" is the base as the reply has left him.
std::deque<ResultStep> getResultSteps(const ReinforceContext& context,
                                      const CharacterDataDetail& stored, bool isInTutorial);
// Drops what lies before the next choice, else before the finish, else before the final display.
void skipToChoice(std::deque<ResultStep>& steps);

// What the second effect pencil costs somebody whose level limit was broken so often.
int getPencilPrice(int requiredItems, int compositionCount);
