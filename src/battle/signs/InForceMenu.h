#pragma once

#include <array>

#include "battle/menus/BattleMenu.h"

class LTScrollView;
class RZPopupWindow;
class RZSSPlayer;

namespace engine {
class Sprite;
}

namespace Quest {

// What is in force, to be read: the captains' skills, and the super cooperations of the crew.
class InForceMenu : public BattleMenu {
public:
    explicit InForceMenu(BattleRun& run);

    void tick() override;

protected:
    void goBack() override;

private:
    enum class Page { Captains, Cooperations };
    void turnTo(Page page);
    // The player has seen what called for his attention.
    void markRead();
    void addTabs();
    // Whether a page has just come, or still moves: it stays then.
    bool isBusy() const;

    RZPopupWindow* m_popup;
    // Where the pages begin.
    float m_bottom = 0;
    Page m_page = Page::Captains;
    int m_lockedTicks = 0;
    // One for each page.
    std::array<engine::Sprite*, 2> m_tabs{};
    // Null where nothing calls for attention.
    std::array<RZSSPlayer*, 2> m_calls{};
    // Null until the first page.
    LTScrollView* m_view = nullptr;
};

}  // namespace Quest
