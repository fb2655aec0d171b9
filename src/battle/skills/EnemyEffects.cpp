/*
 * Handlers for effects that poison, shield, blow allies away, call helpers, rewind gauges or wait
 * for the next turn. They read their numbers from run.arguments, change the actors or the shared
 * status, and leave cues and orders in run.outcome. Many first answer a run with isAsked set,
 * before they draw a random number or change anything. Places come as one flat list that placesOf
 * pairs up, both for allies who are blown away and for helpers; slotFor and join then seat a
 * helper.
 */
#include <algorithm>
#include <array>

#include "battle/actors/FillActor.h"
#include "battle/data/Contains.h"
#include "battle/data/EffectTypes.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Defence.h"
#include "battle/rules/Health.h"
#include "battle/rules/Kills.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/rules/Strength.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Reach.h"
#include "battle/skills/SkillEngine.h"
#include "battle/skills/StateLists.h"
#include "battle/special/Readiness.h"
#include "battle/taps/Targets.h"
#include "engine/Geometry.h"
#include "framework/core/Log.h"

namespace Quest {
namespace {

// Of an ally who is gone for the rest of the battle.
constexpr int kForGood = 999;

using Place = std::pair<int, int>;  // column and row

// The list 1, 1, 2, 1 gives column 1 row 1 and column 2 row 1. The test with i + 1 drops an odd
// number at the end and yields nothing for an empty list.
std::vector<Place> placesOf(const EffectRun& run) {
    const std::vector<int> numbers = run.arguments.integers("positions");
    std::vector<Place> places;
    for (size_t i = 0; i + 1 < numbers.size(); i += 2) {
        places.emplace_back(numbers[i], numbers[i + 1]);
    }
    return places;
}

// Swaps from the end with a drawn entry among those left, so all orders are equally likely. Three
// entries take two draws, below 3 and below 2; one entry or none takes no draw.
template <class Entry>
void shuffle(EffectRun& run, std::vector<Entry>& entries) {
    for (size_t left = entries.size(); left > 1; --left) {
        std::swap(entries[left - 1], entries[run.battle.random.below(static_cast<int>(left))]);
    }
}

Actor* standingAt(Party& party, const Place& place) {
    return party.find([&place](const Actor& actor) {
        return actor.isStanding() && actor.transform.column == place.first &&
               actor.transform.row == place.second;
    });
}

// The function passed in must tell whether the gauge held anything before the amount was taken
// away, and must change nothing for an amount of 0: that is how a question is put to it. Allies
// for whom it says no get no cue.
template <class Rewind>
bool rewindAllies(EffectRun& run, const Rewind& rewind) {
    const int amount = static_cast<int>(run.arguments.number("value"));
    bool hasRewound = false;
    for (Actor* const ally :
         reached(run, {.side = Team::Allies, .isByCriteria = true, .sparesAvoiding = true})) {
        if (run.isAsked) {
            hasRewound |= rewind(*ally, 0);
        } else if (rewind(*ally, amount)) {
            run.outcome.entries.push_back(Cue{CueKind::GaugeRewound, ally});
            hasRewound = true;
        }
    }
    return hasRewound;
}

constexpr engine::Point kFromTheSide{200, 20};
constexpr int kColumns = 2;
// Where helpers stand, by row and column.
constexpr engine::Point kHelpPlaces[] = {{162, 351}, {215, 371}, {218, 322},
                                         {267, 362}, {273, 281}, {297, 331}};

// Where all are taken, he makes room who calls for help as he falls.
int slotFor(const EffectRun& run, const Place& place) {
    // A negative number means that no slot is free. The caller's own slot is then used, but just
    // if he is dead and still in the party; with a living caller the number stays negative, and
    // join refuses.
    const Party& enemies = run.field.enemies;
    const int free = enemies.placeFor(place.first, place.second);
    const bool makesRoom = !run.user.isAlive() && enemies.holds(run.user);
    return free < 0 && makesRoom ? run.user.originalSlotIndex : free;
}

// A helper of the quest takes a free place. He doesn't act in the turn in which he comes.
bool join(EffectRun& run, uint64_t id, const Place& place) {
    const auto& helpers = run.battle.quest.enemyHelpers.characters;
    const auto record = std::ranges::find(helpers, id, &CharacterRecord::userCharacterId);
    // Counts row by row: column 2 in row 3 gives 2 * 2 + 2 - 1 = 5, the last entry of kHelpPlaces.
    const int spot = (place.second - 1) * kColumns + place.first - 1;
    const int slot = slotFor(run, place);
    // All refusals come before anything is changed. The column is tested by itself because a wrong
    // one can still give a valid spot: column 3 in row 1 gives 2, the spot of column 1 in row 2.
    if (record == helpers.end() || place.first < 1 || place.first > kColumns || spot < 0 ||
        spot >= static_cast<int>(std::size(kHelpPlaces)) || slot < 0) {
        return false;
    }
    const engine::Ref<Actor> enemy = makeActor(*record, Team::Enemies);
    enemy->slotIndex = enemy->originalSlotIndex = slot;
    enemy->transform.column = place.first;
    enemy->transform.row = place.second;
    const engine::Point home = kHelpPlaces[spot];
    const bool runs = run.arguments.text("in_type") == "run";
    // A runner whose home is (162, 351) starts at (362, 371), and the ComeBack order below brings
    // him in. The others start at home.
    const engine::Point start = runs ? home + kFromTheSide : home;
    enemy->transform.x = home.x;
    enemy->transform.y = home.y;
    enemy->transform.currentX = start.x;
    enemy->transform.currentY = start.y;
    enemy->status.actedThisTurn = enemy->status.wasCalled = true;
    enemy->enemyAI.actState = EnemyAI::HAS_ACTED;
    if (!runs && enemy->enemyAI.attackTurns == 0) {
        // As after an attack.
        enemy->enemyAI.attackTurns = enemy->enemyAI.attackInterval;
    }
    run.battle.memory.hasHelpCome = true;
    // A change of attribute that began before he came has passed him by, so it is applied to him
    // here.
    const AbnormalState& change = run.status.state(StateKind::EnemyAttributeChange);
    if (change.isInForce() && affects(run.field, change, *enemy)) {
        enemy->parameter.changedAttribute = static_cast<Attribute>(change.altTrademark);
    }
    if (Actor* const fallen = run.field.enemies.at(slot)) {
        // Saves hold only who stands at a place, so the fallen one leaves his spoils now.
        takeSpoils(run.battle, *fallen, run.outcome);
    }
    // From here the slot is his and the fallen one is gone from it. The initial skill comes after
    // this, when he already has his place among the enemies.
    run.field.enemies.set(slot, enemy);
    run.outcome.entries.push_back(Cue{CueKind::HelpCame, enemy});
    if (runs) {
        run.outcome.entries.push_back(Order{enemy, orders::ComeBack{}});
    }
    SkillEngine(run.battle).useInitialSkill(*enemy, run.outcome);
    return true;
}

}  // namespace

bool poisonDeadly(EffectRun& run) {
    Actor* const enemy = run.user.target.get();
    if (!enemy || !canSetState(run.battle, run.user, run.effect, *enemy)) {
        return false;
    }
    CharacterAbnormalState& own = enemy->abnormalState;
    own.deadlyPoisonTurns = run.turns();
    // A value is taken as it is and goes before the coefficient; otherwise an attack of 2000 with
    // a coefficient of 1.5 gives 3000.
    own.deadlyPoisonDamage = run.arguments.has("value")
                                 ? run.arguments.integer("value")
                                 : scaled(attackWithoutStates(run.battle, run.user),
                                          run.arguments.number("coefficient"));
    beginState(run.battle, StateKind::DeadlyPoison, run.outcome, enemy);
    return true;
}

// Only poisoned enemies are hurt by it; a poison of the same skill stays.
bool curePoisonWithDamage(EffectRun& run) {
    const std::vector<StateKind> meant =
        run.arguments.has("abnormal_types")
            ? withAlike(run.arguments.integers("abnormal_types"))
            : std::vector{StateKind::EnemyPoison, StateKind::MaxHpPoison,
                          StateKind::EnemyDamageUpPoison, StateKind::DeadlyPoison};
    const ActionMemory& memory = run.battle.memory;
    // Outside a skill all kinds count as old. Within one, what that skill has itself begun is left
    // out, so it can cure an old poison and lay a new one.
    const auto isOld = [&memory](StateKind kind) {
        return !memory.isInSkill() || !contains(memory.latestSkill.begunStates, kind);
    };
    std::vector<StateKind> poisons;
    std::ranges::copy_if(meant, std::back_inserter(poisons),
                         [&](StateKind kind) { return run.status.isInForce(kind) && isOld(kind); });
    // Each enemy has his own: that of the same skill lies on whom it was aimed at.
    const Actor* const poisoned = isOld(StateKind::DeadlyPoison) ? nullptr : run.user.target.get();
    // If this skill has laid a deadly poison on its target, that enemy is passed over, while
    // others poisoned earlier still count. Otherwise the pointer is null and spares nobody.
    const auto suffers = [poisoned](const Actor& enemy) {
        return &enemy != poisoned && enemy.abnormalState.deadlyPoisonTurns > 0;
    };
    const bool isDeadly = contains(meant, StateKind::DeadlyPoison) &&
                          run.field.enemies.find([&suffers](const Actor& enemy) {
                              return enemy.isStanding() && suffers(enemy);
                          });
    if ((poisons.empty() && !isDeadly) || run.isAsked) {
        return !poisons.empty() || isDeadly;
    }
    for (const StateKind kind : poisons) {
        endState(run.battle, kind, run.outcome);
    }
    if (isDeadly) {
        run.field.enemies.each([&](Actor& enemy) {
            if (suffers(enemy)) {
                free(run.battle, enemy, Counter::DeadlyPoison, run.outcome);
            }
        });
    }
    run.field.enemies.each([&run](Actor& enemy) {
        if (!enemy.isOnField()) {
            return;
        }
        const int64_t health = enemy.parameter.health;
        // A share of the present health, not of the maximum: 1000 with a coefficient of 0.3 gives
        // 300 before the cut. At least 1 is dealt, even where the cut leaves nothing.
        const int64_t damage =
            shareAfterCut(run.battle, scaled(health, run.arguments.number("coefficient")), health);
        hurt(run.battle,
             {.attacker = &run.user,
              .target = &enemy,
              .amount = std::max<int64_t>(1, damage),
              .kind = DamageKind::OverTime,
              .isSkill = true},
             run.outcome);
    });
    return true;
}

bool raiseBarrier(EffectRun& run) {
    if (run.isAsked) {
        return run.user.abnormalState.barrier.turns < 1;
    }
    // Replaces the whole barrier, so nothing of an earlier one remains. count and startCount begin
    // equal. A barrier_type outside 0 to 3 is brought to the nearer end, so that 7 becomes 3.
    run.user.abnormalState.barrier = {
        .turns = run.turns(),
        .count = run.arguments.integer("count"),
        .startCount = run.arguments.integer("count"),
        .kind = static_cast<Barrier::Kind>(
            std::clamp<int64_t>(run.arguments.integer("barrier_type"), 0, 3)),
        .tapTiming = static_cast<int>(run.arguments.integer("tap_timing")),
        .slots = run.arguments.integers("slots"),
    };
    noteEnemysState(run.battle, StateKind::ComboBarrier);
    run.outcome.entries.push_back(StateChange{StateKind::ComboBarrier, &run.user, true});
    return true;
}

bool strikeBack(EffectRun& run) {
    if (run.isAsked) {
        return run.user.abnormalState.counterTurns == 0;
    }
    // It is there or not: no turn counts it down.
    run.user.abnormalState.counterTurns = 1;
    run.user.abnormalState.counterDamage = 0;
    beginState(run.battle, StateKind::Counter, run.outcome, &run.user);
    return true;
}

bool changeAttribute(EffectRun& run) {
    std::vector<int> attributes = run.arguments.integers("to_trademarks");
    // With 1, 3 and 5 and an own attribute of 3 the draw is between 1 and 5. A single entry stays
    // even if it is his own.
    if (attributes.size() > 1) {
        // His own attribute: the party may have changed it for a while.
        std::erase(attributes, static_cast<int>(run.user.ownAttribute()));
    }
    std::erase_if(attributes, [](int each) { return each < 1 || each > 5; });
    // The list may be empty by now, and there must be no draw among none. He then keeps his
    // attribute, and the effect still counts as done.
    if (!attributes.empty()) {
        run.user.parameter.attribute = static_cast<Attribute>(
            attributes[run.battle.random.below(static_cast<int>(attributes.size()))]);
        run.user.parameter.staminaTrademarks.clear();
    }
    return true;
}

bool taunt(EffectRun& run) {
    if (!giveState(run)) {
        return false;
    }
    // The party may have shaken it off at once.
    if (run.status.isInForce(StateKind::Taunt)) {
        run.status.lockSelectTarget = cellOf(run.user);
        moveCursor(run.battle, &run.user);
    }
    return true;
}

bool blowAway(EffectRun& run) {
    const bool isTimed =
        run.type() == EffectType::TimedBlow || run.type() == EffectType::RandomTimedBlow;
    const bool isByChance =
        run.type() == EffectType::RandomBlow || run.type() == EffectType::RandomTimedBlow;
    if (run.field.isCombined() || run.status.fortressActive) {
        return false;
    }
    std::vector<Actor*> allies;
    for (const Place& place : placesOf(run)) {
        Actor* const ally = standingAt(run.field.allies, place);
        // A question also counts allies who avoid states, while the deed leaves them out.
        if (ally && run.means(*ally) && !ally->isBlownAway() &&
            (run.isAsked || !ally->avoidsStates())) {
            allies.push_back(ally);
        }
    }
    if (allies.empty() || run.isAsked) {
        return !allies.empty();
    }
    if (isByChance) {
        shuffle(run, allies);
        // The clamp keeps a negative count from turning into a huge size_t, and the min below
        // keeps resize from adding null pointers. After the shuffle the first ones are a fair
        // choice: of four allies with a count of 2, the first two go.
        const auto count = static_cast<size_t>(
            std::clamp<int64_t>(run.arguments.integer("random_count"), 0, Party::PLACES));
        allies.resize(std::min(allies.size(), count));
    }
    const int turns = isTimed ? run.turns() : kForGood;
    hinderAll(run.battle, allies, Counter::Blow, turns, false, run.outcome);
    for (Actor* const ally : allies) {
        // hinderAll may have left him where he is, so what follows holds just for those really
        // blown away.
        if (!ally->isBlownAway()) {
            continue;
        }
        // What held him here is gone.
        for (const Counter counter : {Counter::Bind, Counter::LeaderSkillBind,
                                      Counter::MemberSkillBind, Counter::Silence}) {
            free(run.battle, *ally, counter, run.outcome);
        }
        CharacterAbnormalState& own = ally->abnormalState;
        own.blownTurns = isTimed ? own.blownTurns : kForGood;
        own.fainted = false;
        own.faintFactor = 1;
        run.outcome.entries.push_back(
            Order{ally, orders::Fall{.killer = &run.user, .kind = orders::FallKind::Blown}});
    }
    // Done after the loop, so that neither bonuses nor cooperation are worked out for a party half
    // blown away.
    refreshBonuses(run.battle, run.outcome);
    replanCooperation(run.battle);
    return true;
}

// Enemies come to free places. Who is called by chance comes only while he isn't there yet.
bool callHelp(EffectRun& run) {
    if (run.isAsked) {
        return std::ranges::any_of(placesOf(run), [&run](const Place& place) {
            return !standingAt(run.field.enemies, place);
        });
    }
    std::vector<uint64_t> ids = run.arguments.ids("help_id");
    const bool isByChance = run.type() == EffectType::CallRandomHelp;
    if (isByChance) {
        shuffle(run, ids);
        std::erase_if(ids, [&run](uint64_t id) {
            return run.field.enemies.find([id](const Actor& enemy) {
                return enemy.isStanding() && enemy.parameter.userCharacterId == id;
            });
        });
    }
    bool hasCome = false;
    size_t next = 0;
    for (const Place& place : placesOf(run)) {
        if (next >= ids.size()) {
            break;
        }
        const bool isFree = !standingAt(run.field.enemies, place);
        if (!isFree && isByChance) {
            continue;
        }
        // Without chance the ids belong to the places in order: with 11 and 12 and the first place
        // taken, 11 is spent there and 12 comes to the second. By chance a taken place was skipped
        // above without spending an id, so the first of the shuffled list goes to the second
        // place.
        const uint64_t id = ids[next++];
        hasCome |= isFree && join(run, id, place);
    }
    return hasCome;
}

bool exceedAll(EffectRun& run) {
    std::vector<Actor*> enemies = reached(run, {.side = Team::Enemies, .isByCriteria = true});
    std::erase_if(enemies, [](const Actor* enemy) {
        return enemy->exceedSkill().exceedSkillStatus == ExceedStatus::Active;
    });
    if (enemies.empty() || run.isAsked) {
        return !enemies.empty();
    }
    for (Actor* const enemy : enemies) {
        enemy->exceedSkill().exceedSkillStatus = ExceedStatus::Active;
    }
    // These attributes count for all enemies: one may take another's attribute later.
    run.field.enemies.each([&run](Actor& enemy) {
        // Added to what is there, not put in its place, and given also to enemies who were active
        // before or fail the criteria.
        for (const int attribute : run.arguments.integers("trademarks")) {
            enemy.enemyAI.effectiveExceedAttributes.push_back(static_cast<Attribute>(attribute));
        }
    });
    return true;
}

bool rewindSuperChange(EffectRun& run) {
    return rewindAllies(run, [](Actor& ally, int amount) {
        int& gauge = ally.superChangeSkill.superChangeGauge;
        // Read before the gauge is lowered: 3 less 5 gives 0 and true, while a gauge of 0 gives
        // false. An amount of 0 leaves 3 as it was.
        const bool hasAny = ally.hasSuperChangeSkill && gauge > 0;
        gauge = std::max(gauge - amount, 0);
        return hasAny;
    });
}

bool rewindVersus(EffectRun& run) {
    return rewindAllies(run, [](Actor& ally, int amount) {
        VersusSkill& skill = ally.versusSkill;
        const bool hasAny = ally.hasVersusSkill && !skill.isCooling() && skill.gauge > 0;
        if (hasAny && amount > 0) {
            skill.rewind(static_cast<float>(amount));
        }
        return hasAny;
    });
}

bool resistTypes(EffectRun& run) {
    bool isNew = false;
    const auto addEach = [&](const char* key, StateKind first, StateKind last) {
        for (const int number : run.arguments.integers(key)) {
            // Numbers count from 1, so 1 gives first itself and 2 the kind after it; this needs
            // the kinds from first to last to lie in one run. Those past last are skipped, lest
            // they land among other kinds.
            const int64_t kind = static_cast<int64_t>(first) - 1 + number;
            if (number >= 1 && kind <= static_cast<int64_t>(last)) {
                isNew |=
                    addResistance(run.battle, run.user, run.effect, static_cast<StateKind>(kind),
                                  run.arguments.integer("value"), run.outcome);
            }
        }
    };
    addEach("target_character_types", StateKind::TypeResistanceFight,
            StateKind::TypeResistanceStrong);
    addEach("target_trademarks", StateKind::AttributeResistancePower,
            StateKind::AttributeResistanceIntellect);
    return isNew;
}

// An effect that waits for the next turn, if the taps are timed as it asks.
bool storeForNextTurn(EffectRun& run) {
    using E = EffectType;
    constexpr std::array kUnsupported{E::NextTurn,         E::Barrage,         E::FixedBarrage,
                                      E::RandomBarrage,    E::ExchangeCaptain, E::Transform,
                                      E::TransformWithEnd, E::ChangeCharacter, E::ChooseTransform,
                                      E::Fortress};
    const E next = typePutOffBy(run.effect);
    if (contains(kUnsupported, next)) {
        logMessage(LogLevel::Error, "EnemyEffects", "effect %d can't wait for the next turn",
                   static_cast<int>(next));
        return false;
    }
    if (run.isAsked) {
        return canPutOffToNextTurn(run.battle);
    }
    const auto timing = static_cast<Timing>(run.arguments.integer("chain_timing"));
    // An unknown timing is logged but not refused: it goes on with place 0, as Perfect does.
    if (run.arguments.has("chain_timing") && timing != Timing::Good && timing != Timing::Great &&
        timing != Timing::Perfect) {
        logMessage(LogLevel::Error, "EnemyEffects", "nothing waits for taps of timing %d",
                   static_cast<int>(timing));
    }
    // Counts on the kinds following in the order Perfect, Great, Good from either first kind: Good
    // with a tap_count gives NextTurnByPerfectCount plus 2.
    const int place = timing == Timing::Good ? 2 : timing == Timing::Great ? 1 : 0;
    const StateKind first = run.arguments.has("tap_count") ? StateKind::NextTurnByPerfectCount
                                                           : StateKind::NextTurnByPerfect;
    return putOffToNextTurn(run.battle, run.user, run.effect,
                            static_cast<StateKind>(static_cast<int>(first) + place), run.outcome);
}

}  // namespace Quest
