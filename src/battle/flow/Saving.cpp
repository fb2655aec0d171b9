/*
 * Writes the battle with the slot of a skill that is about to play, or -1, which resumeTurn reads
 * to play it again.
 */
#include "battle/flow/Saving.h"

#include "battle/actors/BattleSave.h"
#include "battle/run/BattleRun.h"

namespace Quest {

namespace {

bool save(BattleRun& run, const Actor* user, SaveWay way) {
    if (!run.isKept) {
        return true;
    }
    TurnMarks& marks = run.battle->marks;
    // Both marks are set anew by each save, so a plain saveBattle clears what saveBeforeSkill had
    // left.
    marks.resumeFlag = user;
    marks.resumeValue = user ? user->originalSlotIndex : -1;
    return keepBattle(*run.battle, way == SaveWay::Now);
}

}  // namespace

bool saveBattle(BattleRun& run, SaveWay way) {
    return save(run, nullptr, way);
}

void saveBeforeSkill(BattleRun& run, const Actor& user) {
    save(run, &user, SaveWay::Later);
}

// 0 stands for none.
void keepMovieScore(BattleRun& run, int score) {
    if (run.isKept) {
        keepMovieStep(score + 1);
    }
}

std::optional<int> keptMovieScore(const BattleSave& save) {
    return save.movieStep > 0 ? std::optional(save.movieStep - 1) : std::nullopt;
}

}  // namespace Quest
