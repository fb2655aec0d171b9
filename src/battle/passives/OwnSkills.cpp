/*
 * Finds out whether a character's own captain or member skill has an effect acting now, by
 * searching the battle's evaluators for skills that he owns and asking isActing about their
 * effects; one acting effect is enough.
 */
#include "battle/passives/OwnSkills.h"

#include "battle/passives/PassiveWalk.h"

namespace Quest {
namespace {

// Effects keep their type as a plain number, so the caller's enum decides how it is read. A skill
// without effects gives false.
template <class Type>
bool anyActs(const Battle& battle, const PassiveSkill& skill) {
    return std::ranges::any_of(skill.effects, [&](const PassiveEffect& effect) {
        return isActing(battle, skill, effect, static_cast<Type>(effect.type));
    });
}

}  // namespace

bool isOwnSkillActing(const Battle& battle, const Actor& actor) {
    const Evaluators& evaluators = battle.evaluators;
    const auto isOwn = [&actor](const PassiveSkill& skill) { return skill.owner.get() == &actor; };
    return actor.hasCaptainMark()
               ? std::ranges::any_of(evaluators.captains,
                                     [&](const PassiveSkill& skill) {
                                         return isOwn(skill) &&
                                                anyActs<CaptainEffect>(battle, skill);
                                     })
               : std::ranges::any_of(evaluators.members, [&](const PassiveSkill& skill) {
                     return isOwn(skill) && anyActs<MemberEffect>(battle, skill);
                 });
}

}  // namespace Quest
