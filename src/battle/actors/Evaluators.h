#pragma once

#include <array>
#include <vector>

#include "battle/data/Criteria.h"
#include "battle/data/PassiveEffects.h"
#include "battle/data/SkillData.h"
#include "framework/core/WeakPointer.h"

// The passive skills of a battle, read once when it begins and whenever they change. `passives` and
// `special` fill them and ask them; what they have counted stands with the actors.
namespace Quest {

class Actor;

// What a captain or the ship does for the party.
struct CaptainSkill {
    struct Effect {
        CaptainEffect type = CaptainEffect::Attack;
        CaptainTrigger trigger = CaptainTrigger::None;
        // It has no range at all, unlike one that restricts nothing.
        bool hasRange = false;
        Criteria whom;
        Uses uses;
        SkillEffect data;
        // Skills' effects that it sets off.
        std::vector<SkillEffect> effects;
    };

    // Nobody: the ship.
    WeakPointer<Actor> owner;
    std::vector<Effect> effects;
    std::vector<SkillCondition> conditions;
};

// One effect of a member's, potential or supporter's skill.
struct PassiveSkill {
    WeakPointer<Actor> owner;
    int skillId = -1;
    // A MemberEffect, PotentialEffect or SupporterEffect.
    int type = 0;
    Criteria whom;
    SkillEffect data;
    std::vector<SkillCondition> conditions;
    double rate = 1.0;
    int lastDraw = -1;
};

// What a last tap, a rush or a super cooperation adds to an attack.
struct SpecialValues {
    int64_t additionalAttack = 0;
    int64_t additionalDamage = 0;
    int64_t baseAttack = 0;
    float chainMultiplier = 1.0f;
    float chainAddition = 0;
    float chainLimit = 0;
};

// A series of strikes by one ally, each called for by a tap. Its skill says how many there can be and
// how strong they are.
struct RushRun {
    bool isRunning = false;
    bool isUsed = false;
    int strikes = 0;
    int most = 1;
    // Well timed ones.
    int chainTaps = 0;
    double firstFactor = 1;
    double laterFactor = 1;
    double lastFactor = 1;
};

struct Evaluators {
    // One for each place among the allies.
    std::array<CaptainSkill, 6> captains;
    CaptainSkill ship;
    std::vector<PassiveSkill> members;
    std::vector<PassiveSkill> potentials;
    std::vector<PassiveSkill> supporters;
    SpecialValues lastTap;
    SpecialValues rush;
    SpecialValues superCooperation;
    RushRun rushRun;
    // Who can do something together now, by Cooperation.
    std::vector<int> cooperations;
};

}  // namespace Quest
