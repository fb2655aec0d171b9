/*
 * Shows players in a virtual list that asks for its rows as it needs them, and lets the user
 * choose how they are sorted. init() settles the order and makes the sort button; the list itself
 * is made by addList(), after show() or a new choice. The list view then calls back:
 * reuquestedShowItem() fills a holder with a row, and the touch handlers find that row by its
 * index and pass it to the callbacks in Options. An index is a position in m_players, so whoever
 * sorts the players has to rebuild the list, too.
 */
#include "ui/social/FriendListLayer.h"

#include <algorithm>

#include "db/models/user/FriendNewModel.h"
#include "db/models/user/ListConditionModel.h"
#include "engine/Actions.h"
#include "engine/GLView.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "sound/SoundManager.h"
#include "text/friend_search.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/common.h"
#include "ui/popup/Popup.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZTouchStopLayer.h"

using engine::Node;
using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;

namespace {

const engine::Rect kListArea{6, 75, 293, 305};
constexpr float kGap = 2;
constexpr int kButtonPriority = TouchPriority::LIST;
constexpr int kPopupPriority = TouchPriority::LIST - 50;

enum Depth { DEPTH_LIST = 1, DEPTH_COVER = 2, DEPTH_SORT_BUTTON = 20, DEPTH_POPUP = 50 };

// In the order of their buttons.
struct OrderButton {
    FRIEND_SORT_ORDER order;
    const char* image;
    // When false, the order is offered only by lists that name it in Options::moreOrders.
    bool isInAll = true;
};
constexpr OrderButton kOrders[] = {
    {FRIEND_SORT_ATTRIBUTE, "common_sort_attribution.png"},
    {FRIEND_SORT_RANK, "common_sort_piratelv.png"},
    {FRIEND_SORT_LEVEL, "common_sort_level.png"},
    {FRIEND_SORT_COST, "common_sort_cost.png"},
    {FRIEND_SORT_RARITY, "common_sort_rare.png"},
    {FRIEND_SORT_ATTACK, "common_sort_attack.png"},
    {FRIEND_SORT_HEALTH, "common_sort_hp.png"},
    {FRIEND_SORT_RESTORATION, "common_sort_arecovery.png"},
    {FRIEND_SORT_FAVORITE, "common_sort_favorite.png"},
    {FRIEND_SORT_LAST_PLAY, "common_sort_playtime.png"},
    {FRIEND_SORT_REGISTERED, "common_sort_registration.png"},
    {FRIEND_SORT_SAME_CHARACTER, "common_sort_same.png"},
    {FRIEND_SORT_GREAT_FEAST_STONE, "common_sort_outage_stone.png", false},
    {FRIEND_SORT_BOOST, "common_sort_special.png", false},
    {FRIEND_SORT_CAPTURE, "common_sort_capture.png", false},
};

const char* imageOf(FRIEND_SORT_ORDER order) {
    // The order has to be in kOrders, since the result of the search is used without a look at the
    // end of the table. This goes for Options::firstOrder as well, because showOrder() passes it
    // on to here.
    return std::ranges::find(kOrders, order, &OrderButton::order)->image;
}

}  // namespace

FriendListLayer* FriendListLayer::create(Options options) {
    return engine::make<FriendListLayer>(std::move(options));
}

bool FriendListLayer::init(Options options) {
    if (!Layer::init()) {
        return false;
    }
    // The steps build on each other: loadOrder() reads the options, and addSortButton() puts the
    // picture of m_order on the button.
    m_options = std::move(options);
    m_order = loadOrder();
    addSortButton();
    engine::Sprite* const cover =
        UtilityForLayout::safeCreateForCCSprite("friend_list_scroll_cover.png");
    cover->setAnchorPoint({0.5f, 0});
    cover->setPosition({UtilityForKorvel::getGameWindowCenter().x, 0});
    addChild(cover, DEPTH_COVER);
    return true;
}

// ---- the order ----------------------------------------------------------------------------------

std::vector<FRIEND_SORT_ORDER> FriendListLayer::getOrders() const {
    std::vector<FRIEND_SORT_ORDER> orders;
    for (const OrderButton& button : kOrders) {
        // The result follows the table, not moreOrders, so the buttons keep their places and a
        // doubled entry in moreOrders adds no second button.
        if (button.isInAll || std::ranges::count(m_options.moreOrders, button.order)) {
            orders.push_back(button.order);
        }
    }
    return orders;
}

