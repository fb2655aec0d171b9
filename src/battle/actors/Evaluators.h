#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "battle/data/PassiveEffect.h"
#include "framework/core/WeakPointer.h"

// The passive skills of a battle, read once when it begins and whenever they change. `passives` and
// `special` fill them and ask them; what they have counted stands with the actors.
namespace Quest {

class Actor;

struct PassiveSkill {
    // Nobody: the ship.
    WeakPointer<Actor> owner;
    // Which of its owner's it is, where he has several.
    int slot = 0;
    std::vector<PassiveEffect> effects;
    // The enemy whose attack a captain weakens, and no other's.
    WeakPointer<Actor> weakened;
};

// What a last tap, a rush or a super cooperation adds to an attack.
struct SpecialValues {
    int64_t additionalAttack = 0;
    int64_t additionalDamage = 0;
    int64_t baseAttack = 0;
    int64_t baseAttackByHealth = 0;
    float chainMultiplier = 1.0f;
    float chainAddition = 0;
    float chainLimit = 0;
};

// A series of strikes by one ally, each called for by a tap. Its skill says how many there can be
// and how strong they are.
struct RushRun {
    bool isRunning = false;
    bool isUsed = false;
    // Its tap was made, and the first strike is still to come.
    bool isAwaited = false;
    // The last strike is on.
    bool isLast = false;
    int strikes = 0;
    int most = 1;
    // Its well timed taps.
    int chainTaps = 0;
    double firstFactor = 1;
    double laterFactor = 1;
    double lastFactor = 1;
    // What each well timed one adds to the chain.
    double chainGain = 0;
    // Of the tap on the strike that runs.
    std::optional<Timing> timing;
    // Who was tapped to go on with it: only he may strike next after it.
    WeakPointer<Actor> next;
    // How the first one was timed; that counts for whoever follows.
    Timing firstTiming = Timing::None;
    std::string message;
    // As it begins, and with the first, a later and the last strike.
    std::array<std::vector<std::string>, 4> voices;
};

struct Evaluators {
    // One for each place among the allies.
    std::array<PassiveSkill, 6> captains;
    PassiveSkill ship;
    std::vector<PassiveSkill> members;
    std::vector<PassiveSkill> potentials;
    std::vector<PassiveSkill> supporters;
    // How strong each kind of the crew's common skills is; see passives/CrewSkills.h.
    std::array<double, 11> crew{};
    SpecialValues lastTap;
    SpecialValues rush;
    SpecialValues superCooperation;
    std::array<const SpecialValues*, 3> specials() const {
        return {&lastTap, &superCooperation, &rush};
    }
    RushRun rushRun;
    // The party's health before the turn's first tap; some special skills are as strong as that.
    int64_t healthAtTap = 0;
};

}  // namespace Quest
