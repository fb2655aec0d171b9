#pragma once

#include <cstddef>
#include <optional>
#include <set>
#include <span>
#include <vector>

#include "battle/data/SkillData.h"
#include "battle/rules/Outcome.h"

namespace Quest {

struct Battle;
struct ConditionMoment;

// A skill that takes effect: whose it is, and what it does under which conditions.
struct SkillUse {
    SkillKind kind = SkillKind::Skill;
    std::span<const SkillCondition> conditions;
    std::span<const SkillEffect> effects;
    // The places of barrages that have struck already, blow by blow. Where this is told, all of
    // them strike by themselves.
    std::optional<std::set<size_t>> struck;
    // It is part of a skill that has begun before.
    bool isContinued = false;
    // A later blow of a barrage: whoever strengthens it has been seen to act.
    bool isRepeated = false;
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
    // The barrages that have struck since then count as used, too. Only once they are over: else
    // the limit of its uses would end a barrage with the first blow.
    void countStruck(const Actor& user, const SkillUse& skill);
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
    // What has become of an effect at its turn. Of one that is done, though nobody was there for
    // it, only the partner is told.
    enum class Settled { Idle, Done, Used };
    Settled settle(Actor& user, const SkillUse& skill, size_t place, SkillEffect& effect,
                   const ConditionMoment& moment, Outcome& outcome);
    bool applyOne(Actor& user, const SkillEffect& effect, Outcome& outcome,
                  const SkillCondition* condition, bool countsDamage, const Actor* only = nullptr,
                  bool isRepeated = false);

    Battle& m_battle;
};

}  // namespace Quest
