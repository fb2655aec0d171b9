/*
 * Lets captains answer skills used, states given, damage taken, the party's health and the opening
 * of a wave. Mostly this takes two steps: the note functions leave marks in the captains'
 * leaderSkill, and answer() later spends them and puts effects or plays into the outcome. Health
 * and a wave's opening need no such mark and are looked up as they stand. One call of answer()
 * gives one answer at most, so true means that more may follow. The forget functions clear the
 * counts that limit the uses.
 */
#include "battle/passives/CaptainAnswers.h"

#include <algorithm>
#include <utility>

#include "battle/data/Contains.h"
#include "battle/data/Meanwhile.h"
#include "battle/passives/AwaitedStates.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/EffectChanges.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/NewState.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectTargets.h"
#include "battle/skills/PlayedSkill.h"

namespace Quest {
namespace {

using Type = CaptainEffect;
using Trigger = CaptainTrigger;

// A captain's effect may change the very skills that are being asked, so what is to be applied is
// taken out first.
struct Due {
    // The effect's place in its skill, under which its uses are counted and its marks kept.
    int place = 0;
    std::vector<SkillEffect> effects;
};

template <class Fits>
std::vector<Due> dueOf(const Battle& battle, const PassiveSkill& skill, Type type,
                       const Fits& fits) {
    std::vector<Due> due;
    for (const PassiveEffect& effect : skill.effects) {
        if (effect.type == static_cast<int>(type) && isActing(battle, skill, effect, type) &&
            fits(effect)) {
            due.push_back({effect.place, effect.effects});
        }
    }
    return due;
}

bool hasAnswered(const Battle& battle, Trigger trigger, const Actor& captain) {
    return std::ranges::count(battle.memory.captainAnswers,
                              std::pair(trigger, captain.originalSlotIndex)) > 0;
}

// Trigger and slot are kept together, so a captain who has struck first in a wave may still start
// his skill by himself in it.
void noteAnswer(Battle& battle, Trigger trigger, const Actor& captain) {
    battle.memory.captainAnswers.emplace_back(trigger, captain.originalSlotIndex);
}

// Asks with the effects as captains change them, not as the skill itself holds them.
bool canUseOwnSkill(const Battle& battle, const Actor& captain) {
    const Skill& skill = captain.skill;
    return captain.hasSkill && wouldAct(battle, captain, skill.conditions,
                                        changedByCaptains(battle, captain, skill.effects));
}

// Nothing of the skill is applied here. The outcome gets a Play entry, and what the skill does to
// the battle comes after the answer has returned.
void useOwnSkill(Actor& captain, Outcome& outcome) {
    noteActed(&outcome, &captain, SkillKind::Captain);
    outcome.entries.emplace_back(Play{&captain, SkillKind::Skill});
}

// ---- skills that answer those of others ----

bool answersSkill(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
                  const Actor& user) {
    const Arguments& arguments = effect.source.args;
    // A user without a skill counts as -1. With min_turn 10 and max_turn 15 an interval of 12 fits
    // and one of 16 doesn't. An occasion above 1 fits no skill.
    const int interval = user.hasSkill ? intervalOf(user.skill, user.skill.allySkillIndex) : -1;
    // Without a number it answers any skill.
    const bool fits = effect.occasion <= 0 ||
                      (effect.occasion == 1 && interval >= arguments.integer("min_turn") &&
                       interval <= arguments.integer("max_turn"));
    return fits && reaches(battle, skill, effect, user);
}

std::vector<Due> dueToSkill(const Battle& battle, const PassiveSkill& skill, const Actor& user) {
    return dueOf(battle, skill, Type::MemberUsedSkill, [&](const PassiveEffect& effect) {
        return answersSkill(battle, skill, effect, user);
    });
}

bool answerMember(Battle& battle, const PassiveSkill& skill, Outcome& outcome) {
    Actor& captain = *skill.owner.get();
    PassiveSkillState& state = captain.leaderSkill;
    const engine::Ref<Actor> user = battle.memory.lastUsedSkillAlly.get();
    // The mark is spent first, even if no user is known or nothing comes of it, so one use of a
    // skill is answered once at most.
    if (!std::exchange(state.memberUsedSkillTriggerSatisfied, false) || !user) {
        return false;
    }
    bool haveActed = false;
    // Asked anew, though noteSkillUse has asked already: what acts may have changed since then.
    for (const Due& due : dueToSkill(battle, skill, *user)) {
        haveActed |= applyEffects(battle, captain, due.effects, outcome);
    }
    if (haveActed) {
        // One answer counts once, however many effects were applied in it, and not at all when
        // none of them did anything.
        ++state.memberUsedSkillTriggerCount;
        ++state.memberUsedSkillTriggerTurnCount;
    }
    return haveActed;
}

bool answerSkillUse(Battle& battle, const PassiveSkill& skill, Outcome& outcome) {
    Actor& captain = *skill.owner.get();
    PassiveSkillState& state = captain.leaderSkill;
    // Taking the places out spends the mark, whether or not one of the effects then does anything.
    const std::vector<int> places =
        std::exchange(state.specificCharacterSkillUseEffectIndexes.front(), {});
    const std::vector<Due> all =
        dueOf(battle, skill, Type::OnSkillUse,
              [&places](const PassiveEffect& effect) { return contains(places, effect.place); });
    // Only the first that does anything acts.
    const bool hasActed = std::ranges::any_of(
        all, [&](const Due& due) { return applyQuietly(battle, captain, due.effects, outcome); });
    // The search above applies the effects itself and ends at the first success, so this adds 1 at
    // most.
    state.specificCharacterSkillUseCount += hasActed;
    if (hasActed) {
        // One captain answers a skill; the others wait for the next.
        battle.field.allies.each([](Actor& ally) {
            ally.leaderSkill.specificCharacterSkillUseEffectIndexes.front().clear();
        });
    }
    return hasActed;
}

// Who has become somebody else by his skill is asked for as whom he was.
class FormerSelf {
public:
    // A group below 0 means that there is no former self, and the user stays as he is. Else his
    // other forms are emptied as well, so that he counts as the former group alone. The old values
    // are copied before they are overwritten.
    FormerSelf(Actor& user, int group)
        : m_user(user), m_group(user.parameter.characterGroupId), m_forms(user.formGroupIds) {
        if (group >= 0) {
            user.parameter.characterGroupId = group;
            user.formGroupIds.clear();
        }
    }
    // Puts the present group and forms back however the scope is left, so the user has to outlive
    // this object.
    ~FormerSelf() {
        m_user.parameter.characterGroupId = m_group;
        m_user.formGroupIds = std::move(m_forms);
    }
    // A copy would put the old values back a second time, maybe over newer ones.
    FormerSelf(const FormerSelf&) = delete;
    FormerSelf& operator=(const FormerSelf&) = delete;

private:
    Actor& m_user;
    int m_group;
    std::vector<int> m_forms;
};

// ---- states ----

int& countOf(std::vector<int>& counts, int place) {
    // The list grows to hold the place and never shrinks; new counts begin at 0. Asking for place
    // 4 in a list of 2 gives it 5 entries. Growing may move the list, so a reference got earlier
    // mustn't be kept across another call.
    counts.resize(std::max<size_t>(counts.size(), place + 1));
    return counts[place];
}

bool answerState(Battle& battle, const PassiveSkill& skill, Outcome& outcome) {
    Actor& captain = *skill.owner.get();
    PassiveSkillState& state = captain.leaderSkill;
    // List and flag are cleared before anything is applied. An effect that may not act now loses
    // its chance and waits again when another fitting state is given.
    const std::vector<int> waiting = std::exchange(state.abnormalStateTriggerIndexes, {});
    state.abnormalStateActivationWaiting = false;
    const std::vector<Due> all =
        dueOf(battle, skill, Type::OnState, [&](const PassiveEffect& effect) {
            // States have no limit for a turn, so 0 is handed in as the turn's count.
            return contains(waiting, effect.place) &&
                   effect.uses.allow(countOf(state.abnormalStateTriggerCounts, effect.place), 0);
        });
    bool haveActed = false;
    for (const Due& due : all) {
        if (applyQuietly(battle, captain, due.effects, outcome)) {
            // Counted for the effect and not for the captain, so one that is used up doesn't hold
            // back his others.
            ++countOf(state.abnormalStateTriggerCounts, due.place);
            haveActed = true;
        }
    }
    return haveActed;
}

// ---- the party's health ----

bool answerHealth(Battle& battle, const PassiveSkill& skill, HealthCheck check, Outcome& outcome) {
    const TeamStatus& party = battle.field.status;
    Actor& captain = *skill.owner.get();
    PassiveSkillState& state = captain.leaderSkill;
    // Health on top of the most counts, too: 600 of 1000 gives 0.6, and 1200 of 1000 gives 1.2,
    // which a band that ends at 1 doesn't hold.
    const double share = static_cast<double>(party.teamHp) / static_cast<double>(party.totalMaxHp);
    const std::vector<Due> all =
        dueOf(battle, skill, Type::InHpBand, [&](const PassiveEffect& effect) {
            // Without a check_type the effect answers at any check, and so it does with code 0 in
            // its list. Else the code of this check has to be there.
            const bool isMeant = !effect.source.args.has("check_type") ||
                                 std::ranges::any_of(effect.checks, [check](int code) {
                                     return code == 0 || code == static_cast<int>(check);
                                 });
            // An effect whose flag stands is passed over. Without that it would act again at each
            // check while the health stays in its band.
            return isMeant && !state.hpConditionUsedFlags.contains(effect.place) &&
                   effect.uses.allow(state.hpConditionTriggerCounts[effect.place],
                                     state.hpConditionTriggerTurnCounts[effect.place]) &&
                   effect.health.holds(share) && reaches(battle, skill, effect, captain);
        });
    bool haveActed = false;
    // An index, since the entries grow while the answers are applied. What stood there before
    // isn't raised below.
    const size_t first = outcome.entries.size();
    // Noted first: what they do may take the health out of the band, which lets them act again.
    for (const Due& due : all) {
        state.hpConditionUsedFlags[due.place] = 1;
    }
    for (const Due& due : all) {
        if (applyQuietly(battle, captain, due.effects, outcome)) {
            ++state.hpConditionTriggerCounts[due.place];
            ++state.hpConditionTriggerTurnCounts[due.place];
            haveActed = true;
        } else {
            // It did nothing, so its flag is taken back and its counts stay: the next check may
            // try it again.
            state.hpConditionUsedFlags.erase(due.place);
        }
    }
    // Shown higher, since the numbers of the skill that he answers may still stand there.
    for (size_t i = first; i < outcome.entries.size(); ++i) {
        if (Blow* const blow = std::get_if<Blow>(&outcome.entries[i])) {
            blow->isRaised = true;
        }
    }
    return haveActed;
}

// ---- as a wave opens ----

bool strikeFirst(const Battle& battle, const PassiveSkill& skill, Outcome& outcome) {
    // No effect is applied here. The cue is put out once, however many Preemptive effects he has.
    if (dueOf(battle, skill, Type::Preemptive, [](const PassiveEffect&) { return true; }).empty()) {
        return false;
    }
    outcome.entries.emplace_back(Cue{CueKind::FirstStrike, skill.owner.get()});
    return true;
}

bool startByItself(Battle& battle, const PassiveSkill& skill, Outcome& outcome) {
    Actor& captain = *skill.owner.get();
    // closeWaveAnswers sets blocksAutoActivate; while it stands, no captain starts by himself.
    if (battle.field.status.blocksAutoActivate || !captain.hasSkill ||
        dueOf(battle, skill, Type::AutoActivate, [](const PassiveEffect&) {
            return true;
        }).empty()) {
        return false;
    }
    useOwnSkill(captain, outcome);
    return true;
}

int waveOf(const PassiveEffect& effect) {
    return static_cast<int>(effect.source.args.integer("wave_count"));
}

bool actInWave(Battle& battle, const PassiveSkill& skill, Outcome& outcome) {
    Actor& captain = *skill.owner.get();
    std::vector<int>& done = captain.leaderSkill.autoActivateSkillDone;
    const int heldWave = battle.quest.multiBattleData.heldWave;
    const std::vector<Due> all =
        dueOf(battle, skill, Type::AutoActivateInWave, [&](const PassiveEffect& effect) {
            const int wave = waveOf(effect);
            // wave_count begins at 1 and progress.wave at 0: with progress.wave 2 an effect for
            // wave 3 is due. A number of 0 or less is never due, even if heldWave is the same.
            return wave > 0 && (wave == battle.progress.wave + 1 || wave == heldWave) &&
                   countOf(done, effect.place) == 0;
        });
    const Meanwhile now(battle.memory.skill, SkillKind::Captain);
    // Of several effects for this wave the first alone is tried. It isn't marked as done here:
    // closeWaveAnswers does that, and until then answerFrom keeps him from a second answer.
    return !all.empty() && applyWhole(battle, captain, all.front().effects, outcome);
}

// ---- occasions ----

// The first that waits for such an occasion decides.
bool isOccasion(const Battle& battle, const PassiveSkill& skill, Occasion occasion) {
    for (const PassiveEffect& effect : skill.effects) {
        if (effect.type != static_cast<int>(Type::SpecificCondition) ||
            effect.occasion != static_cast<int>(occasion) ||
            !isActing(battle, skill, effect, Type::SpecificCondition)) {
            continue;
        }
        const PassiveSkillState& state = skill.owner->leaderSkill;
        const TeamStatus& party = battle.field.status;
        switch (occasion) {
        // Without a value the bound is 0, which holds even before any damage was taken.
        case Occasion::TurnDamage: return state.turnTotalAllyDamaged >= effect.value.value_or(0);
        case Occasion::AllDamage: return state.specificConditionValue >= effect.value.value_or(0);
        case Occasion::States:
            // Kinds have to be the very same here, while awaitState also asks through means().
            return std::ranges::any_of(
                battle.memory.abnormalTypesForSpecificConditionLS,
                [&effect](StateKind kind) { return contains(effect.states, kind); });
        default: {
            // A most of 0 is taken as 1, so that nothing is divided by zero.
            const auto share = [](int64_t health, int64_t most) {
                return static_cast<double>(health) /
                       static_cast<double>(std::max<int64_t>(1, most));
            };
            // The health must have crossed the border with its last change. With lowHealth 0.5 and
            // a most of 1000, going from 600 to 400 counts, but going on from 400 to 300 doesn't.
            return share(party.teamHp, party.totalMaxHp) <= effect.lowHealth &&
                   share(party.teamHpBefore, party.totalMaxHpBefore) > effect.lowHealth;
        }
        }
    }
    return false;
}

bool answerOccasion(Battle& battle, const PassiveSkill& skill, Outcome& outcome) {
    Actor& captain = *skill.owner.get();
    PassiveSkillState& state = captain.leaderSkill;
    // 0 means no occasion, 1 one that is due, and 2 one that came while occasions were weighed and
    // isn't due before endOccasions.
    if (state.satisfySpecificConditionCountFlag != 1 ||
        !mayUse(skill, Type::SpecificCondition, state.specificConditionUsedCount)) {
        return false;
    }
    // An occasion is gone when he can't take it.
    state.satisfySpecificConditionCountFlag = 0;
    state.stockValueConditionSatisfied = false;
    // Counted before it is known whether he can act, so an occasion that he can't take still costs
    // him a use.
    ++state.specificConditionUsedCount;
    if (dueOf(battle, skill, Type::SpecificCondition, [](const PassiveEffect&) { return true; })
            .empty() ||
        !canUseOwnSkill(battle, captain)) {
        return false;
    }
    // While this is set, noteState lets no captain wait for states. forgetUses takes it away.
    battle.memory.answeringCaptain = &captain;
    useOwnSkill(captain, outcome);
    return true;
}

bool answerBy(Battle& battle, const PassiveSkill& skill, Trigger trigger, Outcome& outcome) {
    switch (trigger) {
    case Trigger::MemberUsedSkill: return answerMember(battle, skill, outcome);
    case Trigger::OnSkillUse: return answerSkillUse(battle, skill, outcome);
    case Trigger::OnState: return answerState(battle, skill, outcome);
    // Coming this way the health counts as checked after a skill. Other checks go through the
    // public answerHealth.
    case Trigger::InHpBand: return answerHealth(battle, skill, HealthCheck::AfterSkill, outcome);
    case Trigger::SpecificCondition: return answerOccasion(battle, skill, outcome);
    case Trigger::Preemptive: return strikeFirst(battle, skill, outcome);
    case Trigger::AutoActivate: return startByItself(battle, skill, outcome);
    case Trigger::AutoActivateInWave: return actInWave(battle, skill, outcome);
    default: return false;
    }
}

// These come once in a wave.
bool isOfWave(Trigger trigger) {
    return trigger == Trigger::Preemptive || trigger == Trigger::AutoActivate ||
           trigger == Trigger::AutoActivateInWave;
}

// When the enemies are beaten, answers of these kinds are held back, while those to skills, states
// and health still come.
bool needsEnemies(Trigger trigger) {
    return trigger == Trigger::SpecificCondition || isOfWave(trigger);
}

bool answerFrom(Battle& battle, int place, Trigger trigger, Outcome& outcome) {
    const PassiveSkill& skill = battle.evaluators.captains[place];
    // Taken out of the skill beforehand, since an answer may change the captains' skills and he is
    // still needed after it.
    const engine::Ref<Actor> captain = skill.owner.get();
    // Two captains who answer each other's states would do so for ever.
    const Meanwhile quiet(battle.memory.answered, trigger == Trigger::OnState
                                                      ? ActionMemory::Answered::Nothing
                                                      : ActionMemory::Answered::Territories);
    const Together together(battle);
    // answerBy has to stand last, because it doesn't just ask but acts, and the checks before it
    // decide whether it may.
    if (!captain || skill.effects.empty() ||
        (isOfWave(trigger) && hasAnswered(battle, trigger, *captain)) ||
        !answerBy(battle, skill, trigger, outcome)) {
        return false;
    }
    // Noted after a success alone, so a captain whose answer did nothing may try again in the same
    // wave.
    if (isOfWave(trigger)) {
        noteAnswer(battle, trigger, *captain);
    }
    // A captain who strikes first has his sign as he hits.
    if (trigger != Trigger::Preemptive) {
        noteActed(&outcome, captain.get(), SkillKind::Captain);
    }
    return true;
}

// An enemy who no longer stands counts as beaten, and so does one who stands but isn't alive.
bool areEnemiesBeaten(const Battle& battle) {
    return battle.field.enemies.all(
        [](const Actor& enemy) { return !enemy.isStanding() || !enemy.isAlive(); });
}

bool owesAnswer(const Battle& battle, Trigger trigger, const Actor& captain) {
    const PassiveSkillState& state = captain.leaderSkill;
    switch (trigger) {
    case Trigger::MemberUsedSkill: return state.memberUsedSkillTriggerSatisfied;
    case Trigger::OnSkillUse: return !state.specificCharacterSkillUseEffectIndexes.front().empty();
    case Trigger::OnState: return state.abnormalStateActivationWaiting;
    case Trigger::SpecificCondition: return state.satisfySpecificConditionCountFlag == 1;
    case Trigger::AutoActivate:
        return !battle.field.status.blocksAutoActivate && !hasAnswered(battle, trigger, captain);
    // For health this is true at any time, as its band isn't weighed here.
    default: return !isOfWave(trigger) || !hasAnswered(battle, trigger, captain);
    }
}

}  // namespace

// Finds one limit for all effects of the type. The first effect that has a number of uses in
// battle gives it, and likewise for a turn. Two effects with 5 and 3 uses in battle thus allow 5,
// but 3 if they are of OnSkillUse.
bool mayUse(const PassiveSkill& skill, CaptainEffect type, int inBattle, int inTurn) {
    Uses uses;
    for (const PassiveEffect& effect : skill.effects) {
        if (effect.type == static_cast<int>(type)) {
            const bool isFirst = !uses.inBattle;
            uses.inBattle = isFirst ? effect.uses.inBattle : uses.inBattle;
            uses.inTurn = uses.inTurn ? uses.inTurn : effect.uses.inTurn;
            // Of effects that answer skills the lowest number of uses holds.
            if (type == CaptainEffect::OnSkillUse && !isFirst && effect.uses.inBattle) {
                uses.inBattle = std::min(*uses.inBattle, *effect.uses.inBattle);
            }
        }
    }
    return uses.allow(inBattle, inTurn);
}

// The captain's place goes before the order of the triggers: the first captain is asked for his
// last trigger before the second is asked for his first. Enemies are looked at once, which is
// enough, as the call ends with the first answer.
bool answer(Battle& battle, std::initializer_list<CaptainTrigger> triggers, Outcome& outcome) {
    const bool areBeaten = areEnemiesBeaten(battle);
    for (int place = 0; place < Party::PLACES; ++place) {
        for (const Trigger trigger : triggers) {
            if ((!areBeaten || !needsEnemies(trigger)) &&
                answerFrom(battle, place, trigger, outcome)) {
                return true;
            }
        }
    }
    return false;
}

// Spends no mark and applies nothing. True is no promise, since the effects may turn out to do
// nothing.
bool mayAnswer(const Battle& battle, CaptainTrigger trigger) {
    const auto mayDoSo = [&](const PassiveSkill& skill) {
        const Actor* const captain = skill.owner.get();
        return captain && owesAnswer(battle, trigger, *captain) &&
               acts(battle, captain->originalSlotIndex, trigger);
    };
    return std::ranges::any_of(battle.evaluators.captains, mayDoSo) &&
           (!needsEnemies(trigger) || !areEnemiesBeaten(battle));
}

void noteOccasion(Battle& battle, Occasion occasion) {
    for (const PassiveSkill& skill : battle.evaluators.captains) {
        if (!skill.owner) {
            continue;
        }
        PassiveSkillState& state = skill.owner->leaderSkill;
        // A captain with an occasion still open gets no second one, so two that come together lead
        // to one answer.
        if (state.satisfySpecificConditionCountFlag == 0 &&
            mayUse(skill, Type::SpecificCondition, state.specificConditionUsedCount) &&
            isOccasion(battle, skill, occasion)) {
            // What an answer brings about is for the next turn.
            state.satisfySpecificConditionCountFlag = battle.memory.weighsOccasions ? 2 : 1;
            state.stockValueConditionSatisfied = true;
        }
    }
}

void noteDamageTaken(Battle& battle, int64_t damage) {
    for (const PassiveSkill& skill : battle.evaluators.captains) {
        // Damage that comes while a captain is silenced or blown away is missing from both of his
        // sums and isn't added later.
        if (skill.owner && skill.owner->hasCaptainMark() && !isSilenced(*skill.owner.get()) &&
            !skill.owner->isBlownAway()) {
            skill.owner->leaderSkill.turnTotalAllyDamaged += damage;
            skill.owner->leaderSkill.specificConditionValue += damage;
        }
    }
    noteOccasion(battle, Occasion::TurnDamage);
    noteOccasion(battle, Occasion::AllDamage);
}

// Has to come before endOccasions. The damage is weighed before the turn's sum is cleared, and
// whatever is noted from here on gets flag 2, so it outlasts the end of this turn.
void weighOccasions(Battle& battle) {
    noteOccasion(battle, Occasion::TurnDamage);
    noteOccasion(battle, Occasion::AllDamage);
    battle.memory.abnormalTypesForSpecificConditionLS.clear();
    battle.memory.weighsOccasions = true;
    for (const PassiveSkill& skill : battle.evaluators.captains) {
        if (!skill.owner) {
            continue;
        }
        skill.owner->status.usedSkillBySpecificCondition = false;
        PassiveSkillState& state = skill.owner->leaderSkill;
        state.turnTotalAllyDamaged = 0;
        const bool counts = std::ranges::any_of(skill.effects, [](const PassiveEffect& effect) {
            return effect.type == static_cast<int>(Type::SpecificCondition) &&
                   effect.occasion == static_cast<int>(Occasion::AllDamage);
        });
        // The longer sum begins anew once an occasion is due, and else runs on over the turns:
        // where 5000 is asked for, 3000 in one turn and 2500 in the next reach it.
        if (counts && state.satisfySpecificConditionCountFlag == 1) {
            state.specificConditionValue = 0;
        }
    }
}

// Lowers each flag by one: a 2 becomes 1 and is due from now on, while a 1 that wasn't taken
// becomes 0 and is lost.
void endOccasions(Battle& battle) {
    battle.memory.weighsOccasions = false;
    battle.field.allies.each([](Actor& ally) {
        int& flag = ally.leaderSkill.satisfySpecificConditionCountFlag;
        flag = std::max(0, flag - 1);
    });
}

void noteSkillUse(Battle& battle, Actor& user) {
    for (const PassiveSkill& skill : battle.evaluators.captains) {
        if (!skill.owner) {
            continue;
        }
        PassiveSkillState& state = skill.owner->leaderSkill;
        // Set anew at each use, so a mark left from an earlier skill goes, too. A user who has the
        // captain's mark himself leads to no such answer.
        state.memberUsedSkillTriggerSatisfied =
            !user.hasCaptainMark() &&
            mayUse(skill, Type::MemberUsedSkill, state.memberUsedSkillTriggerCount,
                   state.memberUsedSkillTriggerTurnCount) &&
            !dueToSkill(battle, skill, user).empty();
    }
    noteUseForCaptains(battle, user);
}

// Here the user is asked for as whom he was before the skill, while noteSkillUse has asked with
// his present group for MemberUsedSkill.
void noteUseForCaptains(const Battle& battle, Actor& user) {
    const FormerSelf former(user, battle.memory.latestSkill.lastSkillCharacterGroupId);
    for (const PassiveSkill& skill : battle.evaluators.captains) {
        if (!skill.owner) {
            continue;
        }
        PassiveSkillState& state = skill.owner->leaderSkill;
        std::vector<int>& places = state.specificCharacterSkillUseEffectIndexes.front();
        // Emptied before the limit is asked, so a captain who has used up his answers keeps no
        // places from an earlier skill.
        places.clear();
        if (!mayUse(skill, Type::OnSkillUse, state.specificCharacterSkillUseCount)) {
            continue;
        }
        for (const Due& due :
             dueOf(battle, skill, Type::OnSkillUse, [&](const PassiveEffect& effect) {
                 return reaches(battle, skill, effect, user);
             })) {
            places.push_back(due.place);
        }
    }
}

void noteState(Battle& battle, StateKind state) {
    if (battle.memory.answered == ActionMemory::Answered::All && !battle.memory.answeringCaptain) {
        awaitState(battle, state);
    }
    // The kind has to be in the list before the occasion is noted, because isOccasion reads it
    // there. Both happen even when no captain may wait for states.
    battle.memory.abnormalTypesForSpecificConditionLS.push_back(state);
    battle.memory.latestSkill.begunStates.push_back(state);
    noteOccasion(battle, Occasion::States);
}

// Unlike answer() this doesn't end with the first who acts: every captain is asked, each with the
// health that the one before him has left.
void answerHealth(Battle& battle, HealthCheck check, Outcome& outcome) {
    const Meanwhile quiet(battle.memory.answered, ActionMemory::Answered::Territories);
    for (int place = 0; place < Party::PLACES; ++place) {
        const PassiveSkill& skill = battle.evaluators.captains[place];
        const engine::Ref<Actor> captain = skill.owner.get();
        const Together together(battle);
        if (captain && answerHealth(battle, skill, check, outcome)) {
            noteActed(&outcome, captain.get(), SkillKind::Captain);
        }
    }
}

void closeWaveAnswers(Battle& battle) {
    battle.field.status.blocksAutoActivate = true;
    for (const PassiveSkill& skill : battle.evaluators.captains) {
        for (const PassiveEffect& effect : skill.effects) {
            // With progress.wave 1 the effects for waves 1 and 2 are done with, and one for wave 3
            // stays open. They stay done even if heldWave names such a wave later.
            if (waveOf(effect) <= battle.progress.wave + 1) {
                countOf(skill.owner->leaderSkill.autoActivateSkillDone, effect.place) = 1;
            }
        }
    }
}

void forgetTurnUses(Battle& battle) {
    battle.field.allies.each([](Actor& ally) {
        PassiveSkillState& skill = ally.leaderSkill;
        skill.memberUsedSkillTriggerTurnCount = 0;
        skill.memberUsedSkillTriggerSatisfied = false;
        skill.criticalAttackTriggerTurnCount = 0;
        // hpConditionUsedFlags stay, so a new turn alone doesn't let an effect act again within
        // the same band.
        skill.hpConditionTriggerTurnCounts.clear();
    });
}

void forgetUses(Battle& battle, bool isPaid) {
    battle.memory.answeringCaptain = nullptr;
    battle.memory.answered = ActionMemory::Answered::All;
    battle.memory.abnormalTypesForSpecificConditionLS.clear();
    battle.field.allies.each([isPaid](Actor& ally) {
        PassiveSkillState& skill = ally.leaderSkill;
        ally.status.usedSkillBySpecificCondition = false;
        skill.turnTotalAllyDamaged = 0;
        skill.specificConditionUsedCount = 0;
        skill.satisfySpecificConditionCountFlag = 0;
        // Unless it is paid, the uses of answers to skills, states and health stay counted. Those
        // of occasions were given back above in either case.
        if (!isPaid) {
            return;
        }
        ally.abnormalState.leaderSkillEnableTurns = 0;
        skill.hpBorderCounts.clear();
        skill.hpBorderCountsBackup.clear();
        skill.specificConditionValue = 0;
        skill.memberUsedSkillTriggerCount = 0;
        skill.criticalAttackTriggerCount = 0;
        skill.specificCharacterSkillUseCount = 0;
        skill.gotSlotBaseAttackUpValue = 0;
        skill.hpConditionTriggerCounts.clear();
        std::ranges::fill(skill.abnormalStateTriggerCounts, 0);
    });
}

}  // namespace Quest
