/*
 * Sells jewels and packs for money. Opening runs a chain in which each answer starts the next
 * step: unconfirmed web store purchases, the stock, the prices, then the list. A tapped row leads
 * through select, decide, perhaps warn, and buy to finished. Every outcome of a purchase, and
 * every refusal on the way, is told in a popup that replaces the screen with a new one. The
 * callbacks hold references to goods in m_stock, which therefore must stay in place while a window
 * or a purchase is open.
 */
#include "scenes/shop/ShopScene.h"

#include "data/user/Goods.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "data/user/WebStorePurchaseManager.h"
#include "db/models/user/UserShopNoticeModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "framework/ui/list/WNListViewItem.h"
#include "net/payment/PaymentProcessManager.h"
#include "scenes/shop/GoodsRow.h"
#include "scenes/shop/GoodsWindow.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/shop.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/shop.h"
#include "ui/popup/LoadingShip.h"
#include "ui/popup/Popup.h"
#include "ui/popup/WebStorePurchasedPopupLayer.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/NumberText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using dal::payment::PaymentFailure;
using dal::payment::PaymentProcessManager;
using dal::payment::PaymentResult;
namespace text = rzresource::shop;

namespace {

bool isJapanese() {
    return RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
}

// The marks on the shop's buttons go.
void noteVisit() {
    using Notice = UserShopNoticeModel;
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    Notice::updateShopNoticeSaleStartAt(user.getSaleStartAt());
    Notice::updateShopNoticeJewelConstraintStartAt(user.getJewelConstraintStartAt());
    Notice::updateShopNoticeMyPageSaleIcon(false);
    Notice::updateShopNoticeNeedsNewGoodsIcon(false);
}

// AlreadyAsked comes before the kind of goods; otherwise goods without jewels get the general
// words and the others those for jewels.
std::string failureText(const ShopGoods& goods, PaymentFailure reason) {
    return reason == PaymentFailure::AlreadyAsked ? text::ALREADY_ASKED
           : goods.jewels < 1                     ? text::COULD_NOT_PURCHASE
                                                  : text::COULD_NOT_BUY_JEWELS;
}

// Jewels of the goods themselves come first, then the first super jewel gift, and last the general
// words for items. Goods with 0 jewels and a super jewel gift of 5 are told as 5 super jewels.
std::string successText(const ShopGoods& goods) {
    if (goods.jewels > 0) {
        return formatText(text::GAIN_JEWELS.get(), goods.jewels) + text::PURCHASE_CAUSION.get();
    }
    for (const ShopGift& gift : goods.gifts) {
        if (Goods::kindOf(gift.type) == "SuperJewel") {
            return formatText(text::GAIN_SUPER_JEWELS.get(), gift.quantity) +
                   text::SUPER_JEWEL_PURCHASE_CAUSION.get();
        }
    }
    return text::GAIN_ITEMS;
}

}  // namespace

ShopScene::~ShopScene() {
    // The manager was given a bare pointer to the process, so it has to let go before m_purchase
    // frees it.
    if (m_purchase) {
        PaymentProcessManager::getInstance().detachPaymentProcess(m_purchase.get());
    }
}

void ShopScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    if (m_visit.isAside) {
        getCommonMenu()->getFooter().setEnabled(false);
    } else {
        getCommonMenu()->getFooter().setSection(FOOTER_MENU_GASHA);
    }
    setSceneTitleWithBackButton(text::SCENE_TITLE, false,
                                isJapanese() ? SHORT_TITLE : UtilityForScene::TitleLook());
    setInformationBarText(text::BOTTOM_INFO_ANDROID);
    addLegalNotices();
    startFade();
    m_isBackKeyEnabled = true;
    noteVisit();
    // Comes last because its answers use the header of the common menu set above.
    checkWebStore();
}

void ShopScene::addLegalNotices() {
    // The document is captured by value, since the button's callback outlives this call.
    const auto add = [this](const rzlayout::Layout& place, Document document) {
        getBaseLayer()->addChild(UtilityForLayout::createCCMenuFromRZLayout(
            place,
            [this, document] {
                if (!isBusy()) {
                    SoundManager::playTapSE();
                    pushScene(ScreenEntries::document.create(document));
                }
            },
            engine::Node::kNoTag, TouchPriority::LIST));
    };
    add(rzlayout::shop::RULE_SIKIN_KESSAI_BUTTON, Document::FundSettlement);
    if (isJapanese()) {
        add(rzlayout::shop::RULE_TOKUTEI_SYOUTORIHIKI_BUTTON, Document::CommercialTransactions);
    }
}

