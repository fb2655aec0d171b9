#pragma once

#include "scenes/map/MapEntry.h"

namespace engine {
class Node;
class Sprite;
}  // namespace engine

// What stands for an entry in the strip.
engine::Node* createMapIcon(const MapEntry& entry);
// A mark that goes by itself then; below 1 it stays.
void showUntil(int64_t end, engine::Node* mark);

// The head of a character's figure; empty without the picture.
engine::Sprite* createFigureHead(int characterId, float scale);
