#include "battle/special/Revivals.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/TurnLimit.h"

namespace Quest {
namespace {

// Effects of captains that only a fallen party asks for.
constexpr int kRevival = 57;
constexpr int kToluRevival = 94;

bool hasEffect(const Actor& captain, int type) {
    return std::ranges::any_of(captain.leaderSkill.effects,
                               [type](const SkillEffect& effect) { return effect.type == type; });
}

}  // namespace

bool holdsRescue(const Battle& battle, const Actor& captain, Rescue::Kind kind) {
    const bool isTolu = kind == Rescue::Kind::Tolu;
    const auto& used = isTolu ? battle.marks.tolu : battle.marks.revival;
    return !used[&captain == battle.field.friendCaptain() ? 1 : 0] && !captain.isBlownAway() &&
           captain.abnormalState.leaderSkillBindTurns <= 0 &&
           !(isTolu && captain.uniqueAbnormalState.transformTurns > 0) &&
           hasEffect(captain, isTolu ? kToluRevival : kRevival);
}

std::optional<Rescue> findRescue(const Battle& battle, bool mayBeTolu) {
    const bool isOutOfTurns = battle.quest.questData2.forceGameOver == 1 &&
                              battle.quest.turnLimit > 0 && turnsLeft(battle) == 0;
    const TeamStatus& party = battle.field.status;
    // Nor may a turn be lived through again whose attacks were lost with the game.
    if (isOutOfTurns || party.gameOverReason == GameOverReason::Resumed ||
        party.enemyTurnLeaderSkillFlag) {
        return std::nullopt;
    }
    const Actor* const captains[]{battle.field.captain(), battle.field.friendCaptain()};
    for (const Rescue::Kind kind : {Rescue::Kind::Skill, Rescue::Kind::Tolu}) {
        for (size_t i = 0; i < std::size(captains); ++i) {
            if (captains[i] && holdsRescue(battle, *captains[i], kind) &&
                (mayBeTolu || kind != Rescue::Kind::Tolu)) {
                return Rescue{kind, i == 1, const_cast<Actor*>(captains[i])};
            }
        }
    }
    return std::nullopt;
}

void useRescue(Battle& battle, const Rescue& rescue) {
    auto& used = rescue.kind == Rescue::Kind::Tolu ? battle.marks.tolu : battle.marks.revival;
    used[rescue.isFriends ? 1 : 0] = true;
    battle.progress.turnsSinceContinue = 0;
}

}  // namespace Quest
