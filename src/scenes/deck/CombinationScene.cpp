/*
 * Lists the combinations found for the given characters, narrowed by one filter at a time. The
 * constructor searches once into m_all, and initAppearance opens the first filter that finds
 * something. show() then rebuilds m_shown and the list, which asks reuquestedShowItem for its rows
 * by their index in m_shown. The button beside the title opens or closes a popup of filters, and a
 * choice there leads back to show(). m_shown holds pointers into m_all, which is const, so they
 * stay valid as long as the screen lives.
 */
#include "scenes/deck/CombinationScene.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "scenes/deck/CombinationRow.h"
#include "sound/SoundManager.h"
#include "text/combination.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/characterbox.h"
#include "ui/layout/common.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZTouchStopLayer.h"

using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
namespace common = rzlayout::common;
namespace text = rzresource::combination;

namespace {

// Both conditions must hold for a combination to pass. The picture stands for the filter in the
// popup and, once chosen, on the button beside the title.
struct Filter {
    size_t members;  // 0 for any number
    int type;        // 0 for any
    const char* picture;
};
// A filter is known by its position here: it is the tag of its popup button, the argument of
// show() and the value of m_filter. The order also decides which filter is tried first when the
// screen opens.
constexpr Filter kFilters[] = {
    {2, 0, "common_sort_twoconsecutive.png"},  {3, 0, "common_sort_threeconsecutive.png"},
    {4, 0, "common_sort_fourconsecutive.png"}, {5, 0, "common_sort_fiveconsecutive.png"},
    {0, 2, "common_sort_vanguard.png"},        {0, 3, "common_sort_rearguard.png"},
    {0, 1, "common_sort_entirety.png"},
};

// With {3, 0} a combination of three characters passes whatever its type is; with {0, 2} each
// combination of type 2 passes, however many characters it has.
bool passes(const CooperationPattern& pattern, const Filter& filter) {
    return (filter.members == 0 || filter.members == pattern.characters.size()) &&
           (filter.type == 0 || filter.type == pattern.type);
}

}  // namespace

CombinationScene::CombinationScene(std::vector<int> characterIds, Look look, HEADER_TYPE header)
    : m_look(look), m_headerType(header), m_all(searchCooperationPatterns(characterIds)) {}

void CombinationScene::initAppearance() {
    setDimBackground();
    setSceneTitleWithBackButton(text::COMBINATION_LIST, true,
                                m_headerType == HEADER_MAP_GAME ? UtilityForScene::title::BLUE
                                                                : UtilityForScene::TitleLook());
    setCommonMenu(m_headerType);
    getCommonMenu()->getFooter().setVisible(false);
    // Has to come before show(), which puts the filter's picture on this button.
    addFilterButton();
    size_t first = 0;
    // If the only combination has four members and type 3, filters 0 and 1 find nothing and the
    // loop stops at 2. If nothing was found at all, it ends at the array's size, show() is skipped
    // and no list is made.
    while (first < std::size(kFilters) && !hasAny(first)) {
        ++first;
    }
    if (first < std::size(kFilters)) {
        show(first);
    }
    startFade(3);
    m_isBackKeyEnabled = true;
}

bool CombinationScene::hasAny(size_t filter) const {
    return std::ranges::any_of(
        m_all, [filter](const auto& pattern) { return passes(pattern, kFilters[filter]); });
}

void CombinationScene::addFilterButton() {
    m_filterButton = RZCommonButton::createSmallButton("", RZCommonButton::BUTTON_ORANGE,
                                                       FontCodes::FONT_COLOR_NORMAL,
                                                       &common::TITLE_FUNCTION_BUTTON);
    m_filterButton->setCallback([this] {
        SoundManager::playTapSE();
        // m_filters is set just while the popup is open, so it also tells which way to switch.
        m_filters ? closeFilters() : openFilters();
    });
    getBaseLayer()->addChild(
        UtilityForLayout::packageCommonButton(m_filterButton, TouchPriority::TITLE), 1);
    getBaseLayer()->addChild(
        UtilityForLayout::createSpriteFromRZLayout(rzlayout::characterbox::SORT_CHANGE_LABEL), 1);
}

