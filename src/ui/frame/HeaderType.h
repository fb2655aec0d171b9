#pragma once

// What the bar at the top of a screen shows.
enum HEADER_TYPE : int {
    HEADER_NORMAL = 0,
    HEADER_MAP_GAME = 1,     // the player's place in the board-game event
    HEADER_VINCLA = 2,       // the alliances' raids: stamina in orbs
    HEADER_ALLIANCE = 3,     // no player at all
    HEADER_GASHA_MEDAL = 4,  // what the gachas for medals take
};
