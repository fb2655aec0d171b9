#pragma once

namespace sample {

class Player;
class World;

// Friends who bring new players into the game. The notes "invited_until" of a player say how long
// he may still name who has invited him.
class Invitations {
public:
    explicit Invitations(World& world);
    // 0 for who came by himself.
    static int64_t inviterOf(const Player& player);
};

}  // namespace sample
