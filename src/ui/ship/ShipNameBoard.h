#pragma once

#include <functional>
#include <vector>

#include "data/ship/ShipData.h"
#include "engine/Node.h"

namespace rzlayout {
class Layout;
}
class RZSlideText;

// A ship's names and levels on a board, with the button for what can be done with it. It stands in
// a parent at the screen's origin.
class ShipNameBoard : public engine::Node {
public:
    struct Button {
        const rzlayout::Layout& (*getPicture)(const ShipData& ship);
        std::function<void()> pressed;
    };
    static ShipNameBoard* create(Button button);
    bool init(Button button);
    using Node::init;

    void show(const ShipData& ship);

    // The levels light up one after the other. Until the next show() there is no button.
    void playLevelUp(int levels, std::function<void()> then);

private:
    void addNames(const ShipData& ship);
    void addLevels(const ShipData& ship);
    engine::Point getLevelPlace(int level) const;

    Button m_button;
    int m_level = 0;
    int m_normalMaxLevel = 0;
    // Children.
    engine::Node* m_content = nullptr;
    engine::Node* m_buttonMenu = nullptr;
};
