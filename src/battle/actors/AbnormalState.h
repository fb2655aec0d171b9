#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/Criteria.h"
#include "battle/data/EffectType.h"
#include "battle/data/SkillData.h"
#include "battle/data/StateKinds.h"
#include "battle/data/Unused.h"

namespace Quest {

// A good or bad state of a party or its enemies. The table of a TeamStatus has one for each kind.
struct AbnormalState {
    // ---- of all kinds ----

    StateKind abnormalState = StateKind::None;
    // Set, and not ended yet.
    bool isActive = false;
    int turn = 0;
    // Uses or turns that count in place of the turns unless it is -1.
    int remainingCount = -1;
    // Ends after so much damage, whatever the turns.
    int64_t hpCondition = 0;
    // Since it was set.
    int elapsedTurns = 0;

    // What has set it.
    EffectType effectType = EffectType::None;
    std::string effectFileName;
    Team casterTeam = Team::None;
    // By originalSlotIndex.
    int casterIndex = -1;
    // The skill that it came from.
    int casterSkillId = -1;

    // Whom it is for, and what the skill says about that.
    Criteria whom;
    std::string location;

    // It lasts until the next wave.
    bool isBattle = false;
    bool versus = false;
    // A new one takes its place, whatever it is worth.
    bool overwriteable = false;
    // Skills that end states leave it alone.
    bool ignoreObliterate = false;
    // It and the form that it came with end together.
    bool obliterateLinkTransform = false;
    // Follows its character to his new place when captains change theirs.
    bool isRelatedToCharacter = false;

    // ---- what it is worth ----

    int64_t value = 0;
    int64_t maxValue = 0;
    double coefficient = 0;
    double minCoefficient = 0;
    double maxCoefficient = 0;
    // By whether type and attribute match: both, the attribute, the type, none. Otherwise empty.
    std::vector<double> conditionCoefficients;
    // By what somebody is meant: his type, attribute, position or group.
    std::vector<int64_t> valuesAt = std::vector<int64_t>(4, 0);
    std::vector<double> coefficientsAt = std::vector<double>(4, 0);

    // How often it was piled up.
    int pileUpCount = 0;
    bool pileUpThisTurn = false;
    bool pileUpFirst = false;
    bool pileupExpand = false;

    // ---- only of some kinds ----

    // States that go by slots: which, and what each is worth. The common coefficient is for all
    // other slots, until a pressure leaves nothing of it.
    std::vector<int> slots;
    std::vector<int> rates;
    std::vector<float> coefficients;
    bool coefficientsEnabled = true;

    // States that go by other states or change them: which those are, and by how much.
    std::vector<int> badStates;
    std::vector<int> targetAbnormalTypes;
    double plusCoefficient = 0;
    double fixedCoefficient = 0;
    int64_t plusValue = 0;
    int64_t fixedValue = 0;

    // SecondAttackUp and its like: the rate multiplies their coefficient; at 0 this is added to it.
    double doubleStateCoefficient = 0;
    double doubleStateRate = 0;

    // Hunger: what it takes off an attack.
    int64_t attackValue = 0;
    double attackCoefficient = 0;
    // RushAttackUp: its share for each tap of the rush.
    std::vector<double> countRates;

    // Poison, TurnDamage and their like: what the harm is limited to, how it grows with the turns,
    // which share of the health it takes, and whom it strikes.
    Attribute attribute = Attribute::None;
    int64_t maxDamage = 0;
    double turnCoefficient = 0;
    double percentCoefficient = 0;
    bool isHigh = false;
    bool isUseValueKey = false;
    bool isDuplication = false;

    // TurnDamageMap: its animations.
    std::string startFileName;
    std::string loopFileName;
    std::string endFileName;

    // Resistances that add up: each part with turns of its own.
    std::vector<AbnormalState> subStates;

    // Delay: the turns that it began with, and who is delayed, by originalSlotIndex.
    int turnAtSet = 0;
    std::vector<int> delayTargets;
    std::vector<int> delayExtendTargets;

    // The effect that this state brings later.
    SkillEffect storedEffect;
    // SpecifiedTurn: another one of its kind follows.
    bool isContinued = false;
    // StockedHealing: what it has put by.
    double storedAmount = 0;

    // CountDown: one step after another, and what comes where it ends or can't be paid.
    std::vector<std::vector<SkillEffect>> countDownEffects;
    std::vector<SkillEffect> obliterateEffects;
    std::vector<SkillEffect> disadvantageEffects;
    float consumeHpRate = 0;

