/*
 * Records how a battle for two stands each time a turn changes hands, as named lists of text lines
 * that two phones can compare. tick() watches the director's state and picks the moments, note()
 * turns the battle into lines and keeps the first version under each name, and difference()
 * compares two such records. wronglyShown() stands apart and compares only the enemies of two
 * fields and their states.
 */
#include "tests/kit/SharedTurns.h"

#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/data/StateKinds.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerHub.h"
#include "battle/run/BattleRun.h"
#include "tests/kit/Describer.h"

namespace Quest {
namespace {

// What each phone shows in its own way, or knows only of its own crew.
SavedActor withoutLooks(SavedActor actor) {
    // The actor came by value, so what is cleared here stays as it is in the battle.
    actor.place.currentX = actor.place.currentY = 0;
    actor.status.attackHitIndex = 0;
    actor.memberSkills.clear();
    actor.potentialSkills.clear();
    actor.abnormalState.formidableTurns = 0;
    actor.abnormalState.formidableFlag = false;
    // Of the party that it has hurt.
    actor.enemyAI.lastSkillDamage = 0;
    // Rests on the order of ActionState: whoever is at Dying or any state declared after it has
    // his whole enemyAI left out of the comparison.
    if (actor.status.actionState >= ActionState::Dying) {
        actor.enemyAI = {};
    }
    return actor;
}

std::vector<std::string> describe(const Battle& battle, const BattleField& crew) {
    Describer describer;
    describer.add("wave", battle.progress.wave);
    describer.add("turn", battle.progress.battleTurns);
    describer.add("turn of wave", battle.progress.waveTurns);
    int place = 0;
    for (const SavedActor& enemy : saveParty(battle.field.enemies)) {
        describer.add("enemy " + std::to_string(place++), withoutLooks(enemy));
    }
    place = 0;
    for (const SavedActor& ally : saveParty(crew.allies)) {
        describer.add("ally " + std::to_string(place++), withoutLooks(ally));
    }
    describer.add("crew", crew.status);
    for (const StateInfo& info : STATES) {
        // States of other sides aren't listed one by one, since the crew's status has been added
        // whole above.
        if (info.side == StateSide::Enemies || info.side == StateSide::Enemy) {
            describer.add("enemies' state " + std::to_string(static_cast<int>(info.kind)),
                          battle.field.status.state(info.kind).left());
        }
    }
    describer.add("territories", battle.field.territories);
    return std::move(describer).lines();
}

// Only those enemies whom the partner knows: who was called to help comes with the whole turn.
std::vector<std::string> describeEnemies(const BattleField& field, const BattleField& other) {
    // wronglyShown() calls this twice with the fields swapped. An enemy counts only if the other
    // field has the same character in the same slot, so one that is missing there isn't told as a
    // difference.
    Describer describer;
    field.enemies.each([&](const Actor& enemy) {
        const Actor* const same = other.enemies.at(enemy.originalSlotIndex);
        if (!same || same->parameter.userCharacterId != enemy.parameter.userCharacterId) {
            return;
        }
        const std::string name = "enemy " + std::to_string(enemy.originalSlotIndex);
        describer.add(name + " stands", enemy.isStanding());
        // A fallen enemy gives only this line, so health or turns left over from before can't make
        // a difference.
        if (enemy.isStanding()) {
            describer.add(name + " health", enemy.parameter.health);
            describer.add(name + " turns", enemy.enemyAI.attackTurns);
            describer.add(name + " attribute", enemy.attributeInForce());
        }
    });
    // The condition reads the same with the fields swapped, so either both lists have the states
    // or neither has.
    const bool isFought =
        field.enemies.find(&Actor::isStanding) && other.enemies.find(&Actor::isStanding);
    for (const StateInfo& info : STATES) {
        if (isFought && info.side == StateSide::Enemies) {
            describer.add("state " + std::to_string(static_cast<int>(info.kind)),
                          field.status.state(info.kind).left());
        }
    }
    return std::move(describer).lines();
}

bool begins(DirectorState state) {
    return state == DirectorState::PlayerTurnStart || state == DirectorState::CoopPlayerTurnStart;
}

}  // namespace

std::string wronglyShown(const BattleField& shown, const BattleField& field) {
    return differences(describeEnemies(shown, field), describeEnemies(field, shown));
}

void SharedTurns::tick(const BattleRun& run) {
    // Works on the change between two calls, so it must be called after each tick: a state that
    // came and went in between would be missed.
    const DirectorState before = std::exchange(m_state, run.logic->mainState());
    const PartnerHub& hub = *run.partner;
    if (m_state == DirectorState::CoopPartnerTurn) {
        // The state alone isn't enough, as it may last for many ticks: the turn must also belong
        // to the partner, with nothing being sent or loaded any more.
        const bool isHandedOver =
            hub.turns().isTurnOf(TurnKeeper::Who::Partner) && !hub.isSending() && !hub.isLoading();
        // The exchange stands behind the &&, so the flag is set only at the handover, and later
        // ticks of the same wait note nothing more.
        if (isHandedOver && !std::exchange(m_isNoted, true)) {
            note(run, true);
        }
    } else if (before == DirectorState::CoopPartnerTurn) {
        m_isNoted = false;
        if (begins(m_state) && run.battle->progress.battleTurns == 0) {
            Describer slots;
            run.battle->field.allies.each(
                [&slots](const Actor& ally) { slots.add("slot", ally.status.chanceSlot); });
            note("opening of " + std::to_string(hub.turns().me()), std::move(slots).lines());
        }
        // The opening of a wave is seen by whoever plays first.
        if (begins(m_state) && !std::exchange(m_isOpened, false)) {
            note(run, false);
        }
    }
    const ActionMemory& memory = run.battle->memory;
    // What enemies begin with may go by the crew that they meet.
    const bool hasActed = !memory.captainAnswers.empty() || memory.isMapSeen ||
                          run.battle->field.enemies.find(&Actor::hasInitialSkill);
    // Set after the check above and kept by |= through later ticks, until a turn that begins after
    // the partner's takes it.
    m_isOpened |= (m_state == DirectorState::EnemyTurn && run.battle->progress.waveTurns == 0) ||
                  (m_state == DirectorState::AutoActivate && hasActed);
}

void SharedTurns::note(const BattleRun& run, bool isOwn) {
    const Battle& battle = *run.battle;
    // Before its first turn nobody knows how the other crew stands.
    if (isOwn ? battle.progress.battleTurns == 0 : battle.partner.status.totalMaxHp == 0) {
        return;
    }
    const TurnKeeper& turns = run.partner->turns();
    // Named after who has played, not after the phone: our own note and the partner's note about
    // us meet under one name, such as "wave 1 turn 3 of 2".
    const std::string name = "wave " + std::to_string(battle.progress.wave) + " turn " +
                             std::to_string(battle.progress.battleTurns) + " of " +
                             std::to_string(isOwn ? turns.me() : turns.partner());
    note(name, describe(battle, isOwn ? battle.field : battle.partner));
}

void SharedTurns::note(const std::string& name, const std::vector<std::string>& lines) {
    // emplace() leaves an entry that exists untouched. So the first version stays, a turn taken
    // once more is measured against it, and only the first mismatch becomes the fault.
    const auto [noted, isNew] = m_turns.emplace(name, lines);
    if (!isNew && m_fault.empty() && noted->second != lines) {
        m_fault = name + " comes back otherwise:" + differences(noted->second, lines);
    }
}

std::string SharedTurns::difference(const Turns& ours, const Turns& theirs) {
    for (const auto& [name, lines] : ours) {
        // A turn that only one side has noted is passed over, so the two records needn't be
        // equally long.
        const auto other = theirs.find(name);
        if (other != theirs.end() && other->second != lines) {
            return name + " isn't the same for both:" + differences(lines, other->second);
        }
    }
    return {};
}

}  // namespace Quest
