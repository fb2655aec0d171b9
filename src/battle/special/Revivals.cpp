/*
 * Finds a captain whose skill can bring the fallen party back, and books its use. findRescue walks
 * the allies and asks holdsRescue about each kind, and useRescue marks the chosen kind as used
 * before its effect is carried out. The marks are kept apart by kind and by side, so one captain's
 * rescue doesn't use up that of the other.
 */
#include "battle/special/Revivals.h"

#include "battle/actors/Battle.h"
#include "battle/data/FirstOfType.h"
#include "battle/data/PassiveEffects.h"
#include "battle/rules/Forms.h"
#include "battle/rules/TurnLimit.h"

namespace Quest {

namespace {

// The friend's captain, or the partner's; each side has marks of its own.
bool isGuest(const Actor& captain) {
    return !captain.parameter.isLeader;
}

}  // namespace

bool holdsRescue(const Battle& battle, const Actor& captain, Rescue::Kind kind) {
    const bool isTolu = kind == Rescue::Kind::Tolu;
    const UsedRescues& rescues = battle.rescuesOf(captain);
    const auto& used = isTolu ? rescues.tolu : rescues.revival;
    // A captain who is already transformed loses only the Tolu rescue, which works by a
    // transformation. The plain one stays open to him.
    return captain.hasCaptainMark() && !used[isGuest(captain) ? 1 : 0] && !captain.isBlownAway() &&
           captain.abnormalState.leaderSkillBindTurns <= 0 &&
           !(isTolu && captain.uniqueAbnormalState.transformTurns > 0) &&
           firstOfType(captain.leaderSkill.effects,
                       isTolu ? CaptainEffect::ToluRevival : CaptainEffect::Revival);
}

std::optional<Rescue> findRescue(const Battle& battle, bool mayBeTolu) {
    // A turn limit of 0 never counts as run out here.
    const bool isOutOfTurns = battle.quest.questData2.forceGameOver == 1 &&
                              battle.quest.turnLimit > 0 && turnsLeft(battle) == 0;
    // Nor may a turn be lived through again whose attacks were lost with the game.
    if (isOutOfTurns || battle.field.status.gameOverReason == GameOverReason::Resumed ||
        battle.memory.hasLostAttacks) {
        return std::nullopt;
    }
    std::optional<Rescue> rescue;
    battle.field.allies.each([&](const Actor& ally) {
        for (const Rescue::Kind kind : {Rescue::Kind::Skill, Rescue::Kind::Tolu}) {
            // The first match stays. Earlier allies go before later ones, and for the same ally
            // Skill goes before Tolu.
            if (!rescue && (mayBeTolu || kind != Rescue::Kind::Tolu) &&
                holdsRescue(battle, ally, kind)) {
                rescue = Rescue{kind, isGuest(ally), const_cast<Actor*>(&ally)};
            }
        }
    });
    return rescue;
}

void useRescue(Battle& battle, const Rescue& rescue, Outcome& outcome) {
    constexpr int kForGood = 999;
    const bool isTolu = rescue.kind == Rescue::Kind::Tolu;
    auto& used = isTolu ? battle.marks.tolu : battle.marks.revival;
    used[rescue.isFriends ? 1 : 0] = true;
    if (!isTolu) {
        battle.progress.turnsSinceContinue = 0;
    } else if (Actor* const captain = rescue.captain.get()) {
        // As this is above 0, holdsRescue also refuses him Tolu for as long as it lasts.
        captain->uniqueAbnormalState.transformTurns = kForGood;
        captain->uniqueAbnormalState.transformResistsCure = true;
        takeForm(battle, *captain, outcome);
    }
}

}  // namespace Quest
