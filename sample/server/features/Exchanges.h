#pragma once

namespace sample {

class World;

// Sells prizes for points, jewels and the tickets of events.
class Exchanges {
public:
    explicit Exchanges(World& world);
};

}  // namespace sample
