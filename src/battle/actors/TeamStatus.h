#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "battle/actors/AbnormalState.h"
#include "battle/data/Unused.h"

namespace Quest {

// Why the party has fallen.
enum class GameOverReason {
    None = 0,
    BetweenWaves,
    AtTurnStart,
    BeforeAttack,
    AfterAttack,
    Revived,
    Resumed,
    AtWaveIntro,
};

struct SkillUses {
    int skillId = 0;
    int count = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.skillId, self.count);
    }
};

// What ends together lies together, and is emptied as a whole: part<TeamRound>(status) = {}.

// Until one side has had its turn.
struct TeamAttacks {
    // Groups of characters whose skills were used in this turn.
    std::vector<int> usedSkillGroupIds;
    bool useEnemyCountAtAttack = false;
    std::vector<Timing> lastTurnChainTimings;
    std::vector<Timing> lastTurnFullChainTimings;
};

// Until both sides have had theirs, the wave is won or the fallen party stands up.
struct TeamRound {
    // No more good states for the party.
    bool noAdvantages = false;
    bool enemyTurnLeaderSkillFlag = false;
    bool lastTurnDamageRecorded = false;
    int64_t damageSinceAfterAttack = 0;
    // Healing that was collected for the end of the turn. What a fallen party hasn't eaten is gone,
    // also if a map raises it.
    int sorbelCount = 0;
    int64_t sorbelAmount = 0;
};

// Until the party's next turn begins.
struct TeamTurn {
    int64_t limitedDamageCount = 0;
    int turnSkillUses = 0;
    // The lowest limit of skills that may be used so often in all, and how often they were.
    int skillConditionLimit = 0;
    int skillConditionUses = 0;
};

// Put off to a later turn. A party that was paid for loses it.
struct TeamPlans {
    // Effects for the next turn and for a certain one: as set, and as they come into effect.
    std::vector<AbnormalState> nextTurnInfo;
    std::vector<AbnormalState> nextTurnAffectInfo;
    bool nextTurnAffectReady = false;
    std::vector<AbnormalState> specifiedTurnInfo;
    std::vector<AbnormalState> specifiedTurnAffectInfo;
    bool specifiedTurnBuff = false;
    AbnormalState nextAfterAttackInfo;

    // The chain that goes on in the next turn, and what has come over from the last one.
    AbnormalState chainEffectToTheNextTurnInfo;
    AbnormalState chainEffectToTheNextTurnAffectInfo;
    bool chainEffectFlag = false;

    // The step of a count-down that is due.
    std::vector<SkillEffect> countdownEffects;
    bool countdownActive = false;
};

// The parts of a TeamStatus that saves hold as records of their own.

struct TeamEffects : TeamAttacks, TeamRound, TeamTurn, TeamPlans {
    // Perfect taps, until they burn the party as the enemies' turn passes.
    int burnTapPerfectCount = 0;
    // What skills have added to the party's most health, and taken off it.
    int64_t addedMaxHp = 0;
    int64_t decreasedMaxHp = 0;
    int64_t maxHpAtSkillStart = 0;

    // Nothing has hurt the party in the whole battle.
    bool isUnharmed = true;

    // What a map that lies over the field does as a wave opens, and as a turn ends.
    std::vector<SkillEffect> mapAfterAttackWaveStartEffects;
    std::vector<SkillEffect> mapAfterAttackTurnEndEffects;
    bool mapAfterAttackUsed = false;

    // Asked only while countdownActive and useEnemyCountAtAttack are set.
    int countdownCasterIndex = 0;
    int enemyCountAtAttack = 0;

    std::vector<SkillUses> limitedUsingSkills;
    std::vector<SkillEffect> multiBattleSkillEffects;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, unused<int64_t>, self.burnTapPerfectCount, self.addedMaxHp,
                   self.decreasedMaxHp, unused<std::vector<int>>, unused<bool>, unused<bool>,
                   self.isUnharmed, unused<bool>, self.mapAfterAttackWaveStartEffects,
                   self.mapAfterAttackTurnEndEffects, self.mapAfterAttackUsed,
                   self.countdownEffects, unused<int64_t, -1>, unused<int64_t>, unused<int, -1>,
                   self.countdownCasterIndex, self.countdownActive, self.useEnemyCountAtAttack,
                   self.enemyCountAtAttack, unused<bool>, self.chainEffectToTheNextTurnInfo,
                   self.chainEffectToTheNextTurnAffectInfo, self.chainEffectFlag,
                   self.usedSkillGroupIds, self.noAdvantages, unused<int>, self.limitedUsingSkills,
                   unused<std::vector<int>>);
    }
};

struct FortressStatus {
    int64_t fortressHealth = 0;
    int64_t fortressMaxHealth = 0;
    bool fortressActive = false;
    // The slotIndex of the ally who is the fortress; ask BattleField::fortressActor().
    int fortressSlot = 0;
    // Who carries toys, as the partner's game wants to know it.
    int toyCharacterId = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.fortressHealth, self.fortressMaxHealth, self.fortressActive,
                   self.fortressSlot, unused<bool>, self.toyCharacterId);
    }
};

