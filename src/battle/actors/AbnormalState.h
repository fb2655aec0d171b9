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

struct AbnormalState;

// The younger half of a state's fields; saves hold it as a record of its own.
struct AbnormalStateExtras {
    Criteria whom;
    // Of states that add up: each part with turns of its own.
    std::vector<AbnormalState> subStates;

    bool obliterateLinkTransform = false;
    bool versus = false;
    // It lasts until the next wave.
    bool isBattle = false;
    bool isShift = false;
    bool armorPenetration = false;
    // Skills that end all states leave it alone.
    bool isRelatedToCharacter = false;

    // Animations of a map that hurts.
    std::string startFileName;
    std::string loopFileName;
    std::string endFileName;

    bool pileUpFirst = false;
    // 1: its cut of damage was lowered.
    int reductionDecreaseState = 0;

    std::vector<float> coefficients;

    // One step after another.
    std::vector<std::vector<SkillEffect>> countDownEffects;
    std::vector<SkillEffect> obliterateEffects;
    std::vector<SkillEffect> disadvantageEffects;
    float consumeHpRate = 0;

    // Ends after so much damage, whatever the turns.
    int64_t hpCondition = 0;
    bool untilGiveDamageUsed = false;
    bool damageReductionUsed = false;

    // Uses left.
    int stockCount = 0;

    bool overwriteable = false;
    bool ignoreObliterate = false;

    int64_t plusValue = 0;
    int64_t fixedValue = 0;
    // The coefficient for all other slots; a pressure can leave nothing of it.
    bool coefficientsEnabled = true;
    double maxCoefficient = 0;

    bool turnFrozen = false;

    // Come with a certain icon, or with well timed taps.
    std::vector<SkillEffect> specificIconEffects;
    int specificIconOwner = -1;

    // Types that it changes.
    std::vector<int> mainFrom;
    std::vector<int> subFrom;
    int mainTo = 0;
    int subTo = 0;

    std::vector<int> chainTiming;
    std::vector<SkillEffect> streakTapTimingEffects;
    int streakTapOwner = -1;

    // Of a state that doubles others; rate 0 adds the coefficient.
    double doubleStateCoefficient = 0;
    double doubleStateRate = 0;
    bool pileupExpand = false;

    // For three kinds of attack.
    std::vector<float> plusAttribute;
    std::vector<float> plusType;

    // By whether type and attribute match: both, the attribute, the type, none.
    std::vector<double> conditionCoefficients;

    // Whom the partner sees under it, by originalSlotIndex.
    std::vector<int> affectIndexesForMultiDisplay;
    std::vector<int> characterWeakTypes;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.subStates, self.obliterateLinkTransform, self.versus, self.isBattle,
                   self.armorPenetration, self.isRelatedToCharacter, self.startFileName,
                   self.loopFileName, self.endFileName, self.pileUpFirst,
                   self.reductionDecreaseState, self.coefficients, self.countDownEffects,
                   self.obliterateEffects, self.disadvantageEffects, self.consumeHpRate,
                   self.hpCondition, self.untilGiveDamageUsed, self.stockCount, self.plusValue,
                   self.fixedValue, self.overwriteable, self.ignoreObliterate, self.plusAttribute,
                   self.plusType, self.conditionCoefficients, self.coefficientsEnabled,
                   self.maxCoefficient, self.turnFrozen, self.specificIconEffects,
                   self.specificIconOwner, self.mainFrom, self.subFrom, self.mainTo, self.subTo,
                   unused<bool>, self.doubleStateCoefficient, self.doubleStateRate,
                   self.pileupExpand, self.damageReductionUsed, self.affectIndexesForMultiDisplay,
                   self.chainTiming, self.streakTapTimingEffects, self.streakTapOwner, self.isShift,
                   self.characterWeakTypes, self.whom.characterTags);
    }
};

// A good or bad state of a party or its enemies. The table of a TeamStatus has one for each kind.
struct AbnormalState : AbnormalStateExtras {
    StateKind abnormalState = StateKind::None;
    // Set, and not ended yet.
    bool isActive = false;
    int turn = 0;
    // Uses or turns that count in place of the turns unless it is -1.
    int remainingCount = -1;
    // Since it was set.
    int elapsedTurns = 0;

    // What has set it.
    EffectType effectType = EffectType::None;
    // Of a delay: the turns that it began with.
    int turnAtSet = 0;
    int64_t value = 0;
    double coefficient = 0;
    double minCoefficient = 0;

    std::vector<int> range;
    // The attribute that it gives.
    int altTrademark = 0;
    int count = 0;
    std::string location;
    std::vector<int> badStates;

    // Who is delayed, by originalSlotIndex.
    std::vector<int> delayTargets;
    std::vector<int> delayExtendTargets;
    std::vector<int> slots;
    std::vector<int> rates;

    // Comes later.
    SkillEffect storedEffect;
    // The least share of health at which guts hold.
    float gutsCondition = 0;

    Team casterTeam = Team::None;
    // The skill that it came from.
    int casterSkillId = -1;

    // How often it was piled up.
    int pileUpCount = 0;
    bool pileUpThisTurn = false;
    Attribute attribute = Attribute::None;
    std::string effectFileName;

    double turnCoefficient = 0;
    // What it is limited to.
    int64_t maxDamage = 0;
    double percentCoefficient = 0;

    int64_t attackValue = 0;
    double attackCoefficient = 0;

    std::vector<int> from;
    std::vector<int> to;
    // What a state has put by.
    double storedAmount = 0;

    bool isDebuff = false;
    bool isHigh = false;
    bool isUseValueKey = false;
    bool isDuplication = false;

    double chainRateLimit = 0;
    // By originalSlotIndex.
    int casterIndex = -1;
    std::vector<int> targetAbnormalTypes;
    double plusCoefficient = 0;
    double fixedCoefficient = 0;

    // What it is worth for each way to be meant: types, attributes, positions, groups.
    std::vector<int64_t> valuesAt = std::vector<int64_t>(4, 0);
    std::vector<double> coefficientsAt = std::vector<double>(4, 0);
    std::vector<double> countRates;
    // It holds several effects.
    bool isContinued = false;

    // What its icon still has to show.
    bool obliterateRequested = false;
    bool pileUpRequested = false;
    bool extendTurnRequested = false;
    bool keepRequested = false;
    bool specifiedTurnBuffEnded = false;

    int64_t maxValue = 0;
    bool countDownRequested = false;

    // It outlives the state that stands for it.
    bool keptByAilmentDamageUp = false;
    bool overwriteRequested = false;
    bool pressureRequested = false;
    bool multiLastTapEnhanceRequested = false;
    bool decreaseRequested = false;

    // Turns or uses left, whichever count.
    int left() const { return remainingCount != -1 ? remainingCount : turn; }
    bool isInForce() const { return left() > 0; }
    bool isByMatch() const { return !conditionCoefficients.empty(); }

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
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
                   self.isContinued, part<AbnormalStateExtras>(self));
    }
};

}  // namespace Quest
