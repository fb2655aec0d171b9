#pragma once

#include "battle/actors/Party.h"
#include "battle/actors/TapTurn.h"
#include "battle/actors/TeamStatus.h"
#include "battle/data/BattleRandom.h"
#include "battle/data/Progress.h"
#include "battle/data/QuestData.h"

namespace Quest {

// What stands on the field. The partner of a battle for two has one of his own.
struct BattleField {
    Party allies;
    // The supporter of each ally, at the same place.
    Party supports;
    Party enemies;
    TeamStatus status;

    Party& party(Team team) { return team == Team::Enemies ? enemies : allies; }
    const Party& party(Team team) const { return team == Team::Enemies ? enemies : allies; }
};

// What has happened in the turn; saved with the battle.
struct TurnMarks {
    bool firstAttackRequested = false;
    bool turnActionTaken = false;
};

// All data of one battle. It is handed to whoever asks; nothing global holds any of it.
struct Battle {
    QuestData quest;
    Progress progress;
    BattleField field;
    TurnMarks marks;
    TapTurn taps;
    BattleRandom random;
    // Whose turn it is.
    Team turn = Team::Allies;

    bool isLastWave() const { return progress.wave + 1 >= static_cast<int>(quest.waves.size()); }
    const Wave* wave() const {
        return progress.wave < static_cast<int>(quest.waves.size()) ? &quest.waves[progress.wave]
                                                                    : nullptr;
    }
    // Nobody of the team is at anything, and no tapped ally waits to begin.
    bool allStopped(Team team) const;
};

}  // namespace Quest
