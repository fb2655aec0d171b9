#pragma once

#include <functional>

class RZHttpAgent;

// A battle that was won while the server couldn't hear of it, as in maintenance, and that the game
// has been updated since: nobody can go on with it, so the start tells the server of the victory.
// "hasCounted" means that the player's things have changed; his figures are those of now already.
void reportEarlierVictory(RZHttpAgent& agent,
                          std::function<void(RZHttpAgent& agent, bool hasCounted)> done);
