/*
 * Asks the server for two things in turn: the purchases, which become a list or a line saying that
 * there are none, and then the jewels, which appear in a popup over the list's lower end. The
 * second request starts only once the first has succeeded. If either fails, the scene gives way to
 * the menu.
 */
#include "scenes/menu/PaymentHistoryScene.h"

#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "text/misc_menu.h"
#include "text/payment_history.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NumberText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLabel.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzresource::misc_menu;
using PurchaseHistory::Purchase;

namespace {

// On the screen, from 166 up to 380. The x values in createRow() count from the left edge of a row
// instead.
const engine::Rect kListArea{12, 166, 293, 214};
constexpr auto kPattern = FontCodes::FONT_PATTERN_12;

// From left to right: the date from 5, the name from 97, the number of jewels ending at 200 and
// the price ending at 287.
engine::Node* createRow(const Purchase& purchase) {
    engine::Node* row = engine::Node::create();
    // With anchor 0 the text starts at x, with 1 it ends there, which lines up the numbers on the
    // right.
    const auto add = [row](const std::string& text, float x, float anchor) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(text, kPattern);
        label->setAnchorPoint({anchor, 0});
        label->setPosition({x, 0});
        row->addChild(label);
        return label;
    };
    const float height = add(purchase.date, 5, 0)->getContentSize().height;
    // A purchase without a name is one of jewels. It gets the general word as its name, and its
    // amount only if that is above zero.
    const bool isJewels = purchase.name.empty();
    if (isJewels && purchase.jewels > 0) {
        add(formatText(AMOUNT.get(), purchase.jewels), 200, 1);
    }
    constexpr float kPriceEnd = 287;
    const std::string price = UtilityForKorvel::yenText(purchase.price);
    // The price is placed before the name, which gets the room that is left: a price 40 wide
    // leaves 287 - 40 - 5 - 97 = 145.
    const float priceWidth = add(price, kPriceEnd, 1)->getContentSize().width;
    constexpr float kName = 97;
    constexpr float kGap = 5;
    RZSlideText* const name =
        RZSlideText::create(isJewels ? std::string(JEWEL) : purchase.name,
                            {.width = static_cast<int>(kPriceEnd - priceWidth - kGap - kName),
                             .height = static_cast<int>(height),
                             .pattern = kPattern});
    name->setPosition({kName, 0});
    name->startInnerScheduler();
    row->addChild(name);
    // A node doesn't take its size from its children, and the list needs one to stack the rows.
    row->setContentSize({kListArea.width, height});
    return row;
}

}  // namespace

void PaymentHistoryScene::initAppearance() {
    addFrame();
    setDimBackground();
    setSceneTitleWithBackButton(PAYMENT_HISTORY, true);
    askServer(this, PurchaseHistory::fetch,
              [this](ASYNC_RESULT result, const std::vector<Purchase>& purchases) {
                  if (result == ASYNC_RESULT_SUCCESS) {
                      showPurchases(purchases);
                      // Asked for also when there were no purchases, so the jewels are shown in
                      // either case.
                      askForJewels();
                  } else {
                      openMenu();
                  }
              });
}

void PaymentHistoryScene::showPurchases(const std::vector<Purchase>& purchases) {
    if (purchases.empty()) {
        RZLabelTTF* none = RZLabelTTF::createNormalFont(NO_PAYMENT_HISTORY_ON_THIS_MONTH, kPattern);
        none->setPosition(UtilityForKorvel::getGameWindowCenter());
        getBaseLayer()->addChild(none);
        return;
    }
    auto* list = lussetApp::ui::WNListView::createVertical(kListArea.size());
    list->setPosition(kListArea.origin());
    list->setSpaces({.row = 2});
    for (const Purchase& purchase : purchases) {
        list->addItem(createRow(purchase));
    }
    // The last ones can be moved above the popup with the jewels.
    constexpr float kFreeBelow = 40;
    engine::Node* free = engine::Node::create();
    free->setContentSize({kListArea.width, kFreeBelow});
    list->addItem(free);
    getBaseLayer()->addChild(list);
    UtilityForList::addVerticalScrollBar(getBaseLayer(), list);
}

void PaymentHistoryScene::askForJewels() {
    askServer(this, PurchaseHistory::fetchJewels,
              [this](ASYNC_RESULT result, const std::optional<PurchaseHistory::Jewels>& jewels) {
                  if (result != ASYNC_RESULT_SUCCESS) {
                      openMenu();
                  } else if (jewels) {
                      showJewels(*jewels);
                  }
              });
}

void PaymentHistoryScene::showJewels(const PurchaseHistory::Jewels& jewels) {
    using namespace rzresource::payment_history;
    constexpr float kBottom = 56;
    const Popup popup{.rows = {8, DPOINT_NUM, 8,
                               lines({formatText(DPOINT_FREE.get(), jewels.free),
                                      formatText(DPOINT_PAID.get(), jewels.paid)}),
                               8, lines({DPOINT_PAID_FREE_RELATED, DPOINT_USE_ORDER})}};
    RZPopupWindow* const window = popup.create(TouchPriority::LIST);
    // The position is that of the window's centre, so half the height is added to keep the lower
    // edge at 56. A window 120 high is centred at 116 and ends at 176, which covers the lowest 10
    // of the list; the free row at the list's end makes up for up to 40.
    window->setPosition(
        {UtilityForKorvel::getGameWindowCenter().x, kBottom + window->getContentSize().height / 2});
    getBaseLayer()->addChild(window);
}
