#pragma once

#include <vector>

#include "battle/data/Codes.h"

namespace Quest {

class Actor;
struct Battle;
struct EffectRun;

// Who of a side an effect touches, by its "location": one, those of a row, the user's neighbours,
// one by chance, or all. Who has fallen or was blown away never is among them.
struct Reach {
    Team side = Team::Enemies;
    // "single" is the target that the user has aimed at; otherwise the user himself.
    bool singleIsTarget = false;
    // Only those whom the effect means by type, attribute and the like.
    bool isByCriteria = false;
    // Not those who avoid states now.
    bool sparesAvoiding = false;
    // Some kinds of blows strike all whom others strike by chance.
    bool drawsOne = true;
};
std::vector<Actor*> reached(EffectRun& run, const Reach& reach);

// The allies on the field whom the effect means, wherever they stand: some effects are for the
// crew.
std::vector<Actor*> meantAllies(const EffectRun& run, bool isByCriteria = true);

// Whether two stand side by side.
bool areNeighbours(const Actor& one, const Actor& other);

// Somebody of a side who can be struck, by chance; null when nobody is left.
Actor* drawTarget(Battle& battle, Team side);

}  // namespace Quest
