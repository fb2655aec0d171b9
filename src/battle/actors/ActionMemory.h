#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/EffectTypes.h"
#include "battle/data/FieldLists.h"
#include "battle/data/PassiveEffects.h"
#include "battle/data/SkillData.h"
#include "battle/data/Unused.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

class Actor;

// What the next wave still has to answer, and what holds for the whole battle.
struct KeptMemory {
    // New states that exceed skills have still to answer.
    std::vector<StateKind> enemyAbnormalTypesForExceedCondition;
    // An enemy with a price on its head has fallen since exceed skills were asked.
    bool hasFelledWanted = false;
    // Factor for the next damage to the party, however late, since somebody has fainted; 1: nobody.
    double faintFactor = 1;
    // A guard against damage over time that goes on a little after its state has ended.
    double healthGuard = 0;

    // Whether slots are drawn in this battle.
    bool chanceSlotEnabled = true;
    // Only slots of the five attributes are drawn, whatever the quest has.
    bool drawsOnlyAttributes = false;
};

// What may have to be answered, or must not come again, in a later turn: saves hold it.
struct LastingMemory : KeptMemory {
    // New states that members and captains have still to answer.
    std::vector<StateKind> enemiesStates;
    std::vector<StateKind> abnormalTypesForSpecificConditionLS;
    // Effects of enemies' skills that supporters answer.
    std::vector<EffectType> appliedEnemyEffects;
    // Captains who have acted of their own accord in this wave, and why.
    std::vector<std::pair<CaptainTrigger, int>> captainAnswers;
    // Captains are just answering what has happened in the last turn.
    bool weighsOccasions = false;
    bool hasDelayedEnemies = false;
    // Of enemies who have fallen in this turn; they heal the party.
    int souls = 0;
    // Pairs of column and row of the enemies that have struck the party.
    std::vector<int> strikers;

    // The party has taken the healing that it had collected. That feeds who gets hungry.
    bool hasEaten = false;

    // The party's guts have saved it in this phase of the enemies.
    bool gutsUsed = false;
    // A captain who can do that once in a battle has saved it, and is still to be seen.
    bool hasStoodIn = false;
    // What hurts at a turn's end has done so, and no other turn has begun: enemies that fell by it
    // win the wave without another round.
    bool hasTurnHarmed = false;

    // For those up in the air this turn has been counted.
    bool haveJumpsPassed = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.enemyAbnormalTypesForExceedCondition, self.enemiesStates,
                   self.abnormalTypesForSpecificConditionLS, self.appliedEnemyEffects,
                   self.hasFelledWanted, self.captainAnswers, self.weighsOccasions,
                   self.hasDelayedEnemies, self.souls, self.strikers, self.hasEaten, self.gutsUsed,
                   self.hasStoodIn, self.healthGuard, self.faintFactor, unused<bool>,
                   self.hasTurnHarmed, self.haveJumpsPassed);
    }
};

struct StateCounts {
    // Those that are good for the party.
    int good = 0;
    int allies = 0;
    int enemies = 0;
};

// What a skill has done, for those who answer it and for the partner.
struct SkillTrace {
    std::vector<SkillEffect> effects;
    // Also those that captains have put in, and those that found nobody: the partner sees all.
    std::vector<SkillEffect> actedEffects;
    // States that have begun since the skill began.
    std::vector<StateKind> begunStates;
    // As they were before it changed or used them up.
    std::vector<Slot> slots;
    // The group that its user was of before it made somebody else of him; -1: it hasn't.
    int lastSkillCharacterGroupId = -1;
};

// What rules remember between their steps.
struct ActionMemory : LastingMemory {
    // All anew, but for what is kept.
    void beginWave() {
        ActionMemory next;
        static_cast<KeptMemory&>(next) = std::move(*this);
        *this = std::move(next);
    }

    // ---- what rules ask while something takes effect ----

    SkillKind skill = SkillKind::None;
    // Whatever happens meanwhile is part of that skill. Versus skills and what captains do of their
    // own accord are none; some rules heed only a character's usual one.
    bool isInSkill() const {
        return skill != SkillKind::None && skill != SkillKind::Versus &&
               skill != SkillKind::Captain;
    }
    bool isInOwnSkill() const { return skill == SkillKind::Skill; }
    // The effect that is asked for or takes hold comes from no skill of a character's own.
    bool isWithoutSkill = false;
    // The party had no room for more good states when the present effects began; all go by that.
    std::optional<bool> foundFull;
    std::optional<StateCounts> stateCountsBeforeSkill;
    // What captains may answer of it.
    enum class Answered { All, Territories, Nothing } answered = Answered::All;

    // ---- what the latest one has left, until the next comes ----

    SkillTrace latestSkill;
    EffectType lastSkillEffectType = EffectType::None;
    std::vector<int> enhanceAppendSkills;
    WeakPointer<Actor> lastUsedSkillAlly;
    // Of the party's skill that enemies answer now.
    std::vector<SkillEffect> answeredEffects;

    // Who struck the blow that ended an enemy or the party.
    WeakPointer<Actor> finishingActor;
    // The captain who uses his skill because its occasion has come.
    WeakPointer<Actor> answeringCaptain;
    // An attack is strengthened as the turn's last one; others that were cut short share in that.
    bool strengthensLastTap = false;

    // The wave is won and the way to the next one has begun.
    bool isWaveOver = false;
    // The map that lies over the field has been seen to strike as the wave began.
    bool isMapSeen = false;
    // The player had attacked as he left the game. No captain may bring that turn back.
    bool hasLostAttacks = false;
    // In a battle for two this player has skipped his last turn: what counts down waits.
    bool hasSkippedTurn = false;
    // An enemy has been called, and the player hasn't heard of it.
    bool hasHelpCome = false;

    // The party's guts hold against the rest of this enemy's attack.
    WeakPointer<Actor> repelledActor;
    // Health that the party has lost and captains haven't heard of: they do as an attack ends.
    int64_t untoldLoss = 0;
    // Blows leave each enemy some health.
    bool enemiesSurvive = false;
};

}  // namespace Quest
