/*
 * Picks whom a strike hits and keeps the player's two marks on enemies that can still be struck.
 * The marks live in battle.taps: searchTarget reads them before it compares enemies, and
 * moveCursor sets them, partly by calling searchTarget again. A touch goes through touchTarget to
 * moveCursor, while keepCursor calls it only when the marks no longer fit the field. An enemy that
 * draws the attacks goes before the marks and the player's wish.
 */
#include "battle/taps/Targets.h"

#include <algorithm>
#include <functional>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"

namespace Quest {
namespace {

// Rounds up and never gives less than 1, so no factor can turn the product in priorityOf into
// zero: health 101 counts as 2 hundreds, health 0 as 1.
int64_t shareOf(int64_t value, int64_t unit) {
    return std::max<int64_t>(1, (value + unit - 1) / unit);
}

// The lowest is struck first: whoever falls soonest and attacks soonest.
int64_t priorityOf(const Actor& actor) {
    // Health 250, defense 30 and 2 attack turns give 3 * 2 * 2 = 12. The factors are 64 bits wide,
    // so large health doesn't overflow the product.
    return shareOf(actor.parameter.health, 100) * shareOf(actor.parameter.defense, 20) *
           std::max(1, actor.enemyAI.attackTurns);
}

bool isTarget(const Actor& actor) {
    return actor.isStanding() && actor.isAlive();
}

}  // namespace

Actor* searchTarget(Battle& battle, Team team, const std::vector<const Actor*>& excluded) {
    const auto mayBe = [&excluded](const Actor* actor) {
        return actor && isTarget(*actor) && !contains(excluded, actor);
    };
    // Marks count only while their enemy stands and isn't excluded; moveCursor relies on the
    // latter to get a second mark that differs from the first.
    if (team == Team::Enemies) {
        for (Actor* marked : {lockedTarget(battle), battle.taps.targetActor.get(),
                              battle.taps.subTargetActor.get()}) {
            if (mayBe(marked)) {
                return marked;
            }
        }
    }
    // After the player's own choice the lowest cell is next, so the column decides before the row:
    // column 0, row 9 (9) goes before column 1, row 0 (10).
    const bool isChosen = team == Team::Enemies && battle.taps.isTargetChosen;
    const auto valueOf = [isChosen](const Actor& actor) -> int64_t {
        return isChosen ? cellOf(actor) : priorityOf(actor);
    };
    Actor* best = nullptr;
    battle.field.party(team).each([&](Actor& actor) {
        // The comparison is strict, so among equals the one visited first stays.
        if (mayBe(&actor) && (!best || valueOf(actor) < valueOf(*best))) {
            best = &actor;
        }
    });
    return best;
}

Actor* aimAnew(Battle& battle, Actor& attacker) {
    // A target that still stands is kept, even if the marks have moved since. For a partner's
    // attacker neither marks nor priorities count, only whether somebody can be struck.
    if (!attacker.target || !isTarget(*attacker.target.get())) {
        const Team team = otherTeam(attacker.team);
        attacker.target = attacker.isPartners ? battle.partner.party(team).find(isTarget)
                                              : searchTarget(battle, team);
    }
    return attacker.target.get();
}

bool isStrikeVain(const Battle& battle) {
    const BattleField& field = battle.field;
    return field.status.teamHp <= 0 || field.enemies.all(std::not_fn(&Actor::isAlive));
}

// Clamping keeps both parts to one digit, so the result is 0 to 99; column 12, row 3 becomes 93,
// the same as column 9, row 3.
int cellOf(const Actor& actor) {
    // Quests may name any column and row.
    return std::clamp(actor.transform.column, 0, 9) * 10 + std::clamp(actor.transform.row, 0, 9);
}

// A number outside 0 to 99 matches no cell and so locks nobody, and a lock ends in effect once its
// enemy can't be struck.
Actor* lockedTarget(Battle& battle) {
    const int locked = battle.field.status.lockSelectTarget;
    return battle.field.enemies.find(
        [locked](const Actor& enemy) { return cellOf(enemy) == locked && isTarget(enemy); });
}

void putMarkedFirst(const Battle& battle, std::vector<Actor*>& enemies) {
    // Everything before this place is settled. With A B C D and the marks D and B, the first turn
    // gives D A B C and the second D B A C; the unmarked keep their order.
    auto next = enemies.begin();
    for (const Actor* const marked :
         {battle.taps.targetActor.get(), battle.taps.subTargetActor.get()}) {
        if (const auto found = std::find(next, enemies.end(), marked); found != enemies.end()) {
            std::rotate(next, found, found + 1);
            ++next;
        }
    }
}

std::vector<Actor*> enemiesByMark(Battle& battle) {
    std::vector<Actor*> enemies;
    battle.field.enemies.each([&enemies](Actor& enemy) { enemies.push_back(&enemy); });
    putMarkedFirst(battle, enemies);
    return enemies;
}

void moveCursor(Battle& battle, Actor* enemy) {
    TapTurn& taps = battle.taps;
    // Both marks must go before the search below, or searchTarget would return the old one again.
    taps.targetActor = nullptr;
    taps.subTargetActor = nullptr;
    Actor* const locked = lockedTarget(battle);
    taps.targetActor = locked ? locked : enemy ? enemy : searchTarget(battle, Team::Enemies);
    if (taps.targetActor && battle.field.enemies.count(isTarget) > 2) {
        taps.subTargetActor = searchTarget(battle, Team::Enemies, {taps.targetActor.get()});
    }
}

void keepCursor(Battle& battle) {
    Actor* const target = battle.taps.targetActor.get();
    Actor* const other = battle.taps.subTargetActor.get();
    const Actor* const locked = lockedTarget(battle);
    const bool needsOther = battle.field.enemies.count(isTarget) > 2;
    // The number of marks has to fit as well: when three enemies become two, the second mark is
    // dropped though both marked ones may still stand.
    if (!target || !isTarget(*target) || (other && !isTarget(*other)) ||
        (locked && locked != target) || needsOther != (other != nullptr)) {
        // Whoever is marked as the next target becomes the first.
        moveCursor(battle, target && isTarget(*target) ? target
                           : other && isTarget(*other) ? other
                                                       : nullptr);
    }
}

bool touchTarget(Battle& battle, Actor& enemy) {
    const bool hasActed = battle.turn == Team::Enemies && enemy.status.actedThisTurn;
    // All strikes of a rush are for the same enemy.
    if (!isTarget(enemy) || hasActed || lockedTarget(battle) ||
        battle.evaluators.rushRun.isRunning) {
        return false;
    }
    const bool isRelease = battle.taps.isTargetChosen && battle.taps.targetActor.get() == &enemy;
    // Set before moveCursor, whose search reads it: after a release it goes by priority, after a
    // choice the second mark goes by cell.
    battle.taps.isTargetChosen = !isRelease;
    moveCursor(battle, isRelease ? nullptr : &enemy);
    return true;
}

}  // namespace Quest
