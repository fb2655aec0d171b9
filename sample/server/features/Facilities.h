#pragma once

namespace sample {

class World;

// The mining island: what ripens there by the server's own clock, and who raises it.
class Facilities {
public:
    explicit Facilities(World& world);
};

}  // namespace sample
