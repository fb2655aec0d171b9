/*
 * Gathers, from a skill that our first captain is about to use, the effects that the partner's
 * crew shall get as well. leaveGifts() goes through the effects in order and keeps those whose
 * conditions hold at this moment; giftOf() drops what isn't for the other crew and rewrites what
 * the other phone couldn't work out. The result lies in the field's status as
 * multiBattleSkillEffects.
 */
#include "battle/partner/Gifts.h"

#include <algorithm>
#include <optional>
#include <string>

#include "battle/actors/Battle.h"
#include "battle/data/EffectTypes.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/Strength.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/PlayedSkill.h"

namespace Quest {
namespace {

using E = EffectType;

// Effects that heal or free a crew. All others are for the enemies, whom both players have in
// common, or only for the crew of whoever uses the skill.
constexpr E kGiven[]{
    E::FixedHeal,          E::RandomHeal,    E::HealUpTo,     E::HealShare,   E::DamageCut,
    E::ChangeSlot,         E::KeepSlot,      E::EndBind,      E::CurePoison,  E::EndLeaderSkillBind,
    E::ChangeObstacleSlot, E::EndSkillBind,  E::EndParalysis, E::EndShipBind, E::EndDisabledSlot,
    E::EndMemberSkillBind, E::ChangeAnySlot, E::EndSilence,   E::EndBlow,     E::ExtendAll};

std::optional<SkillEffect> giftOf(const Battle& battle, const Actor& user,
                                  const SkillEffect& effect) {
    const auto type = static_cast<E>(effect.type);
    SkillEffect gift = effect;
    // The type is held twice, as a number and as text among the arguments; both must change
    // together, or readers of the two would disagree.
    const auto become = [&gift](E other) {
        gift.type = static_cast<int>(other);
        gift.args.set("type", std::to_string(gift.type));
    };
    if (type == E::Heal) {
        // The partner's phone doesn't know the healer's strength: it gets the amount.
        become(E::FixedHeal);
        gift.args.set("value", std::to_string(scaled(recoveryWithoutStates(battle, user),
                                                     effect.args.number("coefficient"))));
        gift.args.set("coefficient", "0");
    } else if (type == E::SkillTurnsDown) {
        become(E::SkillTurnsDownWithSelf);
    } else if (type == E::CancelPartyDisadvantages) {
        // This effect can be aimed at either team, so it is passed on only when it is aimed at the
        // allies.
        const auto team = static_cast<Team>(effect.args.integer("target_team"));
        return team == Team::Allies ? std::optional(gift) : std::nullopt;
    } else if (std::ranges::find(kGiven, type) == std::end(kGiven)) {
        return std::nullopt;
    }
    return gift;
}

}  // namespace

void leaveGifts(BattleRun& run, const Actor& user, const PlayedSkill& skill,
                const ConditionMoment& moment) {
    // Skills of others return before the list is touched, so gifts left earlier in the turn
    // survive them.
    if (!run.partner || !user.parameter.isCoopFirstLeader || user.isPartners) {
        return;
    }
    std::vector<SkillEffect>& gifts = run.battle->field.status.multiBattleSkillEffects;
    // Only the latest skill of the captain counts: one that gives nothing leaves the list empty.
    gifts.clear();
    for (size_t i = 0; i < skill.effects.size(); ++i) {
        // The index goes along because conditions are looked up by the effect's position in the
        // skill, so skipped effects must still be counted.
        if (effectActs(*run.battle, skill.conditions, i, &user, moment)) {
            if (auto gift = giftOf(*run.battle, user, skill.effects[i])) {
                gifts.push_back(std::move(*gift));
            }
        }
    }
}

}  // namespace Quest
