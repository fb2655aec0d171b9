#pragma once

#include <functional>

#include "data/growth/Evolution.h"
#include "data/growth/ReinforceContext.h"

// What the player is asked before a growth, since nothing of it can be taken back. Each question
// that holds is asked once, in this order.
enum class PowerUpCheck {
    PotentialLevels,  // which skills shall grow
    StoredCrew,
    Coins,       // too few; ends the power-up
    FullyGrown,  // ends the power-up
    BookWithoutSlot,
    Precious,
    Plus,
    BookBeyondMost,
    Reinforced,
    ArenaPointsBeyondMost,
    NoGrowth,
    NoPlusPoints,  // none were chosen, and the choice comes again
};
enum class EvolutionCheck {
    SeveralPatterns,
    Undoing,
    CrewTooDear,
    WrongSupporter,
    TeamSkills,
    Plus,
    StoredCrew,
};

struct GrowingPlayer {
    int64_t coins = 0;
    int highestPlus = 0;
    std::function<bool(const std::vector<uint64_t>& ids)> isInStoredCrew;

    static GrowingPlayer self();
};

// What an evolution does to the crews in which he stands.
struct EvolvedCrews {
    int tooDear = 0;  // bits of UtilityForPopup::DECK_COST_OVER
    bool hasWrongSupporter = false;
};

std::vector<PowerUpCheck> getPowerUpChecks(const ReinforceContext& context,
                                           const GrowingPlayer& player);
std::vector<EvolutionCheck> getEvolutionChecks(const EvolutionPattern& pattern, size_t patternCount,
                                               const EvolvedCrews& crews,
                                               const GrowingPlayer& player);

// Some materials raise the potential skills that the player chooses, one level each.
struct PotentialLevels {
    struct Skill {
        int id = 0;
        int level = 0;  // that it has in any case
        int most = 0;
        bool isReleased = true;
    };
    std::vector<Skill> skills;
    int points = 0;

    bool isNeeded() const;
    // The chosen levels, in the skills' order: all points are given, or all skills are full.
    bool canDecide(const std::vector<int>& levels) const;
};
PotentialLevels getPotentialLevels(const ReinforceSelectedCharacterData& selection);