// ---- what is sold -------------------------------------------------------------------------------

void ShopScene::checkWebStore() {
    // Read once before the request, in the capture of the callback, and again after it. Only a
    // rise, such as from 10 to 15, plays the header's animation.
    const auto countJewels = [] {
        return UserDataManager::getInstance().createUserData().getMagicStone();
    };
    const auto request = [](RZHttpAgent& agent, auto done) {
        WebStorePurchaseManager::getInstance().checkWebStorePurchaseUnconfirmed(agent, done);
    };
    askServer(this, request, [this, countJewels, before = countJewels()](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
            // The news hand control back to checkWebStore, so the chain starts from the beginning
            // and not from the step that was interrupted.
            openNews();
        } else if (result != ASYNC_RESULT_SUCCESS) {
            leave();
        } else if (WebStorePurchaseManager::getInstance().takeUnconfirmed()) {
            if (countJewels() > before) {
                getCommonMenu()->getHeader().playMagicStoneAnimation();
            }
            // The stock is fetched from the popup's callback and not here, so this branch must not
            // call fetchStock as well.
            popups().add(WebStorePurchasedPopupLayer::create([this] { fetchStock(); },
                                                             TouchPriority::POPUP, true));
        } else {
            fetchStock();
        }
    });
}

void ShopScene::fetchStock() {
    const auto request = [this](RZHttpAgent& agent, auto done) { m_stock.fetch(agent, done); };
    askServer(this, request, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
            openNews();
        } else if (result != ASYNC_RESULT_SUCCESS) {
            leave();
        } else {
            askPrices();
        }
    });
}

void ShopScene::openNews() {
    // If the news cannot be opened, nothing would ever call checkWebStore again and the player
    // would face an empty shop, so the screen is left.
    if (!pushScene(ScreenEntries::importantNews.create({this, &ShopScene::checkWebStore}))) {
        leave();
    }
}

// The phone's store may take any time: nothing covers the screen, so that the player can leave.
void ShopScene::askPrices() {
    m_waiting = createLoadingShip();
    // The ship may be null, so both places that use it check.
    if (m_waiting) {
        m_waiting->setPosition(UtilityForKorvel::getGameWindowCenter());
        getBaseLayer()->addChild(m_waiting);
    }
    m_stock.fetchPrices([this](bool isSuccess) {
        if (m_waiting) {
            m_waiting->removeFromParent();
            // Cleared along with the removal, because the pointer must not be used once the node
            // has left the tree.
            m_waiting = nullptr;
        }
        if (isSuccess) {
            showGoods();
            return;
        }
        // Without prices there is nothing to choose from, so the popup's button leaves the shop.
        popups().show({.title = text::ERROR,
                       .rows = {text::UNKNOWN_ERROR},
                       .buttons = {Popup::ok([this] { leave(); })}});
    });
}

void ShopScene::showGoods() {
    const bool hasBoard = m_stock.getNextLevelGoods().has_value();
    // The list starts at 75 and so ends at 380, or at 356 with the board, which is 26 high and
    // placed at 369: half of it below that comes to just 356.
    const engine::Rect area{12, 75, 293, hasBoard ? 281.f : 305.f};
    auto* list = lussetApp::ui::WNListView::createVertical(area.size());
    list->setPosition(area.origin());
    list->setTouchPriority(TouchPriority::LIST);
    list->registerEventListener(this);
    const ShopGoods* wanted = nullptr;
    for (const ShopGoods& goods : m_stock.getGoods()) {
        // Goods out of their time and goods for which no row can be made are left out.
        engine::Node* row =
            goods.isShown(Login::getServerTime()) ? GoodsRow::create(goods) : nullptr;
        if (row) {
            // The tag is how itemTouchSelected finds the goods of a tapped row.
            row->setTag(goods.id);
            list->addItem(row);
            // Set only for goods that have a row, so a visit that asks for goods no longer shown
            // just gets the list.
            wanted = goods.id == m_visit.goodsId ? &goods : wanted;
        }
    }
    if (hasBoard) {
        showNextLevelBoard();
    }
    // With no rows a notice takes the list's place, and the list is never added to the screen. The
    // board, if there is one, stays.
    if (list->getItems().empty()) {
        auto* notice = RZPopupWindow::createDecorationPopup({RZPopupWindow::DEFAULT_WIDTH, 0});
        notice->addHeight(RZPopupWindow::MARGIN);
        notice->addTextArea(text::MAINTENANCE_POPUP);
        notice->addHeight(RZPopupWindow::MARGIN);
        notice->resizeHeight();
        notice->setPosition(UtilityForKorvel::getGameWindowCenter());
        getBaseLayer()->addChild(notice);
        return;
    }
    getBaseLayer()->addChild(list);
    UtilityForList::addVerticalScrollBar(getBaseLayer(), list);
    UtilityForList::setListViewSlidein(list, 10);
    // Comes after the list is in place, so that the window opens over it.
    if (wanted) {
        select(*wanted);
    }
}

