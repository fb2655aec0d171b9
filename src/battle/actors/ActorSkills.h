#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "battle/actors/AbnormalState.h"
#include "battle/data/Codes.h"
#include "battle/data/EnemyActs.h"
#include "battle/data/SkillData.h"
#include "battle/data/Unused.h"

// The parts of an Actor that hold its skills, and what the battle counts about them. As in
// ActorState.h, the lists name what a save holds.
namespace Quest {

// A skill that its owner uses, with its two stages.
struct Skill {
    // The character has such a skill.
    bool skillEnabled = false;
    int skillId = -1;
    int skillKey = -1;

    std::string name;
    std::string subName;
    std::string description;
    std::string conditionDescription;
    std::string sub1Description;
    std::string sub2Description;

    std::vector<SkillCondition> conditions;
    std::vector<SkillCondition> sub1Conditions;
    std::vector<SkillCondition> sub2Conditions;
    std::vector<SkillEffect> effects;
    std::vector<SkillEffect> sub1Effects;
    std::vector<SkillEffect> sub2Effects;

    // Steps of a rush attack.
    std::vector<SkillConfig> configs;

    std::string voice;

    int interval = 0;
    int sub1Interval = 0;
    int sub2Interval = 0;
    // Until it is charged.
    int remainingTurns = -1;

    int allySkillIndex = 0;

    // What its conditions count.
    int gotSlotCount = 0;
    int usedSkillCount = 0;

    // Slots that it has put by, one for each place (slotIndex); -1 for none.
    std::vector<int> slotStock = std::vector<int>(6, -1);
    // Charged beyond full.
    int shortenedTurns = 0;
    // Some effect asks how far it was charged beyond its full charge.
    bool chargesBeyondFull = false;

    // An enemy's skill: whether it has a cut-in of its own.
    bool isUnique = false;

    // The good state that its owner has put by; the skill brings it back when it is used again.
    AbnormalState keptAbnormalState;
    int usedSkillCountLimit = 0;

    ExceedStatus exceedSkillStatus = ExceedStatus::None;
    // A supporter has answered an ally's skill, or an enemy's: 1, and 2 once that was seen.
    int usedSupportSkillUsedSkillType = 0;
    int usedSupportSkillTakedSkillType = 0;
    // Skills that others have used since it was used itself.
    int usedAllySkillCount = 0;

    int superCooperationLevel = 0;
    int rushAttackLevel = 0;
    bool skipsCutin = false;
    CoopActionStatus coopActionStatus = CoopActionStatus::None;

    // The step for a tap level; the first when none fits, or null without any.
    const SkillConfig* config(int tapLevel) const;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.skillEnabled, self.skillId, self.skillKey, self.name, self.subName,
                   self.description, self.sub1Description, self.sub2Description, self.conditions,
                   self.sub1Conditions, self.sub2Conditions, self.effects, self.sub1Effects,
                   self.sub2Effects, self.configs, self.voice, self.interval, self.sub1Interval,
                   self.sub2Interval, self.remainingTurns, unused<int>, self.allySkillIndex,
                   self.isUnique, self.gotSlotCount, self.keptAbnormalState, self.slotStock,
                   self.usedSkillCount, self.exceedSkillStatus, self.usedSupportSkillUsedSkillType,
                   self.usedSupportSkillTakedSkillType, self.conditionDescription, unused<int>,
                   self.usedSkillCountLimit, unused<bool>, self.superCooperationLevel,
                   self.shortenedTurns, self.chargesBeyondFull, self.rushAttackLevel, unused<bool>,
                   self.usedAllySkillCount, self.skipsCutin, self.coopActionStatus);
    }
};

// The versus skill and its gauge, which fills up and runs down after each use.
struct VersusSkill {
    int versusSkillId = -1;
    std::string name;
    std::string subName;
    std::string description;
    std::string conditionDescription;

    std::vector<SkillCondition> conditions;
    std::vector<SkillEffect> effects;

    float gauge = 0;
    float gaugeMax = 0;

    // In how many turns it runs down, and how many have passed.
    int coolTime = 0;
    int coolTimeCount = 0;
    // What a turn takes off while it runs down; else 0.
    float decreaseValue = 0;

    // An enemy has turned it back.
    bool rewound = false;

    // The skill's conditions say how much the gauge holds, and how fast it runs down.
    void setUpGauge();
    void startCooling();
    void add(float amount);
    void coolDown();
    void rewind(float amount);
    bool isCooling() const { return decreaseValue > 0; }
    bool isReady() const { return gauge >= gaugeMax && !isCooling(); }

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.versusSkillId, self.name, self.subName, self.description,
                   self.conditionDescription, self.conditions, self.effects, self.gauge,
                   self.gaugeMax, self.coolTime, self.coolTimeCount, self.decreaseValue,
                   unused<bool>, self.rewound);
    }
};

