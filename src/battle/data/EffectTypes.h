#pragma once

#include <array>
#include <cstddef>
#include <string_view>

#include "battle/data/EffectType.h"
#include "battle/data/StateKind.h"

// What skills can do; tables/effects.tsv tells about each.
namespace Quest {

// Whether a side may use an effect: it sets a state as any other does, or acts in a way of its own.
enum class EffectUse { None, State, Own };
// Among whom a target is searched before a skill is used.
enum class TargetSearch { Never, None, Allies, Enemies, Cursor, Own };
// Whom its "location" can mean: one, those at some place, or all. "random" is one by chance, or all
// as well; some know only one and all, and some mean all whatever it says.
enum class EffectLocation { Places, Chance, OneOrAll, All };
// What a target has to pass.
enum class TargetTest { Nobody, Anybody, State, NewState, Criteria, Death, Own };
// Why an effect finds no target: it has nothing to act on, or is in force already, in one way or
// another.
enum class WithoutTarget { None, Idle, Taken };
// On whom it is seen that an effect strikes.
enum class SeenOn {
    None,
    Sound,
    // Nobody: it covers the field.
    Field,
    // The other side as a whole.
    Blow,
    User,
    OwnSide,
    OtherSide,
    Party,
    Enemies,
};
// The column "hit" of the table names these fields by their words, in this order.
struct HitLook {
    // The first for effects that name the party as their target.
    SeenOn ofParty = SeenOn::None;
    SeenOn ofOthers = SeenOn::None;
    // It puts somebody into a state.
    bool isState = false;
    // Shown once for all whom it touches; several of its kind in one skill share that.
    bool isForced = false;
    // It is shown only on those whom it touches, never in the middle for all.
    bool isOnlyAtOne = false;
    // It doesn't wait for the blow before it.
    bool isPrompt = false;
    // A ship's own animation is all that is seen of it, unless it is for one.
    bool isShownByShip = false;
};

struct EffectInfo {
    EffectType type = EffectType::None;
    EffectUse allies = EffectUse::None;
    EffectUse enemies = EffectUse::None;
    StateKind allyState = StateKind::None;
    StateKind enemyState = StateKind::None;
    TargetSearch search = TargetSearch::Never;
    EffectLocation location = EffectLocation::Places;
    TargetTest test = TargetTest::Nobody;
    HitLook hit;
    // What the partner of a battle for two sees.
    std::string_view display;
    // Its place among effects that act or are shown together: the lowest comes first.
    int order = 8;
    std::string_view animation;
    WithoutTarget withoutTarget = WithoutTarget::None;
};

constexpr size_t EFFECT_COUNT = 284;
extern const std::array<EffectInfo, EFFECT_COUNT> EFFECTS;

// Numbers from outside may be any; an unknown one does nothing.
inline const EffectInfo& infoOf(EffectType type) {
    const auto number = static_cast<size_t>(type);
    return EFFECTS[number < EFFECT_COUNT ? number : 0];
}

// Many blows, each of which does its own damage.
constexpr bool isBarrage(EffectType type) {
    return type == EffectType::Barrage || type == EffectType::FixedBarrage ||
           type == EffectType::RandomBarrage;
}

}  // namespace Quest
