/*
 * Builds a window over the screen for one shop offer: picture, message, remaining time, gifts and
 * two buttons. The init method keeps its own copy of the offer, then addContents() lays the gifts
 * out in rows and remembers the icons of characters, which itemLongTouched() later searches. Both
 * buttons and the back key end in leave(), which takes the popup down and runs the chosen action
 * once.
 */
#include "scenes/questresult/ShopOfferPopup.h"

#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/Clock.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "framework/ui/list/WNListViewItem.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/shop.h"
#include "ui/animation/UIAnimation.h"
#include "ui/elements/Parts.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/common.h"
#include "ui/layout/shop.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/RewardContent.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using lussetApp::ui::WNListView;

namespace {

constexpr size_t kGoodsColumns = 4;
constexpr float kGap = 4;

// Clamped at 0, so an offer that has run out shows zeros instead of negative numbers. With 3725
// seconds left the parts are 1, 2 and 5. Hours aren't wrapped into days: 90000 seconds give 25
// hours.
std::string timeLeft(int64_t endAt) {
    const int64_t seconds = std::max<int64_t>(endAt - Clock::wallSeconds(), 0);
    return formatText(rzresource::shop::REMAIN_TIME_COUNT_FORMAT.get(), seconds / 3600,
                      seconds / 60 % 60, seconds % 60);
}

// Gives null when the gift has no icon file or the sprite can't be made, and the caller then skips
// the gift. The quantity is a child of the icon, aligned to its right edge, so it moves along with
// it.
Node* createIcon(const ShopGift& gift) {
    const RewardContent content{
        .type = gift.type, .id = gift.id, .quantity = gift.quantity, .title = gift.title};
    const std::string file = content.getIconFilename();
    Sprite* icon = file.empty() ? nullptr : Sprite::create(file);
    RZLabelAtlas* quantity = icon ? RZLabelAtlas::create("*" + std::to_string(content.quantity),
                                                         RZLabelAtlas::FONT_TYPE_NUMBER_16)
                                  : nullptr;
    if (quantity) {
        quantity->setAnchorPoint({1, 0});
        quantity->setPosition({icon->getContentSize().width, 0});
        icon->addChild(quantity);
    }
    return icon;
}

}  // namespace

ShopOfferPopup* ShopOfferPopup::create(const ShopOffer& offer, int priority, Actions actions) {
    return engine::make<ShopOfferPopup>(offer, priority, std::move(actions));
}

bool ShopOfferPopup::init(const ShopOffer& offer, int priority, Actions actions) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_actions = std::move(actions);
    // Has to come before addContents(), which reads the gifts from this copy and keeps pointers
    // into it.
    m_offer = offer;
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();
    constexpr float kLowered = 24;
    Sprite* window =
        addPicture(*this, "shop_pop_window.png",
                   rzlayout::common::POPUP_POSITION.getCenterPoint() - Point{0, kLowered}, 0);
    const float middle = window->getContentSize().width / 2;

    RZCommonButton* shop = RZCommonButton::createMediumButton(rzresource::shop::GO_TO_SHOP,
                                                              RZCommonButton::BUTTON_RED);
    shop->setCallback([this] { leave(m_actions.goToShop); });
    shop->setPosition({middle - 50, 26});
    RZCommonButton* close = RZCommonButton::createMediumButton(rzresource::common::CLOSE);
    close->setCallback([this] { leave(m_actions.close); });
    close->setPosition({middle + 50, 26});
    // The buttons use priority - 2, the list priority - 1 and the layer priority itself. Keep
    // these three levels apart when adding something that takes touches.
    for (RZCommonButton* button : {shop, close}) {
        window->addChild(UtilityForLayout::packageCommonButton(button, priority - 2));
    }

    using namespace rzlayout::shop;
    window->addChild(RZTextArea::createTextArea(rzresource::shop::LEVELUP_RECOMMENDED_ATTENSION,
                                                LEVEL_RECOMMENDED_ITEM_ATTENSION));
    RZTextArea* time =
        RZTextArea::createTextArea(timeLeft(offer.endAt), LEVEL_RECOMMENDED_ITEM_REST_TIME);
    // Captures the end time by value, because the offer is a reference that need not outlive this
    // call.
    LiveText::keep(time, [endAt = offer.endAt] { return timeLeft(endAt); });
    window->addChild(time);
    addContents(window, priority);
    addPicture(*window, offer.image, {middle, 290}, 0);
    addPicture(*window, "shop_pop_bubble.png", {middle, 234}, 0);
    window->addChild(RZTextArea::createTextArea(offer.message, LEVEL_RECOMMENDED_ITEM_MESSAGE));
    // The name gets the window's width less 50: a window 300 wide leaves it 250.
    RZSlideText* name =
        RZSlideText::create(offer.name, {.width = static_cast<int>(2 * middle) - 50, .height = 20});
    name->setAnchorPoint({0.5f, 0.5f});
    name->setPosition({middle, 384});
    name->startInnerScheduler();
    window->addChild(name);
    addPicture(*window, "shop_pop_title_gratz.png", {middle, 427}, 0);
    UIAnimation::showPopup(window);
    SoundManager::playSE("se_movie_chara_open.ogg");
    return true;
}

