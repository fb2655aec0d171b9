#pragma once

namespace Quest {

// How a battle ended.
enum class BattleEnd {
    Won,
    Fallen,
    GivenUp,
    PartnerGone,
    NotBegun,
    // The server refused it, since what the player had seen no longer held.
    Outdated,
    // Kept when the game ended; the player didn't want to go on.
    Dropped,
};

}  // namespace Quest
