#pragma once

#include <string>

namespace engine {

class Texture;
struct TextStyle;

// The picture of a text; null for an empty one. Labels that show the same text in the same style
// share it, as every label does with its shadow.
Texture* textTexture(const std::string& text, const TextStyle& style);

}  // namespace engine
