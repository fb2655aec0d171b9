#pragma once

#include "data/festival/FestivalStocks.h"
#include "engine/Node.h"

// A draw among the stocks: its characters in two rows, its points, and a box that tells whether it
// is chosen.
class StockRow : public engine::Node {
public:
    struct Options {
        const FestivalStocks::Stock& stock;
        bool isLatest = false;
        bool canChoose = false;
    };

    static StockRow* create(const Options& options);
    bool init(const Options& options);
    using Node::init;

    const FestivalStocks::Stock& getStock() const { return m_stock; }
    // Never true for a draw whose characters the player has received.
    bool isChosen() const { return m_isChosen; }
    // Ticks the box, or clears it; false when it isn't at that place.
    bool toggleAt(const engine::Point& onScreen);
    // The id of the character at that place; 0 for nobody.
    int findCharacter(const engine::Point& onScreen) const;

private:
    FestivalStocks::Stock m_stock;
    bool m_isChosen = false;
    // Children.
    engine::Node* m_on = nullptr;
    engine::Node* m_off = nullptr;
    std::vector<std::pair<engine::Node*, int>> m_icons;  // with the character's id
};