// How an effect of a member's skill was used.
struct MemberSkillUses {
    int left = -1;
    int limit = -1;
    int used = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.left, self.limit, self.used);
    }
};

// What a passive skill remembers about the states and skills that it answers.
struct PassiveSkillTriggers {
    bool abnormalStateActivationWaiting = false;
    // One for each effect of the skill.
    std::vector<int> abnormalStateTriggerCounts;
    // Places of the effects that are still owed as an answer to a state.
    std::vector<int> abnormalStateTriggerIndexes;

    int specificCharacterSkillUseCount = 0;
    // Places of the effects that answer the latest skill; nothing uses the second list.
    std::array<std::vector<int>, 2> specificCharacterSkillUseEffectIndexes;

    std::vector<int> lastTapEnhanceCharacterTags;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.abnormalStateActivationWaiting, unused<bool>,
                   self.abnormalStateTriggerCounts, self.abnormalStateTriggerIndexes, unused<bool>,
                   self.specificCharacterSkillUseCount, self.lastTapEnhanceCharacterTags,
                   unused<bool>);
    }
};

// A skill that acts by itself, as a captain's, member's, potential or supporter's, with what the
// battle counts about it.
struct PassiveSkillState : PassiveSkillTriggers {
    int skillId = -1;
    std::string name;
    std::string subName;
    std::string description;

    std::vector<SkillCondition> conditions;
    std::vector<SkillEffect> effects;
    bool isActive = false;
    int memberSkillGroupId = -1;

    SupportState supportState = SupportState::None;
    SupportTerm supportTerm = SupportTerm::None;

    // Whether the member that it supports has used a skill for which it waits.
    bool usedSkillTypeConditionResult = false;

    // To which side a supporter leaves.
    std::string frameOutTo = "ALLY";
    bool supportTargetStateTaken = false;

    int obliterateCancelValue = 0;

    // 1: the occasion for which the skill waits has come; 2: it counts from the next turn on.
    int satisfySpecificConditionCountFlag = 0;
    int specificConditionUsedCount = 0;
    int64_t turnTotalAllyDamaged = 0;
    int64_t specificConditionValue = 0;

    bool memberUsedSkillTriggerSatisfied = false;
    int memberUsedSkillTriggerCount = 0;
    int memberUsedSkillTriggerTurnCount = 0;

    bool stockValueConditionSatisfied = false;
    // By Stock (passives/CaptainCounts.h).
    std::vector<int64_t> stockValues = std::vector<int64_t>(10, 0);
    // The damage that was counted as the turn's attacks began; it holds for all of them.
    int64_t resumeStockValue = 0;

    int superChangeGaugeMax = 0;
    int superChangeGauge = 0;
    int superChangeAfterDamageValue = 0;
    // These lists have one for each ally, by originalSlotIndex.
    std::vector<int> superChangeAfterDamageValues = std::vector<int>(6, 0);
    int superChangeAfterKillValue = 0;
    std::vector<int> superChangeAfterKillValues = std::vector<int>(6, 0);

    int gotSlotBaseAttackUpValue = 0;
    std::vector<int> autoActivateSkillDone;
    int turnElapsedAndEnemyKilledCount = 0;

    // How many turns the party's health has been as a condition asks; by the condition's place.
    std::map<int64_t, int> hpBorderCounts;
    std::map<int64_t, int> hpBorderCountsBackup;

    // Put by for a last tap, and for whom.
    double storedLastTapEnhanceCoefficient = 0;
    std::vector<int> lastTapEnhanceCharacterTypes;
    std::vector<int> lastTapEnhanceTrademarks;
    bool lastTapEnhanceEvaluateOr = false;

    int criticalAttackTriggerCount = 0;
    int criticalAttackTriggerTurnCount = 0;

    // How often effects that wait for the party's health have acted, by their places.
    std::map<int, int> hpConditionTriggerCounts;
    std::map<int, int> hpConditionTriggerTurnCounts;
    // Effects that have acted. They may again once the health was elsewhere.
    std::map<int, int> hpConditionUsedFlags;

    // How often each effect was used, and that of the skills of its owner's other forms.
    std::vector<MemberSkillUses> memberSkillSaveData;
    std::map<int, std::vector<MemberSkillUses>> usesOfOtherSkills;

    // What a well tapped movie awakes in a captain's skill, see passives/Awakening.h.
    bool awakenFlag = false;
    int awakenValue = -1;
    int awakenCount = 0;

