#pragma once

struct OfferedGasha;
namespace engine {
class Node;
}

// All steps of a gacha over the bar's picture, with the one that the player is at.
namespace GashaStepList {

engine::Node* create(const OfferedGasha& gasha);

}  // namespace GashaStepList
