#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "battle/data/CharacterRecord.h"
#include "battle/data/Codes.h"
#include "battle/data/FieldLists.h"
#include "battle/data/Unused.h"
#include "framework/core/WeakPointer.h"

// The parts of an Actor that hold its state; ActorSkills.h has those that hold its skills. The
// lists name what a save holds, in its order; what they leave out starts anew when a battle is
// resumed. Counts of turns run down; at 0 nothing of the kind is in force.
namespace Quest {

class Actor;

struct CharacterParameter {
    // The player's own character; 0 without one.
    uint64_t userCharacterId = 0;
    int characterId = -1;
    int characterGroupId = -1;
    std::string characterName;

    int gender = 0;
    int rarity = 1;
    int cost = 0;
    int level = 1;
    int exp = 0;

    Attribute attribute = Attribute::Power;
    // Laid over its own one; see Actor::attributeInForce().
    Attribute changedAttribute = Attribute::None;
    CharacterType characterType = CharacterType::None;
    CharacterType subCharacterType = CharacterType::None;
    // Strikers of this type hurt it more.
    CharacterType weakCharacterType = CharacterType::None;
    std::vector<int> characterTags;

    // The player has chosen attribute and types; a change of form keeps them.
    bool attributeLocked = false;

    // 1 to 5.
    int unitSize = 2;
    int64_t maxHealth = 500;
    // Before anything raises it.
    int64_t baseMaxHealth = 500;
    // What an enemy began with.
    int64_t initialHealth = 500;
    int64_t health = 500;
    std::vector<StaminaTrademark> staminaTrademarks;

    int64_t attack = 80;
    int baseAttack = 80;
    int defense = 60;

    // How near it goes to its target, and how far beside that point it stands.
    int attackDestination = 1;
    float attackDestinationOffset = 0;
    // Whether its attack pulls the target to it, and within how many frames.
    int attackType = 0;
    int attackFrame = 0;
    Arguments mapEffectResistances;
    int movementSpeed = 15;
    // Together with tapDifficulty it is part of the name of its hit marks.
    int combo = 0;

    int imitativeEffectId = -1;
    std::string hitEffectSsd;
    std::string hitEffectTexture;
    std::string tapDifficulty;
    std::string motionSsdPrefix;
    int characterMotionGroupId = 0;

    int staminaGaugeWidth = 3;
    int staminaGaugeHeight = 0;

    // Who is captain. An exchange can set two of them.
    bool isCoopFirstLeader = false;
    bool isLeader = false;
    bool isFriendLeader = false;
    bool isGuestLeader = false;
    // It was captain when its skill was used.
    bool wasCaptainAtSkill = false;

    // An enemy with little health left.
    bool isTired = false;
    // Made to look tired for some turns.
    bool isTiredForced = false;
    int tiredForcedTurns = 0;

    static constexpr float TIRED_RATIO = 0.2f;
    // In points on the screen.
    int unitWidth() const;
    int unitHeight() const;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(
            field, self.userCharacterId, self.characterId, self.characterGroupId,
            self.characterName, self.gender, self.rarity, self.cost, self.level, self.exp,
            self.attribute, self.characterType, self.subCharacterType, self.weakCharacterType,
            self.characterTags, self.attributeLocked, self.unitSize, self.maxHealth, self.health,
            self.staminaTrademarks, self.attack, self.baseAttack, self.defense,
            self.attackDestination, self.attackDestinationOffset, self.attackType, self.attackFrame,
            self.mapEffectResistances, self.movementSpeed, self.combo, self.imitativeEffectId,
            self.hitEffectSsd, self.hitEffectTexture, self.tapDifficulty, self.motionSsdPrefix,
            self.characterMotionGroupId, self.staminaGaugeWidth, self.staminaGaugeHeight,
            self.isCoopFirstLeader, self.isLeader, self.isFriendLeader, self.isGuestLeader,
            self.isTired, self.isTiredForced, self.tiredForcedTurns, self.baseMaxHealth,
            self.initialHealth, self.changedAttribute, unused<bool>, unused<bool>);
    }
};

// What only certain characters can do.
struct CharacterUniqueParameter {
    // Meat that the party has picked up with it.
    int mealsEaten = 0;
    int gearCount = 0;
    int gearCountMax = 0;
    // By how much a turn of attacks in the strongest form lowers the count.
    int gearCountStep = 0;

    int stealthTurns = 0;
    // Until it can hide again.
    int stealthCoolingTurns = 0;

    // While it is a toy: the place of the ally who carries it.
    int toyOwner = -1;
    float toyChainValue = 0;

