#pragma once

#include "engine/Image.h"

namespace engine {

// These fill in a picture from a file's bytes, on any thread. Each answers false for what is no
// picture of its kind, is damaged, or is larger than Image::kMaxSide.
bool decodePng(std::string_view data, Image::Decoded& picture);
bool decodeJpeg(std::string_view data, Image::Decoded& picture);
bool decodeTiff(std::string_view data, Image::Decoded& picture);
// Pictures of one bit for each pixel are refused too.
bool decodeJpegXr(std::string_view data, Image::Decoded& picture);

// Turns plain colours into ones that are multiplied by their alpha.
void multiplyByAlpha(std::vector<uint8_t>& rgba);
// And back.
void divideByAlpha(std::vector<uint8_t>& rgba);

}  // namespace engine