// A remembered order that this list doesn't have gives way to another.
FRIEND_SORT_ORDER FriendListLayer::loadOrder() const {
    // Taken as it is, without a look at getOrders(). It isn't saved either; only choose() writes
    // the remembered order.
    if (m_options.firstOrder) {
        return *m_options.firstOrder;
    }
    const auto condition =
        ListConditionModel::createConditionWithListType(ListConditionModel::FRIEND);
    const auto order = static_cast<FRIEND_SORT_ORDER>(condition.sortType);
    if (std::ranges::count(getOrders(), order)) {
        return order;
    }
    // A remembered FRIEND_SORT_BOOST, for example, becomes FRIEND_SORT_ATTRIBUTE in a list that
    // doesn't offer it, while an unknown value below it becomes FRIEND_SORT_FAVORITE. The stored
    // value stays, so a list that does offer the order still opens in it.
    return order >= FRIEND_SORT_BOOST ? FRIEND_SORT_ATTRIBUTE : FRIEND_SORT_FAVORITE;
}

void FriendListLayer::addSortButton() {
    m_sortButton = RZCommonButton::createSmallButton("", RZCommonButton::BUTTON_ORANGE,
                                                     FontCodes::FONT_COLOR_NORMAL,
                                                     &rzlayout::common::TITLE_FUNCTION_BUTTON);
    m_sortButton->setTapGuardEnabled(false);
    m_sortButton->setCallback([this] {
        SoundManager::playTapSE();
        // m_popup is the whole state of the popup: set while it is open, null from the moment it
        // starts to close.
        m_popup ? closeSortPopup() : openSortPopup();
    });
    RZMenu* menu = RZMenu::createWithItem(m_sortButton);
    menu->setPosition({0, 0});
    menu->setTouchPriority(kButtonPriority);
    addChild(menu, DEPTH_SORT_BUTTON);
    showOrder();
}

void FriendListLayer::showOrder() {
    m_sortButton->setTextLabelSprite(UtilityForLayout::safeCreateForCCSprite(imageOf(m_order)));
}

void FriendListLayer::setSortButtonVisible(bool isVisible) {
    m_sortButton->setVisible(isVisible);
}

void FriendListLayer::openSortPopup() {
    std::vector<RZPopupWindow::ButtonInfo> buttons;
    for (const FRIEND_SORT_ORDER order : getOrders()) {
        // The tag carries the order, and "chosen" casts it back from the tapped item.
        buttons.push_back(
            {.tag = order, .sizeType = RZCommonButton::BUTTON_SMALL, .imageFile = imageOf(order)});
    }
    const auto chosen = [this](engine::MenuItem* item) {
        SoundManager::playTapSE();
        choose(static_cast<FRIEND_SORT_ORDER>(item->getTag()));
    };
    const auto addOrders = [&](RZPopupWindow& window) {
        constexpr int kColumns = 3;
        constexpr int kRowGap = 9;
        window.addButtonsFromTopLeft(buttons, chosen, kColumns, kRowGap, kNoTag);
    };
    const Popup popup{.title = rzresource::friend_search::SELECT_SORT_ORDER,
                      .rows = {16, addOrders}};
    RZPopupWindow* const window = popup.create(kPopupPriority - 1);
    window->setPosition(rzlayout::common::POPUP_POSITION.getCenterPoint());

    // Touches go to the popup and its button only.
    RZTouchStopLayer* layer = RZTouchStopLayer::createTouchStopLayer(kButtonPriority + 50);
    layer->addChild(window);
    addChild(layer, DEPTH_POPUP);
    m_popup = layer;
    // A doubled tap on the button doesn't close it again.
    engine::GLView::instance().dropSecondTap();
    UIAnimation::slidIn(window);
}

void FriendListLayer::closeSortPopup() {
    // The member is cleared before the popup has slid out. A second call meanwhile does nothing,
    // and a tap on the button can open a new popup. The action keeps its own pointer, so at its
    // end it removes the old layer and not the new one.
    if (Node* popup = std::exchange(m_popup, nullptr)) {
        UIAnimation::slidOut(popup, UIAnimation::kLocationRight,
                             engine::Call::create([popup] { popup->removeFromParent(); }));
    }
}

void FriendListLayer::choose(FRIEND_SORT_ORDER order) {
    closeSortPopup();
    // The same order again only closes the popup; nothing is saved and the list keeps its place.
    if (order == m_order) {
        return;
    }
    m_order = order;
    auto condition = ListConditionModel::createConditionWithListType(ListConditionModel::FRIEND);
    condition.sortType = order;
    condition.update();
    showOrder();
    // Sorting comes before addList(), whose rows are read from m_players by index.
    sortFriends(m_players, m_order);
    addList(false);
}

// ---- the list -----------------------------------------------------------------------------------

