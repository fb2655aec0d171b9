#pragma once

namespace sample {

class World;

// What new players do in their first hour. They draw their first crew as often as they like, and
// only the last draw gives them anybody.
class Newcomers {
public:
    explicit Newcomers(World& world);
};

}  // namespace sample