    // Guts: the least share of health at which they hold.
    float gutsCondition = 0;
    // CountedSkills: uses left.
    int stockCount = 0;
    // CountedEvasion, CountedDamageCut: it has held against something.
    bool untilGiveDamageUsed = false;
    bool damageReductionUsed = false;
    // DamageCut and its like; 1: it was lowered.
    int reductionDecreaseState = 0;
    // StoredLastTap: it has grown in this turn.
    bool turnFrozen = false;
    // CaptainExchange: the captaincy was handed over.
    bool isShift = false;
    // AttackPenetration: it passes armour, too.
    bool armorPenetration = false;
    // LowChainAttackDown, HighChainAttackDown.
    double chainRateLimit = 0;
    // BlankSlots, SlotFactorChange: it is for the worse.
    bool isDebuff = false;

    // SpecificIcon: comes with a certain icon.
    std::vector<SkillEffect> specificIconEffects;
    int specificIconOwner = -1;

    // TimingStreak: comes with taps that are timed so.
    std::vector<int> chainTiming;
    std::vector<SkillEffect> streakTapTimingEffects;
    int streakTapOwner = -1;

    // GainedTypes and its like: types that it changes.
    std::vector<int> mainFrom;
    std::vector<int> subFrom;
    int mainTo = 0;
    int subTo = 0;
    // AttributeAndTypePlus: for three kinds of attack.
    std::vector<float> plusAttribute;
    std::vector<float> plusType;
    std::vector<int> characterWeakTypes;

    // The attribute that it gives.
    int altTrademark = 0;
    std::vector<int> from;
    std::vector<int> to;
    std::vector<int> range;
    int count = 0;

    // SecondAilmentDamageUp: the first of the two has ended before it, so this is the older one.
    bool keptByAilmentDamageUp = false;
    // The characters whom the partner sees in this state, by originalSlotIndex.
    std::vector<int> affectIndexesForMultiDisplay;

    // ---- what its icon still has to show ----

    bool obliterateRequested = false;
    bool pileUpRequested = false;
    bool extendTurnRequested = false;
    bool keepRequested = false;
    bool specifiedTurnBuffEnded = false;
    bool countDownRequested = false;
    bool overwriteRequested = false;
    bool pressureRequested = false;
    bool multiLastTapEnhanceRequested = false;
    bool decreaseRequested = false;

    // Turns or uses left, whichever count.
    int left() const { return remainingCount != -1 ? remainingCount : turn; }
    bool isInForce() const { return left() > 0; }
    bool isByMatch() const { return !conditionCoefficients.empty(); }

    // Saves hold the younger half of the fields as a record of its own.
    template <class State>
    struct Younger {
        State& state;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            State& state = self.state;
            listFields(field, state.subStates, state.obliterateLinkTransform, state.versus,
                       state.isBattle, state.armorPenetration, state.isRelatedToCharacter,
                       state.startFileName, state.loopFileName, state.endFileName,
                       state.pileUpFirst, state.reductionDecreaseState, state.coefficients,
                       state.countDownEffects, state.obliterateEffects, state.disadvantageEffects,
                       state.consumeHpRate, state.hpCondition, state.untilGiveDamageUsed,
                       state.stockCount, state.plusValue, state.fixedValue, state.overwriteable,
                       state.ignoreObliterate, state.plusAttribute, state.plusType,
                       state.conditionCoefficients, state.coefficientsEnabled, state.maxCoefficient,
                       state.turnFrozen, state.specificIconEffects, state.specificIconOwner,
                       state.mainFrom, state.subFrom, state.mainTo, state.subTo, unused<bool>,
                       state.doubleStateCoefficient, state.doubleStateRate, state.pileupExpand,
                       state.damageReductionUsed, state.affectIndexesForMultiDisplay,
                       state.chainTiming, state.streakTapTimingEffects, state.streakTapOwner,
                       state.isShift, state.characterWeakTypes, state.whom.characterTags);
        }
    };

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        Younger<Self> younger{self};
        listFields(field, self.effectType, self.turn, self.turnAtSet, self.value, self.coefficient,
                   self.minCoefficient, self.range, self.altTrademark, self.count, self.location,
                   self.whom.characterTypes, self.whom.trademarks, self.badStates,
                   self.whom.positions, self.whom.characterCosts, self.whom.characterRarities,
                   self.whom.characterGroups, self.delayTargets, self.gutsCondition,
                   self.casterTeam, self.casterSkillId, self.pileUpCount, self.pileUpThisTurn,
                   self.attribute, self.effectFileName, self.turnCoefficient, self.elapsedTurns,
                   self.maxDamage, self.whom.targetSelf, self.percentCoefficient,
                   self.abnormalState, self.isActive, self.slots, self.storedEffect,
                   self.casterIndex, self.keepRequested, self.attackValue, self.attackCoefficient,
                   self.from, self.to, self.storedAmount, self.whom.isEvaluateOr, self.isDebuff,
                   self.isHigh, self.isDuplication, self.isUseValueKey, self.rates,
                   self.chainRateLimit, self.targetAbnormalTypes, self.plusCoefficient,
                   self.fixedCoefficient, self.valuesAt, self.coefficientsAt, self.countRates,
                   self.isContinued, younger);
    }
};

}  // namespace Quest
