#pragma once

namespace sample {

class World;

// The ships that players have, and what is made of them in the dockyard.
class Ships {
public:
    explicit Ships(World& world);
};

}  // namespace sample
