#pragma once

#include "data/gacha/OfferedGasha.h"

namespace engine {
class Node;
}
class RZSSPlayer;

// What the steps of a gacha look like, wherever they are told of.
namespace StepPictures {

// What a step promises and gives, in turns; null without a picture.
engine::Node* create(const GashaStep& step);
// The same in a frame, for popups; null without a picture.
engine::Node* createFramed(const GashaStep& step, bool isFestival);
// The band with its number; null without its animation.
RZSSPlayer* createBand(const GashaStep& step, bool isFestival);
// The band with the pictures on it, as large as the layouts have it.
engine::Node* createRow(const GashaStep& step, bool isFestival);

}  // namespace StepPictures
