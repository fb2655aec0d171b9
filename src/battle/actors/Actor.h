#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "battle/actors/ActorSkills.h"
#include "battle/actors/ActorState.h"
#include "battle/actors/HitFrames.h"
#include "battle/data/Codes.h"
#include "engine/Object.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

// A character in the battle, ally or enemy. Its party owns it; everybody else points to it weakly.
class Actor : public engine::Object {
public:
    CharacterParameter parameter;
    CharacterUniqueParameter uniqueParameter;
    CharacterStatus status;
    CharacterAbnormalState abnormalState;
    CharacterForm uniqueAbnormalState;
    CharacterPlace transform;

    Skill skill;
    Skill exceedAttributeSkill;
    Skill exceedTypeSkill;
    Skill exceedMultipleSkill;
    Skill lastTapSkill;
    Skill superCooperation;
    Skill rushAttack;
    // What it adds when a fellow uses his super cooperation.
    Skill fellowEffect;
    Skill initialSkill;
    Skill coopAction;
    // The skill that an enemy has chosen for its present act.
    Skill actSkill;
    VersusSkill versusSkill;

    PassiveSkillState leaderSkill;
    std::array<PassiveSkillState, 2> memberSkills;
    std::array<PassiveSkillState, 3> potentialSkills;
    PassiveSkillState changeSkill;
    PassiveSkillState superChangeSkill;
    PassiveSkillState supportSkill;
    LeaderShift leaderShift;

    EnemyAI enemyAI;
    CharacterDrop drop;

    Team team = Team::None;
    // The place in its party, for the whole battle, and the number of its record in the deck.
    int originalSlotIndex = 0;
    // The chip that stands for it now. Enemies never change theirs.
    int slotIndex = 0;
    // A copy of the partner's character.
    bool isPartners = false;

    // Which skills it has; those of others stay as they were.
    bool hasSkill = false;
    bool isActionSkill = false;
    bool usesExceedAttributeSkill = false;
    bool usesExceedTypeSkill = false;
    bool usesExceedMultipleSkill = false;
    bool hasVersusSkill = false;
    bool hasLastTapSkill = false;
    bool hasSuperCooperation = false;
    bool hasRushAttack = false;
    bool hasFellowEffect = false;
    bool hasInitialSkill = false;
    bool hasCoopAction = false;
    bool hasChangeAction = false;
    bool hasSuperChangeSkill = false;
    bool hasSupportSkill = false;
    bool leaderSkillEnabled = false;
    bool memberSkillEnabled = false;
    bool secondMemberSkillEnabled = false;
    bool potentialSkillEnabled = false;
    // Whom its exceed skills strengthen.
    CharacterType exceedCharacterType = CharacterType::None;
    std::vector<int> extraExceedTrademarks;
    std::vector<int> extraExceedTypes;
    // It is one of several characters who share its place.
    bool isChildForm = false;
    // The groups of the others that it can change into. Not saved.
    std::vector<int> formGroupIds;
    bool hasDifferentChildAbility = false;
    // How many other forms it has.
    int transformSelectCount = 0;
    // Whose files its skill shows, as it is now and as it was at first.
    int skillEffectId = 0;
    int firstSkillEffectId = 0;

    Motion motion = Motion::None;
    int motionFrame = 0;
    HitFrames attackHitFrames;
    // Of the first tap of a rush, those after it, and the last.
    std::array<HitFrames, 3> rushHitFrames;
    // -3 to 3: how much harder its taps are to time.
    int hitFrameChangeLevel = 0;
    // How the tap was timed that sent it to strike, later the next one: so hard it strikes.
    Timing lastTapTiming = Timing::None;
    // How the next tap was timed while it struck: that ends its attack and saves what has come out.
    Timing lastStopTiming = Timing::None;
    // That tap came before the last hit but one, also where it counts as perfect in any case.
    bool wasStoppedEarly = false;
    bool lastTapBrokeBarrier = false;
    WeakPointer<Actor> target;
    WeakPointer<Actor> supportActor;
    WeakPointer<Actor> supportedActor;
    int64_t turnDamageTaken = 0;
    // How each slot suits it: 1, 0 or -1.
    std::array<int, SLOT_COUNT> chanceSlotResults{};

    std::string subName;
    std::string description;
    std::vector<std::string> hitSounds;
    std::vector<std::string> attackVoices;
    std::string dyingVoice;
    std::string knockbackVoice;
    std::string changeVoice;
    std::string exceedAttributeVoice;
    std::string exceedTypeVoice;
    std::string exceedMultipleVoice;
    int money = 0;
    std::string finishMessageText;
    std::string finishMessageVoiceFileName;
    int finishMessageCharacterId = 0;
    std::string supportMessageText;
    std::string targetedSupportMessageText;
    std::string supportMessageTargetGroups;

    // The changed one, or its own.
    Attribute attributeInForce() const;
    // With some enemies it changes with their health.
    Attribute ownAttribute() const;
    // Not dying and not dead.
    bool isStanding() const { return status.actionState < ActionState::Dying; }
    // Whoever still has a last act counts, too.
    bool isLeft() const { return isStanding() || status.actionState == ActionState::DyingActs; }
    bool isDead() const { return status.actionState == ActionState::Dead; }
    bool isAlive() const { return parameter.health > 0; }
    bool isBlownAway() const { return abnormalState.blownTurns > 0; }
    // Turns count only up to 99 of them.
    bool isBlownForGood() const { return abnormalState.blownTurns > 99; }
    bool isHeld() const { return isBound() || abnormalState.fainted; }
    // There to act and to be struck.
    bool isOnField() const { return isStanding() && !isBlownAway(); }
    bool isBound() const { return abnormalState.bindTurns > 0; }
    bool isHungry() const { return status.turnsUntilHungry == 0; }
    // No state can be given to it now.
    bool avoidsStates() const;
    bool hasCaptainMark() const;
    bool isMultipleCharacter() const { return isChildForm; }

    bool hasExceedSkill() const;
    Skill& exceedSkill();
    const Skill& exceedSkill() const;

    // Health is written here, so that an enemy looks tired when little is left.
    void setHealth(int64_t health);
    void setMaxHealth(int64_t maxHealth);

    // The numbers in the names of its files and those of its skill.
    std::string fileKey() const;
    std::string skillFileKey() const;
};

}  // namespace Quest
