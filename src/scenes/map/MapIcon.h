#pragma once

#include <functional>

#include "scenes/map/MapEntry.h"

namespace engine {
class Node;
class Sprite;
}  // namespace engine

// What stands for an entry in the strip.
engine::Node* createMapIcon(const MapEntry& entry);
// Shows the mark whenever "isSeen" says so.
void showWhile(engine::Node* mark, std::function<bool()> isSeen);
// Shows the mark until that time; below 1 it stays. Nothing happens without a mark.
void showUntil(int64_t end, engine::Node* mark);

// The head of a character's figure; empty without the picture.
engine::Sprite* createFigureHead(int characterId, float scale);
