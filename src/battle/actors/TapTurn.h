#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "battle/data/Codes.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

class Actor;

// One tap, as it was judged.
struct Tap {
    WeakPointer<Actor> attacker;
    WeakPointer<Actor> target;
    Timing timing = Timing::None;
    int chainCount = 0;
    float chainValue = 1.0f;
    // Of all taps of the chain so far.
    std::vector<Timing> tapResults;
    std::vector<Attribute> tapAttributes;
    int meatStreak = 0;
    bool isOverkill = false;
    // What his attack brings out, however a later tap changes his slot. Unset: what he holds.
    std::optional<Slot> slot = {};
};

struct QueuedAttack {
    // What its tap means for those who strike together.
    enum class Link { None, Begins, GoesOn, Completes };

    WeakPointer<Actor> attacker;
    WeakPointer<Actor> target;
    Timing timing = Timing::None;
    Link link = Link::None;
    // It completes a cooperation that the quest names, which is no attack of his own.
    bool isOfQuest = false;
};

// Damage that the party has dealt in a turn.
struct DamageTally {
    int64_t total = 0;
    std::array<int64_t, 6> byAttribute{};
    // By typeIndex(); a character with two types counts for both.
    std::array<int64_t, CHARACTER_TYPE_COUNT> byType{};
};

// The taps of the player's turn, and what has come of them.
struct TapTurn {
    // No tap counts meanwhile.
    int inputLockTicks = 0;
    int attackCount = 0;
    // The turn's first tap was made.
    bool haveBegun = false;
    bool hasUsedSkill = false;
    WeakPointer<Actor> lastAttacker;
    // Whoever strikes now; the next tap is judged by his attack.
    WeakPointer<Actor> currentAttacker;

    // In the order of the taps. Those before the index have been let go.
    std::vector<QueuedAttack> alliesAttacks;
    size_t alliesAttackIndex = 0;
    // Ticks until the next one may go.
    int alliesAttackRunning = 0;
    // Who still has to strike.
    std::vector<WeakPointer<Actor>> attackOrder;

    // The player's cursor.
    WeakPointer<Actor> targetActor;
    WeakPointer<Actor> subTargetActor;
    // The player has put the cursor there.
    bool isTargetChosen = false;

    int chainCount = 0;
    Timing latestTapTiming = Timing::None;
    float chainFactor = 1.0f;
    float shownChainValue = 1.0f;
    std::vector<Timing> tapResults;
    std::vector<Attribute> tapAttributes;
    int meatStreak = 0;
    int comboCount = 0;
    DamageTally damage;
    // The part of it that attacks have dealt by themselves.
    DamageTally attackDamage;
    // What attacks have done to enemies beyond their health.
    int64_t overkill = 0;
    // Some have struck together by a skill, which can't happen again.
    bool hasJoinedBySkill = false;
    // No tap can count any more in this turn: attacks that run are cut short.
    bool areOver = false;
    bool isFinalTapMade = false;
    // The battle's counts hold what the taps have brought.
    bool areAddedUp = false;
    // The timings that a state waits for have come in this turn.
    bool hasStreak = false;

    // A new turn: only the cursor stays.
    void startAnew() {
        TapTurn fresh;
        fresh.targetActor = targetActor;
        fresh.subTargetActor = subTargetActor;
        fresh.isTargetChosen = isTargetChosen;
        *this = std::move(fresh);
    }
    // Once it has, a field that trembles comes to rest.
    bool hasPartyActed() const { return attackCount > 0 || hasUsedSkill; }
    void clearAttacks() {
        alliesAttacks.clear();
        alliesAttackIndex = 0;
        alliesAttackRunning = 0;
        attackOrder.clear();
    }
};

}  // namespace Quest
