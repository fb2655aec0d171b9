/*
 * Shows one exchange store, with its appearance and its source of offers both taken from a
 * StoreLook. The frame is drawn at once and the rest waits for the server's balance: open() then
 * adds the tabs, if the store has lists, and showPrizes() loads the characters' pictures before
 * addPrizes() builds the rows. Until that last step m_view is null, which the tabs, the return
 * from another scene and leave() test for. Choosing a list runs showPrizes() again, while a
 * purchase goes through m_deal and ends in refresh().
 */
#include "scenes/shop/ExchangeStoreScene.h"

#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/shop/PrizeContent.h"
#include "data/user/Login.h"
#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "framework/ui/list/WNListView.h"
#include "framework/ui/list/WNListViewItem.h"
#include "scenes/shop/ExchangeEntranceScene.h"
#include "scenes/shop/ListPicker.h"
#include "scenes/shop/PrizeRow.h"
#include "sound/SoundManager.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/raid/RaidItemsPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"
#include "ui/scroll/RZTouchScrollBar.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using lussetApp::ui::WNListView;
using lussetApp::ui::WNListViewEventArgs;

namespace {

// From back to front. The list and the balance are rebuilt while the tabs stay, so their order has
// to come from these numbers and not from when a node was added.
enum Depth { DEPTH_LIST = 1, DEPTH_BALANCE = 2, DEPTH_TABS = 3 };

// Whether the player comes from the exchange's entrance, and not from an event.
bool isOfPort(const StoreLook& look) {
    // Compares addresses and not contents: a copy of one of these looks would not count as the
    // port's.
    return &look == &StoreLook::ITEMS || &look == &StoreLook::JEWELS;
}

}  // namespace

// The look is held by reference and must outlive the scene. The deal's callbacks read m_list only
// when they run, so after a failure the store opens again at the list chosen by then, whereas
// comeBack starts at list 0.
ExchangeStoreScene::ExchangeStoreScene(const StoreLook& look, int64_t list)
    : m_look(look),
      m_list(list),
      m_deal({.screen = *this,
              .store = look.store,
              .texts = look.texts,
              .quantity = look.row.quantity,
              .hasChances = look.hasChances,
              .comeBack = [&look] { return new ExchangeStoreScene(look); },
              .bought = [this] { refresh(); },
              .failed = [this] { replaceScene(new ExchangeStoreScene(m_look, m_list)); }}) {}

void ExchangeStoreScene::initAppearance() {
    addFrame();
    startFade();
    m_isBackKeyEnabled = true;
    fetchBalance();
}

void ExchangeStoreScene::addFrame() {
    if (const std::string file = m_look.getBackground(); UtilityForFile::isExistFile(file)) {
        engine::Sprite* const background = setBackground(file);
        if (m_look.backgroundPlace) {
            // The look gives the place of the picture's lower left corner, hence the change of
            // anchor.
            background->setAnchorPoint({0, 0});
            background->setPosition(m_look.backgroundPlace->getPoint());
        }
    } else {
        setBackground();
    }
    // Added after the background and before the ground, so that it darkens the one and not the
    // other.
    if (m_look.darkness > 0) {
        getBaseLayer()->addChild(UtilityForScene::createBlackBackground(m_look.darkness));
    }
    if (m_look.ground) {
        getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(*m_look.ground));
    }
    // Has to come before the calls of getCommonMenu() below, which change the menu chosen here.
    setCommonMenu(m_look.header);
    getCommonMenu()->getFooter().setSection(m_look.section);
    // Only this header gets another action for its stamina button, and the button is disabled
    // while the event is active.
    if (m_look.header == HEADER_VINCLA) {
        HeaderMenu& header = getCommonMenu()->getHeader();
        header.setStaminaHealAction([this] { return showRaidItems(); });
        header.setEnableStaminaHealButton(
            !VinclaBattleEventDataManager::getInstance().isEventActive());
    }
    getCommonMenu()->setDayChangeChecked(true);
    setSceneTitleWithBackButton(m_look.title, false, m_look.titleLook);
    if (m_look.information) {
        setInformationBarText(*m_look.information);
    }
    if (m_look.leadsToShop) {
        addShopButton();
    }
    if (m_look.island) {
        getBaseLayer()->addChild(UtilityForLayout::createCCMenuFromRZLayout(
                                     *m_look.island,
                                     [this] {
                                         if (!isBusy()) {
                                             SoundManager::playTapSE();
                                             WaysOut::leave(*this, WayOut::MiningIsland);
                                         }
                                     },
                                     kNoTag, TouchPriority::LIST),
                                 DEPTH_TABS);
    }
}

// In place of filling up the stamina for raids, as none is fought here.
bool ExchangeStoreScene::showRaidItems() {
    if (isBusy()) {
        // Answers whether the popup was shown, so a busy screen gives false.
        return false;
    }
    popups().show(createRaidItemsPopup());
    return true;
}

