#pragma once

#include "engine/Image.h"

namespace engine {

// Each answers false for what is no picture of its kind, is damaged, or is larger than
// Image::kMaxSide.
bool decodePng(std::string_view data, Image::Decoded& picture);
bool decodeJpeg(std::string_view data, Image::Decoded& picture);
bool decodeTiff(std::string_view data, Image::Decoded& picture);

// Turns colours that are multiplied by their alpha into plain ones.
void divideByAlpha(std::vector<uint8_t>& rgba);

}  // namespace engine
