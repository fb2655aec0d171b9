#pragma once

#include <cstdint>

namespace Quest {

// Why the party has fallen.
enum class GameOverReason {
    None = 0,
    BetweenWaves,
    AtTurnStart,
    BeforeAttack,
    AfterAttack,
    Revived,
    Resumed,
    AtWaveIntro,
};

// What holds for the whole party.
struct TeamStatus {
    int64_t teamHp = 0;
    int64_t totalMaxHp = 0;
    int64_t teamHpBefore = 0;
    GameOverReason gameOverReason = GameOverReason::None;
};

}  // namespace Quest
