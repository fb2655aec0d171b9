#pragma once

// The start asks the player to set a wrong clock right, for which he leaves the game. The server's
// time, which goes by how wrong it was, mustn't follow.
class ClockChange {
public:
    static void playerLeaves();
    static void playerReturns();
};
