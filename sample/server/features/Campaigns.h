#pragma once

namespace sample {

class World;

// The creature that hides on the islands, and its gifts.
class Campaigns {
public:
    explicit Campaigns(World& world);
};

}  // namespace sample
