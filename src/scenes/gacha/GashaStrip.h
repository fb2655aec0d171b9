#pragma once

#include "framework/ui/list/WNPager.h"
#include "scenes/gacha/GashaPage.h"

namespace engine {
class Sprite;
}
namespace rzlayout {
class Layout;
}

// The bar's board: a page for each gacha, which the player swipes through without end.
class GashaStrip : public engine::Layer, public lussetApp::ui::WNPagerEventListener {
public:
    struct Options {
        std::vector<OfferedGasha> gashas;
        int64_t first = 0;  // the id of the one to begin with, if it is there
        GashaPage::Actions actions;
        std::function<void()> turned;
        std::function<void()> showRates;  // without it there is no button for them
    };
    static GashaStrip* create(const Options& options);
    bool init(const Options& options);
    using Layer::init;

    // The gacha in view; null when there is none.
    const OfferedGasha* getShown() const;
    void showBands();
    // Removes the sign for news in the exchange, once they have been seen.
    void hideNews();
    // Hides the button for the chances while something else lies in its place.
    void setRatesHidden(bool areHidden);

    void pageIndexChanged(lussetApp::ui::WNPager* pager, unsigned oldIndex,
                          unsigned newIndex) override;
    void update(float dt) override;

private:
    struct Mark {
        engine::Sprite* on;
        engine::Sprite* off;
    };
    void addMarks();
    void addArrow(const rzlayout::Layout& area, int direction);
    void addRates();
    void addNews();
    void turn(int direction);
    void update();

    std::vector<GashaPage*> m_pages;  // in the pager
    std::function<void()> m_turned;
    std::function<void()> m_showRates;
    std::vector<Mark> m_marks;
    // Children.
    lussetApp::ui::WNPager* m_pager = nullptr;
    engine::Node* m_rates = nullptr;
    engine::Node* m_news = nullptr;
    bool m_areRatesHidden = false;
};
