#pragma once

#include <optional>
#include <string>

#include "engine/Node.h"

// What the phone itself shows over the application: a short message, or the line for typing.
class Overlay {
public:
    // Draws what there is to show now onto the finished frame.
    void draw();

private:
    engine::Ref<engine::Node> m_panel;
    std::optional<std::string> m_text;
};
