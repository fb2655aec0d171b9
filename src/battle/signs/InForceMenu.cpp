/*
 * Shows a popup with two tabs, one for the captains' skills and one for the super cooperations,
 * and one page open at a time. The constructor builds the popup from the bottom up and opens the
 * first page; a change of tab marks the page that is left as read and builds the next one anew.
 * Closing marks the open page as read, too. Marking clears flags in the actors themselves, so a
 * call for attention doesn't return with the next menu unless its flag is set again.
 */
#include "battle/signs/InForceMenu.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/signs/HelpWindow.h"
#include "battle/signs/InForcePages.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/quest.h"
#include "ui/elements/Parts.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

constexpr engine::Size kPage{250, 228};
constexpr float kInForceWidth = 290;
constexpr int kBar = 11;
// Ticks for which a page that was just chosen can be neither changed nor closed.
constexpr int kLockTicks = 10;

// Page 0, when open, gives coop_tab_captain_on.png.
std::string pictureOfTab(size_t page, bool isOpen) {
    return std::string(page == 0 ? "coop_tab_captain" : "coop_tab_coop") +
           (isOpen ? "_on.png" : "_off.png");
}

}  // namespace

InForceMenu::InForceMenu(BattleRun& run) : BattleMenu(run) {
    m_popup = RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY,
                                                {kInForceWidth, 0});
    m_popup->addButton(rzresource::quest::OK, [this] { goBack(); });
    m_popup->addHeight(12);
    // Taken after the button and before the page, since the height so far is where the page
    // begins. turnTo() places each view by it.
    m_bottom = static_cast<float>(m_popup->getHeight());
    auto* back = engine::ColorLayer::create({0, 0, 0, 255});
    back->setContentSize(kPage);
    back->setPosition({(kInForceWidth - kPage.width) / 2, m_bottom});
    m_popup->addChild(back);
    m_popup->addHeight(static_cast<int>(kPage.height) + 8);
    addTabs();
    m_popup->addHeight(RZPopupWindow::MARGIN / 2);
    m_popup->addTitle(rzresource::quest::QUEST_ACTIVATION_EFFECT_DETAIL_POPUP_TITLE);
    m_popup->resizeHeight();
    // Needs the tabs and m_bottom, and sets m_view, which isBusy() uses without a test.
    turnTo(Page::Captains);
    slideIn(m_popup);
}

void InForceMenu::addTabs() {
    std::vector<engine::MenuItem*> tabs;
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        m_tabs[i] = UtilityForLayout::safeCreateForCCSprite(pictureOfTab(i, false));
        auto* tab = RZMenuItemSprite::create(m_tabs[i]);
        tab->enableTapAnimation();
        tab->setCallback([this, page = static_cast<Page>(i)] {
            if (page != m_page && !hasAnswered() && !isBusy()) {
                m_lockedTicks = kLockTicks;
                SoundManager::playTapSE();
                // Comes before turnTo(), as it goes by m_page, which still names the page that is
                // left.
                markRead();
                turnTo(page);
            }
        });
        tabs.push_back(tab);
        const auto calls = [page = static_cast<Page>(i)](const Actor& ally) {
            return page == Page::Cooperations
                       ? ally.status.needSuperCooperationAttention
                       : ally.hasCaptainMark() && ally.leaderSkill.stockValueConditionSatisfied;
        };
        if (m_run.battle->field.allies.find(calls)) {
            m_calls[i] = RZSSPlayer::create("captain_action_condition_caution_wait_anime_1.ssd", 0);
        }
        if (m_calls[i]) {
            const engine::Size& size = m_tabs[i]->getContentSize();
            // The call hangs on the sprite of the tab, which turnTo() keeps, so it stays until its
            // page is marked as read.
            m_calls[i]->setPosition({size.width - 5, size.height});
            m_tabs[i]->addChild(m_calls[i]);
        }
    }
    if (!hasCooperations(*m_run.battle)) {
        // With a single page there is nothing to choose from.
        std::ranges::for_each(tabs, [](engine::MenuItem* tab) { tab->setEnabled(false); });
        m_tabs.back()->setOpacity(128);
    }
    m_popup->addButtonsFromTopLeft(tabs, 10, static_cast<int>(tabs.size()), engine::Node::kNoTag,
                                   {});
}

void InForceMenu::turnTo(Page page) {
    // Lives to the end of the function, so that the texts of the page are made while it is in
    // force.
    const BriefTexts brief;
    m_page = page;
    // On the first call there is neither a view nor a scroll bar to take away.
    if (m_view) {
        m_view->removeFromParent();
        m_popup->removeChildByTag(kBar);
    }
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        const std::string picture = pictureOfTab(i, static_cast<Page>(i) == page);
        if (const engine::Sprite* other = engine::Sprite::create(picture)) {
            // Only the picture is exchanged: the menu item and the call for attention are tied to
            // the sprite.
            m_tabs[i]->setTexture(other->getTexture());
            m_tabs[i]->setTextureRect(other->getTextureRect());
        }
    }
    Battle& battle = *m_run.battle;
    engine::Node* content = page == Page::Captains ? createCaptainsPage(battle, kPage.width)
                                                   : createCooperationsPage(battle, kPage.width);
    LTScrollView* view = UtilityForScroll::createScrollView(kPage, content);
    view->setAnchorPoint({0, 0});
    view->setTouchPriority(RZPopupWindow::DEFAULT_BUTTON_PRIORITY);
    view->setPosition({(kInForceWidth - kPage.width) / 2, m_bottom});
    m_popup->addChild(view, 1);
    UtilityForList::addVerticalScrollBar(m_popup, view, kBar);
    m_view = view;
}

// A page shows its calls for as long as it is open, since the flags are cleared only when it is
// left.
void InForceMenu::markRead() {
    removePart(m_calls[static_cast<size_t>(m_page)]);
    m_run.battle->field.allies.each([this](Actor& ally) {
        if (m_page == Page::Cooperations) {
            ally.status.needSuperCooperationAttention = false;
        } else if (ally.hasCaptainMark()) {
            ally.leaderSkill.stockValueConditionSatisfied = false;
        }
    });
}

bool InForceMenu::isBusy() const {
    return m_lockedTicks > 0 || m_view->isOperating();
}

// While a page is busy this does nothing: the menu stays open and nothing is marked.
void InForceMenu::goBack() {
    if (!isBusy()) {
        markRead();
        answer({});
    }
}

void InForceMenu::tick() {
    m_lockedTicks = std::max(0, m_lockedTicks - 1);
    BattleMenu::tick();
}

}  // namespace Quest
