#pragma once

#include <string>

class RZLabelAtlas;

namespace engine {
class Node;
}

namespace Quest {

// A picture with "left/all" on it, as panels show that count choices. The label of what is left may
// be null.
struct CountPanel {
    engine::Node* node;
    RZLabelAtlas* left;
};
CountPanel createCountPanel(const std::string& picture, int count, float height,
                            float heightOfPicture = 211);

}  // namespace Quest
