#pragma once

#include <functional>

#include "data/gacha/DrawWay.h"
#include "engine/Node.h"

class RZMenuItemSprite;
class RZSSPlayer;

// A gacha on the board of the bar: what it costs, how long it is there, and the buttons to draw and
// to learn more.
class GashaPage : public engine::Node {
public:
    // Buttons without an action are left out.
    struct Actions {
        std::function<void(const OfferedGasha& gasha)> draw;
        std::function<void(const OfferedGasha& gasha)> showRecommended;
        std::function<void(const OfferedGasha& gasha)> showInformation;
        std::function<void()> exchangeCoins;
    };

    static GashaPage* create(const OfferedGasha& gasha, const Actions& actions);
    bool init(const OfferedGasha& gasha, const Actions& actions);
    using Node::init;

    const OfferedGasha& getGasha() const { return m_gasha; }
    // The ribbon over the draw button comes once the bar is open.
    void showBand();

private:
    void addButton(RZMenuItemSprite* item, std::function<void()> action);
    void addMenu(RZMenuItemSprite* item);
    void addPrices();
    void addPriceRow(const DrawWay& way, float y);
    void addStonePrice(const DrawWay& way);
    void addFriendPoints();
    void addCoins();
    void addStones();
    void addPeriod();
    void addDrawButton();
    void press();

    OfferedGasha m_gasha;
    Actions m_actions;
    // Children.
    engine::Node* m_panel = nullptr;
    RZSSPlayer* m_idle = nullptr;
    RZSSPlayer* m_pressed = nullptr;
    RZSSPlayer* m_band = nullptr;
};
