#pragma once

#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/EffectType.h"

namespace Quest {

class Actor;
struct Battle;
struct EffectRun;

// Who of a side an effect touches, by its "location": one, those of a row, the user's neighbours,
// one by chance, or all. Some effects know only one and all, some mean all whatever it says. Who
// has fallen or was blown away is never among several.
struct Reach {
    Team side = Team::Enemies;
    // "single" is the target that the user has aimed at; otherwise the user himself.
    bool singleIsTarget = false;
    // Only those whom the effect means by type, attribute and the like.
    bool isByCriteria = false;
    // Not those who avoid states now.
    bool sparesAvoiding = false;
};
std::vector<Actor*> reached(EffectRun& run, const Reach& reach);
// Whether its "location" names a single one.
bool meansOne(const EffectRun& run);
// Whether "random" means one by chance. Most effects are for everybody then.
bool drawsTarget(EffectType type);

// All allies on the field whom the effect means, whatever its "location" says.
std::vector<Actor*> meantAllies(const EffectRun& run, bool isByCriteria = true);

// Whether two stand side by side.
bool areNeighbours(const Actor& one, const Actor& other);

bool canBeDrawn(const Actor& actor);
// Somebody of a side who can be struck, by chance; null when nobody is left.
Actor* drawTarget(Battle& battle, Team side);

}  // namespace Quest
