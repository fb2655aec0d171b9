#pragma once

namespace engine {
class Node;
}

// The ship under sail that stands for a long work of the network; the player's second main ship
// once he has it. Null without its animation.
engine::Node* createLoadingShip();
// The same over a screen that can't be touched meanwhile.
engine::Node* createLoadingLayer();
