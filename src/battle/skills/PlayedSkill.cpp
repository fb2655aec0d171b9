/*
 * Puts together what a skill of a given kind does at this moment. playedSkill picks conditions and
 * effects by kind and stage, then settles who is hit by chance, writing the places into the
 * effects so that display and use agree. The stage functions tell how far a skill is charged and
 * choose its interval, effects and conditions to match. While a skill runs, SkillEngine::settle
 * asks hasDrawnOneGone and draws again through withDrawnTargets if need be.
 */
#include "battle/skills/PlayedSkill.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/EffectTypes.h"
#include "battle/rules/States.h"
#include "battle/skills/Reach.h"

namespace Quest {
namespace {

// Drawn targets are written under this key and read back under it, here and in reached().
constexpr const char* kPositions = "positions";

// Among whom an effect for one by chance draws.
Team sideDrawnBy(const Actor& user, const SkillEffect& effect) {
    // Only a bind on one's own side draws among the user's team; other effects draw among the
    // opponents.
    return effect.is(EffectType::OwnBind) ? user.team : otherTeam(user.team);
}

const Skill& skillOf(const Actor& user, SkillKind kind) {
    switch (kind) {
    case SkillKind::Exceed: return user.exceedSkill();
    case SkillKind::LastTap: return user.lastTapSkill;
    case SkillKind::SuperCooperation: return user.superCooperation;
    case SkillKind::Rush: return user.rushAttack;
    case SkillKind::Initial: return user.initialSkill;
    case SkillKind::CoopAction: return user.coopAction;
    // An ordinary skill ends up here as well: enemies act with actSkill, allies with skill.
    default: return user.team == Team::Enemies ? user.actSkill : user.skill;
    }
}

}  // namespace

bool isSuperChangeReady(const Actor& user) {
    const PassiveSkillState& skill = user.superChangeSkill;
    // Without the check of the maximum, an empty gauge of 0 out of 0 would count as full.
    return user.hasSuperChangeSkill && skill.superChangeGaugeMax > 0 &&
           skill.superChangeGauge >= skill.superChangeGaugeMax;
}

engine::Ref<Actor> makeShip(const Actor& captain) {
    auto ship = engine::Ref<Actor>::adopt(new Actor());
    ship->team = Team::Allies;
    ship->slotIndex = captain.slotIndex;
    ship->originalSlotIndex = captain.originalSlotIndex;
    ship->parameter.characterName = "ship";
    ship->parameter.cost = 1;
    ship->parameter.attribute = Attribute::None;
    // The ship aims where the captain aims at the time it is made; a later change of his target
    // doesn't reach it.
    ship->target = captain.target;
    return ship;
}

PlayedSkill playedSkill(Battle& battle, const Actor& user, SkillKind kind) {
    PlayedSkill played{.kind = kind};
    if (kind == SkillKind::Versus) {
        played.effects = user.versusSkill.effects;
    } else if (kind == SkillKind::Change) {
        played.isSuper = isSuperChangeReady(user);
        played.effects = (played.isSuper ? user.superChangeSkill : user.changeSkill).effects;
    } else if (kind == SkillKind::Ship) {
        // While the ship is bound, conditions and effects stay empty and nothing is played.
        if (!battle.field.status.isInForce(StateKind::ShipBind)) {
            played.conditions = battle.quest.shipAbility.conditions;
            played.effects = battle.quest.shipAbility.effects;
        }
    } else {
        const Skill& skill = skillOf(user, kind);
        // Only ordinary skills have weaker forms. Stage 0 stands for the full effects and
        // conditions, as in effectsOf.
        const int stage = kind == SkillKind::Skill ? skill.allySkillIndex : 0;
        // What other kinds of skills wait for isn't asked again once they are used.
        if (kind == SkillKind::Skill || kind == SkillKind::Initial) {
            played.conditions = conditionsOf(skill, stage);
        }
        played.effects = effectsOf(skill, stage);
    }
    for (SkillEffect& effect : played.effects) {
        effect = withDrawnTargets(battle, user, effect);
    }
    return played;
}

// Takes the highest form reached. With intervals 5, 8 and 12, 4 turns remaining mean 8 charged and
// stage 2, 7 remaining mean 5 and stage 1, 8 remaining mean 4 and stage 0. An interval below 1
// means that the form doesn't exist; otherwise an uncharged skill would reach it at once.
int stageOf(const Skill& skill) {
    const int charged = skill.interval - skill.remainingTurns;
    const auto isReached = [charged](int interval) { return interval >= 1 && charged >= interval; };
    return skill.remainingTurns <= 0       ? 3
           : isReached(skill.sub2Interval) ? 2
           : isReached(skill.sub1Interval) ? 1
                                           : 0;
}

int nextStageOf(const Skill& skill) {
    const int stage = stageOf(skill);
    return stage > 0 ? stage : skill.sub1Interval > 0 ? 1 : 3;
}

// Stages 0 and 3 both give the full skill, here and in the two functions below. Those return
// references into the skill, which must outlive them.
int intervalOf(const Skill& skill, int stage) {
    return stage == 2 ? skill.sub2Interval : stage == 1 ? skill.sub1Interval : skill.interval;
}

const std::vector<SkillEffect>& effectsOf(const Skill& skill, int stage) {
    return stage == 2 ? skill.sub2Effects : stage == 1 ? skill.sub1Effects : skill.effects;
}

const std::vector<SkillCondition>& conditionsOf(const Skill& skill, int stage) {
    return stage == 2 ? skill.sub2Conditions : stage == 1 ? skill.sub1Conditions : skill.conditions;
}

bool hasDrawnOneGone(const Battle& battle, const Actor& user, const SkillEffect& effect) {
    const std::vector<int> positions = effect.args.integers(kPositions);
    const auto isThere = [&positions](const Actor& actor) {
        return canBeDrawn(actor) && standsAt(positions, actor);
    };
    // Without positions nobody has been drawn yet, so nobody can be gone. With several, one who
    // still stands there is enough.
    return effect.args.text("location") == "random" && !positions.empty() &&
           !battle.field.party(sideDrawnBy(user, effect)).find(isThere);
}

SkillEffect withDrawnTargets(Battle& battle, const Actor& user, const SkillEffect& effect) {
    constexpr const char* kCount = "random_count";
    const auto count = static_cast<size_t>(std::max<int64_t>(0, effect.args.integer(kCount)));
    const EffectInfo& info = infoOf(static_cast<EffectType>(effect.type));
    // Each blow of a barrage draws its own.
    const bool isOne =
        effect.args.text("location") == "random" && drawsTarget(info.type) && !isBarrage(info.type);
    // Who is blown away by chance is drawn by the blow itself.
    const bool isBlow =
        info.type == EffectType::RandomBlow || info.type == EffectType::RandomTimedBlow;
    // Nothing to draw. Effects whose count was set to 0 by an earlier draw also leave here, so
    // their targets stay the same.
    if (isBlow || (count == 0 && !isOne)) {
        return effect;
    }
    SkillEffect drawn = effect;
    if (isOne) {
        // With nobody left to draw the effect goes on with the positions it had.
        if (const Actor* const actor = drawTarget(battle, sideDrawnBy(user, effect))) {
            drawn.args.set(kPositions, positionsOf({actor}));
        }
        return drawn;
    }
    // Positions given beforehand limit who takes part in the draw; without any, all allies on the
    // field do.
    const std::vector<int> positions = effect.args.integers(kPositions);
    std::vector<const Actor*> actors;
    battle.field.allies.each([&](const Actor& ally) {
        if (ally.isOnField() && (positions.empty() || standsAt(positions, ally))) {
            actors.push_back(&ally);
        }
    });
    // Drops allies by chance until the count is met, and so keeps the rest in order. Of six with a
    // count of 2, four are dropped; if there are no more than the count, all stay and no random
    // number is used.
    while (actors.size() > count) {
        actors.erase(actors.begin() + battle.random.below(static_cast<int>(actors.size())));
    }
    drawn.args.set(kPositions, positionsOf(actors));
    drawn.args.set(kCount, "0");
    return drawn;
}

}  // namespace Quest
