/*
 * Answers what a fighter is at this moment: its attribute, its exceed skill, whether states can
 * reach it and which files show it. Most answers are worked out anew from the public fields at
 * each call, so they follow changes at once. Tiredness is the exception: it is stored, and
 * setHealth and setMaxHealth bring it up to date.
 */
#include "battle/actors/Actor.h"

#include <algorithm>

#include "battle/actors/ExceedReach.h"
#include "framework/core/TextFormat.h"

namespace Quest {

// A changed attribute counts only from Power to Intellect; anything else falls back to the own
// one.
Attribute Actor::attributeInForce() const {
    const Attribute changed = parameter.changedAttribute;
    return changed >= Attribute::Power && changed <= Attribute::Intellect ? changed
                                                                          : ownAttribute();
}

Attribute Actor::ownAttribute() const {
    const auto healthAt = [this](double share) {
        return static_cast<int64_t>(share * static_cast<double>(parameter.maxHealth));
    };
    // Who falls keeps the attribute that the last of his health gave him.
    const int64_t health = std::max<int64_t>(1, parameter.health);
    // The first band that fits wins, without its bottom but with its top. With a maximum of 1000
    // and a band from 0 to 0.5, health 1 to 500 lies in it and 501 doesn't.
    const auto band = std::ranges::find_if(parameter.staminaTrademarks, [&](const auto& each) {
        return healthAt(each.rateBottom) < health && health <= healthAt(each.rateTop);
    });
    return band == parameter.staminaTrademarks.end()
               ? parameter.attribute
               : static_cast<Attribute>(std::clamp(band->trademarkId, 1, 5));
}

bool Actor::avoidsStates() const {
    return uniqueParameter.zemaZemaTurns > 0 || uniqueParameter.stealthTurns > 0 ||
           uniqueAbnormalState.jumpTurns > 0;
}

bool Actor::hasCaptainMark() const {
    return parameter.isCoopFirstLeader || parameter.isLeader || parameter.isFriendLeader ||
           parameter.isGuestLeader;
}

bool Actor::hasExceedSkill() const {
    return usesExceedAttributeSkill || usesExceedTypeSkill || usesExceedMultipleSkill;
}

// Without an exceed skill this still returns the attribute one, so ask hasExceedSkill first.
const Skill& Actor::exceedSkill() const {
    const ExceedKind kind = exceedKindOf(*this);
    return kind == ExceedKind::Multiple ? exceedMultipleSkill
           : kind == ExceedKind::Type   ? exceedTypeSkill
                                        : exceedAttributeSkill;
}

Skill& Actor::exceedSkill() {
    // as_const picks the other overload; without it this would call itself forever.
    return const_cast<Skill&>(std::as_const(*this).exceedSkill());
}

void Actor::setHealth(int64_t health) {
    parameter.health = health;
    parameter.isTired = team != Team::Allies &&
                        CharacterParameter::TIRED_RATIO * static_cast<float>(parameter.maxHealth) >=
                            static_cast<float>(health);
}

void Actor::setMaxHealth(int64_t maxHealth) {
    parameter.maxHealth = maxHealth;
    // Weighs tiredness against the new maximum. Health itself isn't cut to it.
    setHealth(parameter.health);
}

std::string Actor::fileKey() const {
    return formatText("%04d", parameter.characterId);
}

std::string Actor::skillFileKey() const {
    const bool showsFirst =
        uniqueAbnormalState.changeCharacterTurns > 0 && hasDifferentChildAbility;
    const int id = showsFirst ? firstSkillEffectId : skillEffectId;
    return id > 0 ? formatText("%04d", id) : fileKey();
}

}  // namespace Quest
