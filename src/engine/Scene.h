#pragma once

#include "engine/Node.h"

namespace engine {

// The root of a screen, as large as the window. The director shows one at a time.
class Scene : public Node {
public:
    static Scene* create();

    bool init() override;
};

}  // namespace engine
