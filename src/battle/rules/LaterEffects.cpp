/*
 * Keeps effects in the party's status and lets them act later, as turns or waves change. Putting
 * one off fills a state and, beside it, reservations that hold the effect with the team and slot
 * of its caster. At the end of the party's turn settleLaterEffects() turns what was earned into
 * due lists with flags; applyLaterEffects() then takes each list out before it acts, so the two
 * have to run in that order. What is due goes through applyEach(), which looks for targets, notes
 * the arrival in the outcome and runs the SkillEngine. What captains keep back goes another way:
 * keepBack() gathers it in the leader skill, and storeLastTap() makes a state of it.
 */
#include "battle/rules/LaterEffects.h"

#include <algorithm>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/passives/StateSkills.h"
#include "battle/rules/Health.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/PlayedSkill.h"
#include "battle/skills/Pressure.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/SentEffects.h"

namespace Quest {
namespace {

using K = StateKind;

// Callers round twice, first to 5 digits and then to 2 or 3. The first pass takes the noise of
// floating point off a sum, so that 1.2449999999 counts as 1.245 before the last digits are
// decided.
double rounded(double value, int digits) {
    const double scale = std::pow(10, digits);
    return std::round(value * scale) / scale;
}

// Its callers announce the state once it is whole: answers ask for its numbers.
AbnormalState& begin(Battle& battle, K kind, const Actor& user, const SkillEffect& effect,
                     int turns) {
    // The slot of this kind is wiped whole, so callers have to check first whether a state that is
    // in force may be lost. The reference that comes back is the live slot, and values set through
    // it are at once the party's.
    AbnormalState& state = battle.field.status.state(kind);
    state = AbnormalState();
    state.abnormalState = kind;
    state.isActive = true;
    state.effectType = static_cast<EffectType>(effect.type);
    state.casterTeam = user.team;
    state.turn = turns;
    state.versus = effect.args.has("versus");
    state.ignoreObliterate = effect.args.has("ignore_obliterate");
    return state;
}

// The caster is kept as team and slot, not as a pointer, because he may be gone when the effect is
// due; casterOf() looks him up then. The given type replaces that of the effect, which would
// otherwise put itself off again.
AbnormalState reservation(K kind, const Actor& user, SkillEffect effect, int type) {
    AbnormalState state;
    state.abnormalState = kind;
    state.casterTeam = user.team;
    state.casterIndex = user.originalSlotIndex;
    state.effectType = static_cast<EffectType>(type);
    state.storedEffect = std::move(effect);
    state.storedEffect.type = type;
    return state;
}

// An effect that is put off may put others off in its turn; their lists move up by one.
void moveListsUp(const SkillEffect& outer, SkillEffect& inner) {
    // An outer effect with effects, effects2 and effects3 gives the inner one effects2 as its
    // effects and effects3 as its effects2. Each round of waiting thus uses up one list. Where the
    // outer one lacks a list, the inner one keeps what it has.
    const char* const kLists[] = {"effects", "effects2", "effects3", "effects4", "effects5"};
    for (size_t i = 1; i < std::size(kLists); ++i) {
        if (outer.args.has(kLists[i])) {
            inner.args.set(kLists[i - 1], outer.args.text(kLists[i]));
        }
    }
}

// Makes what waits beside the state, and may mark the state itself as continued. It therefore has
// to run after begin(), which would wipe that mark, and before the state is announced.
std::vector<AbnormalState> reservations(AbnormalState& state, const Actor& user,
                                        const SkillEffect& effect, EffectType again) {
    const K kind = state.abnormalState;
    // Without a list the effect itself comes later, with its own arguments but under another type.
    if (!effect.args.has("effects")) {
        return {reservation(kind, user, effect, static_cast<int>(typePutOffBy(effect)))};
    }
    std::vector<AbnormalState> list;
    for (SkillEffect& inner : effect.args.effects("effects")) {
        // An inner effect of the same kind as the outer one starts the next round of waiting, so
        // it needs the lists that are left.
        if (inner.is(again)) {
            moveListsUp(effect, inner);
            state.isContinued = true;
        }
        list.push_back(reservation(kind, user, inner, inner.type));
    }
    return list;
}

// Kept coefficients count from 1, so a max_coefficient of 0.5 allows 1.5. Without a maximum the
// answer is 0, and hasRoom() then finds no room even for a captain who has kept nothing.
double mostKept(const PassiveEffect& effect) {
    const double most = effect.source.args.number("max_coefficient");
    return most == 0 ? 0 : most + 1;
}

// The tolerance makes a store that is short of its limit by a rounding error count as full: with a
// limit of 1.5, 1.4999999 has no room left, but 1.49 has.
bool hasRoom(const PassiveSkillState& skill, const PassiveEffect& effect) {
    constexpr double kTolerance = 1e-6;
    return skill.storedLastTapEnhanceCoefficient < mostKept(effect) - kTolerance;
}

struct Timed {
    K state;
    Timing timing;
    // As many taps as the state says are enough, not all.
    bool isCounted;
};
// Each state that waits for the next turn needs its row here: both isPutOffToNextTurn() and
// settleLaterEffects() go by this table, so a kind without a row would neither keep others out nor
// ever be earned.
constexpr Timed kTimed[] = {
    {K::NextTurnByPerfect, Timing::Perfect, false},
    {K::NextTurnByGreat, Timing::Great, false},
    {K::NextTurnByGood, Timing::Good, false},
    {K::NextTurnByPerfectCount, Timing::Perfect, true},
    {K::NextTurnByGreatCount, Timing::Great, true},
    {K::NextTurnByGoodCount, Timing::Good, true},
};

// A counted state with a count of 2 is earned by Perfect, Great, Perfect. An uncounted one needs a
// fitting tap for each standing ally and just one tap more, the first: with five standing, six
// taps of which five fit. A seventh tap, or one with another timing, spoils it.
bool isEarned(const Battle& battle, const Timed& timed) {
    const AbnormalState& state = battle.field.status.state(timed.state);
    // All have to be of one chain. Its first tap has no timing, as nobody has struck before it.
    const std::vector<Timing>& taps =
        timed.isCounted ? battle.taps.tapResults : battle.field.status.lastTurnChainTimings;
    const auto fitting = std::ranges::count(taps, timed.timing);
    // A turn without taps earns nothing, not even where the count is 0.
    if (!state.isInForce() || taps.empty()) {
        return false;
    }
    return timed.isCounted ? fitting >= state.count
                           : fitting == battle.field.allies.count(&Actor::isStanding) &&
                                 fitting + 1 == static_cast<int>(taps.size());
}

// Whoever stands in the first slot acts for a caster who is gone. The answer can still be null, so
// callers have to check it.
Actor* casterOf(Battle& battle, const AbnormalState& reserved) {
    Party& party = battle.field.party(reserved.casterTeam);
    Actor* const caster = party.at(reserved.casterIndex);
    // An enemy may have gone with his wave.
    return caster ? caster : party.at(0);
}

struct Way {
    Came::Look look = Came::Look::Usual;
    Actor* struck = nullptr;
    const Actor* only = nullptr;  // where a skill would mean all
    bool countsDamage = false;
    bool isWhole = false;  // as in a skill, also what finds nobody acts
};

// Runs the effects in order and looks for the targets of each just before it acts, so that what an
// earlier one has changed counts for the next. An effect that finds nobody leaves no entry in the
// outcome unless the way is whole.
bool applyEach(Battle& battle, Actor& user, const std::vector<SkillEffect>& effects, const Way& way,
               Outcome& outcome) {
    const Together together(battle);
    SkillEngine engine(battle);
    bool haveActed = false;
    for (const SkillEffect& each : effects) {
        const SkillEffect effect = withDrawnTargets(battle, user, each);
        const AimWithoutSkill aim(battle, user, effect, way.struck);
        if (way.isWhole || findsTarget(battle, user, effect)) {
            // The arrival is noted before the effect acts, so that it stands ahead of whatever the
            // engine adds. applyAll() relies on this too: the first new entry has to be a Came.
            outcome.entries.push_back(cameOf(battle, user, effect, way.look));
            haveActed |= engine.apply(user, effect, outcome, way.countsDamage, way.only);
        }
    }
    return haveActed;
}

// Each of them is heard as it comes, or only the first.
void applyAll(Battle& battle, const std::vector<AbnormalState>& reserved, bool isEachHeard,
              Outcome& outcome) {
    const Together together(battle);
    bool isHeard = true;
    for (const AbnormalState& state : reserved) {
        // The place is kept as an index, since a reference into the entries would not survive
        // their growth.
        const size_t first = outcome.entries.size();
        if (Actor* const caster = casterOf(battle, state)) {
            applyEach(battle, *caster, {state.storedEffect},
                      {.countsDamage = caster->team == Team::Allies}, outcome);
        }
        // A reservation that has added nothing doesn't use up the hearing: if the first finds no
        // target, the second is the one that is heard.
        if (first < outcome.entries.size()) {
            std::get<Came>(outcome.entries[first]).isHeard = isHeard;
            isHeard = isEachHeard;
        }
    }
}

// Each step costs health. A party that can't pay is rid of the state, and regrets it.
void countDownOnce(Battle& battle, Outcome& outcome) {
    const TeamStatus& party = battle.field.status;
    // A copy, because its disadvantages are still needed after the state has ended.
    const AbnormalState state = party.state(K::CountDown);
    Actor* const caster = state.isInForce() ? casterOf(battle, state) : nullptr;
    if (!caster) {
        return;
    }
    // Whole shares of the health stay whole.
    const auto price =
        static_cast<int64_t>(state.consumeHpRate * static_cast<float>(party.totalMaxHp));
    // Health that just equals the price isn't enough, as paying would leave nothing: with a price
    // of 700 the party needs at least 701. The step is then not taken.
    if (party.teamHp <= price) {
        endState(battle, K::CountDown, outcome);
        applyWhole(battle, *caster, state.disadvantageEffects, outcome);
        return;
    }
    if (price > 0) {
        payHealth(battle, *caster, price, outcome, !caster->hasChangeAction);
    }
    takeCountDownStep(battle, outcome);
}

}  // namespace

// A next_skill_type in the arguments goes before these defaults.
EffectType typePutOffBy(const SkillEffect& effect) {
    const EffectType usual =
        effect.is(EffectType::NextTurn) ? EffectType::AttackUp : EffectType::None;
    return static_cast<EffectType>(effect.args.integer("next_skill_type", static_cast<int>(usual)));
}

bool isMapOfWaveDue(const Battle& battle) {
    const TeamStatus& party = battle.field.status;
    return party.isInForce(K::TurnDamageMap) && !party.mapAfterAttackUsed;
}

void applyMapOfWave(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    // Marked as used before anything acts, so that the map isn't due a second time while its
    // effects run.
    party.mapAfterAttackUsed = true;
    // The list is copied, so that effects which change the party's status can't alter it while it
    // is being walked through.
    applyEffectsOf(battle, party.state(K::TurnDamageMap),
                   std::vector(party.mapAfterAttackWaveStartEffects), outcome);
}

// The turns that have passed choose the list of effects. With 3 turns left and none passed, three
// calls run lists 0, 1 and 2, and the third also ends the state. Callers have to make sure that
// the state is in force, as this isn't checked here.
void takeCountDownStep(Battle& battle, Outcome& outcome) {
    AbnormalState& state = battle.field.status.state(K::CountDown);
    // The step is read from this copy, because on the last one the state ends before its effects
    // act.
    const AbnormalState before = state;
    ++state.elapsedTurns;
    state.countDownRequested = true;
    if (--state.turn <= 0) {
        endState(battle, K::CountDown, outcome, true);
    }
    const auto step = static_cast<size_t>(before.elapsedTurns);
    Actor* const caster = casterOf(battle, before);
    // A step beyond the lists still counts down but does nothing.
    if (caster && step < before.countDownEffects.size()) {
        applyWhole(battle, *caster, before.countDownEffects[step], outcome);
    }
}

// There is room for one loss: another before answerLostCountDown() has run replaces it.
void noteLostCountDown(Battle& battle, const AbnormalState& state) {
    TeamStatus& party = battle.field.status;
    party.countdownEffects = state.obliterateEffects;
    party.countdownCasterIndex = state.casterIndex;
    party.countdownActive = true;
}

void answerLostCountDown(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    // Effects and flag are taken out before anything acts, and also when the caster is gone, so a
    // loss is answered once at most. Unlike in casterOf(), nobody stands in for him.
    const std::vector<SkillEffect> effects = std::exchange(party.countdownEffects, {});
    Actor* const caster = battle.field.allies.at(party.countdownCasterIndex);
    if (std::exchange(party.countdownActive, false) && caster) {
        applyWhole(battle, *caster, effects, outcome);
    }
}

// All kinds in the table share the one list nextTurnInfo, so any of them keeps the others out; a
// second would overwrite what the first has waiting.
bool isPutOffToNextTurn(const TeamStatus& party) {
    return std::ranges::any_of(
        kTimed, [&party](const Timed& timed) { return party.isInForce(timed.state); });
}

bool canPutOffToNextTurn(const Battle& battle) {
    return !refusesAdvantages(battle) && !isPutOffToNextTurn(battle.field.status);
}

bool canPutOffForTurns(const Battle& battle) {
    return !refusesAdvantages(battle) && !battle.field.status.isInForce(K::SpecifiedTurn);
}

bool putOffToNextTurn(Battle& battle, Actor& user, const SkillEffect& effect, StateKind state,
                      Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    if (!canPutOffToNextTurn(battle)) {
        return false;
    }
    AbnormalState& waiting = begin(battle, state, user, effect, 1);
    waiting.value = effect.args.integer("value");
    waiting.count = static_cast<int>(effect.args.integer("tap_count"));
    // Value, count and reservations have to be in place before beginState() announces the state.
    party.nextTurnInfo = reservations(waiting, user, effect, EffectType::NextTurn);
    beginState(battle, state, outcome);
    bringAlong(battle, user, state, outcome);
    return true;
}

bool putOffForTurns(Battle& battle, Actor& user, const SkillEffect& effect, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    if (!canPutOffForTurns(battle)) {
        return false;
    }
    const auto turns = static_cast<int>(effect.args.integer("specified_turn"));
    AbnormalState& waiting = begin(battle, K::SpecifiedTurn, user, effect, turns);
    // An inner effect that again waits for a number of turns gets the remaining lists, as with the
    // next turn.
    party.specifiedTurnInfo = reservations(waiting, user, effect, EffectType::SpecifiedTurnBuff);
    beginState(battle, K::SpecifiedTurn, outcome);
    bringAlong(battle, user, K::SpecifiedTurn, outcome);
    return true;
}

bool carryChainOver(Battle& battle, Actor& user, const SkillEffect& effect, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    // Here a state that already waits isn't simply refused: strengthenState() decides, and its
    // answer is passed on.
    if (party.isInForce(K::ChainCarryOver) || refusesAdvantages(battle)) {
        return strengthenState(battle, user, effect, K::ChainCarryOver, outcome);
    }
    AbnormalState& waiting = begin(battle, K::ChainCarryOver, user, effect,
                                   static_cast<int>(effect.args.integer("turn")));
    waiting.coefficient = effect.args.number("coefficient");
    waiting.chainRateLimit = effect.args.number("max_value");
    // This is a pattern without its final strength. settleLaterEffects() fills in a copy of it,
    // once the chain of the turn is known.
    party.chainEffectToTheNextTurnInfo = reservation(
        K::ChainCarryOver, user, effect, static_cast<int>(EffectType::SecondChainAddition));
    beginState(battle, K::ChainCarryOver, outcome);
    bringAlong(battle, user, K::ChainCarryOver, outcome);
    return true;
}

// Changes nothing. It finds room under the same conditions as keepBack(), so the two have to be
// kept alike.
bool mayKeepBack(const Battle& battle) {
    bool isRoom = false;
    if (!battle.isLastWave()) {
        eachActing(battle, CaptainEffect::StoreLastTap,
                   [&isRoom](const PassiveSkill& skill, const PassiveEffect& effect) {
                       isRoom |= skill.owner && hasRoom(skill.owner->leaderSkill, effect);
                   });
    }
    return isRoom;
}

// The first captain with room takes the whole strengthening, and what goes over his limit is lost.
// With a limit of 1.5, two strengthenings of 0.3 bring him from 1 to 1.3 and then to 1.5, not 1.6.
bool keepBack(Battle& battle, const SkillEffect& strengthening, Outcome& outcome) {
    Actor* keeper = nullptr;
    double most = 0;
    eachActing(battle, CaptainEffect::StoreLastTap,
               [&](const PassiveSkill& skill, const PassiveEffect& effect) {
                   if (!keeper && skill.owner && hasRoom(skill.owner->leaderSkill, effect)) {
                       keeper = skill.owner.get();
                       most = mostKept(effect);
                   }
               });
    if (!keeper || battle.isLastWave()) {
        return false;
    }
    PassiveSkillState& skill = keeper->leaderSkill;
    double& kept = skill.storedLastTapEnhanceCoefficient;
    // 0 means that nothing has been kept yet. The first strengthening settles for whom the store
    // will count; later ones add only their coefficient, whatever characters they name themselves.
    if (kept == 0) {
        kept = 1;
        skill.lastTapEnhanceCharacterTypes = strengthening.args.integers("character_types");
        skill.lastTapEnhanceTrademarks = strengthening.args.integers("trademarks");
        skill.lastTapEnhanceCharacterTags = strengthening.args.integers("character_tags");
        skill.lastTapEnhanceEvaluateOr = strengthening.args.has("is_evaluate_or");
    }
    kept = std::min(most, rounded(rounded(kept + strengthening.args.number("coefficient"), 5), 2));
    noteActed(&outcome, keeper, SkillKind::Captain);
    return true;
}

bool storeLastTap(Battle& battle, Actor& captain, Outcome& outcome) {
    PassiveSkillState& skill = captain.leaderSkill;
    AbnormalState& state = battle.field.status.state(K::StoredLastTap);
    // The store is emptied at once, so it is spent even when the party refuses advantages below.
    const double stored = std::exchange(skill.storedLastTapEnhanceCoefficient, 0);
    double most = 0;
    double rate = 1;
    for (const SkillEffect& effect : skill.effects) {
        if (effect.is(CaptainEffect::StoreLastTap)) {
            most = effect.args.has("max_coefficient") ? effect.args.number("max_coefficient") + 1
                                                      : most;
            rate = effect.args.number("rate", rate);
        }
    }
    // An addition goes by the limit of the state in force, not by that of this captain, and comes
    // before the question whether advantages are refused. Only the part above 1 is added: with a
    // rate of 0.5, a stored 1.4 raises 1.2 to 1.4.
    if (state.isInForce()) {
        const double sum = rounded(rounded(state.coefficient + rate * (stored - 1), 5), 3);
        state.coefficient = std::min(sum, state.maxCoefficient);
        state.multiLastTapEnhanceRequested = true;
        return true;
    }
    if (refusesAdvantages(battle)) {
        return false;
    }
    // Stands in for the effect of a skill, as begin() needs one to take the type from.
    const SkillEffect effect{static_cast<int>(EffectType::LastTapEnhance), "", {}};
    // This wipes the slot that state already refers to, so the values below have to be set after
    // it. The limit is kept for later additions.
    begin(battle, K::StoredLastTap, captain, effect, 1);
    state.turnFrozen = true;
    state.maxCoefficient = most;
    state.coefficient = rounded(rounded(1 + (stored - 1) * rate, 5), 3);
    state.whom.characterTypes = skill.lastTapEnhanceCharacterTypes;
    state.whom.trademarks = skill.lastTapEnhanceTrademarks;
    state.whom.characterTags = skill.lastTapEnhanceCharacterTags;
    state.whom.isEvaluateOr = skill.lastTapEnhanceEvaluateOr;
    beginState(battle, K::StoredLastTap, outcome);
    if (isUnder(battle.field, captain, K::Pressure)) {
        pressNewState(battle, K::StoredLastTap, false, outcome);
    }
    return true;
}

// Earned or not, the list for the next turn is emptied here, so effects whose taps have failed are
// lost. Those that are earned are copied to the due list before that.
void settleLaterEffects(Battle& battle) {
    TeamStatus& party = battle.field.status;
    if (std::ranges::any_of(kTimed,
                            [&battle](const Timed& timed) { return isEarned(battle, timed); })) {
        party.nextTurnAffectInfo = party.nextTurnInfo;
        party.nextTurnAffectReady = true;
    }
    party.nextTurnInfo.clear();
    const AbnormalState& chain = party.state(K::ChainCarryOver);
    if (chain.isInForce() && chain.coefficient != 0) {
        // A copy, so that the pattern can serve again at the end of another turn while the state
        // lasts.
        AbnormalState due = party.chainEffectToTheNextTurnInfo;
        const double rate =
            static_cast<double>(chainValue(battle, battle.taps.chainFactor)) * chain.coefficient;
        char text[32];
        // Arguments are kept as text. A chain value of 3.456 with a coefficient of 0.5 gives 1.728
        // and is written as 1.73, or as 1.5 if that is the limit. The format keeps six significant
        // digits and drops trailing zeros.
        std::snprintf(text, sizeof text, "%g",
                      rounded(rounded(std::min(rate, chain.chainRateLimit), 5), 2));
        due.storedEffect.args.set("coefficient", text);
        due.storedEffect.args.set("turn", "1");
        party.chainEffectToTheNextTurnAffectInfo = std::move(due);
        party.chainEffectFlag = true;
    }
}

// The countdown goes first, so that a loss noted by then is answered in the same call. A skipped
// turn holds back only its step; the rest still comes.
void applyLaterEffects(Battle& battle, Outcome& outcome) {
    TeamStatus& party = battle.field.status;
    if (!battle.memory.hasSkippedTurn) {
        countDownOnce(battle, outcome);
    }
    answerLostCountDown(battle, outcome);
    deliverSentEffects(battle, outcome);
    // Flag and list are exchanged for empty ones before the effects act. What these put off anew
    // is therefore not wiped afterwards, and nothing comes twice.
    if (std::exchange(party.specifiedTurnBuff, false)) {
        applyAll(battle, std::exchange(party.specifiedTurnAffectInfo, {}), true, outcome);
    }
    if (std::exchange(party.nextTurnAffectReady, false)) {
        applyAll(battle, std::exchange(party.nextTurnAffectInfo, {}), false, outcome);
    }
    if (std::exchange(party.chainEffectFlag, false)) {
        applyAll(battle, {std::exchange(party.chainEffectToTheNextTurnAffectInfo, {})}, true,
                 outcome);
    }
}

bool applyEffects(Battle& battle, Actor& user, const std::vector<SkillEffect>& effects,
                  Outcome& outcome, Actor* struck) {
    return applyEach(battle, user, effects, {.struck = struck}, outcome);
}

bool applyWhole(Battle& battle, Actor& user, const std::vector<SkillEffect>& effects,
                Outcome& outcome) {
    return applyEach(battle, user, effects, {.isWhole = true}, outcome);
}

// The type is replaced whatever it was, so the effect needs to bring only its list. The struck one
// is both the aim and the limit, even where the effect would mean a whole side.
bool endStatesOf(Battle& battle, Actor& user, SkillEffect effect, Actor& struck, Outcome& outcome) {
    effect.type = static_cast<int>(EffectType::CancelListed);
    return applyEach(battle, user, {effect}, {.struck = &struck, .only = &struck}, outcome);
}

bool applyQuietly(Battle& battle, Actor& user, const std::vector<SkillEffect>& effects,
                  Outcome& outcome) {
    return applyEach(battle, user, effects, {.look = Came::Look::Quiet}, outcome);
}

// The caster is looked up before the effects act. For an enemy who has gone, the first of those
// now in his party acts instead.
void applyEffectsOf(Battle& battle, const AbnormalState& state,
                    const std::vector<SkillEffect>& effects, Outcome& outcome) {
    if (Actor* const caster = casterOf(battle, state)) {
        applyEffects(battle, *caster, effects, outcome);
    }
}

}  // namespace Quest
