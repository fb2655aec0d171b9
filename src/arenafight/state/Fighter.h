#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "arenafight/data/FightDescription.h"
#include "arenafight/data/SkillKinds.h"
#include "arenafight/state/Motion.h"
#include "data/arena/FighterLog.h"

namespace arenafight {

// What holds for a time, in the order in which it runs down.
enum class State : uint8_t {
    Bound,
    SkillBound,
    Paralysed,
    Taunting,
    Poisoned,
    HalvedHealth,
    HalvedAttack,
    HalvedRestoration,
    HalvedArmour,
    HalvedSpeed,
    Countering,
    Healing,
    Confused,
    Shield,
    Out,
    Unhealable,
    // The first of the chances to avoid a kind of effect, each with its own time.
    Avoiding,
};

constexpr size_t AVOIDANCES = SkillKinds::LastAvoidance - SkillKinds::FirstAvoidance + 1;
constexpr size_t STATES = static_cast<size_t>(State::Avoiding) + AVOIDANCES;

struct PoisonEntry {
    int ticks = 0;
    float share = 0;
};

struct HealingEntry {
    int ticks = 0;
    int interval = 0;
    int waited = 0;
    int value = 0;
};

struct States {
    static constexpr size_t MOST_POISONS = 10;

    // In ticks. Those of the two lists are told by their longest entry.
    std::array<int, STATES> ticks{};
    std::vector<PoisonEntry> poisons;
    std::vector<HealingEntry> healings;
    std::array<float, AVOIDANCES> avoidChances{};
    float counterFactor = 1;
    int shieldPoints = 0;

    int& operator[](State state) { return ticks[static_cast<size_t>(state)]; }
    bool has(State state) const { return ticks[static_cast<size_t>(state)] > 0; }
};

// The values that rise and fall, by their numbers in effects.
enum class Raise : uint8_t {
    Attack = 1,
    Restoration = 2,
    Health = 3,
    Armour = 4,
    Speed = 5,
    KnockBack = 6,
    Miss = 7,
    Avoid = 8,
    Guard = 9,
    Critical = 10,
    Attribute = 11,
    GaugeSpeed = 12,
};

struct Fighter {
    // Null for a number that nobody has.
    const FighterDescription* description = nullptr;
    FighterId id = NOBODY;
    Team team = Team::Own;
    bool isCaptain = false;
    bool isBoss = false;
    int groupId = 0;

    int health = 1;
    int greatestHealth = 1;
    // The cell where he will stand, and the place where he is seen.
    Cell cell;
    Place place;
    Facing facing = Facing::Right;

    Action action = Action::Waits;
    // The first one runs, the others wait.
    std::vector<Motion> motions;
    // An attack holds him, his own or another's; a boss is held by several.
    bool isLocked = false;
    int attackers = 0;
    // Ticks for which his attack stands still.
    int stopped = 0;

    // His claims to act.
    std::vector<double> timers;
    double timerAtFall = 0;
    int priority = 0;
    int knockoutOrder = 0;
    // No list of the fallen has him yet.
    bool hasJustFallen = false;
    size_t behaviour = 0;
    FighterId target = NOBODY;
    // How often in a row it was his turn and he could do nothing.
    int fruitlessTurns = 0;

    int gauge = 0;
    float charge = 0;
    float chargeRate = 1;
    int superUses = 1;
    // The condition of his super skill was met once, and need not be any more.
    bool wasSuperReady = false;
    // His abilities, those of the stage last, and for how long each has waited.
    std::vector<std::shared_ptr<const Skill>> abilities;
    std::vector<int> periods;

    States states;
    std::array<int, FighterLog::RAISES> raises{};
    // Lives with his last health until he has acted once more.
    bool isHeld = false;
    bool isOverkilled = false;
    bool isReviving = false;
    FighterId killer = NOBODY;
    // The fighter whom he strikes will strike back.
    bool isCountered = false;
    // How he took the effect that is being applied.
    bool hasResisted = false;
    bool hasAvoided = false;
    FighterLog log;

    bool has(State state) const { return states.has(state); }
    bool hasFallen() const { return action == Action::Falls || action == Action::Dead; }
    bool isOut() const { return action == Action::FliesOut || action == Action::Out; }
    bool stands() const { return !hasFallen() && !isOut(); }
    bool isBusy() const { return isLocked || motions.size() > 1; }
    const std::shared_ptr<const Skill>& activeSkill() const { return description->activeSkill; }
    int gaugeSize() const { return activeSkill()->interval; }
    bool isGaugeFull() const { return activeSkill() && gauge >= gaugeSize(); }
    // Columns between him and whom he strikes.
    int stride() const {
        return description->reach == 2 || description->reach == 3 ? description->reach : 1;
    }
    double largestTimer() const;
    size_t largestTimerIndex() const;
};

}  // namespace arenafight
