#pragma once

#include <functional>
#include <vector>

#include "framework/ui/list/WNPager.h"
#include "scenes/deck/PageTouch.h"

namespace rzlayout {
class Layout;
}

// Crews side by side, of which one is in view. The neighbours are there before the player turns to
// them.
class CrewPager : public engine::Layer, public lussetApp::ui::WNPagerEventListener {
public:
    struct Options {
        // Where a page stands. What lies on it counts from its lower left corner.
        const rzlayout::Layout& frame;
        std::vector<CrewPage*> pages;
        size_t first = 0;
        // The share of a page's width that a drag has to cover to turn it.
        float threshold = 0.3f;
        bool isLoop = true;
        // Whether all pages are built, one every half second; else each once the player comes near.
        bool buildsAll = true;
        std::function<void(size_t page)> turned = {};
    };
    static CrewPager* create(Options options);
    bool init(Options options);
    using Layer::init;

    size_t getIndex() const { return m_pager->getIndex(); }
    CrewPage* getPage() const;
    const std::vector<CrewPage*>& getPages() const { return m_pages; }
    // A skill on the page in view, for the steps of lessons over "screen".
    static std::vector<std::function<engine::Node*()>> liftSkill(const engine::Node& screen,
                                                                 CrewPage::Skill skill);
    // To the neighbour on the right (1) or on the left (-1).
    void turn(int direction);
    void show(size_t page) { m_pager->setIndex(static_cast<unsigned>(page), false); }
    // Whether the view is between two pages, or a finger is on one.
    bool isMoving() const { return m_pager->getListView()->isOperating(); }
    void setTouchable(bool isTouchable);

    void pageIndexChanged(lussetApp::ui::WNPager* pager, unsigned oldIndex,
                          unsigned newIndex) override;
    void itemTouchBegan(lussetApp::ui::WNListView* list,
                        lussetApp::ui::WNListViewEventArgs* args) override;
    void itemTouchCancelled(lussetApp::ui::WNListView* list,
                            lussetApp::ui::WNListViewEventArgs* args) override;
    void itemTouchEnded(lussetApp::ui::WNListView* list,
                        lussetApp::ui::WNListViewEventArgs* args) override;
    void itemTouchSelected(lussetApp::ui::WNListView* list,
                           lussetApp::ui::WNListViewEventArgs* args) override;
    void itemLongTouched(lussetApp::ui::WNListView* list,
                         lussetApp::ui::WNListViewEventArgs* args) override;

private:
    size_t neighbour(int direction) const;
    void buildNeighbours();
    void buildNext(float);

    std::vector<CrewPage*> m_pages;  // children of the pager
    std::function<void(size_t)> m_turned;
    lussetApp::ui::WNPager* m_pager = nullptr;  // a child
    PageTouch m_touch;
};