    // Turns until the effects come that were sent to it; so long it avoids states.
    int zemaZemaTurns = 0;
    std::vector<float> zemaZemaCoefficients;
    std::vector<int> zemaZemaSkillTypes;
    std::vector<int> zemaZemaEffectTurns;
    // Who has sent them.
    int zemaZemaCaster = 0;
    // The turns have run down: the effects are due.
    bool zemaZemaDue = false;

    int renkoCount = 0;
    int renkoAddedThisTurn = 0;
    int renkoCountMax = 0;
    // By how much a turn of attacks in the strongest form lowers the count.
    int renkoCountStep = 0;
    int renkoAddLimit = 0;

    bool changeActionUsed = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.mealsEaten, self.gearCount, self.gearCountMax, self.gearCountStep,
                   self.stealthTurns, self.stealthCoolingTurns, self.toyOwner, self.toyChainValue,
                   self.zemaZemaTurns, self.zemaZemaCoefficients, self.zemaZemaSkillTypes,
                   self.zemaZemaEffectTurns, self.zemaZemaCaster, self.zemaZemaDue, self.renkoCount,
                   self.renkoCountMax, self.renkoCountStep, self.renkoAddLimit,
                   self.changeActionUsed);
    }
};

// Until one side has had its turn.
struct CharacterAttacks {
    bool actedThisTurn = false;
    // The rest of its attack is cut short.
    bool attackRequested = false;
    // It takes part in a cooperation.
    bool cooperationSub = false;
    // -1 while it is not tapped.
    int tapOrder = -1;
    // The slot that its attack has used up.
    Slot previousChanceSlot = Slot::Blank;

    // Settled with the turn's first tap: it can't be tapped before the next turn, or it has the
    // slot for striking together with others.
    bool sitsOut = false;
    bool hadJointSlot = false;

    // Its attack will use its skill for the last tap.
    bool lastTapPlanned = false;
};

// Until the party's next turn begins.
struct CharacterTurn {
    bool hasAttacked = false;
    bool skillFinished = false;
    bool usedSkill = false;
};

// What it does in this battle and turn.
struct CharacterStatus : CharacterAttacks, CharacterTurn {
    bool aiActDone = false;

    // Its skill was ready again at once; until it uses it.
    bool rebooted = false;
    int reboots = 0;
    int rebootMax = 0;
    // Until captains weigh their occasions anew, and until slots are drawn anew.
    bool usedSkillBySpecificCondition = false;
    bool usedSkillByAutoActivate = false;

    ActionState actionState = ActionState::Idle;

    // When its part of a cooperation begins.
    int cooperationStartFrame = 0;

    uint32_t attackHitIndex = 0;
    // How many attackers went before it when it was tapped; -1 waits for none.
    int waitMark = 0;

    Slot chanceSlot = Slot::Blank;
    // It has a slot in this turn.
    bool hasChanceSlot = false;

    // Attacks of an enemy.
    int aiAttackCount = 0;
    // It was called into the running wave.
    bool wasCalled = false;

    // 0: it is hungry; -1: it never gets hungry.
    int turnsUntilHungry = -1;
    double stockDamageHealing = 0;

    // Seen from the fortress: where its crew is, and where one lands who comes out.
    float fortressSeatX = 0;
    float fortressSeatY = 0;
    float fortressLandingX = 0;
    float fortressLandingY = 0;
    // Where the fortress itself goes to make room.
    float fortressRearX = 0;
    float fortressRearY = 0;

    int64_t recovery = 100;
    int baseRecovery = 100;

    // Saved up until it uses its skill.
    int64_t totalStockDamage = 0;
    int64_t totalOverHealed = 0;
    int64_t totalNormalDamage = 0;

    bool dyingStarted = false;
    // An attack has felled the enemy: its soul comes out as it flies off.
    bool hasLooseSoul = false;
    bool skipAutoActivateEffect = false;
    bool deathProcessed = false;

    // What it can do now.
    bool canDemonstrateLastTapSkill = false;
    bool canDemonstrateSuperCooperation = false;

    // Taps on others can bring its super cooperation about; attention is called to it when new.
    bool superCooperationReady = false;
    bool needSuperCooperationAttention = false;
    // Who can join that, as last looked for. SavedMemory keeps them.
    std::vector<WeakPointer<Actor>> superCooperationMembers;
    // Those of them who are enough together, with a bit for each one's place.
    std::vector<unsigned> superCooperationCrews;
    bool canDemonstrateRushAttack = false;
    bool rushAttackBecameAvailable = false;

    // Pulled to an attacker.
    float pullTargetX = 0;
    float pullTargetY = 0;
    int pullFrames = 0;
    bool pulled = false;

