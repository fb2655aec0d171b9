#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "battle/actors/Actor.h"
#include "battle/data/EffectTypes.h"
#include "battle/data/SkillData.h"
#include "battle/skills/Conditions.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {

struct Battle;
struct Came;

// How an effect of a skill is seen: which animation plays on whom.
struct SkillHit {
    using Actors = std::vector<engine::Ref<Actor>>;

    // The effect's place in the skill.
    size_t effect = 0;
    EffectType type = EffectType::None;
    std::string location;
    // Without its ending; nothing is shown without one.
    std::string animation;
    // Who is struck. The animation plays on each of them, or once for all.
    Actors targets;
    bool isForAll = false;
    // Who shakes it off shows that instead.
    Actors resisting;
    int delay = 0;
    std::string sound;
    // What its animation shows in place of its dummies.
    RZSSTextureChangeData pictures;
    // One of many blows, each of which does its own damage.
    bool isOfBarrage = false;
    // The large animation that a barrage begins with lets some of them come at its marks. False:
    // there is none left.
    std::function<bool()> strikeBlow = {};
    // It puts somebody into a state.
    bool isState = false;
};

// Whose animations a hit shows: those of the skill itself, or the short ones that all share. After
// a ship's cut-in the blows at several aren't seen, as it has shown them.
enum class HitForm { Own, Shared, Ship };

// What is seen of a skill, in the order in which it is shown. The blows of a barrage come one by
// one, each on somebody by chance.
std::vector<SkillHit> hitsOf(Battle& battle, Actor& user, std::span<const SkillEffect> effects,
                             std::span<const SkillCondition> conditions, HitForm form,
                             const ConditionMoment& moment = {});
// The same for an effect that has come about without a skill. Unless it is a blow or for one, it
// waits so long for others.
std::vector<SkillHit> hitsOf(Battle& battle, const Came& came, int delay = 0);

}  // namespace Quest
