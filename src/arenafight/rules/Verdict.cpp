/*
 * Decides who has won from the numbers of those left, the rule of the stage and the clock; an
 * empty result means that nobody has won yet. Falls are looked at before the clock, except under
 * Survival and Majority, where the end of time settles it at once.
 */
#include "arenafight/rules/Verdict.h"

namespace arenafight {
namespace {

using Winner = std::optional<Team>;

Winner ifAllHaveFallen(const PerTeam<int>& left) {
    // Other is looked at first, so Own wins if nobody is left on either side.
    return left.other <= 0 ? Winner(Team::Own) : left.own <= 0 ? Winner(Team::Other) : Winner();
}

// So many of a team are enough; without a number all have to fall.
Winner ifEnoughHaveFallen(const FightState& fight) {
    const int enough = fight.stage().targetNumber;
    const auto fallenOf = [&fight](Team team) {
        // Of five with two remaining, three have fallen.
        return static_cast<int>(fight.everybody(team).size()) - fight.remaining[team];
    };
    if (enough <= 0) {
        return {};
    }
    return fallenOf(Team::Other) >= enough ? Winner(Team::Own)
           : fallenOf(Team::Own) >= enough ? Winner(Team::Other)
                                           : Winner();
}

Winner orElse(const Winner& first, const Winner& second) {
    return first ? first : second;
}

}  // namespace

Winner verdict(const FightState& fight, bool isTimeUp) {
    const PerTeam<int>& left = fight.remaining;
    const StageDescription& stage = fight.stage();
    if (stage.is(FightRule::Survival)) {
        return isTimeUp ? Winner(Team::Own) : ifAllHaveFallen(left);
    }
    if (isTimeUp && stage.is(FightRule::Majority)) {
        // A tie goes to Other: 2 against 2 is lost for Own.
        return left.own > left.other ? Team::Own : Team::Other;
    }
    Winner winner = ifAllHaveFallen(left);
    if (stage.is(FightRule::Majority) || stage.is(FightRule::Extermination)) {
        winner = orElse(winner, ifEnoughHaveFallen(fight));
    }
    return orElse(winner, isTimeUp ? Winner(Team::Other) : Winner());
}

}  // namespace arenafight