void FriendListLayer::show(std::vector<FriendData> players, bool slidesIn) {
    m_players = std::move(players);
    sortFriends(m_players, m_order);
    addList(slidesIn);
}

void FriendListLayer::addList(bool slidesIn) {
    // The list is made anew instead of refreshed, because the height of a row, and with it the
    // number of holders, depends on the order.
    if (m_listParts) {
        m_listParts->removeFromParent();
    }
    m_listParts = engine::make<engine::Layer>();
    addChild(m_listParts, DEPTH_LIST);
    const engine::Size& row =
        m_order == FRIEND_SORT_GREAT_FEAST_STONE ? FriendRow::sizeWithStones() : FriendRow::size();
    // The rows that fit in the area, rounded down, and three to spare for those cut off at the
    // edges and for scrolling. Were a row 70 high, 305 / 72 would give 4, and so 7 holders.
    const auto holders = static_cast<unsigned>(kListArea.height / (row.height + kGap)) + 3;
    // Ten players and a last row make 11 items, with the last row at index 10.
    const auto count = static_cast<unsigned>(m_players.size() + (m_options.createLastRow ? 1 : 0));
    m_list = WNVirtualListView::create(kListArea.size(), holders,
                                       {.direction = WNScrollView::VERTICAL,
                                        .rowSpacing = kGap,
                                        .itemCount = count,
                                        .itemSize = row,
                                        .columnCount = 1,
                                        .marginTop = FriendRow::TOP_MARGIN},
                                       this);
    m_list->setPosition(kListArea.origin());
    m_list->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    m_listParts->addChild(m_list);
    // Set before start(), as reuquestedShowItem() counts it down. Only rows asked for while
    // start() runs can slide in; the reset after it keeps those that scrolling brings up later
    // from doing the same.
    m_slidingRows = slidesIn ? static_cast<int>(holders) : 0;
    m_list->start();
    m_slidingRows = 0;
    UtilityForList::addVerticalScrollBar(m_listParts, m_list);
}

const FriendData* FriendListLayer::playerAt(int index) const {
    // Null stands for the last row, whose index equals the number of players. The pointer goes
    // into m_players and holds only until the players are sorted or replaced.
    return index < static_cast<int>(m_players.size()) ? &m_players[index] : nullptr;
}

// Null while the row is out of sight.
FriendRow* FriendListLayer::findRow(int index) const {
    // Relies on the tag that reuquestedShowItem() gives each row. A holder has one row at a time,
    // so an index is found at most once.
    for (const auto& holder : m_list->getListItemContainer()->getChildren()) {
        if (Node* row = holder->getChildByTag(index)) {
            return static_cast<FriendRow*>(row);
        }
    }
    return nullptr;
}

void FriendListLayer::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    // Holders are used again for other indices. The old row has to go first, or it would show
    // through and findRow() could still find it under its old index.
    holder->removeAllChildren();
    const FriendData* player = playerAt(static_cast<int>(index));
    // An index without a player comes up only when addList() has counted a last row, so
    // createLastRow is set here.
    FriendRow* row = player ? m_options.createRow(*player) : m_options.createLastRow();
    if (RZCharacterIconSprite* icon = row->getIcon()) {
        icon->updateDisplayStyleByFriendSortOrder(m_order, true);
        icon->selfUpdate();
    }
    holder->addChild(row, 0, static_cast<int>(index));
    if (m_slidingRows > 0) {
        --m_slidingRows;
        UtilityForList::setNodeActionSlideinForListItem(static_cast<int>(index), row);
    }
}

void FriendListLayer::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    if (FriendRow* row = findRow(args->itemIndex)) {
        const FriendData* player = playerAt(args->itemIndex);
        // All three have to hold, else the tap counts for the whole row. The last row therefore
        // goes to "tapped" with a null player, and so does a tap on the sign, with its player,
        // where the list has no profileTapped.
        if (player && m_options.profileTapped && row->isOnProfile(args->touch->getLocation())) {
            m_options.profileTapped(*player);
        } else {
            m_options.tapped(row, player);
        }
    }
}

void FriendListLayer::itemLongTouched(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    FriendRow* row = findRow(args->itemIndex);
    const FriendData* player = playerAt(args->itemIndex);
    if (!row || !player || !row->isOnIcon(args->touch->getLocation())) {
        return;
    }
    // The mark on the icon and the entry in the model go together. Without the second, addCard()
    // would ask the model again and mark the friend as new once more when the row is rebuilt.
    row->getIcon()->setMark(IconMark::New, false);
    FriendNewModel::deleteIfExist(player->userId);
    if (m_options.iconHeld) {
        m_options.iconHeld(*player);
    }
}