    // A hit of its latest attack was critical.
    bool struckCritically = false;

    // Its attack uses its skill for the last tap, or has used it in this turn.
    bool lastTapUsed = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.actedThisTurn, self.hasAttacked, self.aiActDone, unused<bool>,
                   self.skillFinished, self.usedSkill, self.rebooted, self.reboots, self.rebootMax,
                   self.actionState, unused<bool>, self.cooperationSub, unused<bool>,
                   self.cooperationStartFrame, self.attackRequested, self.attackHitIndex,
                   self.waitMark, self.tapOrder, unused<int64_t>, unused<int64_t>, unused<int64_t>,
                   self.chanceSlot, self.hasChanceSlot, unused<bool>, unused<int>,
                   self.aiAttackCount, unused<bool>, self.wasCalled, self.turnsUntilHungry,
                   self.stockDamageHealing, self.fortressSeatX, self.fortressSeatY,
                   self.fortressLandingX, self.fortressLandingY, self.fortressRearX,
                   self.fortressRearY, self.recovery, self.baseRecovery, self.totalStockDamage,
                   self.totalOverHealed, unused<int>, self.hasLooseSoul, self.dyingStarted,
                   self.skipAutoActivateEffect, unused<std::vector<int64_t>, 6, 0>,
                   self.totalNormalDamage, unused<bool>, self.deathProcessed,
                   self.usedSkillBySpecificCondition, self.usedSkillByAutoActivate,
                   self.canDemonstrateLastTapSkill, self.canDemonstrateSuperCooperation,
                   self.superCooperationReady, self.needSuperCooperationAttention,
                   self.canDemonstrateRushAttack, self.rushAttackBecameAvailable);
    }
};

// What stands between an enemy and all attacks.
struct Barrier {
    enum class Kind : int32_t { None = 0, Timing = 1, Slot = 2, Durability = 3 };

    int turns = 0;
    // Health, or hits of the right kind.
    int64_t count = 0;
    int64_t startCount = 0;
    Kind kind = Kind::None;
    // Which timings break it, as accepts() reads it (rules/TimingWorth.h).
    int tapTiming = 0;
    std::vector<int> slots;
    int64_t absorbed = 0;
    bool isBroken = false;

    bool isUp() const { return turns > 0 && count > 0; }
};

// What hinders or protects it alone. States of the whole party stand in its TeamStatus.
struct CharacterAbnormalState {
    int bindTurns = 0;
    int leaderSkillBindTurns = 0;
    int memberSkillBindTurns = 0;
    int skillBindTurns = 0;
    int skillTurnFixedTurns = 0;
    // How taps must be timed to wear these turns down.
    int skillTurnFixedTiming = 0;
    int silenceTurns = 0;
    int blownTurns = 0;

    // Its slot stays, and whose side has seen to that.
    int chanceSlotKeepTurns = 0;
    int chanceSlotKeepTeamValue = 0;

    int deadlyPoisonTurns = 0;
    int64_t deadlyPoisonDamage = 0;

    // Guts of enemies; the party's are one of its states.
    int gutsTurns = 0;
    // Its guts have held; that is seen once the attacker is back.
    bool gutsUsed = false;

    int counterTurns = 0;
    int64_t counterDamage = 0;

    Barrier barrier;

    bool slotConsumeDisplayPending = false;

    int paralyzeTurns = 0;
    // From 0 to 1.
    float paralyzeChance = 0;
    // In this turn.
    bool paralyzed = false;

    int stockedCount = 0;
    // How far its captain's skill grows by kills.
    int killTurnMax = 0;
    // Its place in the battle's drawn numbers; -1 for none.
    int persistRandom = -1;

    // Its slot has no effect.
    int slotDisabledTurns = 0;
    // Its slot stays until a tap of some timing: 10 x team + timing.
    int tapTimingLockSlotTurns = 0;
    int tapTimingLockSlotTeamValue = 0;

    // Its captain's skill acts, since it has used its own.
    int leaderSkillEnableTurns = 0;
    bool leaderSkillBindResisted = false;

    bool fainted = false;
    // How much more it is hurt.
    double faintFactor = 1.0;

    // Charmed: it doesn't attack.
    int amoramTurns = 0;
    int amoramLockedTurns = 0;
    int formidableTurns = 0;

    int enemyParalyzeTurns = 0;
    float enemyParalyzeChance = 0;
    bool enemyParalyzeFlag = false;
    bool paralysisDrawn = false;

