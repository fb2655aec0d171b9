#pragma once

#include <vector>

#include "battle/data/SkillData.h"
#include "battle/rules/Outcome.h"

namespace Quest {

struct Battle;
struct Skill;

// A skill as it is played now: with the stage that it has reached, and what passive skills make of
// it.
struct PlayedSkill {
    SkillKind kind = SkillKind::Skill;
    // Of a change: the one that a full gauge pays for.
    bool isSuper = false;
    std::vector<SkillCondition> conditions;
    std::vector<SkillEffect> effects;
};
// The user of its skill: nobody of the crew, but it stands where the captain does.
engine::Ref<Actor> makeShip(const Actor& captain);
PlayedSkill playedSkill(Battle& battle, const Actor& user, SkillKind kind);
bool isSuperChangeReady(const Actor& user);

// How far an ally's skill is charged: 3 when it is full, 2 and 1 for its weaker forms, 0 for none.
int stageOf(const Skill& skill);
// How it is described: without a charge yet, as it will act first.
int nextStageOf(const Skill& skill);
int intervalOf(const Skill& skill, int stage);
const std::vector<SkillEffect>& effectsOf(const Skill& skill, int stage);
const std::vector<SkillCondition>& conditionsOf(const Skill& skill, int stage);

// An effect that leaves somebody to chance, with those who were drawn. All that shows and applies
// it means the same ones.
SkillEffect withDrawnTargets(Battle& battle, const Actor& user, const SkillEffect& effect);
// The one who was drawn has gone since, by the same skill: another one is to be drawn.
bool hasDrawnOneGone(const Battle& battle, const Actor& user, const SkillEffect& effect);

}  // namespace Quest