    bool isEmpty() const { return skillId == -1 && effects.empty(); }
    // Its owner has another form with a skill of its own, whose uses count by themselves.
    void become(int newSkillId);
    // Keeps what was counted about effects at the same place.
    void setEffects(std::vector<SkillEffect> newEffects);

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(
            field, self.skillId, self.name, self.subName, self.description, self.conditions,
            self.effects, self.isActive, self.memberSkillGroupId, unused<int, -1>,
            self.supportState, self.supportTerm, self.usedSkillTypeConditionResult, unused<bool>,
            self.frameOutTo, self.supportTargetStateTaken, self.obliterateCancelValue,
            self.satisfySpecificConditionCountFlag, self.specificConditionUsedCount,
            self.turnTotalAllyDamaged, self.specificConditionValue,
            self.memberUsedSkillTriggerSatisfied, self.memberUsedSkillTriggerCount,
            self.memberUsedSkillTriggerTurnCount, self.stockValueConditionSatisfied,
            self.stockValues, unused<bool>, self.resumeStockValue, self.superChangeGaugeMax,
            self.superChangeGauge, self.gotSlotBaseAttackUpValue, self.autoActivateSkillDone,
            self.turnElapsedAndEnemyKilledCount, self.hpBorderCounts, self.hpBorderCountsBackup,
            self.superChangeAfterDamageValue, self.superChangeAfterDamageValues,
            self.superChangeAfterKillValue, self.superChangeAfterKillValues,
            self.storedLastTapEnhanceCoefficient, self.lastTapEnhanceCharacterTypes,
            self.lastTapEnhanceTrademarks, self.lastTapEnhanceEvaluateOr,
            self.criticalAttackTriggerCount, self.criticalAttackTriggerTurnCount,
            self.memberSkillSaveData, self.awakenFlag, self.awakenValue, self.awakenCount,
            self.hpConditionTriggerCounts, self.hpConditionTriggerTurnCounts,
            self.hpConditionUsedFlags, unused<bool>, part<PassiveSkillTriggers>(self));
    }
};

// A captain who hands his place over.
struct LeaderShift {
    std::vector<SkillEffect> effects;
    std::string description;
    std::vector<int> positions;

    // Uses in the whole battle.
    int useLimit = 0;
    int uses = 0;
    int abnormalStateTurn = 0;

    bool leaderShifted = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.useLimit, self.uses, self.leaderShifted);
    }
};

// What an enemy does of its own accord.
struct EnemyAI {
    int attackInterval = 1;
    // 0: it attacks in this turn; below that never.
    int attackTurns = 0;
    std::vector<int> routines;

    // How far its present act is.
    enum ActState { CHOOSES = 0, HAS_ACTED = 6 };
    int actState = CHOOSES;

    MissionChat chatContent;
    // The act takes the place of its attack.
    bool actFinish = false;

    std::vector<EnemyBehavior> behaviors;
    std::vector<EnemyAct> acts;

    // One for each behaviour: uses left, and acts done in this phase.
    std::vector<int> behaviorCounts;
    std::vector<int> turnUseCounts;

    // The enemy attacks a second time in this turn.
    bool afterActPending = false;

    // What charging has given its attack.
    float chargeCoefficient = 1.0;

    bool isCharging = false;

    // It misses its first turn after a resume.
    bool stayByRestore = false;

    // Allies: who felled it, and whose skill it answers.
    int defeaterIndex = -1;
    int breakingSourceIndex = -1;

    std::vector<SkillEffect> dyingEffects;
    std::vector<Attribute> effectiveExceedAttributes;
    int64_t lastSkillDamage = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.attackInterval, self.attackTurns, self.routines, self.actState,
                   unused<int>, unused<std::string>, unused<std::string>, unused<std::string>,
                   unused<std::string>, self.chatContent, self.actFinish, self.behaviors, self.acts,
                   self.behaviorCounts, unused<std::vector<int>>, self.turnUseCounts,
                   self.afterActPending, unused<bool>, self.chargeCoefficient, unused<int>,
                   unused<int>, unused<int>, unused<int, -1>, self.isCharging, unused<int>,
                   unused<int>, self.stayByRestore, unused<bool>, self.defeaterIndex,
                   self.breakingSourceIndex, self.dyingEffects, self.effectiveExceedAttributes,
                   self.lastSkillDamage, unused<bool>);
    }
};

struct CharacterDrop {
    DropKind kind = DropKind::None;
    int characterId = -1;
    int rarity = -1;
    int quantity = -1;
    int tresureId = -1;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.kind, self.characterId, self.rarity, self.quantity, self.tresureId);
    }
};

}  // namespace Quest
