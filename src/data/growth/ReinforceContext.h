#pragma once

#include <map>

#include "data/errand/BonusParser.h"
#include "data/growth/ReinforceSelectedCharacterData.h"

// As the buttons of the menu choose it.
enum REINFORCE_KIND {
    REINFORCE_LEVEL = 0,
    REINFORCE_TEAM_SKILL = 1,
    REINFORCE_SUPPORT_SKILL = 2,
    REINFORCE_POTENTIAL_SKILL = 3,
    REINFORCE_SKILL = 4,
    REINFORCE_STATUS = 5,  // spends plus points that the player has in stock, no characters
    REINFORCE_ARENA_SKILL = 6,
    REINFORCE_LEVEL_LIMIT_BREAK = 7,
    REINFORCE_AUTOMATIC = 8,
};

// The screen from which somebody came to grow; back leads there. Evolution and limit break have
// lists of their own.
enum class GrowthOrigin { BaseSelection, Details, EvolutionSelection, LimitBreakSelection };

// What the server has made of a power-up.
struct ReinforceResult {
    using Character = ReinforceSelectedCharacterData::Character;

    float magnification = 0;
    std::vector<Character> characters;       // before and after
    std::vector<Character> bonusCharacters;  // the same with what equal characters add
    Character plusCharacter;                 // with the new plus values
    std::vector<TeamSkill> teamSkills;       // to choose from, by their ids
    bool needsTeamSkillChoice = false;
    int dividableZurovezEraroPoint = 0;
    PlusValues usedPlus;

    bool isGreatSuccess() const { return magnification > 1.2f; }
    // The character as he is at the end.
    const Character& getResultStatus() const {
        return plusCharacter              ? plusCharacter
               : !bonusCharacters.empty() ? bonusCharacters.back()
                                          : characters.back();
    }
};

// One power-up, from the choice on the screen to the choices that follow its result.
struct ReinforceContext {
    enum Status { CHOOSING = 0, STARTED = 1, FINISHED = 2 };
    static constexpr int64_t NO_TRANSACTION = -1;

    struct PotentialSkillLevel {
        int number = 0;  // of the slot, from 1 on
        int id = 0;
        int level = 0;
    };

    Status status = CHOOSING;
    REINFORCE_KIND kind = REINFORCE_LEVEL;
    GrowthOrigin origin = GrowthOrigin::BaseSelection;
    int64_t transactionId = NO_TRANSACTION;
    ReinforceSelectedCharacterData selection;
    PlusValues statusUp;                                    // for REINFORCE_STATUS
    std::vector<PotentialSkillLevel> potentialSkillLevels;  // that the player wants
    bool isRestored = false;

    ReinforceResult result;
    std::vector<QuestResult::Bonus> bonuses;
    int luckBefore = 0;
    int luckAfter = 0;

    // ---- what the player chooses then ----
    // His own until he chooses: the server takes these for all that he keeps.
    std::vector<TeamSkill> chosenTeamSkills;
    struct DividedPoints {
        int activeSkill = 0;
        int passiveSkill = 0;
        int gpAbility = 0;
    } dividedZurovezEraroPoints;

    // Something is still to be chosen, and lost if the player never does.
    bool isUndecided() const {
        return status != FINISHED &&
               (!result.teamSkills.empty() || result.dividableZurovezEraroPoint > 0);
    }

    // "levels" go by the skills' ids. Level 1 is no choice, and is left out.
    void setPotentialSkillLV(const std::map<int, int>& levels);
};
