#pragma once

#include <array>
#include <functional>
#include <vector>

#include "engine/Layer.h"
#include "ui/scroll/RZItemSelector.h"

class RZSSPlayer;

// The strip of numbers above a long list: the page in its middle is the one that is shown.
class CharacterBoxPager : public engine::Layer, public RZItemSelectorListener {
public:
    // "turn" hears of each other page on which the strip comes to rest.
    static CharacterBoxPager* create(std::function<void(size_t page)> turn);
    bool init(std::function<void(size_t page)> turn);
    using Layer::init;

    // Turns the strip to the page that the list shows, without calling "turn".
    void show(size_t page, size_t pageCount);
    void setPagerTouchEnabled(bool isEnabled) { m_selector->setTouchEnabled(isEnabled); }
    // Stops it before another screen covers it.
    void fit() { m_selector->fit(); }

    // Only plays the sound of a tap on an arrow; the touch is left to the strip.
    bool ccTouchBegan(engine::Touch* touch) override;

    void targetNodeStatusChanged(RZItemSelector* selector, int from, int to, float share) override;
    void selectItemChangeConfirmed(RZItemSelector* selector, int index) override;

private:
    struct Button {
        engine::Sprite* light;
        engine::Sprite* shadow;

        void brighten(float share) const;
    };

    void addButton(size_t page);
    void showPage();

    std::function<void(size_t page)> m_turn;
    std::vector<Button> m_buttons;  // of the pages
    size_t m_page = 0;
    // Children.
    RZItemSelector* m_selector = nullptr;
    std::array<RZSSPlayer*, 2> m_arrows{};
};
