#pragma once

#include <functional>
#include <vector>

#include "data/boardgame/BoardCards.h"
#include "framework/ui/list/WNPager.h"

class RZCommonButton;
class RZNormalScene;

// The hand card by card: one to use, or one to throw away when there are too many.
class BoardCardPopup : public engine::Layer, public lussetApp::ui::WNPagerEventListener {
public:
    enum class Use { Play, Discard };
    // The large card with what it does.
    static engine::Node* createCard(const CardNumbers& card);

    // Opens over the screen and goes by itself; "chosen" gets the place in the hand.
    static void show(RZNormalScene& screen, Use use, size_t first,
                     std::function<void(int index)> chosen);

    bool init(RZNormalScene& screen, Use use, size_t first, std::function<void(int index)> chosen);
    using Layer::init;

    void pageIndexChanged(lussetApp::ui::WNPager* pager, unsigned oldIndex,
                          unsigned newIndex) override;

private:
    void addPages(size_t first, bool isLastNew);
    void addArrow(const char* file, float x, int step);
    void addButtons();
    void turned(size_t index);
    void choose();

    RZNormalScene* m_screen = nullptr;
    Use m_use = Use::Play;
    std::vector<CardNumbers> m_cards;
    std::function<void(int)> m_chosen;
    // Children.
    engine::Node* m_window = nullptr;
    lussetApp::ui::WNPager* m_pager = nullptr;
    RZCommonButton* m_useButton = nullptr;
    engine::Node* m_arrows[2] = {};
    std::vector<engine::Node*> m_shades;  // over the cards beside the one in front
};