void ShopScene::showNextLevelBoard() {
    const ShopGoods& goods = *m_stock.getNextLevelGoods();
    constexpr float kHeight = 26;
    engine::Sprite* board = UtilityForLayout::safeCreateForCCSprite("shop_list_signboard.png");
    board->setContentSize({board->getContentSize().width, kHeight});
    // The two values are passed in the order in which the language's format expects them: for
    // level 20, Japanese and Korean take 20 and then the name, the others the name and then 20.
    const bool isLevelFirst =
        isJapanese() || RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_KOREAN;
    const std::string& format = text::NEXT_LEVEL_ITEM_INFO_FORMAT.get();
    RZSlideText* words =
        RZSlideText::create(isLevelFirst ? formatText(format, goods.level, goods.name)
                                         : formatText(format, goods.name, goods.level),
                            rzlayout::shop::SHOP_NEXT_LEVEL_ITEM);
    words->startInnerScheduler();
    board->addChild(words);
    RZMenuItemSprite* button = RZMenuItemSprite::create(board);
    button->setCallback([this] {
        if (isBusy()) {
            return;
        }
        SoundManager::playTapSE();
        const auto close = popups().closing();
        // No decide is given, as these goods can be looked at but not yet bought.
        const GoodsWindow window{.kind = GoodsWindow::Kind::NextLevel,
                                 .close = close,
                                 .look = [this](const ShopGift& gift) { openGift(*this, gift); }};
        popups().show(window.create(*m_stock.getNextLevelGoods(), ScreenPopups::BUTTON_PRIORITY),
                      close);
    });
    button->setPosition({160, 369});
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
}

void ShopScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                  lussetApp::ui::WNListViewEventArgs* args) {
    if (isBusy()) {
        return;
    }
    const int id = args->item->getNode()->getTag();
    for (const ShopGoods& goods : m_stock.getGoods()) {
        if (goods.id == id) {
            SoundManager::playTapSE();
            select(goods);
            return;
        }
    }
}

void ShopScene::select(const ShopGoods& goods) {
    // The list may have been open for a while since showGoods checked the time, so it is checked
    // again on the tap.
    if (!goods.isShown(Login::getServerTime())) {
        tellAndOpenAnew(text::CAUTION_POPUP_TITLE, text::OUT_OF_PERIOD_CAUTION,
                        text::CAUTION_POPUP_CLOSE_BUTTON_TEXT);
        return;
    }
    const auto close = popups().closing();
    // The goods are captured by reference to the entry in m_stock, not copied.
    const GoodsWindow window{.close = close,
                             .decide = popups().closing([this, &goods] { decide(goods); }),
                             .look = [this](const ShopGift& gift) { openGift(*this, gift); }};
    popups().show(window.create(goods, ScreenPopups::BUTTON_PRIORITY), close);
}

// ---- a purchase ---------------------------------------------------------------------------------

void ShopScene::decide(const ShopGoods& goods) {
    // Here the test is isOnSale and no longer isShown, and it is made anew because the window may
    // have stood open past the end of the sale.
    if (!goods.isOnSale(Login::getServerTime())) {
        tellAndOpenAnew(text::CAUTION_POPUP_TITLE, text::OUT_OF_PERIOD_CAUTION,
                        text::CAUTION_POPUP_CLOSE_BUTTON_TEXT);
    } else if (goods.caution.empty()) {
        buy(goods);
    } else {
        warn(goods);
    }
}