// Over the list only: the buttons beside the title close it again.
void CombinationScene::openFilters() {
    constexpr int kColumns = 3;
    constexpr int kRowGap = 9;
    constexpr int kMargin = RZPopupWindow::MARGIN;
    std::vector<RZPopupWindow::ButtonInfo> buttons;
    for (size_t filter = 0; filter < std::size(kFilters); ++filter) {
        // Filters without a combination stay in the popup but are disabled, so that the player
        // can't open an empty list.
        buttons.push_back({.tag = static_cast<int>(filter),
                           .isEnabled = hasAny(filter),
                           .sizeType = RZCommonButton::BUTTON_SMALL,
                           .imageFile = kFilters[filter].picture});
    }
    const auto chosen = [this](engine::MenuItem* button) {
        SoundManager::playTapSE();
        closeFilters();
        // Choosing the filter already shown merely closes the popup. The list isn't rebuilt and
        // keeps its place.
        if (const auto filter = static_cast<size_t>(button->getTag()); filter != m_filter) {
            show(filter);
        }
    };
    constexpr int kPriority = TouchPriority::LIST - 50;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(kPriority - 1);
    popup->addButtonsFromTopLeft(buttons, chosen, kColumns, kRowGap, -1);
    popup->addHeight(kMargin);
    popup->addLabel(text::FILTTER_SELECT);
    popup->addHeight(kMargin);
    popup->resizeHeight();
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    m_filters = RZTouchStopLayer::createTouchStopLayer(kPriority);
    m_filters->addChild(popup);
    getBaseLayer()->addChild(m_filters, 2);
    UIAnimation::showPopup(popup);
}

void CombinationScene::closeFilters() {
    // The member is null before the node goes, so a further call finds nothing to do.
    if (engine::Node* const filters = std::exchange(m_filters, nullptr)) {
        filters->removeFromParent();
    }
}

void CombinationScene::show(size_t filter) {
    constexpr unsigned kHolders = 4;
    constexpr engine::Size kArea{310, 380};
    m_filter = filter;
    m_filterButton->setTextLabelSprite(
        UtilityForLayout::safeCreateForCCSprite(kFilters[filter].picture));
    // The old list goes before m_shown is refilled, because its indexes belong to the former
    // selection and could lie beyond the end of the new one.
    if (m_list) {
        m_list->removeFromParent();
    }
    m_shown.clear();
    for (const CooperationPattern& pattern : m_all) {
        if (passes(pattern, kFilters[filter])) {
            m_shown.push_back(&pattern);
        }
    }
    m_list = engine::Node::create();
    getBaseLayer()->addChild(m_list);
    // Rows are 186 high with gaps of 2. In a height of 380 there can be two whole rows (374), two
    // more gaps (4) and a strip of 1 at either end, so up to four rows are in view and four
    // holders are enough.
    WNVirtualListView* list =
        WNVirtualListView::create(kArea, kHolders,
                                  {.direction = WNScrollView::VERTICAL,
                                   .rowSpacing = 2,
                                   .itemCount = static_cast<unsigned>(m_shown.size()),
                                   .itemSize = CombinationRow::SIZE,
                                   .columnCount = 1,
                                   .marginLeft = 6},
                                  this);
    list->setPosition({0, 0});
    list->setTouchPriority(TouchPriority::LIST);
    m_list->addChild(list);
    list->start();
    UtilityForList::addVerticalScrollBar(m_list, list);
}

void CombinationScene::reuquestedShowItem(WNVirtualListView*, unsigned index,
                                          engine::Node* holder) {
    // There are just four holders for a list of any length, so a holder comes back with another
    // index and must lose its former row first.
    holder->removeAllChildren();
    holder->addChild(CombinationRow::create(*m_shown.at(index), m_look == Look::Crew));
}

void CombinationScene::backButtonPressed() {
    // An open popup takes the back button for itself, even while the screen is busy. Leaving the
    // screen has to wait until it isn't.
    if (m_filters) {
        SoundManager::playTapSE();
        closeFilters();
    } else if (!isBusy()) {
        SoundManager::playTapSE();
        popScene();
    }
}
