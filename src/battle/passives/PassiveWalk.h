#pragma once

#include <algorithm>
#include <array>
#include <iterator>
#include <optional>
#include <vector>

#include "battle/actors/Battle.h"
#include "battle/passives/PassiveConditions.h"
#include "battle/rules/NewState.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/States.h"

// How the rules of passive skills reach their effects: always in the order of the party, captains
// before the ship.
namespace Quest {

// Whether an effect acts now, on whomever. Who is bound or blown away keeps few of his skills, a
// bound ship none.
bool isActing(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
              CaptainEffect type);
bool isActing(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
              MemberEffect type);
// The same without its chance, for which not all ask.
bool isActing(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
              PotentialEffect type);
// A potential skill keeps something off the party also without the occasion at which it acts.
bool canResist(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect);
// It is his member that a supporter's conditions are about.
bool isActing(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
              SupporterEffect type);

// Who is bound or has fainted, or whose skill is bound, doesn't lead, unless he is hungry or a toy.
bool isSilenced(const Actor& captain);

inline bool reaches(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
                    const Actor& actor) {
    return effect.isForAll || reaches(battle.field, effect.whom, actor, skill.owner.get());
}

// The first effect of the type in the character's own captain's skill; null without one, or while
// its conditions don't hold.
const PassiveEffect* ownEffect(const Battle& battle, const Actor& captain, CaptainEffect type);

template <class Visit>
void eachSkill(const Battle& battle, CaptainEffect, const Visit& visit) {
    for (const PassiveSkill& skill : battle.evaluators.captains) {
        if (skill.owner) {
            visit(skill);
        }
    }
    visit(battle.evaluators.ship);
}
template <class Visit>
void eachSkill(const Battle& battle, MemberEffect, const Visit& visit) {
    std::ranges::for_each(battle.evaluators.members, visit);
}
template <class Visit>
void eachSkill(const Battle& battle, PotentialEffect, const Visit& visit) {
    std::ranges::for_each(battle.evaluators.potentials, visit);
}
template <class Visit>
void eachSkill(const Battle& battle, SupporterEffect, const Visit& visit) {
    std::ranges::for_each(battle.evaluators.supporters, visit);
}

// Takes a skill and its effect.
template <class Type, class Visit>
void eachActing(const Battle& battle, Type type, const Visit& visit) {
    eachSkill(battle, type, [&](const PassiveSkill& skill) {
        for (const PassiveEffect& effect : skill.effects) {
            if (effect.type == static_cast<int>(type) && isActing(battle, skill, effect, type)) {
                visit(skill, effect);
            }
        }
    });
}

// The same for several types, in the order of each skill's list.
template <class Type, size_t COUNT, class Visit>
void eachActing(const Battle& battle, const std::array<Type, COUNT>& types, const Visit& visit) {
    eachSkill(battle, types.front(), [&](const PassiveSkill& skill) {
        for (const PassiveEffect& effect : skill.effects) {
            const auto type = static_cast<Type>(effect.type);
            if (std::ranges::count(types, type) > 0 && isActing(battle, skill, effect, type)) {
                visit(skill, effect);
            }
        }
    });
}

// Copies of the skills that have such an effect, with nothing else: for walks that let them act,
// which may change the skills themselves.
template <class Type>
std::vector<PassiveSkill> skillsWith(const Battle& battle, Type type) {
    std::vector<PassiveSkill> skills;
    eachSkill(battle, type, [&](const PassiveSkill& skill) {
        PassiveSkill own{.owner = skill.owner, .slot = skill.slot};
        std::ranges::copy_if(
            skill.effects, std::back_inserter(own.effects),
            [type](const PassiveEffect& effect) { return effect.type == static_cast<int>(type); });
        if (!own.effects.empty()) {
            skills.push_back(std::move(own));
        }
    });
    return skills;
}

// As eachActing, but the visitor lets the effect act, and the next one is asked by what that has
// changed.
template <class Type, class Visit>
void eachAnswering(Battle& battle, Type type, const Visit& visit) {
    engine::Ref<Actor> owner;
    // All that one owner does finds the same room for good states.
    std::optional<Together> together;
    for (const PassiveSkill& skill : skillsWith(battle, type)) {
        if (!together || owner != skill.owner.get()) {
            owner = skill.owner.get();
            together.emplace(battle);
        }
        for (const PassiveEffect& effect : skill.effects) {
            if (isActing(battle, skill, effect, type)) {
                visit(skill, effect);
            }
        }
    }
}

// Notes who has acted, once.
void noteActed(Outcome* outcome, const Actor* owner, SkillKind kind);

// Some captains let a potential skill act without its own conditions while the party's health is
// such. Null when nobody does so.
const PassiveSkill* grantedBy(const Battle& battle, CaptainEffect type);

// What the party was healed: before its attack of the running turn, or since the last one.
int64_t healedFor(const Battle& battle);

// Whether its chance lets the effect act: drawn for each turn, or for each attack of whom is given;
// a bonus raises it. It comes out the same after a resume.
bool isLucky(const Battle& battle, const PassiveSkill& skill, const PassiveEffect& effect,
             const Actor* attacker = nullptr, int bonus = 0);

}  // namespace Quest
