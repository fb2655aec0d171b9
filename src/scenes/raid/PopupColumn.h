#pragma once

#include <utility>
#include <vector>

#include "engine/Node.h"

class RZPopupWindow;

// Parts one below the other, from the top, that scroll within a popup.
class PopupColumn {
public:
    explicit PopupColumn(float width) : m_width(width) {}

    void add(engine::Node* part, float gap = 5);
    // Through a window of that height, as the popup's next row.
    void addTo(RZPopupWindow* popup, float height) const;
    static void addScrolled(RZPopupWindow* popup, engine::Node* content, float height);

private:
    float m_width;
    float m_height = 0;
    std::vector<std::pair<engine::Node*, float>> m_parts;
};
