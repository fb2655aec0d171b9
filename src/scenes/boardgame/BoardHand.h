#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/Node.h"

class RZMenu;

// The treasure cards that the player holds, at the lower edge of the board.
class BoardHand : public engine::Node {
public:
    static BoardHand* create(std::function<void(int index)> tapped);
    bool init(std::function<void(int index)> tapped);
    using Node::init;

    // Shows the hand as the play has it now.
    void refresh();
    // Burns the card at that place, which the play has lost already. The others stay where they are
    // until the hand is shown anew.
    void burn(int index, std::function<void()> done);

private:
    void build();

    std::function<void(int)> m_tapped;
    std::vector<std::string> m_shown;  // the pictures, by place
    std::optional<size_t> m_gap;
    // Children.
    engine::Node* m_ground = nullptr;
    std::vector<RZMenu*> m_cards;
};
