#pragma once

#include <cstdint>

#include "data/character/CharacterType.h"

// The numbers that the server's quests, the saves and the partner's log share.
namespace Quest {

enum class Team : int32_t { None = 0, Allies = 1, Enemies = 2 };

constexpr Team otherTeam(Team team) {
    return team == Team::Allies ? Team::Enemies : Team::Allies;
}

// The names of its pictures for what characters have.
enum class Attribute : int32_t {
    None = CHARACTER_ATTRIBUTE_NONE,
    Power = CHARACTER_ATTRIBUTE_STRENGTH,
    Technical = CHARACTER_ATTRIBUTE_TECHNIQUE,
    Speed = CHARACTER_ATTRIBUTE_AGILITY,
    Heart = CHARACTER_ATTRIBUTE_SPIRIT,
    Intellect = CHARACTER_ATTRIBUTE_INTELLIGENCE,
};

enum class CharacterType : int32_t {
    None = CHARACTER_TYPE_NONE,
    Fight = CHARACTER_TYPE_HAND_TO_HAND,
    Slash = CHARACTER_TYPE_BLADE_WEAPON,
    Pile = CHARACTER_TYPE_BLUNT_WEAPON,
    Shot = CHARACTER_TYPE_MISSILE_WEAPON,
    Freedom = CHARACTER_TYPE_FREEDOM,
    Ambition = CHARACTER_TYPE_AMBITION,
    Polymath = CHARACTER_TYPE_POLYMATH,
    Strong = CHARACTER_TYPE_STRONG,
    Reinforce = CHARACTER_TYPE_REINFORCE,
    Evolution = CHARACTER_TYPE_EVOLUTION,
};

// Quests and lists count the types without a gap; 0 is for what is none.
constexpr int CHARACTER_TYPE_COUNT = 11;
constexpr int typeIndex(CharacterType type) {
    switch (type) {
    case CharacterType::Reinforce: return 9;
    case CharacterType::Evolution: return 10;
    default:
        return type >= CharacterType::Fight && type <= CharacterType::Strong
                   ? static_cast<int>(type)
                   : 0;
    }
}
constexpr CharacterType typeOfIndex(int index) {
    return index == 9 || index == static_cast<int>(CharacterType::Reinforce)
               ? CharacterType::Reinforce
           : index == 10 || index == static_cast<int>(CharacterType::Evolution)
               ? CharacterType::Evolution
               : static_cast<CharacterType>(index >= 1 && index <= 8 ? index : 0);
}

// What lies in a character's slot.
enum class Slot : int32_t {
    Blank = 0,
    Power,
    Technical,
    Speed,
    Heart,
    Intellect,
    Palsy,
    SuperObstacle,
    Poison,
    MegaBomb,
    Wa,
    Sorbel,
    Rainbow,
    Giant,
    Obstacle,
    Meat,
    Cooperation,
    Bomb,
};
constexpr int SLOT_COUNT = 18;

// What a fallen enemy leaves. The result of a quest shows how precious its items are by the same
// numbers.
enum class DropKind : int32_t {
    None = 0,
    Wanted,
    WoodenChest,
    Money,
    GoldenChest,
    RainbowChest,
    SilverChest,
    SecondRainbowChest,
};

// How well a tap was timed.
enum class Timing : int32_t {
    None = 0,
    Early = 1,
    Good = 2,
    Great = 3,
    Perfect = 5,
    Impossible = 6,
    Late = 7,
    HungryPerfect = 8,
    ToyPerfect = 9,
    RushPerfect = 10,
    FinishPerfect = 11,
};

enum class ActionState : int32_t {
    Idle = 0,
    Requested,
    Attacking,
    Returning,
    Stopped,
    UsesSkill,
    Dying,
    DyingActs,
    Dead,
};

enum class Motion : int32_t {
    None = 0,
    Wait = 1,
    Tired = 2,
    Ready = 3,
    Go = 4,
    Attack = 5,
    Back = 6,
    Finish = 7,
    Cooperation = 10,
    Rush1 = 11,
    Rush2 = 12,
    Rush3 = 13,
    Rush4 = 14,
    Damage = 15,
    Fall = 16,
    StepForward = 18,
    Hold = 19,
    Scroll = 20,
    Entrance = 21,
    // A captain has jumped out of reach.
    Aloft = 29,
    // A member inside a combined party.
    Hidden = 30,
};

enum class ExceedStatus : int32_t { None = 0, Wait, PreReady, Ready, PreActive, Active };
enum class ExceedKind : int32_t { Attribute = 1, Type, Multiple };

enum class SupportState : int32_t { None = 0, Armed, Pending, Shown, Ended };
enum class SupportTerm : int32_t { None = 0, Once, Turn, Round };

enum class CoopActionStatus : int32_t { None = 0, Ready, Used };

enum class SkillKind {
    None,
    Skill,
    Exceed,
    Versus,
    Ship,
    Captain,
    Member,
    Potential,
    Support,
    LastTap,
    SuperCooperation,
    Cooperation,
    Rush,
    Initial,
    CoopAction,
    // Into another form, by a skill of its own.
    Change,
};

// What hurts somebody. Figures recoil by it, and some states and skills answer certain kinds only.
enum class DamageKind : int32_t {
    None = 0,
    Attack = 1,
    Cooperation = 2,
    Skill = 3,
    // Blows after an attack, and what a side does to itself.
    AfterAttack = 4,
    // Poison, burns and bombs.
    OverTime = 5,
    Map = 6,
    // Never raised and never limited.
    Exempt = 8,
    PiercingSkill = 9,
};

// When an enemy acts, and what it does then.
enum class BehaviorTrigger : int32_t {
    Turn = 0,
    Preemptive = 1,
    Reaction = 3,
    Death = 4,
    OnSkill = 5,
    OnExceed = 6,
    OnState = 7,
};
enum class ActKind : int32_t {
    None = 0,
    Speech = 1,
    Skill,
    Twice,
    Charge,
    Motion,
    RunAway,
    Redirect,
    Talk,
};

}  // namespace Quest
