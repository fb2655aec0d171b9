/*
 * Compares the live battle with a stored picture of the enemies and sends the differences as
 * LogEntry records through one function, send. Strikes and rule outcomes come in through the tell
 * overloads, which either send at once or collect in members such as m_rush, m_enemyAttacks and
 * m_partyHurt. A finished skill, or a tick on which both teams have stopped, leads to tellRest,
 * which packs the remaining differences into one entry and takes a new picture. begin has to run
 * first, since it takes the first picture. An entry that tells a change of health must also move
 * Told::health, or the same change is told again later.
 */
#include "battle/partner/LogRecorder.h"

#include <algorithm>
#include <set>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/SavedActor.h"
#include "battle/data/Contains.h"
#include "battle/data/Packing.h"
#include "battle/data/StateKinds.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/elements/Depths.h"
#include "battle/partner/HitKinds.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Defence.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/States.h"
#include "battle/rules/Tiredness.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"

namespace Quest {
namespace {

// The order here is the order of Told::counters. The values are only compared for equality, to
// notice a change; the turns that get sent come from addStates. The binds of allies are watched
// apart from these, in m_binds.
constexpr Counter kCounters[]{Counter::DeadlyPoison, Counter::Guts,           Counter::Strike,
                              Counter::Charm,        Counter::CharmLock,      Counter::Formidable,
                              Counter::BountyHead,   Counter::EnemyParalysis, Counter::Barrier};

bool isOfEnemies(const StateInfo& info) {
    return info.side == StateSide::Enemies || info.side == StateSide::Enemy;
}

// Gives one flag per place, allies first and enemies after them: an enemy with original slot 2
// lands at Party::PLACES + 2. Empty places and dead actors stay 0.
std::vector<int> tiredOnes(const BattleField& field) {
    std::vector<int> tired(2 * Party::PLACES);
    for (const Team team : {Team::Allies, Team::Enemies}) {
        field.party(team).each([&](const Actor& actor) {
            const int place = actor.originalSlotIndex + (team == Team::Enemies ? Party::PLACES : 0);
            tired[static_cast<size_t>(place)] = !actor.isDead() && isTired(field, actor);
        });
    }
    return tired;
}

// All territories as one text, to notice when any of them has changed.
std::string groundOf(const BattleField& field) {
    std::string ground;
    for (const Territory& territory : field.territories) {
        ground += pack(territory);
    }
    return ground;
}

// Brings the kinds into order: first damage, then all else, and each only once.
void arrange(std::vector<int>& kinds) {
    // False sorts before true, so damage gets the lower rank, and within each group the enum value
    // decides. The range test relies on the enumerators from PartyHurt to EnemyHurt being
    // neighbours in HitKind.
    const auto rank = [](int kind) {
        const auto hit = static_cast<HitKind>(kind);
        const bool isDamage =
            (hit >= HitKind::PartyHurt && hit <= HitKind::EnemyHurt) || hit == HitKind::EnemyFelled;
        return std::pair{!isDamage, kind};
    };
    // unique drops only equal neighbours, so the sort has to come first.
    std::ranges::sort(kinds, {}, rank);
    const auto repeated = std::ranges::unique(kinds);
    kinds.erase(repeated.begin(), repeated.end());
}

// Uses the original slot, not the current one, as the maps and arrays by place do. Null gives -1,
// which entries carry where no single actor is meant.
int placeOf(const Actor* actor) {
    return actor ? actor->originalSlotIndex : -1;
}

// Whom nobody sees any more, since they are in a fortress.
std::vector<int> shelteredBy(const BattleField& field, const Actor& fortress) {
    // Stays empty unless the given actor is the one the field has as its fortress, so callers can
    // pass whoever has changed.
    std::vector<int> places;
    if (field.fortressActor() == &fortress) {
        field.allies.each([&](const Actor& ally) {
            if (&ally != &fortress) {
                places.push_back(placeOf(&ally));
            }
        });
    }
    return places;
}

// Packs the actor as it stands at the moment of the call. Without an act the entry counts as a
// change caused by a fortress.
LogEntry changeOf(const Actor& actor, int act = OF_FORTRESS) {
    using Kind = orders::ChangeKind;
    constexpr std::array kOthers{Kind::Replace, Kind::ReplaceBack, Kind::Swap};
    return {.kind = LogKind::ChangeSkill,
            .text = pack(SavedActor(actor)),
            .actor = placeOf(&actor),
            .act = act,
            .isMirrored = !isItself(actor),
            .isWaveChange = contains(kOthers, static_cast<Kind>(act))};
}

// Whether the state's icon belongs to the actor. States against blows name attackers, not bearers.
bool isSeenOn(const BattleField& field, const AbnormalState& state, const Actor& actor) {
    using K = StateKind;
    constexpr std::array kWards{K::DamageCut, K::Evasion, K::EnemyEvasion, K::EnemyDamageCut,
                                K::CountedDamageCut};
    if (state.abnormalState == K::CaptainExchange) {
        // The exchange is stored as a bare place, so it is matched against both the original and
        // the current slot.
        const int place = field.status.exchangeState;
        return actor.originalSlotIndex == place || actor.slotIndex == place;
    }
    return contains(kWards, state.abnormalState) || affects(field, state, actor);
}

// What captains make of the limit of damage; 0 where they don't raise it.
int64_t raisedLimit(const Battle& battle) {
    // With a state value of 1000 and a limit of 1500 this gives 1500; with both at 1000 it gives
    // 0, as nothing has been raised.
    const int64_t limit = damageLimit(battle);
    return limit > battle.field.status.state(StateKind::LimitedDamage).value ? limit : 0;
}

// Null stands for the whole party.
bool isOfParty(const Actor* actor) {
    return !actor || actor->team == Team::Allies;
}

}  // namespace

// The run is kept by reference and must outlive the recorder. Registering here is what makes hear
// run when a skill finishes.
LogRecorder::LogRecorder(BattleRun& run, Send send) : m_run(run), m_send(std::move(send)) {
    run.events->addListener<FinishSkill>(this);
}

// Drops strikes, blows and damage left from before, so that they aren't told as part of this turn.
// The ground is noted as well, so territories that already lie there don't count as a change.
void LogRecorder::begin() {
    see();
    m_rush = m_enemyAttacks = {};
    m_partyHurt.clear();
    m_blown.clear();
    m_barrierBlows.clear();
    m_hasPartyEndured = false;
    m_ground = groundOf(m_run.battle->field);
}

template <class Visit>
void LogRecorder::eachKnown(const Visit& visit) {
    // An enemy is visited only while the actor at its place is the very one that was remembered.
    // If another has taken the place, the old Told says nothing about it, and it is passed over
    // until meetNew has looked at it.
    for (size_t place = 0; place < m_enemies.size(); ++place) {
        Actor* const enemy = m_run.battle->field.enemies.at(static_cast<int>(place));
        if (enemy && m_enemies[place].get() == enemy) {
            visit(*enemy, m_told[place]);
        }
    }
}

void LogRecorder::see() {
    // Forgetting everybody makes meetNew take each enemy as new and look at it again. Without
    // this, known enemies would keep their old Told, and changes already sent would be found once
    // more.
    m_enemies.fill(nullptr);
    meetNew();
    m_states = statesOfEnemies();
    m_binds = bindsOfAllies();
}

// Leaves enemies already known untouched: their Told must stay old for differences to show. Only
// an actor that is new at its place gets a fresh look.
void LogRecorder::meetNew() {
    m_run.battle->field.enemies.each([this](Actor& enemy) {
        const auto place = static_cast<size_t>(enemy.originalSlotIndex);
        if (m_enemies[place].get() != &enemy) {
            m_enemies[place] = &enemy;
            m_told[place] = look(enemy);
        }
    });
}

LogRecorder::Told LogRecorder::look(const Actor& enemy) {
    // A dead enemy counts as 0 health whatever its parameter says, and health below 0 is raised to
    // 0, so an overkill of 30 doesn't look like a further change.
    Told told{enemy.isDead() ? 0 : std::max<int64_t>(0, enemy.parameter.health),
              enemy.enemyAI.attackTurns,
              enemy.enemyAI.attackInterval,
              enemy.parameter.attribute,
              enemy.parameter.changedAttribute,
              enemy.abnormalState.barrier.count,
              {}};
    for (const Counter counter : kCounters) {
        told.counters.push_back(turnsOf(enemy, counter));
    }
    return told;
}

std::vector<int> LogRecorder::statesOfEnemies() const {
    std::vector<int> turns;
    for (const StateInfo& info : STATES) {
        // States of the other sides are entered as 0 rather than left out, so each index keeps
        // standing for the same entry of STATES and two results can be compared directly.
        turns.push_back(isOfEnemies(info) ? m_run.battle->field.status.state(info.kind).left() : 0);
    }
    return turns;
}

LogRecorder::Binds LogRecorder::bindsOfAllies() const {
    Binds binds;
    m_run.battle->field.allies.each([&binds](const Actor& ally) {
        binds[HitKind::AllyBound][placeOf(&ally)] = turnsOf(ally, Counter::Bind);
        binds[HitKind::AllySkillBound][placeOf(&ally)] = turnsOf(ally, Counter::SkillBind);
    });
    return binds;
}

void LogRecorder::tick() {
    const Battle& battle = *m_run.battle;
    // New enemies needn't be told: the partner gets them with the whole turn.
    meetNew();
    // Comes before the check for standstill, so changed turns are told even while actors still
    // move.
    tellTurns();
    // While somebody moves or a skill is under way, changes may be half done. They are left to a
    // later tick or to hear, which tells them together with the skill's hits.
    if (!battle.allStopped(Team::Allies) || !battle.allStopped(Team::Enemies) ||
        m_run.waits->any({Wait::Skill, Wait::SkillHit})) {
        return;
    }
    // Strikes that were held back go out before the rest, so that the partner gets them in the
    // order they happened.
    sendAttacks();
    // Moves the baseline for binds along as they wear off. If a bind has gone from 3 turns to 2
    // and a skill sets it to 3 again, 3 > 2 shows it as new; against the old 3 it would be missed.
    m_binds = bindsOfAllies();
    bool isSame = m_states == statesOfEnemies();
    eachKnown([&isSame](const Actor& enemy, const Told& told) {
        // Of an enemy that no longer stands only the health counts, and it must have been told as
        // 0. Its other values may change without causing an entry.
        isSame &= enemy.isStanding() ? told == look(enemy) : told.health == 0;
    });
    if (isSame) {
        return;
    }
    // He only stands for the party: nothing is seen of him.
    const Actor* const captain = battle.field.captain();
    // An entry needs an actor, so a standing ally steps in where there is no captain. If there is
    // none either, nothing is sent and the difference remains for a later tick.
    const Actor* const teller = captain ? captain : battle.field.allies.find(&Actor::isStanding);
    if (teller) {
        tellRest(*teller, true);
    }
}

void LogRecorder::tellTurns() {
    LogEntry entry{.kind = LogKind::CurrentCount};
    eachKnown([&entry](const Actor& enemy, Told& told) {
        // exchange stores the new turns and hands back the old ones, so one step both finds the
        // change and marks it as told. All enemies that changed share one entry.
        if (std::exchange(told.turns, enemy.enemyAI.attackTurns) != enemy.enemyAI.attackTurns) {
            entry.currentCounts[placeOf(&enemy)] = told.turns;
        }
    });
    if (!entry.currentCounts.empty()) {
        send(std::move(entry));
    }
}

// Takes the collected blows out of m_barrierBlows, so a second call gives a record without them.
// Call it only for a record that goes into an entry.
BarrierRecord LogRecorder::recordOf(const Actor& enemy) {
    BarrierRecord record(enemy.abnormalState.barrier);
    record.blows = std::exchange(m_barrierBlows[placeOf(&enemy)], {});
    return record;
}

// One changed barrier is enough to send, but then the entry holds each living enemy that has
// barrier turns left. If one of two barriers changes, both are in it.
void LogRecorder::tellBarriers() {
    LogEntry entry{.kind = LogKind::CommitDamage};
    bool hasChanged = false;
    eachKnown([&](const Actor& enemy, Told& told) {
        const Barrier& barrier = enemy.abnormalState.barrier;
        const bool isNew = std::exchange(told.barrier, barrier.count) != barrier.count;
        hasChanged |= isNew;
        // An enemy that is left out counts as one without a barrier.
        if (isNew || (barrier.turns > 0 && enemy.isAlive())) {
            entry.barriers[placeOf(&enemy)] = recordOf(enemy);
        }
    });
    if (hasChanged) {
        send(std::move(entry));
    }
}

// Moves the partner's copy down and returns by how much. Told 1000 and now 700 gives 300 and
// leaves 700 told. If a blow of 900 then fells the enemy at 0 health, 700 is lost but 900 is
// returned, the number shown. Health above the told value gives no loss and is left for tellRest.
int64_t LogRecorder::loss(const Actor& enemy, int64_t shown) {
    Told& told = m_told[static_cast<size_t>(enemy.originalSlotIndex)];
    const int64_t lost = std::max<int64_t>(0, told.health - enemy.parameter.health);
    told.health -= lost;
    return enemy.isAlive() ? lost : std::max(lost, shown);
}

void LogRecorder::tell(const Actor& attacker, const Strike& strike) {
    if (attacker.team == Team::Enemies) {
        // Enemy attacks aren't sent one by one but gathered until sendAttacks. The lists run in
        // parallel: the same index in each belongs to one strike.
        m_enemyAttacks.kind = LogKind::EnemyAttack;
        m_enemyAttacks.attackers.push_back(placeOf(&attacker));
        m_enemyAttacks.targets.push_back(placeOf(strike.target));
        m_enemyAttacks.amounts.push_back(strike.damage);
        m_enemyAttacks.guts.push_back(hasEndured(strike.target));
        return;
    }
    const TeamStatus& status = m_run.battle->field.status;
    // A strike without a target is still told, with a damage of 0.
    const int64_t damage = strike.target ? loss(*strike.target, strike.damage) : 0;
    const int64_t limit = raisedLimit(*m_run.battle);
    const int timing = static_cast<int>(strike.timing);
    if (!strike.isRush) {
        send({.kind = LogKind::Tap,
              .actor = placeOf(&attacker),
              .targets = {placeOf(strike.target)},
              .timing = timing,
              .amount = damage,
              .isGuts = hasEndured(strike.target),
              .isLastTap = strike.isLastTap,
              .limitedDamageCount = status.limitedDamageCount,
              .overLimitDamage = limit,
              .breaksForm = attacker.lastTapBrokeBarrier,
              .isSpecialPerfect = attacker.status.chanceSlot == Slot::Wa,
              .isParalyzed = strike.isParalysed});
        // Follows the tap, so that the partner gets the blow before the barrier it has changed.
        tellBarriers();
        return;
    }
    // Each strike adds one element to every list below, also where the value is a fixed 0. Leaving
    // one out would shift the later strikes against each other.
    m_rush.kind = LogKind::Tap;
    m_rush.isRush = true;
    m_rush.actor = placeOf(&attacker);
    m_rush.targets.push_back(placeOf(strike.target));
    m_rush.amounts.push_back(damage);
    m_rush.guts.push_back(hasEndured(strike.target));
    m_rush.timings.push_back(timing);
    m_rush.lastTaps.push_back(strike.isLastTap);
    m_rush.breakingForm.push_back(0);
    m_rush.specialPerfects.push_back(0);
    m_rush.limitedDamageCounts.push_back(status.limitedDamageCount);
    m_rush.overLimitDamages.push_back(limit);
    // The last strike sends the whole rush and leaves an empty entry behind for the next. Barriers
    // wait until then too, so their record holds the blows of all its strikes.
    if (!strike.goesOn) {
        send(std::exchange(m_rush, {}));
        tellBarriers();
    }
}

void LogRecorder::tell(const Outcome& outcome) {
    bool hasHealed = false;
    for (const Outcome::Entry& change : outcome.entries) {
        if (const auto* const order = std::get_if<Order>(&change)) {
            tell(*order);
        } else if (const auto* const cure = std::get_if<Cure>(&change)) {
            // exchange returns false only the first time, so just the first cure of an outcome is
            // passed as the first.
            tell(*cure, !std::exchange(hasHealed, true));
        } else if (const auto* const cue = std::get_if<Cue>(&change)) {
            tell(*cue, outcome);
        }
    }
    // Has to follow the loop: a cue of the same outcome may set m_hasPartyEndured, which the
    // entries for damage to the party then read and clear.
    tellHarm(outcome);
}

void LogRecorder::tell(const Cue& cue, const Outcome& outcome) {
    const Actor* const actor = cue.actor.get();
    if (cue.kind == CueKind::Endured || cue.kind == CueKind::Repelled) {
        // Only the party's endurance is kept here. For an enemy hasEndured reads gutsUsed from the
        // actor itself.
        m_hasPartyEndured |= isOfParty(actor);
    } else if (actor && cue.amount > 0 &&
               (cue.kind == CueKind::BarrierWeakened || cue.kind == CueKind::BarrierBroken)) {
        // The blow is kept until the barrier is told. If no striker is found, the attacker is -1
        // and the attribute None.
        const engine::Ref<Actor> striker = strikerOf(outcome, actor);
        m_barrierBlows[placeOf(actor)].push_back(
            {.damage = cue.amount,
             .attacker = placeOf(striker.get()),
             .attribute = striker ? striker->attributeInForce() : Attribute::None});
    }
}

// Asking about the party, by an ally or by null, also clears the flag, so of several strikes only
// the first is marked. Don't call it for the party unless the answer goes into an entry. Asking
// about an enemy changes nothing.
bool LogRecorder::hasEndured(const Actor* struck) {
    return isOfParty(struck) ? std::exchange(m_hasPartyEndured, false)
                             : struck->abnormalState.gutsUsed;
}

void LogRecorder::tell(const Order& order) {
    const Actor& actor = *order.actor;
    if (actor.team != Team::Allies) {
        return;
    }
    if (const auto* const change = std::get_if<orders::Change>(&order.order)) {
        const BattleField& field = m_run.battle->field;
        // A change of the fortress takes several entries: one for the actor itself, naming the
        // sheltered places as attackers, then one for each sheltered ally with its own look. For
        // others the list is empty and one entry is enough.
        const std::vector<int> sheltered = shelteredBy(field, actor);
        LogEntry entry = changeOf(actor, static_cast<int>(change->kind));
        entry.attackers = sheltered;
        // The old look fades while the new one comes.
        entry.isTurnContinued = true;
        send(std::move(entry));
        for (const int place : sheltered) {
            send(changeOf(*field.allies.at(place)));
        }
    } else if (std::holds_alternative<orders::LeaveFortress>(order.order)) {
        send(changeOf(actor));
    } else if (std::holds_alternative<orders::ComeBack>(order.order)) {
        send({.kind = LogKind::ClearBlown, .attackers = {placeOf(&actor)}});
    } else if (const auto* const fall = std::get_if<orders::Fall>(&order.order);
               fall && fall->kind == orders::FallKind::Blown) {
        // Not sent here but kept by place until tellRest puts it among the hit results.
        m_blown[placeOf(&actor)] = actor.abnormalState.blownTurns;
    }
}

// Healing by a skill is told with its hits; of meals he sees nothing.
void LogRecorder::tell(const Cure& cure, bool isFirst) {
    // What a skill heals on an enemy stays a difference between Told and the field, and addResults
    // later tells it as EnemyHealed.
    if (cure.amount <= 0 || cure.carrier || m_run.waits->any({Wait::Skill})) {
        return;
    }
    LogEntry entry{.kind = LogKind::HealingWithEffect,
                   .text = "effect_cure.ssd",
                   .actor = -1,
                   .amount = cure.amount,
                   .team = Team::Allies,
                   .effectDepth = static_cast<int>(FieldDepth::Cure),
                   .effectX = 80,
                   .effectY = 300};
    if (!isOfParty(cure.target.get())) {
        Told& told = m_told[static_cast<size_t>(cure.target->originalSlotIndex)];
        // As much as brings the partner's copy to where ours is.
        entry.amount = std::max<int64_t>(0, cure.target->parameter.health - told.health);
        told.health += entry.amount;
        entry.text = isFirst ? "effect_cure_enemy.ssd" : "";
        entry.targets = {placeOf(cure.target.get())};
        entry.team = Team::Enemies;
        entry.effectX = 160;
        entry.effectY = 240;
    }
    send(std::move(entry));
}

// Damage that no attack and no skill has done.
void LogRecorder::tellHarm(const Outcome& outcome) {
    // Does two jobs in one pass: blows of skills are only noted for tellRest, while damage over
    // time, from the map or after an attack is sent from here.
    const Battle& battle = *m_run.battle;
    LogEntry entry{.kind = LogKind::AllDamagedWithEffect,
                   .limitedDamageCount = battle.field.status.limitedDamageCount,
                   .overLimitDamage = raisedLimit(battle),
                   .team = Team::Enemies,
                   .source = Team::Allies,
                   .effectDepth = static_cast<int>(FieldDepth::Hit)};
    for (const Outcome::Entry& change : outcome.entries) {
        const auto* const blow = std::get_if<Blow>(&change);
        if (blow && (blow->kind == DamageKind::Skill || blow->kind == DamageKind::PiercingSkill) &&
            blow->target) {
            if (blow->target->team == Team::Allies) {
                // Adds up, as a skill may hit the same ally more than once: 120 and 80 are told as
                // 200.
                m_partyHurt[placeOf(blow->target)] += blow->amount;
            } else {
                m_withoutAttribute[placeOf(blow->target)] = !blow->hasAttribute;
            }
        }
        if (!blow || !blow->target || blow->amount <= 0 ||
            (blow->kind != DamageKind::OverTime && blow->kind != DamageKind::Map &&
             blow->kind != DamageKind::AfterAttack)) {
            continue;
        }
        const int place = placeOf(blow->target);
        if (blow->target->team == Team::Allies) {
            // A blow against the whole party names none of its members.
            const int struck = blow->place == NumberPlace::Default ? place : -1;
            // Each blow against the party gets an entry of its own, while those against enemies
            // are gathered into the one sent after the loop.
            send({.kind = LogKind::DamagedWithEffect,
                  .actor = struck,
                  .amount = blow->amount,
                  .isGuts = hasEndured(blow->target.get()),
                  .withoutAttribute = {{struck, !blow->hasAttribute}},
                  .team = Team::Allies,
                  .source = Team::Enemies,
                  .effectDepth = entry.effectDepth});
        } else {
            entry.targets.push_back(place);
            // The loss is measured from live health. If that already includes two blows of 100 and
            // 200 on an enemy that survives, the first is told as 300 and the second as 0, so the
            // sum is right. Of the attributes, emplace keeps the one from the enemy's first blow.
            entry.amounts.push_back(loss(*blow->target, blow->amount));
            entry.isGuts |= hasEndured(blow->target.get());
            entry.withoutAttribute.emplace(place, !blow->hasAttribute);
        }
    }
    if (!entry.targets.empty()) {
        send(std::move(entry));
    }
}

void LogRecorder::tell(LogEntry entry) {
    // Doesn't touch the stored picture. If the entry tells a change to an enemy, the next
    // comparison still finds that change.
    send(std::move(entry));
}

void LogRecorder::hear(const FinishSkill& event) {
    // Skills of the partner's own actors aren't told as hits here. Differences they leave on known
    // enemies are found by tick.
    if (event.user && !event.user->isPartners) {
        tellRest(*event.user, false);
    }
}

void LogRecorder::endEnemyTurn() {
    // The gathered attacks have to go out before the entry that lets the states' turns elapse.
    sendAttacks();
    send({.kind = LogKind::StateTurnsElapse});
}

// With hits skipped, hitKinds stays empty. Damage then falls under the kinds for the whole side,
// EnemiesHurt and PartyHurt, and no binds are told.
void LogRecorder::tellRest(const Actor& user, bool areHitsSkipped) {
    LogEntry entry{.kind = LogKind::HitEffect, .actor = placeOf(&user), .team = user.team};
    entry.areHitsSkipped = areHitsSkipped;
    entry.isGuts = hasEndured(nullptr);
    entry.overLimitDamage = raisedLimit(*m_run.battle);
    if (!areHitsSkipped) {
        const ActionMemory& memory = m_run.battle->memory;
        for (const SkillEffect& effect : memory.latestSkill.actedEffects) {
            if (const HitKind kind = hitKindOf(user, effect); kind != HitKind::None) {
                entry.hitKinds.push_back(static_cast<int>(kind));
            }
        }
        arrange(entry.hitKinds);
        // The set drops states begun more than once and puts the rest in order.
        const std::set<StateKind> begun(memory.latestSkill.begunStates.begin(),
                                        memory.latestSkill.begunStates.end());
        std::ranges::transform(begun, std::back_inserter(entry.stateIds),
                               [](StateKind kind) { return static_cast<int>(kind); });
    }
    addResults(entry);
    if (!m_partyHurt.empty()) {
        const bool isSingle = contains(entry.hitKinds, HitKind::AllyHurt);
        entry.hitResults[static_cast<int>(isSingle ? HitKind::AllyHurt : HitKind::PartyHurt)] =
            std::exchange(m_partyHurt, {});
    }
    entry.withoutAttribute = std::exchange(m_withoutAttribute, {});
    for (const auto& [kind, turns] : bindsOfAllies()) {
        for (const auto& [place, left] : turns) {
            // Only a bind that the skill can cause and that has grown since the last baseline is
            // told. An ally missing from m_binds starts at 0 there, so any turns it has count as
            // new.
            if (contains(entry.hitKinds, kind) && left > m_binds[kind][place]) {
                entry.hitResults[static_cast<int>(kind)][place] = left;
            }
        }
    }
    if (!m_blown.empty()) {
        entry.hitResults[static_cast<int>(HitKind::AllyBlown)] = std::exchange(m_blown, {});
    }
    addStates(entry);
    // Must follow addResults, addStates and the check of binds, which all compare with the old
    // picture; taken earlier, it would wipe out the differences before they were told.
    see();
    send(std::move(entry));
}

void LogRecorder::addResults(LogEntry& entry) {
    const auto add = [&entry](HitKind kind, const Actor& enemy, int64_t value) {
        entry.hitResults[static_cast<int>(kind)][placeOf(&enemy)] = value;
    };
    // The same loss can be told as a hit on one enemy or on all. The skill's hit kinds decide, and
    // without EnemyHurt among them it counts as a hit on all.
    const HitKind hurt =
        contains(entry.hitKinds, HitKind::EnemyHurt) ? HitKind::EnemyHurt : HitKind::EnemiesHurt;
    // Enemies who were felled outright show no number.
    const bool fells = contains(entry.hitKinds, HitKind::EnemyFelled);
    eachKnown([&](const Actor& enemy, const Told& told) {
        const Told now = look(enemy);
        if (now.health < told.health) {
            add(fells && now.health <= 0 ? HitKind::EnemyFelled : hurt, enemy,
                told.health - now.health);
        } else if (now.health > told.health) {
            add(HitKind::EnemyHealed, enemy, now.health - told.health);
        }
        // A new interval sends the turns along even if they are the same; otherwise the turns go
        // only when they differ.
        if (now.interval != told.interval) {
            add(HitKind::EnemyInterval, enemy, now.interval);
            add(HitKind::EnemyTurns, enemy, now.turns);
        } else if (now.turns != told.turns) {
            add(HitKind::EnemyTurns, enemy, now.turns);
        }
        if (now.attribute != told.attribute) {
            add(HitKind::EnemyAttribute, enemy, static_cast<int64_t>(now.attribute));
        }
        if (now.changedAttribute != told.changedAttribute) {
            add(HitKind::EnemiesAttribute, enemy, static_cast<int64_t>(now.changedAttribute));
        }
        // The limit belongs to the whole field, yet it is entered under each known enemy's place,
        // with the same count.
        if (m_run.battle->field.status.isInForce(StateKind::LimitedDamage)) {
            add(HitKind::DamageLimit, enemy, m_run.battle->field.status.limitedDamageCount);
        }
        // Entered whether or not the barrier has changed, which also uses up the blows collected
        // for this enemy.
        entry.barriers[placeOf(&enemy)] = recordOf(enemy);
    });
}

void LogRecorder::addStates(LogEntry& entry) {
    const BattleField& field = m_run.battle->field;
    const std::string ground = groundOf(field);
    // exchange stores the new text and returns the old one. On a difference the whole list goes
    // into the entry, not just the territory that changed.
    if (std::exchange(m_ground, ground) != ground) {
        entry.territories = field.territories;
    }
    for (const StateInfo& info : STATES) {
        const AbnormalState& state = field.status.state(info.kind);
        const int id = static_cast<int>(info.kind);
        if (id > 0 && state.isInForce()) {
            // The entry gets its own copy of the state, so its list of places can be rebuilt for
            // the partner without touching the field's.
            AbnormalState& told = entry.states[id] = state;
            told.affectIndexesForMultiDisplay.clear();
            field.party(isOfEnemies(info) ? Team::Enemies : Team::Allies)
                .each([&](const Actor& actor) {
                    if (isSeenOn(field, state, actor)) {
                        told.affectIndexesForMultiDisplay.push_back(actor.originalSlotIndex);
                    }
                });
        }
        // Runs for states that aren't in force too, since a counter is kept by each enemy and not
        // by the field.
        if (const Counter* const counter = counterOf(info.kind)) {
            field.enemies.each([&](const Actor& enemy) {
                entry.iconTurns[id][enemy.originalSlotIndex] = turnsOf(enemy, *counter);
            });
        }
    }
}

void LogRecorder::sendAttacks() {
    // A rush ends early when it has left nobody to strike, so it may still wait here.
    for (LogEntry* const attacks : {&m_rush, &m_enemyAttacks}) {
        if (attacks->kind != LogKind::None) {
            // exchange leaves an entry of kind None behind, which marks it as empty, so calling
            // this again sends nothing twice.
            send(std::exchange(*attacks, {}));
        }
    }
}

// The one way out to m_send, so the list of tired actors is added here for every entry and shows
// the field at the moment of sending. The receiver must be set, as calling an empty std::function
// throws.
void LogRecorder::send(LogEntry entry) const {
    if (!isSwitchedOff(LogKind::TiredList)) {
        entry.tired = tiredOnes(m_run.battle->field);
    }
    m_send(std::move(entry));
}

}  // namespace Quest
