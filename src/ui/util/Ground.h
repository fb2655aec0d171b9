#pragma once

#include <string>

#include "engine/Geometry.h"

namespace engine {
class Node;
}

// Covers such an area: a picture that is smaller is stretched, but for its edges.
engine::Node* createGround(const std::string& fileName, const engine::Size& size);
