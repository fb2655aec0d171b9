#pragma once

namespace engine {
class Node;
}

namespace SeasonPlates {

// The phases of the season, one below the other, with the time that is left of the present one.
// Where the arena is locked none is marked as the present one.
engine::Node* create(bool isLocked);

}  // namespace SeasonPlates
