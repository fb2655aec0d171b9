#include "battle/skills/Reach.h"

#include <cstdlib>

#include "battle/rules/States.h"
#include "battle/skills/EffectRun.h"

namespace Quest {
namespace {

Actor* drawOne(EffectRun& run, const std::vector<Actor*>& all) {
    std::vector<Actor*> open;
    std::vector<Actor*> hidden;
    for (Actor* const each : all) {
        (each->avoidsStates() ? hidden : open).push_back(each);
    }
    // With everybody hidden one of them is hit all the same.
    const std::vector<Actor*>& candidates = open.empty() ? hidden : open;
    return candidates.empty() ? nullptr
                              : candidates[run.battle.random.below(
                                    static_cast<int>(candidates.size()))];
}

bool standsAt(const EffectRun& run, const Actor& actor, const std::string& location) {
    constexpr int FRONT = 1;
    return location == "front"      ? actor.transform.column == FRONT
           : location == "back"     ? actor.transform.column != FRONT
           : location == "neighbor" ? areNeighbours(run.user, actor)
           : location == "self_and_neighbor"
               ? &actor == &run.user || areNeighbours(run.user, actor)
               : true;
}

}  // namespace

std::vector<Actor*> reached(EffectRun& run, const Reach& reach) {
    const std::string location = run.arguments.text("location");
    if (location == "single") {
        Actor* const one = reach.singleIsTarget ? run.user.target.get() : &run.user;
        return one ? std::vector{one} : std::vector<Actor*>{};
    }
    std::vector<Actor*> actors;
    run.field.party(reach.side).each([&](Actor& actor) {
        const bool isMeant =
            !reach.isByCriteria ||
            matches(run.field, run.arguments.criteria(), actor, &run.user);
        if (actor.isStanding() && !actor.isBlownAway() && standsAt(run, actor, location) &&
            !(reach.sparesAvoiding && actor.avoidsStates()) && isMeant) {
            actors.push_back(&actor);
        }
    });
    if (location == "random") {
        Actor* const one = drawOne(run, actors);
        return one ? std::vector{one} : std::vector<Actor*>{};
    }
    return actors;
}

bool areNeighbours(const Actor& one, const Actor& other) {
    return std::abs(one.transform.column - other.transform.column) +
               std::abs(one.transform.row - other.transform.row) ==
           1;
}

}  // namespace Quest
