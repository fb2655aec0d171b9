/*
 * Exchanges the side that is drawn on the field and changes the copies of the enemies that take
 * the partner's blows. showPartnersSide clears away earlier copies, takes the enemies and their
 * states over from battle.field into battle.partner, gives his figures new screen elements and
 * hides ours; showOwnSide ends those elements and makes ours visible again. Figures are told apart
 * by their bearer's isPartners flag, state icons by the BattleField member they belong to. Damage
 * and falling are separate steps: hurtCopy only lowers health, so fellCopies has to follow it.
 */
#include "battle/partner/replay/PartnerOnField.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/CharacterShadow.h"
#include "battle/data/StateKinds.h"
#include "battle/elements/OfCharacter.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Entrances.h"
#include "battle/flow/Fallen.h"
#include "battle/partner/LogEntry.h"
#include "battle/partner/PartnerField.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "battle/signs/SideStates.h"

namespace Quest {
namespace {

// Takes a function of a BaseScreenElement&.
template <class Visit>
void eachOf(const BattleRun& run, bool isPartners, const Visit& visit) {
    for (BaseScreenElement* element : run.elements->all<BaseScreenElement>()) {
        // An element that isn't an OfCharacter fails the cast and is passed over, so hiding or
        // ending a side leaves it alone.
        const auto* const part = dynamic_cast<const OfCharacter*>(element);
        if (part && part->bearer().isPartners == isPartners) {
            visit(*element);
        }
    }
}

// The icons of the enemies' states.
SideStates* enemyStatesOf(const BattleRun& run, BattleField Battle::*field) {
    for (SideStates* states : run.elements->all<SideStates>()) {
        if (states->side() == Team::Enemies && states->isOf(field)) {
            return states;
        }
    }
    return nullptr;
}

void removeCopies(const BattleRun& run) {
    if (SideStates* states = enemyStatesOf(run, &Battle::partner)) {
        states->end();
    }
    eachOf(run, true, [](BaseScreenElement& element) { element.end(); });
}

}  // namespace

void showPartnersSide(BattleRun& run) {
    Battle& battle = *run.battle;
    // Comes first so that a turn begun anew doesn't put a second set of figures over the one still
    // standing.
    removeCopies(run);
    copyEnemies(battle);
    for (const StateInfo& info : STATES) {
        // Only states kept on the enemies' side are taken over. The partner's remaining states
        // keep their values, as they are his own.
        if (info.side == StateSide::Enemies || info.side == StateSide::Enemy) {
            battle.partner.status.state(info.kind) = battle.field.status.state(info.kind);
        }
    }
    battle.partner.status.limitedDamageCount = 0;
    battle.partner.territories = battle.field.territories;
    battle.partner.allies.each([&run](Actor& ally) {
        // Who is blown away stays outside.
        constexpr engine::Point kAway{-300, -20};
        const engine::Point from = ally.isBlownAway() ? kAway : engine::Point();
        ally.status.actionState = ActionState::Idle;
        // The current position is the home position plus the offset: a home at x = 200 gives -100
        // for an ally who is blown away.
        ally.transform.currentX = ally.transform.x + from.x;
        ally.transform.currentY = ally.transform.y + from.y;
        run.elements->add<CharacterScElm>(&ally);
        run.elements->add<CharacterShadow>(&ally);
    });
    if (battle.partner.isCombined()) {
        battle.partner.allies.each(
            [&run](Actor& ally) { run.elements->character(ally)->changeLook(); });
    }
    battle.partner.enemies.each([&run](Actor& enemy) {
        // Nobody would end the fall of a copy: an enemy that is falling counts as dead here.
        if (enemy.status.actionState == ActionState::Dying) {
            // Set before the test below, so that such an enemy gets no figure.
            enemy.status.actionState = ActionState::Dead;
        }
        if (!enemy.isDead()) {
            showEnemy(run, &enemy);
        }
    });
    run.elements->add<SideStates>(Team::Enemies, &Battle::partner);
    hideOthers(run);
}

void showOwnSide(BattleRun& run) {
    removeCopies(run);
    eachOf(run, false, [](BaseScreenElement& element) { element.setVisible(true); });
    if (SideStates* states = enemyStatesOf(run, &Battle::field)) {
        states->setVisible(true);
    }
}

void hideOthers(const BattleRun& run) {
    eachOf(run, false, [](BaseScreenElement& element) { element.setVisible(false); });
    if (SideStates* states = enemyStatesOf(run, &Battle::field)) {
        states->setVisible(false);
    }
}

void hurtCopy(Actor& copy, int64_t damage) {
    if (copy.team == Team::Enemies) {
        // Health stops at 0: 500 less 800 leaves 0. Negative damage counts as 0, so it can't heal.
        copy.setHealth(std::max<int64_t>(0, copy.parameter.health - std::max<int64_t>(0, damage)));
    }
}

void healCopy(BattleRun& run, Actor& enemy, int64_t amount) {
    amount = std::max<int64_t>(0, amount);
    // Health stops at its maximum, but the event tells the full amount: 900 of 1000 healed by 300
    // ends at 1000 and still reports 300.
    enemy.setHealth(std::min(enemy.parameter.maxHealth, enemy.parameter.health + amount));
    run.events->send(Healing{{.target = &enemy, .amount = amount}});
}

void showBarrier(BattleRun& run, Actor& enemy, const BarrierRecord& record) {
    // The record is in place before the events go out, so their receivers find the barrier as it
    // is after the blows.
    record.copyTo(enemy.abnormalState.barrier);
    for (const BarrierBlow& blow : record.blows) {
        run.events->send(BarrierDamage{run.battle->partner.allies.at(blow.attacker), &enemy,
                                       blow.damage, CueKind::BarrierWeakened});
    }
}

void countLimitedDamage(BattleField& partner, int64_t done, int64_t raisedLimit) {
    const int64_t limit = partner.status.state(StateKind::LimitedDamage).value;
    // The amount by which the limit was raised is taken off what he has done: with a limit of 1000
    // raised to 1500, 1200 done counts as 700. A raised limit of 0 gives a negative difference,
    // which max turns into 0, so the count is simply what was done.
    partner.status.limitedDamageCount = done - std::max<int64_t>(0, raisedLimit - limit);
}

void fellCopies(BattleRun& run, Actor* killer) {
    run.battle->partner.enemies.each([&](Actor& enemy) {
        if (enemy.isStanding() && !enemy.isAlive()) {
            letFall(run, enemy, {.killer = killer});
        }
    });
}

}  // namespace Quest
