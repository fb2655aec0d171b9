#pragma once

#include "engine/Layer.h"

// Shows what lies in it only within its own rectangle.
class RZMaskLayer : public engine::Layer {
public:
    static RZMaskLayer* create(const engine::Size& size);

    bool init(const engine::Size& size);
    using Layer::init;
    void visit() override;
};
