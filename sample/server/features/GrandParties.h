#pragma once

namespace sample {

class World;

// The grand party: matches of up to three fights between the parties of two players.
class GrandParties {
public:
    explicit GrandParties(World& world);
};

}  // namespace sample