void ExchangeStoreScene::addShopButton() {
    RZMenuItemSprite* button = RZMenuItemSprite::createWithFileName("home_shop.png");
    button->enableTapAnimation();
    button->setPosition({282, 416});
    button->setCallback([this] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            // The header follows the player's jewels by itself.
            pushScene(ScreenEntries::jewelShop.create({}));
        }
    });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST),
                             DEPTH_TABS);
}

// Runs on entry, and is handed to readNewsFirst() as the way to try again. If that does not take
// the failure over, the store is left while m_view is still null, which decides where leave()
// goes.
void ExchangeStoreScene::fetchBalance() {
    const auto request = [this](RZHttpAgent& agent, auto done) {
        m_look.store.fetchBalance(agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            open();
        } else if (!readNewsFirst(*this, result, {this, &ExchangeStoreScene::fetchBalance})) {
            leave();
        }
    });
}

// A store with getLists must come with a look that has tabs, since addTabs() dereferences them. A
// store without it keeps m_lists empty and goes straight to its prizes.
void ExchangeStoreScene::open() {
    if (m_look.store.getLists) {
        m_lists = m_look.store.getLists(Login::getServerTime());
        addTabs();
    }
    showPrizes();
}

// ---- the tabs -----------------------------------------------------------------------------------

void ExchangeStoreScene::addTabs() {
    const StoreLook::Tabs& tabs = *m_look.tabs;
    const auto add = [this](engine::Node* node) { getBaseLayer()->addChild(node, DEPTH_TABS); };
    // Puts the lit picture over a dark button that stays in place, and answers the nodes that
    // showTab() has to show or hide: the lit picture and, if there is one, the cursor.
    const auto addTab = [&](const rzlayout::Layout& dark, const rzlayout::Layout& lit,
                            const rzlayout::Layout* cursor, const std::function<void()>& tapped) {
        // The callback copies "tapped", because the button lives on after the reference has ended.
        add(UtilityForLayout::createCCMenuFromRZLayout(
            dark,
            [this, tapped] {
                // Without m_view the first pictures are still being loaded, and a choice now would
                // start a second load.
                if (m_view && !isBusy()) {
                    SoundManager::playTapSE();
                    tapped();
                }
            },
            kNoTag, TouchPriority::LIST));
        engine::Sprite* light = UtilityForLayout::createSpriteFromRZLayout(lit);
        UIAnimation::flashForever(light);
        add(light);
        std::vector<engine::Node*> marks{light};
        if (cursor) {
            marks.push_back(UtilityForLayout::createSpriteFromRZLayout(*cursor));
            add(marks.back());
        }
        return marks;
    };
    add(UtilityForLayout::createSpriteFromRZLayout(tabs.plate));
    if (tabs.listsPlate) {
        add(UtilityForLayout::createSpriteFromRZLayout(*tabs.listsPlate));
    }
    m_itemsMarks = addTab(tabs.items, tabs.itemsLit, tabs.itemsCursor, [this] { choose(0); });
    // With no list to pick, the tab is a bare picture that takes no taps, and m_listsMarks stays
    // empty.
    if (m_lists.empty()) {
        add(UtilityForLayout::createSpriteFromRZLayout(tabs.noLists ? *tabs.noLists : tabs.lists));
    } else {
        m_listsMarks = addTab(tabs.lists, tabs.listsLit, tabs.listsCursor, [this] { pickList(); });
    }
    showTab();
}

// Any list other than 0 lights the second tab, whichever event it belongs to.
void ExchangeStoreScene::showTab() {
    for (engine::Node* mark : m_itemsMarks) {
        mark->setVisible(m_list == 0);
    }
    for (engine::Node* mark : m_listsMarks) {
        mark->setVisible(m_list != 0);
    }
}

void ExchangeStoreScene::pickList() {
    const auto chosen = [this](int64_t list) { popups().close([this, list] { choose(list); }); };
    popups().show(ListPicker::create(m_lists, m_list, chosen, ScreenPopups::BUTTON_PRIORITY));
}

// Picking the list that is already shown does nothing, so its rows are not built again.
void ExchangeStoreScene::choose(int64_t list) {
    if (m_list != list) {
        m_list = list;
        showTab();
        showPrizes();
    }
}

// ---- the prizes ---------------------------------------------------------------------------------

void ExchangeStoreScene::showBalance() {
    // The old picture goes first, or a second call would draw the new balance over it.
    if (m_balance) {
        m_balance->removeFromParent();
    }
    m_balance = UtilityForLayout::createSpriteFromRZLayout(m_look.balance);
    if (m_look.balanceCount) {
        // With mostShown at 9999, a count of 9999 is written as it is, and 10000 becomes 9999 with
        // the plus sign.
        const int64_t count = m_look.store.getBalance({});
        // The digits' picture has a plus sign in place of the semicolon.
        const std::string text = count > m_look.mostShown ? std::to_string(m_look.mostShown) + ";"
                                                          : std::to_string(count);
        m_balance->addChild(RZLabelAtlas::createWithLayout(
            text, RZLabelAtlas::FONT_TYPE_GACHA_TIME_NOMAL_B, *m_look.balanceCount));
    }
    getBaseLayer()->addChild(m_balance, DEPTH_BALANCE);
}

