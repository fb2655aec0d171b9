#pragma once

#include <functional>

#include "scenes/map/MapEntry.h"

namespace engine {
class Node;
class Sprite;
}  // namespace engine

// What stands for an entry in the strip.
engine::Node* createMapIcon(const MapEntry& entry);
// A mark that comes and goes by itself.
void showWhile(engine::Node* mark, std::function<bool()> isSeen);
// The same until then; below 1 it stays. Null for no mark.
void showUntil(int64_t end, engine::Node* mark);

// The head of a character's figure; empty without the picture.
engine::Sprite* createFigureHead(int characterId, float scale);
