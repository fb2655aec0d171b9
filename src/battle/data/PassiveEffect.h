#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/ConditionTypes.h"
#include "battle/data/Criteria.h"
#include "battle/data/PassiveEffects.h"
#include "battle/data/SkillData.h"
#include "battle/data/StateKind.h"
#include "battle/data/StateQuery.h"

// Skills that work by themselves are asked many times for each hit, so all that they say is read
// once.
namespace Quest {

enum class PassiveFamily { Captain, Member, Potential, Supporter };

// What exceed skills must have switched on for the party.
struct ExceedNeeds {
    int count = 0;
    int attributeCount = 0;
    int typeCount = 0;
    std::vector<int> attributes;
    std::vector<int> types;
    // Every entry of a list; every need that there is.
    bool needsWholeLists = false;
    bool needsAll = false;

    ExceedNeeds() = default;
    explicit ExceedNeeds(const Arguments& arguments);
};

struct PassiveCondition {
    PassiveConditionType type = PassiveConditionType::None;
    // Among the skill's conditions; what the battle counts about it goes by that.
    int place = 0;
    Bounds share;
    Bounds number;
    // It must have held for so many turns.
    std::optional<int> turns;
    // What it lists: attributes, types, skills, states or the like.
    std::vector<int> listed;
    // Whether it asks for all of that, for anything else, or for none of it.
    enum class Way { All, NotAll, None } way = Way::NotAll;
    // The attributes of a territory; its type stands in the list.
    std::vector<int> attributes;
    AskedTags tags;
    std::optional<int> least;
    std::optional<int> most;
    bool needsAll = false;
    Team side = Team::None;
    ExceedNeeds exceed;
    // Of conditions that ask how strong states are.
    StateQuery stateQuery;
};

// One step of an attack that the whole party makes together.
struct CombinedAttack {
    int characterType = 0;
    // 1: it strikes harder, 2: it strikes others, too.
    int kind = 0;
    double coefficient = 1;
    // "all", "row" or "column" of the target.
    std::string others;
    double coefficientForOthers = 1;
};

struct PassiveEffect {
    // By the family: a CaptainEffect, MemberEffect, PotentialEffect or SupporterEffect.
    int type = 0;
    // Among the skill's effects; what the battle counts about it goes by that.
    int place = 0;
    CaptainTrigger trigger = CaptainTrigger::None;

    bool isForAll = false;
    Criteria whom;
    Uses uses;
    std::vector<PassiveCondition> conditions;
    // One that holds is enough.
    bool needsOneCondition = false;

    std::optional<double> coefficient;
    std::optional<int64_t> value;
    // Its strength with the party's last health and with all of it; or for a good and a perfect
    // tap, in the first turn and from some turn on.
    double weakest = 1;
    double strongest = 1;
    std::optional<int> turns;
    std::optional<int> count;
    // The number at which it is strongest.
    int64_t limit = 0;
    // Two numbers between which another lies: drawn, or found by where a third one lies between
    // its bounds.
    std::vector<int64_t> range;
    std::vector<int64_t> bounds;
    // One for each character that counts, timing or slot.
    std::vector<double> rates;
    std::vector<double> ratesAtFullHealth;
    std::vector<int64_t> amounts;
    // Who counts for its strength; of a member's skill: whose skills it answers.
    Criteria counted;
    // Codes of slots, and those that they become.
    std::vector<int> slots;
    std::vector<int> newSlots;
    // Codes of timings, or attributes, in the order of the taps.
    std::vector<int> taps;
    std::optional<int> tapTiming;
    std::vector<StateKind> badStates;
    std::vector<StateKind> states;
    std::vector<int> attributes;
    std::vector<int> groups;
    ExceedNeeds exceed;
    // What share of its health the party has to have.
    Bounds health;
    std::vector<CombinedAttack> combined;
    // What a combined party is spared of each damage.
    std::optional<double> reduction;

    // What it waits for, by numbers of its type; -1 for none.
    int occasion = -1;
    // The share of its health to which the party has to fall.
    double lowHealth = 0;
    // Slots with which somebody has struck.
    std::vector<int> usedSlots;
    bool isForMeat = false;
    bool isForSorbel = false;
    // Numbers by which a captain's skill names what it spares the party.
    std::vector<int> hindrances;
    // When the party's health is looked at; empty for always.
    std::vector<int> checks;
    bool endsStates = false;
    bool isForOneEnemy = false;
    bool ignoresDefence = false;

    // Not once its captain has attacked in the turn.
    bool endsWithAttack = false;
    // For all hits of one attack, and for no other.
    bool isForOneAttack = false;
    bool isWithoutAttribute = false;

    // Drawn from its range as the skill was set up.
    int64_t bonus = 0;
    // The chance that it acts, in percent; without one it always does.
    std::optional<float> rate;

    // What it sets off.
    std::vector<SkillEffect> effects;
    SkillEffect source;
};

std::vector<PassiveEffect> readPassives(PassiveFamily family, std::span<const SkillEffect> effects,
                                        std::span<const SkillCondition> conditions);

// Whether a list of states means this one; some stand for each other.
bool means(std::span<const StateKind> states, StateKind state);

}  // namespace Quest
