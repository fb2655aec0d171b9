#pragma once

namespace engine {
class Node;
}

namespace SeasonPlates {

// The phases of the season, one below the other, with the time that is left of the present one.
// Without a view of them nothing is marked.
engine::Node* create(bool isLocked);

}  // namespace SeasonPlates