    // A price on its head: for whom, and how much.
    double bountyHeadFactor = 0;
    std::vector<int> bountyHeadTypes;
    std::vector<int> bountyHeadAttributes;
    std::vector<int> bountyHeadTags;
    int bountyHeadTurns = 0;
    int bountyHeadValue = 0;
    bool bountyHeadEvaluateOr = false;

    // It acts before it could be charmed.
    bool preemptiveFlag = false;
    bool formidableFlag = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.bindTurns, self.leaderSkillBindTurns, self.memberSkillBindTurns,
                   self.skillBindTurns, self.blownTurns, self.chanceSlotKeepTurns,
                   self.chanceSlotKeepTeamValue, self.deadlyPoisonTurns, self.deadlyPoisonDamage,
                   self.gutsTurns, self.gutsUsed, unused<bool>, self.counterTurns,
                   self.counterDamage, unused<int64_t>, self.barrier.startCount,
                   self.barrier.absorbed, self.barrier.count, self.barrier.turns, self.barrier.kind,
                   self.barrier.tapTiming, self.barrier.isBroken, self.barrier.slots,
                   self.slotConsumeDisplayPending, self.paralyzeTurns, self.paralyzeChance,
                   self.paralyzed, self.stockedCount, self.killTurnMax, self.persistRandom,
                   self.leaderSkillEnableTurns, self.slotDisabledTurns, self.tapTimingLockSlotTurns,
                   self.tapTimingLockSlotTeamValue, unused<bool>, self.leaderSkillBindResisted,
                   unused<bool>, self.fainted, self.faintFactor, self.amoramTurns,
                   self.skillTurnFixedTurns, self.skillTurnFixedTiming, self.formidableTurns,
                   self.enemyParalyzeTurns, self.enemyParalyzeChance, self.enemyParalyzeFlag,
                   self.paralysisDrawn, self.amoramLockedTurns, self.silenceTurns,
                   self.bountyHeadFactor, self.bountyHeadTypes, self.bountyHeadAttributes,
                   self.bountyHeadTurns, self.bountyHeadValue, self.bountyHeadEvaluateOr,
                   self.bountyHeadTags);
    }
};

// Into what it has changed.
struct CharacterForm {
    // Until it changes back.
    int transformTurns = 0;
    // The chip shows how many turns are left.
    bool transformTurnsShown = false;
    // Changed by a skill.
    int skillTransformTurns = 0;

    // It is a toy.
    int toyTurns = 0;

    // The kind of effect that has changed it.
    int transformType = 0;
    // Enemies can't end the change.
    bool transformResistsCure = false;
    // States that end with the change.
    std::vector<int> transformLinkAbnormalStates;
    // Effects that come when the change ends.
    std::vector<SkillEffect> transformEffects;

    // Which of its other forms it wears; -1 for its own.
    int transformLevel = -1;
    bool transformKeepsLook = false;

    // Its captain's other skill acts, after a meal.
    int extraLeaderSkillTurns = 0;

    // It is another character for now.
    int changeCharacterTurns = 0;

    // It is up in the air.
    int jumpTurns = 0;
    // One of his turns has begun while his captain's skill let him jump.
    bool mayJump = false;

    // It is part of a combined party.
    int combineTurns = 0;
    // Until the party can combine again; reserved while it is combined.
    int combineReservedCoolingTurns = 0;
    int combineCoolingTurns = 0;

    // Which side of its skill is up.
    int changeSkillSwitch = 0;
    bool tiredByTransform = false;

    bool canExceedFromLeaderSkillTransform = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.transformTurns, self.transformTurnsShown, self.skillTransformTurns,
                   self.transformEffects, self.transformLevel, self.transformKeepsLook,
                   self.extraLeaderSkillTurns, self.jumpTurns, self.mayJump, self.combineTurns,
                   self.combineReservedCoolingTurns, self.combineCoolingTurns, unused<bool>,
                   self.changeCharacterTurns, self.transformType, self.transformResistsCure,
                   self.transformLinkAbnormalStates, self.toyTurns, self.changeSkillSwitch,
                   self.tiredByTransform, unused<bool>, unused<bool>, unused<bool>, unused<bool>,
                   self.canExceedFromLeaderSkillTransform);
    }
};

struct CharacterPlace {
    // Where it stands when it does nothing.
    float x = 0;
    float y = 0;
    float scale = 1;

    // 1 is the front, 2 the back.
    int column = 1;
    // 1 to 3.
    int row = 1;

    float currentX = 0;
    float currentY = 0;
    float currentScale = 1;

    // It looks the other way.
    bool reverse = false;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.x, self.y, self.scale, self.column, self.row, self.currentX,
                   self.currentY, self.currentScale, self.reverse);
    }
};

}  // namespace Quest