void ShopOfferPopup::addContents(Node* window, int priority) {
    const float width = window->getContentSize().width - 50;
    WNListView* list = WNListView::createVertical({width, 96});
    list->setSpaces({.row = 2});
    list->addItem(UtilityForLayout::safeCreateForCCSprite("shop_pop_title_lineup.png"));
    Node* row = nullptr;
    // Counts the icons placed, not the gifts read, so a gift without an icon leaves no hole in the
    // row.
    size_t column = 0;
    for (const ShopGift& gift : m_offer.gifts) {
        Node* icon = createIcon(gift);
        if (!icon) {
            continue;
        }
        if (gift.isCharacter()) {
            // Points into m_offer.gifts, not at a copy, so that list must stay unchanged while the
            // popup lives.
            m_characters.emplace_back(icon, &gift);
        }
        const engine::Size& size = icon->getContentSize();
        // Columns 0, 4, 8 and so on open a new row, whose height comes from its first icon.
        if (column % kGoodsColumns == 0) {
            row = Node::create();
            row->setContentSize({width, size.height + 3});
            list->addItem(row);
        }
        // The x is that of the icon's centre. For icons 40 wide, the sixth has column 5, thus
        // place 1 in the second row, and lands at 4 + 1 * 44 + 20 = 68.
        const auto place = static_cast<float>(column++ % kGoodsColumns);
        icon->setPosition(
            {kGap + place * (size.width + kGap) + size.width / 2, size.height / 2 + 3});
        row->addChild(icon);
    }
    list->setTouchPriority(priority - 1);
    list->setPosition({25, 103});
    list->registerEventListener(this);
    list->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    window->addChild(list);
    UtilityForList::addVerticalScrollBar(window, list->getScrollView());
}

void ShopOfferPopup::itemLongTouched(WNListView*, lussetApp::ui::WNListViewEventArgs* args) {
    for (const auto& [icon, gift] : m_characters) {
        // The parent is compared first, since icons in different rows can have the same box within
        // their own row. The touch is then converted to the row's coordinates, in which the
        // bounding box is given. Without a touch nothing matches.
        if (args->touch && icon->getParent() == args->item->getNode() &&
            icon->getBoundingBox().contains(
                icon->getParent()->convertToNodeSpace(args->touch->getLocation()))) {
            SoundManager::playTapSE();
            m_actions.look(*gift);
            return;
        }
    }
}

// Only the first call has an effect, so a second tap or the back key can't run another action
// after the popup was left.
void ShopOfferPopup::leave(const std::function<void()>& action) {
    if (!std::exchange(m_isLeft, true)) {
        SoundManager::playTapSE();
        // The reference leads into m_actions, which may be destroyed with the popup on removal.
        // The local copy survives that, and no member may be used after this point.
        const auto then = action;
        removeFromParent();
        then();
    }
}

void ShopOfferPopup::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    // Going back counts as closing and not as a visit to the shop. The key is marked as done even
    // if the popup was already left.
    leave(m_actions.close);
}
