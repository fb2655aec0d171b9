/*
 * Finds the number under which the partner is shown a skill's effect. The effect's table entry has
 * a display text that is either a keyword, settled by the user's side, the arguments or the state
 * given, or one or two numbers of HitKind. Keywords are tried first; what is left is read as
 * numbers.
 */
#include "battle/partner/HitKinds.h"

#include <algorithm>
#include <charconv>
#include <string_view>

#include "battle/actors/Actor.h"
#include "battle/data/EffectTypes.h"
#include "battle/data/StateKinds.h"

namespace Quest {
namespace {

// Reading stops at the first character that isn't a digit, so "12 target" gives 12. Text without a
// leading number leaves 0, which is HitKind::None.
HitKind numbered(std::string_view text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return static_cast<HitKind>(number);
}

bool isOfParty(int state) {
    return infoOf(static_cast<StateKind>(state)).side == StateSide::Party;
}

// By the state that it gives, and for whom that is good.
HitKind kindOfState(const StateInfo& state) {
    const bool isOfParty = state.side == StateSide::Party;
    if (state.side == StateSide::None || (!state.isGood && !state.isBad)) {
        return HitKind::None;
    }
    // Good and bad are seen from the players' side, so a good state on the enemies is
    // BadForEnemies. A state marked as both counts as good.
    return isOfParty ? (state.isGood ? HitKind::GoodForParty : HitKind::BadForParty)
                     : (state.isGood ? HitKind::BadForEnemies : HitKind::GoodForEnemies);
}

}  // namespace

HitKind hitKindOf(const Actor& user, const SkillEffect& effect) {
    const EffectInfo& info = infoOf(static_cast<EffectType>(effect.type));
    const bool isAlly = user.team == Team::Allies;
    const bool isSingle = effect.args.text("location") == "single";
    const StateInfo& state = infoOf(isAlly ? info.allyState : info.enemyState);
    std::string_view shown = info.display;
    if (shown == "damage") {
        return isSingle ? (isAlly ? HitKind::EnemyHurt : HitKind::AllyHurt)
                        : (isAlly ? HitKind::EnemiesHurt : HitKind::PartyHurt);
    }
    if (shown == "delay") {
        return isAlly     ? HitKind::EnemyTurns
               : isSingle ? HitKind::AllySkillBound
                          : HitKind::PartyBound;
    }
    if (shown == "value") {
        return effect.args.integer("value") < 0 ? HitKind::BadForEnemies : HitKind::GoodForEnemies;
    }
    // Must come before the general "states" case: here the listed states decide, not the one in
    // the table. A single state of the party is enough.
    if (effect.is(EffectType::WeakenDamageCut) && effect.args.has("badstates")) {
        const std::vector<int> states = effect.args.integers("badstates");
        return std::ranges::any_of(states, isOfParty) ? HitKind::BadForParty
                                                      : HitKind::BadForEnemies;
    }
    if (shown == "states") {
        return kindOfState(state);
    }
    // "10/12": by the user's side; with " target" what is for the party is the first, too.
    constexpr std::string_view kByTarget = " target";
    const bool isForParty = effect.args.integer("target_team") == static_cast<int>(Team::Allies);
    const bool isOnParty =
        shown.ends_with(kByTarget) && (isForParty || state.side == StateSide::Party);
    const size_t slash = shown.find('/');
    if (slash == std::string_view::npos) {
        return numbered(shown);
    }
    // With "10/12 target", an enemy's effect aimed at the allies gives 10, and one that isn't for
    // the party gives 12. With plain "10/12" an enemy's effect gives 12 whatever its target.
    return numbered(isAlly || isOnParty ? shown.substr(0, slash) : shown.substr(slash + 1));
}

}  // namespace Quest