// Only reached for goods with a caution. The first button merely closes; the second is the one way
// from here to buy.
void ShopScene::warn(const ShopGoods& goods) {
    popups().show(
        {.title = text::CAUTION_POPUP_TITLE,
         .rows = {PopupRow::scrolled(goods.caution, 190), 8},
         .buttons = {{.label = text::CAUTION_POPUP_CLOSE_BUTTON_TEXT, .isBack = true},
                     {text::CAUTION_POPUP_BUY_BUTTON_TEXT, [this, &goods] { buy(goods); }}}});
}

void ShopScene::buy(const ShopGoods& goods) {
    // Zero means the purchase fits within the limit for the player's age. Any other value is the
    // amount over it, which the popup names, and the store is not asked.
    if (const int excess = m_stock.getExcess(goods, m_age)) {
        tellAndOpenAnew(text::ERROR,
                        formatText(text::LIMIT_OVER.get(), UtilityForKorvel::yenText(excess)));
        return;
    }
    const auto request = [this, &goods](RZHttpAgent& agent, auto done) {
        const auto end = inOneBracket(
            agent, std::function<void(RZHttpAgent&, PaymentResult, PaymentFailure)>(done));
        // The order matters: the manager lets go of the process, then the user data are renewed,
        // and only then does end pass the payment's result on. Whether the renewal worked is
        // ignored, so a failed one cannot hide what became of the payment.
        const auto ended = [this, &agent, end](PaymentResult result, PaymentFailure reason) {
            PaymentProcessManager::getInstance().detachPaymentProcess(m_purchase.get());
            // Whatever the store said, the server may have given something.
            UserDataManager::renewUserData(agent,
                                           [end, result, reason](RZHttpAgent& same, ASYNC_RESULT) {
                                               end(same, result, reason);
                                           });
        };
        // Stored before it is attached, because the manager takes the bare pointer and ended reads
        // m_purchase.
        m_purchase =
            std::make_unique<dal::payment::PaymentProcess>(goods.productId, goods.id, 1, ended);
        // A refused process is ended right here, without renewing the user data. Otherwise the
        // request would wait for an end that does not come.
        if (!PaymentProcessManager::getInstance().attachPaymentProcess(m_purchase.get())) {
            end(agent, PaymentResult::Failure, PaymentFailure::AlreadyAsked);
        }
    };
    askServer(this, request, [this, &goods](PaymentResult result, PaymentFailure reason) {
        // The process has been detached by ended or was refused, so it can be freed. With
        // m_purchase null the destructor has nothing to detach.
        m_purchase.reset();
        finished(goods, result, reason);
    });
}

void ShopScene::finished(const ShopGoods& goods, PaymentResult result, PaymentFailure reason) {
    switch (result) {
    case PaymentResult::Success:
        // Packs without jewels of their own play no animation in the header.
        if (goods.jewels > 0) {
            getCommonMenu()->getHeader().playMagicStoneAnimation();
        }
        tellAndOpenAnew(text::PURCHASING_FINISHED, successText(goods));
        break;
    case PaymentResult::Cancelled: tellAndOpenAnew(text::CANCEL, text::PURCHASING_CANCEL); break;
    // In both cases the payment is still open, so neither success nor failure is told.
    case PaymentResult::Deferred:
    case PaymentResult::Unsettled:
        tellAndOpenAnew(text::PAYMENT_DEFERRED_TITLE, text::POPUP_PAYMENT_DEFERRED);
        break;
    case PaymentResult::Failure: tellAndOpenAnew(text::ERROR, failureText(goods, reason)); break;
    }
}

// ---- ways on ------------------------------------------------------------------------------------

void ShopScene::tellAndOpenAnew(const std::string& title, const std::string& words,
                                const std::string& closeLabel) {
    // The single button leads to openAnew, so goods, prices and times are fetched again even after
    // a cancelled purchase.
    popups().show({.title = title,
                   .rows = {PopupRow::boxed(words)},
                   .buttons = {{closeLabel, [this] { openAnew(); }}}});
}

void ShopScene::openAnew() {
    endFade([this] {
        // A copy, since m_visit is const. The goods to open are dropped, or their window would
        // come up again at once after the purchase; the way back is kept, so leave still works
        // from the new screen.
        ShopVisit visit = m_visit;
        visit.goodsId = 0;
        replaceScene(new ShopScene(visit, m_age));
    });
}

void ShopScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}

void ShopScene::leave() {
    // The visit knows whether to return to a waiting screen or to go to the gacha bar.
    endFade([this] { m_visit.leave(*this); });
}
