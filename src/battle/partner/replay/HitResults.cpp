/*
 * Applies one entry of the partner's log to the copy of his battle in battle.partner, so that the
 * replay shows what his hits have done. applyHits() sets territories, states and places first,
 * then shows the barriers, and then goes through the results, each of which is a kind, a place and
 * a value. Values from the entry are clamped or checked before they become turns or attributes.
 * Enemies who have lost their health are felled together at the end.
 */
#include "battle/partner/replay/HitResults.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/data/Contains.h"
#include "battle/data/StateKinds.h"
#include "battle/effects/StateEffects.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/HitKinds.h"
#include "battle/partner/LogEntry.h"
#include "battle/partner/replay/PartnerOnField.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Counters.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"

namespace Quest {
namespace {

constexpr int kMostTurns = 99;

int turnsFrom(int64_t value) {
    // Keeps the range from -1 to 99: 150 becomes 99, and -5 becomes -1.
    return static_cast<int>(std::clamp<int64_t>(value, -1, kMostTurns));
}

void showBlow(BattleRun& run, Actor& user, Actor& target, int64_t amount, NumberPlace place,
              bool hasAttribute) {
    run.events->send(CommitDamage{{.attacker = &user,
                                   .target = &target,
                                   .amount = amount,
                                   .kind = DamageKind::Skill,
                                   .place = place,
                                   .isSkill = true,
                                   .hasAttribute = hasAttribute}});
}

// A positive value is the enemy's new interval; otherwise it begins its old one again.
void setInterval(EnemyAI& ai, int64_t value) {
    // With 3 both interval and turns become 3. With 0 an interval of 5 stays and 5 turns are left
    // again. With 200 the interval is 200, but the turns stop at 99.
    if (value > 0) {
        ai.attackInterval = static_cast<int>(std::min<int64_t>(value, INT32_MAX));
    }
    ai.attackTurns = turnsFrom(ai.attackInterval);
}

Attribute attributeFrom(int64_t value) {
    // The range is checked before the cast, so a number outside it becomes None and not an invalid
    // enumerator.
    const bool isKnown = value >= static_cast<int64_t>(Attribute::Power) &&
                         value <= static_cast<int64_t>(Attribute::Intellect);
    return isKnown ? static_cast<Attribute>(value) : Attribute::None;
}

// What one hit has done to whoever stands at a place.
void apply(BattleRun& run, Actor& user, const LogEntry& entry, HitKind kind, int place,
           int64_t value) {
    BattleField& partner = run.battle->partner;
    // For these four kinds the place is one in the partner's party; for all others it is an
    // enemy's.
    const bool isOnAlly = kind == HitKind::PartyHurt || kind == HitKind::AllyHurt ||
                          kind == HitKind::PartyHurtPlainly || kind == HitKind::AllyBlown;
    Actor* const struck = partner.party(isOnAlly ? Team::Allies : Team::Enemies).at(place);
    // A result for an empty place is dropped whatever its kind, so the cases below may use the
    // actor without a check.
    if (!struck) {
        return;
    }
    switch (kind) {
    case HitKind::PartyHurt:
    case HitKind::PartyHurtPlainly:
    case HitKind::AllyHurt:
        // Damage to the party as a whole is shown in the middle, damage to one ally at the default
        // place.
        showBlow(run, user, *struck, value,
                 kind == HitKind::AllyHurt ? NumberPlace::Default : NumberPlace::Middle,
                 kind != HitKind::PartyHurtPlainly);
        if (entry.isGuts) {
            // Null stands for the party as a whole, which has no single actor to show it on.
            showPlight(run, kind == HitKind::AllyHurt ? struck : nullptr, CueKind::Endured);
        }
        break;
    case HitKind::EnemiesHurt:
    case HitKind::EnemyHurt:
        hurtCopy(*struck, value);
        showBlow(run, user, *struck, value, NumberPlace::Default, !entry.hasNoAttribute(place));
        break;
    // The copy loses all the health it still has; the value isn't used.
    case HitKind::EnemyFelled: hurtCopy(*struck, struck->parameter.health); break;
    case HitKind::EnemyHealed: healCopy(run, *struck, value); break;
    case HitKind::EnemyInterval: setInterval(struck->enemyAI, value); break;
    case HitKind::EnemyTurns: struck->enemyAI.attackTurns = turnsFrom(value); break;
    case HitKind::EnemyAttribute: struck->parameter.attribute = attributeFrom(value); break;
    case HitKind::EnemiesAttribute:
        // This sets the changed attribute of all enemies but the exceeding ones, whereas
        // EnemyAttribute above replaces the basic attribute of a single one.
        partner.enemies.each([&](Actor& enemy) {
            if (!isExceeding(partner, enemy)) {
                enemy.parameter.changedAttribute = attributeFrom(value);
            }
        });
        break;
    case HitKind::DamageLimit: countLimitedDamage(partner, value, entry.overLimitDamage); break;
    case HitKind::EnemyCharmed: struck->abnormalState.amoramTurns = turnsFrom(value); break;
    case HitKind::AllyBlown:
        // A number of turns that no state reaches stands for the rest of the battle.
        struck->abnormalState.blownTurns =
            static_cast<int>(std::clamp<int64_t>(value, -1, INT32_MAX));
        if (CharacterScElm* const character = run.elements->character(*struck)) {
            character->order(orders::Fall{.killer = &user, .kind = orders::FallKind::Blown});
        }
        break;
    default: break;
    }
}

// The enemies' states as they are now; those that the entry doesn't name have ended.
void applyStates(BattleField& partner, const LogEntry& entry) {
    for (const StateInfo& info : STATES) {
        if (info.side != StateSide::Enemies && info.side != StateSide::Enemy) {
            continue;
        }
        const auto state = entry.states.find(static_cast<int>(info.kind));
        // A state that the entry doesn't name is reset to an empty one, so nothing from an earlier
        // entry lingers.
        partner.status.state(info.kind) =
            state == entry.states.end() ? AbnormalState() : state->second;
        const auto turns = entry.iconTurns.find(static_cast<int>(info.kind));
        const Counter* const counter = counterOf(info.kind);
        // Not every state has a counter on the enemies, and without turns in the entry the old
        // count stays.
        if (!counter || turns == entry.iconTurns.end()) {
            continue;
        }
        for (const auto& [place, left] : turns->second) {
            // That an enemy is formidable only for the partner's party doesn't show here.
            const bool isOwnJudgement = *counter == Counter::Formidable && left == 1;
            // Places that are empty or hold a dead enemy are passed over.
            if (Actor* const enemy = partner.enemies.at(place); enemy && enemy->isAlive()) {
                setTurns(*enemy, *counter, isOwnJudgement ? 0 : turnsFrom(left));
            }
        }
    }
}

bool isAtFirstPlace(const Battle& battle, const Actor& ally) {
    const std::vector<CharacterRecord>& members = battle.deckOf(ally).members;
    const auto place = static_cast<size_t>(ally.originalSlotIndex);
    // Compares where the ally stands now with his place in the deck; false also when his slot lies
    // beyond the deck's members.
    return place < members.size() && members[place].column == ally.transform.column &&
           members[place].row == ally.transform.row;
}

// Older games tell only by the state that the captain has changed places with a member; ours have
// done so before.
void exchangeCaptain(Battle& battle, const LogEntry& entry) {
    const auto state = entry.states.find(static_cast<int>(StateKind::CaptainExchange));
    // The state must be in force and also be among the entry's own state ids; merely still running
    // isn't enough.
    if (state == entry.states.end() || !state->second.isInForce() ||
        !contains(entry.stateIds, StateKind::CaptainExchange)) {
        return;
    }
    const std::vector<int>& places = state->second.affectIndexesForMultiDisplay;
    Actor* const one = places.size() < 2 ? nullptr : battle.partner.allies.at(places[0]);
    Actor* const other = places.size() < 2 ? nullptr : battle.partner.allies.at(places[1]);
    // Both must still stand where the deck puts them. If the exchange has been made already, they
    // don't, and a second swap would undo it.
    if (!one || !other || !isAtFirstPlace(battle, *one) || !isAtFirstPlace(battle, *other)) {
        return;
    }
    for (const auto coordinate : {&CharacterPlace::x, &CharacterPlace::y, &CharacterPlace::currentX,
                                  &CharacterPlace::currentY}) {
        std::swap(one->transform.*coordinate, other->transform.*coordinate);
    }
    // Column and row have to change along with the coordinates, since isAtFirstPlace() goes by
    // them when the next entry comes.
    std::swap(one->transform.column, other->transform.column);
    std::swap(one->transform.row, other->transform.row);
}

}  // namespace

void applyHits(BattleRun& run, Actor& user, const LogEntry& entry) {
    BattleField& partner = run.battle->partner;
    // An empty list leaves the territories as they are; it doesn't clear them.
    if (!entry.territories.empty()) {
        partner.territories = entry.territories;
    }
    applyStates(partner, entry);
    exchangeCaptain(*run.battle, entry);
    for (const auto& [place, barrier] : entry.barriers) {
        if (Actor* const enemy = partner.enemies.at(place)) {
            showBarrier(run, *enemy, barrier);
        }
    }
    for (const auto& [kind, results] : entry.hitResults) {
        for (const auto& [place, value] : results) {
            apply(run, user, entry, static_cast<HitKind>(kind), place, value);
        }
    }
    // This waits until all results are in, so an enemy whom one result has brought to 0 can still
    // take the later ones of the same entry.
    fellCopies(run, &user);
}

}  // namespace Quest
