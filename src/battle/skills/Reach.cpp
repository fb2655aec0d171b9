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
    for (Actor* const each : all) {
        (each->avoidsStates() ? hidden : open).push_back(each);
    }
    // With everybody hidden one of them is hit all the same.
    const std::vector<Actor*>& candidates = open.empty() ? hidden : open;
    return candidates.empty()
               ? nullptr
               : candidates[battle.random.below(static_cast<int>(candidates.size()))];
}

bool standsThere(const EffectRun& run, const Actor& actor, const std::string& location) {
    constexpr int kFront = 1;
    return location == "front"               ? actor.transform.column == kFront
           : location == "back"              ? actor.transform.column != kFront
           : location == "neighbor"          ? areNeighbours(run.user, actor)
           : location == "self_and_neighbor" ? &actor == &run.user || areNeighbours(run.user, actor)
                                             : true;
}

// What an effect makes of its "location".
enum class Aim { ByPlace, OneOrAll, AlwaysAll };
Aim aimOf(EffectType type) {
    switch (type) {
    case EffectType::InstantDeath:
    case EffectType::InstantDeathDamage:
    case EffectType::RandomInstantDeath:
    case EffectType::SkillBind:
    case EffectType::OwnSkillBind:
    case EffectType::Paralyse:
    case EffectType::DisableSlot:
    case EffectType::LockSlot:
    case EffectType::ParalyseEnemy:
    case EffectType::ForcedParalysis:
    case EffectType::Charm:
    case EffectType::LockCharm:
    case EffectType::Formidable: return Aim::OneOrAll;
    case EffectType::Silence:
    case EffectType::Faint:
    case EffectType::TransformToy:
    case EffectType::DelayedSkill:
    case EffectType::ExceedAttribute:
    case EffectType::RewindSuperChange:
    case EffectType::RewindVersus:
    case EffectType::BountyHead: return Aim::AlwaysAll;
    default: return Aim::ByPlace;
    }
}

// Before an ally's skill begins, it is the marked enemy that he would aim at.
Actor* targetOf(const EffectRun& run) {
    return (run.isAsked && run.isAllys() ? run.battle.taps.targetActor : run.user.target).get();
}

}  // namespace

std::vector<Actor*> reached(EffectRun& run, const Reach& reach) {
    const std::string location = run.arguments.text("location");
    const auto isMeant = [&](const Actor& actor) {
        return run.means(actor) && (!reach.isByCriteria ||
                                    matches(run.field, run.arguments.criteria(), actor, &run.user));
    };
    if (meansOne(run)) {
        Actor* const one = reach.singleIsTarget ? targetOf(run) : &run.user;
        return one && isMeant(*one) ? std::vector{one} : std::vector<Actor*>{};
    }
    std::vector<Actor*> actors;
    run.field.party(reach.side).each([&](Actor& actor) {
        if (actor.isOnField() &&
            (aimOf(run.type()) != Aim::ByPlace || standsThere(run, actor, location)) &&
            !(reach.sparesAvoiding && actor.avoidsStates()) && isMeant(actor)) {
            actors.push_back(&actor);
        }
    });
    if (location == "random" && drawsTarget(run.type()) && !run.isAsked) {
        // Whoever was drawn when the skill began.
        const std::vector<int> drawn = run.arguments.integers("positions");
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
    return run.arguments.text("location") == "single" && aimOf(run.type()) != Aim::AlwaysAll;
}

bool drawsTarget(EffectType type) {
    if (aimOf(type) != Aim::ByPlace) {
        return false;
    }
    switch (type) {
    case EffectType::Bind:
    case EffectType::ForcedDelay:
    case EffectType::OwnBind: return true;
    case EffectType::PercentDamage:
    case EffectType::PercentPiercingDamage:
    case EffectType::DamageForHp:
    case EffectType::FixedDamageForHp: return false;
    default: return infoOf(type).hit.ofOthers == SeenOn::Blow;
    }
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

bool areNeighbours(const Actor& one, const Actor& other) {
    return std::abs(one.transform.column - other.transform.column) +
               std::abs(one.transform.row - other.transform.row) ==
           1;
}

bool canBeDrawn(const Actor& actor) {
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
