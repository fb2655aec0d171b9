#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/SkillData.h"

namespace Quest {

class Actor;
struct AskedTags;
struct Battle;
struct BattleField;
struct Skill;
struct TeamStatus;
enum class SkillConditionType : int32_t;

// When conditions are asked, which makes a difference for some.
struct ConditionMoment {
    // While a skill takes effect: the party's most health counts as when it began.
    bool isInSkill = false;
    // Before it is used, to tell what it would do.
    bool isForeseen = false;
    // Taps that a movie skill has collected; -1 without one.
    int movieCombo = -1;
};

// Whether the condition of a skill of this character holds. One without what it needs doesn't.
bool conditionHolds(const Battle& battle, const SkillCondition& condition, const Actor* user,
                    const ConditionMoment& moment = {});

// The same for all that belong to the effect at this place of a skill: the one at the same place,
// or all that name it. An effect without any always acts. Those that have failed are added to
// "failed"; none is asked once it is decided.
bool effectActs(const Battle& battle, std::span<const SkillCondition> conditions, size_t effect,
                const Actor* user, const ConditionMoment& moment = {},
                std::vector<const SkillCondition*>* failed = nullptr);

// Whether as many members as are asked for have the tags, or any enemy; nothing when it isn't said
// what is asked for. One member may not count.
std::optional<bool> membersHaveTags(const BattleField& field, const AskedTags& asked,
                                    const Actor* leftOut = nullptr);
std::optional<bool> enemyHasTags(const BattleField& field, const AskedTags& asked);

// How often a character has used its skill, or all have theirs together, as the condition asks.
int skillUses(const Battle& battle, const Actor& user, const Arguments& asked);

// The first of an effect's own that is of this type; null without one.
const SkillCondition* conditionOf(std::span<const SkillCondition> conditions, size_t effect,
                                  SkillConditionType type);

// What the party or a user has put by: damage, healing, turns or uses, as conditions number them.
int64_t stockFor(const Battle& battle, const Actor& user, int stockType);

// A skill was used. Some act only while no more were used in the turn; the lowest limit holds.
void countLimitedUse(TeamStatus& party, std::span<const SkillCondition> conditions);

// An effect has acted that several skills may use only so often together.
void countUseByGroup(Battle& battle, const Actor& user, std::span<const SkillCondition> conditions,
                     size_t effect);
// How often they have, of the skills that the condition names.
int usesByGroup(const Battle& battle, const Arguments& asked);

// A character has got a slot with its attack, which some skills wait for.
void countGotSlot(Battle& battle, const Actor& actor, Slot slot);

}  // namespace Quest
