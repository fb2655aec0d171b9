#pragma once

#include <cstdint>

#include "battle/rules/Outcome.h"

namespace Quest {

struct Battle;

// The moments at which much happens at once; Turns.h has what each changes.
enum class Moment {
    BattleBegins,
    // The party goes on to the next wave; then its enemies stand there.
    WaveEnds,
    WaveBegins,
    TurnBegins,
    TurnEnds,
    // Of the enemies.
    EnemyTurnBegins,
    EnemyTurnEnds,
    SkillUsed,
    PartyHurt,
    PartyHealed,
    EnemyHurt,
    EnemyFallen,
    // The player has paid for another try, or a skill has brought the party back.
    Continued,
    Revived,
};

struct MomentDetail {
    // Who has used a skill, has struck or has fallen; none where there is nobody.
    Actor* actor = nullptr;
    int64_t amount = 0;
    SkillKind skill = SkillKind::None;
};

}  // namespace Quest
