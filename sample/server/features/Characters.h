#pragma once

namespace sample {

class World;

// What players have in their character box, and what they sell of it.
class Characters {
public:
    explicit Characters(World& world);
};

}  // namespace sample
