#pragma once

#include <cstddef>
#include <cstdint>

#include "arenafight/data/Teams.h"

namespace arenafight {

// In points of the field.
struct Place {
    float x = 0;
    float y = 0;

    bool operator==(const Place&) const = default;
};

// Numbers that the screen shares.
enum class Facing : uint8_t { Right = 1, Left = 2 };

constexpr Facing reversed(Facing facing) {
    return facing == Facing::Right ? Facing::Left : Facing::Right;
}

enum class Action : uint8_t {
    Waits = 0,
    Acts = 1,
    UsesSkill = 2,
    Falls = 3,
    Dead = 4,
    Enters = 6,
    Tired = 7,
    FliesOut = 8,
    Out = 9,
};

enum class MotionKind : uint8_t {
    Wait,
    Tired,
    Walk,
    Attack,
    Counter,
    Poison,
    Stagger,
    KnockBack,
    Paralysed,
    Fail,
    Skill,
    Act,
    Fall,
    ThrownOut,
    Revive,
    Finish,
};

// One thing that a fighter does for some ticks.
struct Motion {
    MotionKind kind = MotionKind::Wait;
    Facing facing = Facing::Right;
    bool hasBegun = false;
    // Tells it from all others of the fight.
    int serial = 0;
    // In ticks. Without a length it lasts until something else comes.
    int age = 0;
    int length = 0;
    Place from;
    Place to;
    // The first step of a long way.
    bool startsRun = false;

    // Whom it concerns, and how an attack goes.
    FighterId target = NOBODY;
    float factor = 1;
    int delay = 0;
    int struck = 0;
    size_t behaviour = 0;
    bool isConfused = false;
    bool knocksBack = false;
    bool isCritical = false;
    bool isMissed = false;
    bool isGuarded = false;
};

}  // namespace arenafight
