#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

#include "battle/data/SkillData.h"
#include "battle/rules/Outcome.h"

namespace Quest {

struct Battle;

// A skill that takes effect: whose it is, and what it does under which conditions.
struct SkillUse {
    SkillKind kind = SkillKind::Skill;
    std::span<const SkillCondition> conditions;
    std::span<const SkillEffect> effects;
    // Of a skill whose hits are applied one at a time; a later one doesn't begin the skill anew.
    int hit = 0;
    // Only the effect at this place acts: a barrage strikes blow by blow, before all else.
    std::optional<size_t> only;
    bool hasDoneBarrages = false;
    // One of them has found its conditions.
    bool hasStruckBefore = false;
    // Captains have made of its effects what they do.
    bool isChanged = false;
    // Its damage counts as the turn's, as that of a cooperation does.
    bool countsDamage = false;
    // The points of a movie, 0 without one; -1: nobody asks for them.
    int movieCombo = -1;
};

// Applies skills of both sides. Their effects' types stand in data/tables/effects.tsv.
class SkillEngine {
public:
    explicit SkillEngine(Battle& battle) : m_battle(battle) {}

    // All that a skill does, effect by effect. An effect that asks the player leaves a Choice in
    // the outcome, which resume() answers.
    void use(Actor& user, const SkillUse& skill, Outcome& outcome);
    // Goes on with effects that have waited for the player's choice.
    void resume(Actor& user, const std::vector<SkillEffect>& effects,
                const std::vector<int>& chosen, Outcome& outcome);

    // What an enemy can do as he appears.
    void useInitialSkill(Actor& enemy, Outcome& outcome);

    // Applies one effect that no skill of its own brings, as captains, states and supporters do.
    // Whether it counts. Its damage may count as the turn's, and it may be for a single one only.
    bool apply(Actor& user, const SkillEffect& effect, Outcome& outcome, bool countsDamage = false,
               const Actor* only = nullptr);

    // The skill is charged, nothing forbids it, and some effect of it has a target.
    bool canUse(const Actor& user) const;

private:
    bool applyOne(Actor& user, const SkillEffect& effect, Outcome& outcome,
                  const SkillCondition* condition, int hit, bool countsDamage,
                  const Actor* only = nullptr);

    Battle& m_battle;
};

}  // namespace Quest
