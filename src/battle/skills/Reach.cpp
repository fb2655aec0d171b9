/*
 * Finds the actors whom an effect touches. reached turns the effect's "location" into a list: a
 * single one, those in certain places, one by chance or the whole side, less those whom the effect
 * doesn't mean. drawTarget makes the same kind of draw before a skill begins, and reached later
 * keeps to the positions written down then. Random numbers come from the battle's own source, so
 * each draw moves it on.
 */
#include "battle/skills/Reach.h"

#include <cstdlib>

#include "battle/data/EffectTypes.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectRun.h"
#include "battle/taps/Targets.h"

namespace Quest {
namespace {

Actor* drawOne(Battle& battle, const std::vector<Actor*>& all) {
    std::vector<Actor*> open;
    std::vector<Actor*> hidden;
    // Those who avoid states are drawn only when no one else is left. An empty list gives null and
    // uses no random number.
    for (Actor* const each : all) {
        (each->avoidsStates() ? hidden : open).push_back(each);
    }
    // With everybody hidden one of them is hit all the same.
    const std::vector<Actor*>& candidates = open.empty() ? hidden : open;
    return candidates.empty()
               ? nullptr
               : candidates[battle.random.below(static_cast<int>(candidates.size()))];
}

// Any other text, "random" included, lets everybody through; the draw itself is made in reached.
bool standsThere(const EffectRun& run, const Actor& actor, const std::string& location) {
    constexpr int kFront = 1;
    return location == "front"               ? actor.transform.column == kFront
           : location == "back"              ? actor.transform.column != kFront
           : location == "neighbor"          ? areNeighbours(run.user, actor)
           : location == "self_and_neighbor" ? &actor == &run.user || areNeighbours(run.user, actor)
                                             : true;
}

// Before an ally's skill begins, it is the marked enemy that he would aim at.
Actor* targetOf(const EffectRun& run) {
    return (run.isAsked && run.isAllys() ? run.battle.taps.targetActor : run.user.target).get();
}

}  // namespace

std::vector<Actor*> reached(EffectRun& run, const Reach& reach) {
    const std::string location = run.arguments.text("location");
    const EffectLocation known = infoOf(run.type()).location;
    // For effects of other kinds the "location" doesn't narrow the side down to places.
    const bool isByPlace = known == EffectLocation::Places || known == EffectLocation::Chance;
    const auto isMeant = [&](const Actor& actor) {
        return run.means(actor) && (!reach.isByCriteria ||
                                    matches(run.field, run.arguments.criteria(), actor, &run.user));
    };
    // A single target is checked only for being meant: neither his presence on the field nor his
    // avoiding states is asked.
    if (meansOne(run)) {
        Actor* const one = reach.singleIsTarget ? targetOf(run) : &run.user;
        return one && isMeant(*one) ? std::vector{one} : std::vector<Actor*>{};
    }
    std::vector<Actor*> actors;
    run.field.party(reach.side).each([&](Actor& actor) {
        if (actor.isOnField() && (!isByPlace || standsThere(run, actor, location)) &&
            !(reach.sparesAvoiding && actor.avoidsStates()) && isMeant(actor)) {
            actors.push_back(&actor);
        }
    });
    // A mere question skips the draw and gets all candidates, so asking doesn't use up a random
    // number.
    if (location == "random" && drawsTarget(run.type()) && !run.isAsked) {
        // Whoever was drawn when the skill began.
        const std::vector<int> drawn = run.arguments.integers("positions");
        // If the drawn one has left the list, nobody is hit in his stead. Without positions the
        // draw is made afresh among all candidates.
        if (!drawn.empty()) {
            std::erase_if(actors, [&](const Actor* actor) { return !standsAt(drawn, *actor); });
        }
        Actor* const one = drawOne(run.battle, actors);
        return one ? std::vector{one} : std::vector<Actor*>{};
    }
    putMarkedFirst(run.battle, actors);
    return actors;
}

bool meansOne(const EffectRun& run) {
    // Effects that are for all by their kind ignore "single".
    return run.arguments.text("location") == "single" &&
           infoOf(run.type()).location != EffectLocation::All;
}

bool drawsTarget(EffectType type) {
    return infoOf(type).location == EffectLocation::Chance;
}

std::vector<Actor*> meantAllies(const EffectRun& run, bool isByCriteria) {
    std::vector<Actor*> actors;
    run.field.allies.each([&](Actor& ally) {
        if (run.means(ally) && ally.isOnField() &&
            (!isByCriteria || matches(run.field, run.arguments.criteria(), ally, &run.user))) {
            actors.push_back(&ally);
        }
    });
    return actors;
}

// Counts steps along columns and rows: column 1, row 1 and column 1, row 2 are one step apart,
// while a diagonal makes two. Nobody is his own neighbour, which is why "self_and_neighbor" tests
// for the user separately.
bool areNeighbours(const Actor& one, const Actor& other) {
    return std::abs(one.transform.column - other.transform.column) +
               std::abs(one.transform.row - other.transform.row) ==
           1;
}

bool canBeDrawn(const Actor& actor) {
    // Allies share the party's health, so only enemies are asked whether they are alive.
    return actor.isOnField() && (actor.team == Team::Allies || actor.isAlive());
}

Actor* drawTarget(Battle& battle, Team side) {
    std::vector<Actor*> actors;
    battle.field.party(side).each([&actors](Actor& actor) {
        if (canBeDrawn(actor)) {
            actors.push_back(&actor);
        }
    });
    return drawOne(battle, actors);
}

}  // namespace Quest
