#pragma once

#include <functional>
#include <span>
#include <string>

#include "sample/server/GameServer.h"

// What takes something from the player, or gives him something: a row for each such request of the
// game. Whoever adds one to the game adds its row.
struct Deal {
    const char* name;
    // The request that does it at the server.
    const char* path;
    // From the home screen; calls back when the game is through with it, however it has ended.
    void (*begin)(std::function<void()> ended);
};
std::span<const Deal> deals();
// What the player needs for all of them.
void equipForDeals(sample::Player& player);

// What the player has, a line for each figure: as his phone knows it, and as the server does.
std::string figuresOnPhone();
std::string figuresAtServer(const GameServer& server);
