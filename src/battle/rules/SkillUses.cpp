/*
 * Books what the use of a skill changes besides its effect: counters, limits, savings, gauges and
 * readiness. bookSkill does it in full for an ally's skill, in part for the ship's, and for other
 * uses only settles health, lets others answer and refreshes readiness. bookOwnAccord is the short
 * way for skills that began by themselves. Both settle health first and refresh readiness last,
 * when everything it may depend on has been written.
 */
#include "battle/rules/SkillUses.h"

#include <algorithm>
#include <span>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/skills/Conditions.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/Readiness.h"
#include "battle/special/VersusGauge.h"

namespace Quest {
namespace {

// Whoever has become another character counts as both.
void noteGroups(Battle& battle, const Actor& user) {
    std::vector<int>& groups = battle.field.status.usedSkillGroupIds;
    groups.push_back(user.parameter.characterGroupId);
    const std::vector<CharacterRecord>& records = battle.quest.allyDeck.members;
    const auto place = static_cast<size_t>(user.originalSlotIndex);
    // A negative index turns into a huge number by the cast, so the one comparison rules it out
    // too.
    if (user.uniqueAbnormalState.changeCharacterTurns > 0 && place < records.size()) {
        groups.push_back(records[place].characterGroupId);
    }
}

// Limits are for all that the party uses, also the ship's skill.
void countUse(Battle& battle, std::span<const SkillCondition> conditions) {
    TeamStatus& party = battle.field.status;
    countLimitedUse(party, conditions);
    party.turnSkillUses += party.isInForce(StateKind::SkillLimit);
    AbnormalState& counted = party.state(StateKind::CountedSkills);
    // The use that has begun this state itself doesn't count against it; otherwise a stock of 3
    // would start at 2.
    if (counted.isInForce() &&
        !contains(battle.memory.latestSkill.begunStates, StateKind::CountedSkills)) {
        counted.stockCount = std::max(0, counted.stockCount - 1);
    }
}

}  // namespace

void forgetSavings(Actor& user) {
    CharacterStatus& own = user.status;
    own.totalStockDamage = own.totalOverHealed = own.totalNormalDamage = 0;
    user.skill.gotSlotCount = user.skill.shortenedTurns = 0;
    user.skill.keptAbnormalState = {};
}

void spendCharge(Actor& user) {
    user.skill.remainingTurns = user.skill.interval;
}

// Unlike bookSkill, it leaves the use counters, limits and savings alone and never calls
// answerSkill.
void bookOwnAccord(Battle& battle, Actor& user, Outcome& outcome) {
    battle.memory.answeringCaptain = nullptr;
    battle.field.status.settleHealth();
    battle.quest.result.addSkillUse(battle.progress.wave, user.skill.skillId);
    user.status.usedSkillByAutoActivate = user.skill.skillStarted = true;
    refreshReadiness(battle, outcome);
}

void bookSkill(Battle& battle, Actor& user, SkillKind kind, Outcome& outcome) {
    battle.field.status.settleHealth();
    const bool isAllys = kind == SkillKind::Skill && user.team == Team::Allies;
    if (isAllys) {
        // Both counters stop at this number instead of growing on.
        constexpr int kMostUses = 999;
        Skill& skill = user.skill;
        TeamStatus& party = battle.field.status;
        battle.quest.result.addSkillUse(battle.progress.wave, skill.skillId);
        skill.usedSkillCount = std::min(kMostUses, skill.usedSkillCount + 1);
        skill.usedSkillCountLimit = std::min(kMostUses, skill.usedSkillCountLimit + 1);
        CharacterStatus& own = user.status;
        own.skillFinished = own.usedSkill = own.usedSkillBySpecificCondition =
            own.usedSkillByAutoActivate = skill.skillStarted = true;
        forgetSavings(user);
        user.abnormalState.stockedCount = 0;
        battle.field.allies.each([&user](Actor& ally) {
            int& count = ally.skill.usedAllySkillCount;
            // Counts the skills of others since the ally's own last one: the user starts again at
            // 0, the rest go up by 1, and whoever is blown away keeps his number.
            count = ally.isBlownAway() ? count : &ally == &user ? 0 : count + 1;
        });
        countUse(battle, skill.conditions);
        ++party.skillUseCounts[skill.skillId];
        ++party.skillUseCountsByGroup[user.parameter.characterGroupId];
        noteGroups(battle, user);
        battle.memory.lastUsedSkillAlly = &user;
    } else if (kind == SkillKind::Ship) {
        // The ship has no conditions of its own to count, but its use still goes against the
        // party's limits.
        countUse(battle, {});
        battle.field.status.shipTurnsLeft = battle.field.status.shipChargeTurns;
    }
    // Comes after the counters, so whatever answers finds this use already booked. The gauges and
    // exceed counts follow only for an ally's skill.
    answerSkill(battle, user, kind, outcome);
    if (isAllys) {
        fillVersusGauges(battle, VersusEvent::SkillUsed, &user);
        countForExceed(battle, user, ExceedCount::SkillUses);
    }
    refreshReadiness(battle, outcome);
}

}  // namespace Quest
