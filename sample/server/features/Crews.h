#pragma once

namespace sample {

class World;

// The crews that players have put together.
class Crews {
public:
    explicit Crews(World& world);
};

}  // namespace sample