// m_shownAt fixes the moment for the whole round: addPrizes() asks for the offers with the same
// time, so that they match the pictures loaded here. The old rows stay on the screen until it
// runs.
void ExchangeStoreScene::showPrizes() {
    showBalance();
    m_shownAt = Login::getServerTime();
    const auto offers = m_look.store.getOffers(m_shownAt, m_list);
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, PrizeContent::findShownCharacters(offers),
                  {this, &ExchangeStoreScene::addPrizes});
}

void ExchangeStoreScene::addPrizes() {
    constexpr int kSlidingRows = 30;
    // The cast gives both entries of the braced list one type, without which the loop does not
    // compile. Both are null on the first run.
    for (engine::Node* const old : {static_cast<engine::Node*>(m_view), m_scrollBar}) {
        if (old) {
            old->removeFromParent();
        }
    }
    // With y at 400 and a height of 300, the list's lower edge comes to 100.
    const engine::Rect area = m_look.area.getRect();
    m_view = WNListView::createVertical(area.size());
    // The place is that of its upper left corner.
    m_view->setPosition({area.x, area.y - area.height});
    m_view->setSpaces({.row = 2, .bottom = 22});
    m_view->setTouchPriority(TouchPriority::LIST);
    m_view->setLongTouchInterval(0.25f);
    m_view->registerEventListener(this);
    // An event's list may have a row look of its own; without one it uses the store's.
    const PrizeRowLook& look = m_list != 0 && m_look.listRow ? *m_look.listRow : m_look.row;
    for (const auto& offer : m_look.store.getOffers(m_shownAt, m_list)) {
        // Only a remaining number of exactly 0 drops the offer; a negative one keeps its row.
        if (getRemaining(offer) != 0) {
            m_view->addItem(PrizeRow::create(offer, look));
        }
    }
    getBaseLayer()->addChild(m_view, DEPTH_LIST);
    m_scrollBar = UtilityForList::addVerticalScrollBar(getBaseLayer(), m_view);
    UtilityForList::setListViewSlidein(m_view, kSlidingRows);
    // The greeting waits until the prizes' pictures are there.
    if (m_look.greet && !std::exchange(m_isGreeted, true)) {
        // The flag is already set here and belongs to the scene, not to the list, so a change of
        // tab does not greet again.
        m_look.greet(*this);
    }
}

// Runs after a purchase, which starts from a row, so m_view is there. If the store has changed
// since m_shownAt the list is built anew. Otherwise the rows are updated where they stand, and a
// prize that has just sold out keeps its row.
void ExchangeStoreScene::refresh() {
    if (m_look.store.hasChanged(m_shownAt, Login::getServerTime())) {
        showPrizes();
        return;
    }
    showBalance();
    for (const auto& item : m_view->getItems()) {
        // addPrizes() puts nothing but PrizeRow nodes into the list, which this cast and those in
        // the touch handlers rely on.
        static_cast<PrizeRow*>(item->getNode())->showRemaining();
    }
}

// A screen opened from here, such as the jewel shop, may have changed the balance. The prizes are
// left as they are.
void ExchangeStoreScene::callbackFromPopScene() {
    if (m_view) {
        showBalance();
    }
}

// A tap on the row beside its button does nothing.
void ExchangeStoreScene::itemTouchSelected(WNListView*, WNListViewEventArgs* args) {
    auto* row = static_cast<PrizeRow*>(args->item->getNode());
    if (!isBusy() && args->touch && row->isOnButton(*args->touch)) {
        SoundManager::playTapSE();
        row->press();
        m_deal.ask(row->getOffer());
    }
}

void ExchangeStoreScene::itemLongTouched(WNListView*, WNListViewEventArgs* args) {
    const auto* row = static_cast<const PrizeRow*>(args->item->getNode());
    if (isBusy() || !args->touch || !row->isOnCharacter(*args->touch)) {
        return;
    }
    // A prize that yields no character opens nothing, and then no sound is played either.
    if (const auto character = PrizeContent::createCharacter(row->getOffer().exchange)) {
        SoundManager::playTapSE();
        CharacterVisit::onOffer().of(*character).open(*this);
    }
}

// ---- ways out -----------------------------------------------------------------------------------

void ExchangeStoreScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}

// The first case that fits wins. The port's stores go to the entrance even when other scenes lie
// beneath them; other stores go back to the scene below. When this is the only scene, a store with
// its list on the screen opens the footer's adventure overlay, and one that has no list, as after
// a failed request, goes home.
void ExchangeStoreScene::leave() {
    if (isOfPort(m_look)) {
        replaceScene(new ExchangeEntranceScene);
    } else if (engine::Director::instance().getSceneCount() > 1) {
        popScene();
    } else if (m_view) {
        getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_ADVENTURE);
    } else {
        goHome();
    }
}
