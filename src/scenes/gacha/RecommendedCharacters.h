#pragma once

#include "data/character/ShownCharacter.h"
#include "data/gacha/OfferedGasha.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZMenuItemSprite;
class RZNormalScene;
namespace rzlayout {
class Layout;
}
namespace lussetApp::ui {
class WNPager;
}

// Who may come out of a gacha: a page for each, over the bar.
class RecommendedCharacters : public RZTouchStopLayer {
public:
    static RecommendedCharacters* create(RZNormalScene& screen, const OfferedGasha& gasha);
    bool init(RZNormalScene& screen, const OfferedGasha& gasha);
    using RZTouchStopLayer::init;

    void keyBackClicked() override { close(); }

private:
    // One of them, in the form that he shows.
    struct Page {
        RecommendedCharacter recommended;
        ShownCharacter shown;
        engine::Node* ground;  // in the pager
        engine::Node* content = nullptr;
    };
    void addArrow(const rzlayout::Layout& layout, int direction);
    void build(Page& page);
    void addFigure(Page& page);
    void addSkills(Page& page);
    void addButtons(Page& page);
    void addButton(Page& page, const std::string& file, const engine::Point& place,
                   std::function<void()> action);
    void addMenu(Page& page, RZMenuItemSprite* item);
    void close();

    RZNormalScene* m_screen = nullptr;
    std::vector<Page> m_pages;
    lussetApp::ui::WNPager* m_pager = nullptr;  // a child
};
