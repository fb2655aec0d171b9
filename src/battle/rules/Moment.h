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
    // A tap was judged, also the last one of a turn and those of a rush.
    Tapped,
    // An ally is back from its attack; its slot is used up.
    AttackEnded,
    TurnEnds,
    // Of the enemies.
    EnemyTurnBegins,
    EnemyTurnEnds,
    SkillUsed,
    PartyHurt,
    PartyHealed,
    // It may still have a last act, and stand up again; then it flies off for good.
    EnemyFallen,
    EnemyGone,
    // The player has paid for another try, or a skill has brought the party back.
    Continued,
    Revived,
};

struct MomentDetail {
    // Who was tapped, has used a skill, has struck or has fallen; none where there is nobody.
    Actor* actor = nullptr;
    int64_t amount = 0;
    SkillKind skill = SkillKind::None;
    // By whose attack the tap was judged, who was attacked, or who has felled the enemy.
    Actor* other = nullptr;
    Timing timing = Timing::None;
    // How the party was hurt.
    DamageKind damage = DamageKind::None;
};

}  // namespace Quest
