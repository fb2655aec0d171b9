#pragma once

namespace engine {
class Node;
}

// The ship under sail that stands for a long work of the network; the player's second main ship
// once he has it. Null without its animation.
engine::Node* createLoadingShip();
// For a start of the game or a battle, which fills the screen.
engine::Node* createLargeLoadingShip();
// The small one over a screen that can't be touched meanwhile.
engine::Node* createLoadingLayer();
