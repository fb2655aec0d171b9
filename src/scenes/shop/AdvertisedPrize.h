#pragma once

namespace engine {
class Node;
}

// The poster of a prize at the entrance of the exchange; null without one.
engine::Node* createAdvertisedPrize();
