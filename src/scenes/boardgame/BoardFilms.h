#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "data/boardgame/BoardMap.h"
#include "data/boardgame/BoardPlay.h"
#include "ui/animation/RZSSPlayer.h"

// Short films over the board. Each calls back once, at its end or at its mark; one that is missing,
// or lacks the mark, has ended.
namespace BoardFilms {

using Done = std::function<void()>;

// Added to the parent at that place, and gone at the end.
RZSSPlayer* play(engine::Node* parent, const std::string& file, const engine::Point& place,
                 Done done, const RZSSTextureChangeData& changes = {});
// Above everything.
constexpr int DEPTH = 1000;
RZSSPlayer* playOver(engine::Node* screen, const std::string& file, Done done,
                     const engine::Point& place = {});

// The first number, what it is multiplied by if that is more than 1, and the sum.
void countPoints(engine::Node* ship, int64_t first, double factor, int64_t sum, Done done);
// What to play once a spot has acted: what it gives or takes, or nothing but "done".
Done filmOfSpot(engine::Node* ship, const BoardSpot& spot, const BoardPlay& play, const Done& done);

}  // namespace BoardFilms
