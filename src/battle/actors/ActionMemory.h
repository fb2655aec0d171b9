#pragma once

#include <array>
#include <optional>
#include <utility>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/EffectTypes.h"
#include "battle/data/PassiveEffects.h"
#include "battle/data/SkillData.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

class Actor;

// What rules remember between their steps. A wave begins with a fresh one; "turn" and "skill" tell
// what is forgotten earlier.
struct ActionMemory {
    using Actors = std::vector<WeakPointer<Actor>>;

    WeakPointer<Actor> lastUsedSkillAlly;
    // Who struck the blow that ended an enemy or the party.
    WeakPointer<Actor> finishingActor;
    Actors lastDeadActors;  // turn

    // Of the skill that takes effect now.
    std::vector<SkillEffect> currentSkillEffects;
    // A skill takes effect that is no versus skill; it is a character's usual one.
    bool isInSkill = false;
    bool isInOwnSkill = false;
    EffectType lastSkillEffectType = EffectType::None;
    std::vector<EffectType> appliedEnemyEffects;
    std::vector<Slot> slotConsumeBackup;
    std::vector<int> enhanceAppendSkills;
    // Good states of the party, then all of each side.
    std::optional<std::array<int, 3>> stateCountsBeforeSkill;

    // States that have begun since the party has begun its last skill.
    std::vector<StateKind> begunStates;
    // New states that exceed skills, members and captains have still to answer.
    std::vector<StateKind> enemyAbnormalTypesForExceedCondition;
    std::vector<StateKind> enemiesStates;
    std::vector<StateKind> abnormalTypesForSpecificConditionLS;
    // An enemy with a price on its head has fallen since exceed skills were asked.
    bool hasFelledWanted = false;
    // What captains answer of all that takes effect now.
    enum class Answered { All, Territories, Nothing } answered = Answered::All;
    // Captains who have acted of their own accord in this wave, and why.
    std::vector<std::pair<CaptainTrigger, int>> captainAnswers;
    // Who uses his skill for an occasion.
    WeakPointer<Actor> answeringCaptain;
    // Captains answer what has happened in the last turn.
    bool weighsOccasions = false;
    bool hasDelayedEnemies = false;
    // Of enemies who have fallen in this turn; they heal the party.
    int souls = 0;
    // An attack is strengthened as the turn's last one; others that were cut short share in that.
    bool strengthensLastTap = false;
    // Pairs of column and row of the enemies that have struck the party.
    std::vector<int> strikers;  // turn
    // The group of the character whose skill a captain answers; -1 for none.
    int lastSkillCharacterGroupId = -1;

    // The party has taken the healing that it had collected. That feeds who gets hungry.
    bool hasEaten = false;

    // The party's guts have saved it in this phase of the enemies.
    bool gutsUsed = false;
    // So has a captain who can do that once in a battle.
    bool hasStoodIn = false;
    // They hold against the rest of this enemy's attack.
    WeakPointer<Actor> repelledActor;
    // A guard against damage over time that goes on a little after its state has ended.
    double healthGuard = 0;
    // Who has fainted raises the next damage that the party takes; 1 for nobody.
    double faintFactor = 1;

    // Whether slots are drawn in this battle.
    bool chanceSlotEnabled = true;
    // Good states have come up against their limit.
    bool advantagesAtLimit = false;
};

}  // namespace Quest
