#pragma once

namespace sample {

class World;

// What players have in their bags.
class Items {
public:
    explicit Items(World& world);
};

}  // namespace sample
