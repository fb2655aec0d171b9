#include "battle/taps/Targets.h"

#include <algorithm>

#include "battle/actors/Battle.h"

namespace Quest {
namespace {

int64_t shareOf(int64_t value, int64_t unit) {
    return std::max<int64_t>(1, (value + unit - 1) / unit);
}

// The lowest is struck first: whoever falls soonest and attacks soonest.
int64_t priorityOf(const Actor& actor) {
    return shareOf(actor.parameter.health, 100) * shareOf(actor.parameter.defense, 20) *
           std::max(1, actor.enemyAI.attackTurns);
}

bool isTarget(const Actor& actor) {
    return actor.isStanding() && actor.isAlive();
}

}  // namespace

Actor* searchTarget(Battle& battle, Team team, const std::vector<const Actor*>& excluded) {
    const auto mayBe = [&excluded](const Actor* actor) {
        return actor && isTarget(*actor) &&
               std::find(excluded.begin(), excluded.end(), actor) == excluded.end();
    };
    if (team == Team::Enemies) {
        for (Actor* marked : {battle.taps.targetActor.get(), battle.taps.subTargetActor.get()}) {
            if (mayBe(marked)) {
                return marked;
            }
        }
    }
    Actor* best = nullptr;
    battle.field.party(team).each([&](Actor& actor) {
        if (mayBe(&actor) && (!best || priorityOf(actor) < priorityOf(*best))) {
            best = &actor;
        }
    });
    return best;
}

Actor* aimAnew(Battle& battle, Actor& attacker) {
    if (!attacker.target || !isTarget(*attacker.target.get())) {
        attacker.target = searchTarget(battle, otherTeam(attacker.team));
    }
    return attacker.target.get();
}

void moveCursor(Battle& battle, Actor* enemy) {
    TapTurn& taps = battle.taps;
    taps.targetActor = nullptr;
    taps.subTargetActor = nullptr;
    taps.targetActor = enemy ? enemy : searchTarget(battle, Team::Enemies);
    if (taps.targetActor && battle.field.enemies.count(&Actor::isAlive) > 2) {
        taps.subTargetActor = searchTarget(battle, Team::Enemies, {taps.targetActor.get()});
    }
}

}  // namespace Quest
