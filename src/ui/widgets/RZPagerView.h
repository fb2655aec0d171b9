#pragma once

#include <functional>
#include <vector>

#include "engine/Layer.h"
#include "framework/ui/list/WNPager.h"

namespace engine {
class Sprite;
}

// Pictures to leaf through, with a dot for each page below them and arrows beside.
class RZPagerView : public engine::Layer, public lussetApp::ui::WNPagerEventListener {
public:
    static RZPagerView* create(const std::vector<engine::Node*>& pages);

    bool init(const std::vector<engine::Node*>& pages);
    using Layer::init;

    // Called whenever the last page comes up.
    void setLastPageCallback(std::function<void()> callback) { m_lastPage = std::move(callback); }
    // Sets the pages' priority, too.
    void setTouchPriority(int priority) override;

    void pageIndexChanged(lussetApp::ui::WNPager* pager, unsigned oldIndex,
                          unsigned newIndex) override;

private:
    void updateNavigation();

    struct Dot {
        engine::Sprite* on;
        engine::Sprite* off;
    };
    std::function<void()> m_lastPage;
    // Children.
    lussetApp::ui::WNPager* m_pager = nullptr;
    std::vector<Dot> m_dots;
    engine::Sprite* m_leftArrow = nullptr;
    engine::Sprite* m_rightArrow = nullptr;
};