// What exceed skills have switched on for the party.
struct ExceedEffects {
    std::vector<Attribute> exceedAttributes;
    std::vector<CharacterType> exceedTypes;
    std::vector<int> triggeredExceedTypes;
    int lastTriggeredExceedType = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.exceedAttributes, self.exceedTypes, self.triggeredExceedTypes,
                   self.lastTriggeredExceedType);
    }
};

// What holds for the whole party, and the states of both sides.
struct TeamStatus : TeamEffects, FortressStatus, ExceedEffects {
    int64_t teamHp = 0;
    int64_t totalMaxHp = 0;
    // Before the last change.
    int64_t teamHpBefore = 0;
    int64_t totalMaxHpBefore = 0;
    // Health beyond the most.
    int64_t hpExtra = 0;
    int64_t initialHp = 0;
    // As conditions see it: it changes between skills only, by settleHealth().
    int64_t conditionHp = 0;

    // As the party's next turn begins, the first of each pair becomes the second.
    int64_t healedThisTurn = 0;
    int64_t healedLastTurn = 0;
    bool wasDamaged = false;
    bool wasAngered = false;
    // Until the party's next turn begins.
    bool shortenSkillTurnByTakenDamage = false;
    bool killedThisTurn = false;
    // Turns in a row in which an enemy has fallen.
    int killTurnCount = 0;

    // With a turn's first tap the first becomes the second.
    int64_t healedSinceAttack = 0;
    int64_t healedBeforeAttack = 0;
    // Until a turn's first tap; damageSinceAttack ends with the wave, too.
    int64_t damageSinceAttack = 0;
    int64_t lastTurnDamage = 0;
    int64_t lastTurnOverkill = 0;

    // Healing that taps have earned, until the party's attacks end.
    int64_t tapTimingHealPoint = 0;
    // Healing that is put by until the wave is won.
    double stockDamageHealing = 0;
    // What healing costs the party as the enemies' turn passes.
    int64_t cureSlotConversionAmount = 0;

    std::vector<AbnormalState> states = std::vector<AbnormalState>(STATE_COUNT);
    // Of the whole battle.
    std::map<int, int> skillUseCounts;
    std::map<int, int> skillUseCountsByGroup;

    int shipChargeTurns = 0;
    int shipTurnsLeft = 0;
    bool hasShipSkill = false;

    // Column x 10 + row of the enemy that the player has marked in this wave; -1 for none.
    int lockSelectTarget = -1;
    // The place of the member who has changed places with the captain; -1 for none.
    int exchangeState = -1;
    GameOverReason gameOverReason = GameOverReason::None;

    // Who holds a bomb, and how large it is, until they explode between two turns.
    std::vector<std::pair<int, int>> foldBombItems;

    // By how much a super cooperation has raised characters with certain tags.
    std::map<int, int> superCoopBoostLevels;

    // Until the wave is won.
    bool supportWaveConditionChecked = false;
    // Since the first wave has opened.
    bool blocksAutoActivate = false;
    // The crew's common guts are drawn anew each turn, and save it once in a battle.
    int crewGutsUsed = 0;
    int crewGutsHold = 0;

    // An unknown number gives a state that is never in force.
    const AbnormalState& state(StateKind kind) const;
    AbnormalState& state(StateKind kind);
    bool isInForce(StateKind kind) const { return state(kind).isInForce(); }
    // From now on conditions see the party's health as it is.
    void settleHealth() { conditionHp = teamHp; }

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.teamHp, self.totalMaxHp, self.healedThisTurn, self.healedLastTurn,
                   self.sorbelCount, self.sorbelAmount, self.states, self.initialHp,
                   self.skillUseCounts, self.skillUseCountsByGroup, self.damageSinceAttack,
                   self.lastTurnDamage, self.lastTurnOverkill, self.crewGutsUsed, self.crewGutsHold,
                   unused<int>, self.gameOverReason, self.foldBombItems, self.lastTurnChainTimings,
                   self.lastTurnFullChainTimings, unused<bool>, self.nextTurnAffectReady,
                   self.nextTurnInfo, self.nextTurnAffectInfo, unused<bool>, unused<bool>,
                   self.lastTurnDamageRecorded, self.shipChargeTurns, self.shipTurnsLeft,
                   self.hasShipSkill, self.lockSelectTarget, unused<bool>, self.killTurnCount,
                   self.tapTimingHealPoint, self.stockDamageHealing, self.exchangeState,
                   self.killedThisTurn, self.turnSkillUses, self.wasDamaged, self.wasAngered,
                   self.supportWaveConditionChecked, self.blocksAutoActivate,
                   self.enemyTurnLeaderSkillFlag, self.specifiedTurnInfo,
                   self.specifiedTurnAffectInfo, self.specifiedTurnBuff,
                   self.shortenSkillTurnByTakenDamage, self.damageSinceAfterAttack, self.hpExtra,
                   self.healedSinceAttack, self.healedBeforeAttack, self.nextAfterAttackInfo,
                   self.teamHpBefore, self.totalMaxHpBefore, self.limitedDamageCount,
                   self.cureSlotConversionAmount);
    }
};

}  // namespace Quest
