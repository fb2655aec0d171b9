/*
 * Lists the stocks a player has drawn at the festival and lets him look at them, choose which to
 * keep, or receive their characters, depending on m_use. load() syncs the stocks and then leaves,
 * goes on or builds the list; taps on rows change the choice, and updateFigures() brings the
 * totals and the button in line with it. submit() ends a look, or starts a chain of requests that
 * handles one stock at a time. m_isSubmitting locks the list during such a chain, and the answer
 * to load() unlocks it.
 */
#include "scenes/festival/FestivalStocksScene.h"

#include <algorithm>

#include "data/festival/FestivalGacha.h"
#include "data/festival/FestivalStocks.h"
#include "data/user/Login.h"
#include "db/models/master/event/MstGreatFeastModel.h"
#include "engine/Director.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/TextFormat.h"
#include "scenes/festival/StockRow.h"
#include "scenes/gacha/BarLook.h"
#include "scenes/ranking/Rankings.h"
#include "sound/SoundManager.h"
#include "text/great_feast_stocklist.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/bar.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/BackKeyNotAvailableToastDisplay.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using lussetApp::ui::WNListView;
using lussetApp::ui::WNListViewEventArgs;
using Phase = MstGreatFeastModel::Phase;
using Stock = FestivalStocks::Stock;
namespace text = rzresource::great_feast_stocklist;

namespace {

// What the player has just drawn stands first while he chooses; then what is worth least.
std::vector<Stock> sorted(std::vector<Stock> stocks, bool hasLatest) {
    // The last stock is taken as the latest, and the rotation brings it to the front. The sort
    // then starts behind it: points 5, 3, 9 become 9, 3, 5 with a latest one and 3, 5, 9 without.
    // For an empty list "first" is the end, so the rotation changes nothing and the sort starts at
    // the beginning.
    const auto first = hasLatest && !stocks.empty() ? std::prev(stocks.end()) : stocks.end();
    std::rotate(stocks.begin(), first, stocks.end());
    std::stable_sort(stocks.begin() + (first == stocks.end() ? 0 : 1), stocks.end(),
                     [](const Stock& a, const Stock& b) {
                         // False sorts before true, so stocks still waiting stand above received
                         // ones whatever their points. Equal ones keep their order, as the sort is
                         // stable.
                         return std::pair(a.isReceived, a.points) <
                                std::pair(b.isReceived, b.points);
                     });
    return stocks;
}

}  // namespace

void FestivalStocksScene::initAppearance() {
    setBackground("gasha_bg.png");
    // Only this use has a back button; keyBackClickedForScene() draws the same line between the
    // uses.
    if (m_use == StockUse::Receive) {
        setSceneTitleWithBackButton(text::SCENE_RECEIVE_TITLE, true);
    } else {
        setSceneTitle(text::SCENE_TITLE, true);
    }
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setVisible(false);
    // The music changes only if a festival is in its giving phase by the server's clock.
    if (MstGreatFeastModel::findIn(Phase::Giving, Login::getServerTime())) {
        SoundManager::playBGM("coop_adventures_zandor.awb");
    }
    startFade();
    m_isBackKeyEnabled = true;
    load();
}

// Runs at the start and again after stocks were received, so the rows always come from a fresh
// sync. A failed sync leaves the scene, as there would be nothing reliable to show.
void FestivalStocksScene::load() {
    const auto request = [](RZHttpAgent& agent, AsyncCallback done) {
        FestivalStocks::getInstance().sync(agent, std::move(done));
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        // The lock set in submit() ends here, once the answer is in, and not when the last receive
        // request is done.
        m_isSubmitting = false;
        if (result != ASYNC_RESULT_SUCCESS) {
            // When no more stocks wait than may be kept, there is nothing to give up, and the
            // player goes on without seeing the list.
            leaveForCoop();
        } else if (m_use == StockUse::Choose &&
                   FestivalStocks::getInstance().countWaiting() <= FestivalGacha::MOST_STOCKS) {
            goOn();
        } else {
            show();
        }
    });
}

// ---- the list -----------------------------------------------------------------------------------

void FestivalStocksScene::show() {
    if (m_content) {
        m_content->removeFromParent();
    }
    // The rows went with the old content, so their pointers must not stay behind.
    m_rows.clear();
    m_content = Node::create();
    getBaseLayer()->addChild(m_content);
    addHeader();
    addList();
    addButton();
    // Has to be last: it reads m_rows and writes to the labels and the button that the three calls
    // above create.
    updateFigures();
}

void FestivalStocksScene::addHeader() {
    constexpr engine::Point kPlace{0, 368};
    constexpr float kFigures = 14;
    constexpr float kCount = 77;
    constexpr float kPoints = 295;
    Node* header = UtilityForLayout::safeCreateForCCSprite("gasha_outage_stock_list_header.png");
    UtilityForKorvel::addChildAt(m_content, header, kPlace, {0, 0.5f});
    UtilityForKorvel::addChildAt(
        header,
        RZLabelTTF::createNormalFont(text::MESSAGE_HEADER_STOCKLIST, FontCodes::FONT_PATTERN_10),
        {header->getContentSize().width / 2, 34});
    // The anchor picks the side from which a figure grows. The count ends at the same x where "/"
    // and the allowance begin, so the two stay joined whether the count has one digit or two.
    const auto addFigure = [header](const std::string& value, float x, float anchor) {
        auto* label = RZLabelAtlas::create(value, RZLabelAtlas::FONT_TYPE_NUMBER_20);
        UtilityForKorvel::addChildAt(header, label, {x, kFigures}, {anchor, 0.5f});
        return label;
    };
    m_count = addFigure("0", kCount, 1);
    addFigure("/" + std::to_string(FestivalGacha::MOST_STOCKS), kCount, 0);
    m_points = addFigure("0", kPoints, 1);
    if (m_use == StockUse::Receive) {
        constexpr engine::Point kRanking{285, 410};
        auto* ranking = RZMenuItemSprite::create(
            UtilityForLayout::safeCreateForCCSprite("common_ranking_btn_ranking.png"));
        ranking->enableTapAnimation();
        ranking->setPosition(kRanking);
        ranking->setCallback([this] {
            // Opening the ranking is held back while requests run, so their answers don't find
            // another scene on top.
            if (!m_isSubmitting && !isBusy()) {
                SoundManager::playTapSE();
                pushScene(new RankingScene(Rankings::festival()));
            }
        });
        m_content->addChild(UtilityForLayout::packageCommonButton(ranking, TouchPriority::TITLE));
    }
}

void FestivalStocksScene::addList() {
    constexpr engine::Size kView{300, 303};
    constexpr engine::Point kPlace{10, 37};
    constexpr float kGap = 5;
    constexpr float kLongTouch = 0.5f;
    const bool isChoosing = m_use == StockUse::Choose;
    auto* list = WNListView::createVertical(kView);
    list->setPosition(kPlace);
    list->setSpaces({.row = kGap});
    list->setLongTouchInterval(kLongTouch);
    // Leads touches on the rows to itemTouchSelected() and itemLongTouched().
    list->registerEventListener(this);
    for (const Stock& stock : sorted(FestivalStocks::getInstance().getAll(), isChoosing)) {
        // True for the first row only, which is where sorted() has put the latest stock. It
        // depends on m_rows being empty before the loop, as show() sees to.
        const bool isLatest = isChoosing && m_rows.empty();
        StockRow* row = StockRow::create(
            {.stock = stock, .isLatest = isLatest, .canChoose = m_use != StockUse::View});
        m_rows.push_back(row);
        list->addItem(row);
        if (isLatest) {
            // The rope sets the latest stock apart from the rest. It is an item of the list but no
            // StockRow, which is why the touch handlers test the type of the node.
            list->addItem(UtilityForLayout::safeCreateForCCSprite("common_line_rope_l.png"));
        }
    }
    m_content->addChild(list);
    UtilityForList::addVerticalScrollBar(m_content, list);
}

void FestivalStocksScene::addButton() {
    constexpr engine::Point kPlace{160, 18};
    m_button =
        RZCommonButton::createMediumButton(m_use == StockUse::View     ? text::BTN_LABEL_BACK
                                           : m_use == StockUse::Choose ? text::BTN_LABEL_UPDATE
                                                                       : text::BTN_LABEL_RECEIVE);
    m_button->enableTapAnimation();
    m_button->setCallback([this] { submit(); });
    RZMenu* menu = RZMenu::createWithItem(m_button);
    menu->setPosition(kPlace);
    m_content->addChild(menu, 900);
}

size_t FestivalStocksScene::countChosen() const {
    return static_cast<size_t>(std::ranges::count_if(m_rows, &StockRow::isChosen));
}

// Looking can always be ended. Choosing needs exactly the allowed number, neither fewer nor more,
// and receiving needs at least one stock.
bool FestivalStocksScene::canSubmit() const {
    return m_use == StockUse::View ||
           (m_use == StockUse::Choose ? countChosen() == FestivalGacha::MOST_STOCKS
                                      : countChosen() > 0);
}

// While choosing, both figures follow the chosen rows; otherwise the points of all rows are added
// up. With rows of 10, 20 and 30 points and the first and last chosen, Choose shows 2 and 40,
// Receive shows 3 and 60. View takes its count from the stocks still waiting. Must be called after
// each change of the choice, since the button's state is set here too.
void FestivalStocksScene::updateFigures() {
    const bool isChoosing = m_use == StockUse::Choose;
    int64_t points = 0;
    for (const StockRow* row : m_rows) {
        points += !isChoosing || row->isChosen() ? row->getStock().points : 0;
    }
    const size_t count = isChoosing ? countChosen()
                         : m_use == StockUse::View
                             ? static_cast<size_t>(FestivalStocks::getInstance().countWaiting())
                             : m_rows.size();
    m_count->setString(std::to_string(count));
    // Red tells that the count is above the allowance; while choosing, the button is disabled at
    // the same time.
    m_count->setColor(count > FestivalGacha::MOST_STOCKS ? engine::Color3{255, 0, 0}
                                                         : engine::Color3{255, 255, 255});
    m_points->setString(std::to_string(points));
    m_button->setEnabled(canSubmit());
}

void FestivalStocksScene::itemTouchSelected(WNListView*, WNListViewEventArgs* args) {
    auto* const row = dynamic_cast<StockRow*>(args->item->getNode());
    // toggleAt() changes the row, so it stands last and runs only if the other tests pass. During
    // a submit the choice is frozen, because its ids are already on their way.
    if (row && args->touch && !m_isSubmitting && row->toggleAt(args->touch->getLocation())) {
        SoundManager::playTapSE();
        updateFigures();
    }
}

void FestivalStocksScene::itemLongTouched(WNListView*, WNListViewEventArgs* args) {
    const auto* const row = dynamic_cast<StockRow*>(args->item->getNode());
    if (!row || !args->touch || m_isSubmitting || row->getStock().isReceived) {
        return;
    }
    // A result of 0 means that no character lies under the finger.
    if (const int characterId = row->findCharacter(args->touch->getLocation())) {
        CharacterVisit::recommended().ofKind(characterId).open(*this);
    }
}

// Received stocks are left out either way, so they are neither asked for again nor discarded. The
// chosen ids are those to receive, the others those to discard.
std::vector<uint64_t> FestivalStocksScene::getIds(bool areChosen) const {
    std::vector<uint64_t> ids;
    for (const StockRow* row : m_rows) {
        if (!row->getStock().isReceived && row->isChosen() == areChosen) {
            ids.push_back(row->getStock().id);
        }
    }
    return ids;
}

// ---- what the player does -----------------------------------------------------------------------

void FestivalStocksScene::submit() {
    // The back key comes here as well as the button, so the state is tested again and not left to
    // the disabled button.
    if (m_isSubmitting || isBusy() || !canSubmit()) {
        return;
    }
    SoundManager::playTapSE();
    if (m_use != StockUse::Receive) {
        // Both looking and choosing stop here if the festival has ended; isFestivalOver() has then
        // told the player already.
        if (!isFestivalOver()) {
            m_use == StockUse::View ? popScene() : askWhetherToDiscard();
        }
        return;
    }
    // Given to leaveForRoom() as the way to make this scene anew. If either call below returns
    // true, the player is being led elsewhere and nothing is sent.
    const auto comeBack = [] { return new FestivalStocksScene(StockUse::Receive); };
    // Beyond the allowance the player can't draw either, and is told that first.
    if (leaveForRoom(*this, {BoxRules::festivalStocks, comeBack}) ||
        leaveForRoom(*this, {BoxRules::anything, comeBack})) {
        return;
    }
    m_isSubmitting = true;
    // The drawn characters are shared because they gather over several requests, each of which
    // outlives this call.
    receive(getIds(true), std::make_shared<Drawn>(), 0);
}

// More than a question: when the festival is over, this also tells the player, so it should be
// called once per action.
bool FestivalStocksScene::isFestivalOver() {
    if (FestivalGacha::isOpen()) {
        return false;
    }
    BarLook::tellFestivalEnd(*this);
    return true;
}

void FestivalStocksScene::askWhetherToDiscard() {
    constexpr auto kWarning = FontCodes::FONT_COLOR_DARK_RED;
    // The ids are taken when the question is put. The lock is set only on yes, so a no leaves the
    // list usable.
    const auto discardAll = [this, ids = getIds(false)] {
        m_isSubmitting = true;
        discard(ids);
    };
    popups().show({.rows = {text::MESSAGE_POPUP_UPDATE_LABEL,
                            {text::MESSAGE_POPUP_UPDATE_TEXT_1, kWarning},
                            {text::MESSAGE_POPUP_UPDATE_TEXT_2, kWarning}},
                   .buttons = {{text::MESSAGE_POPUP_UPDATE_YES_BTN_TEXT, discardAll},
                               {.label = text::MESSAGE_POPUP_UPDATE_NO_BTN_TEXT, .isBack = true}}});
}

// Sends one id per request, from the back, and calls itself with the rest after each success: {4,
// 7, 9} discards 9, then 7, then 4, and the empty list leads on. A failure ends the chain; the
// remaining ids aren't sent, while those before it stay discarded.
void FestivalStocksScene::discard(std::vector<uint64_t> ids) {
    if (ids.empty()) {
        goOn();
        return;
    }
    // The id is copied into the request before pop_back() removes it from the list.
    const auto request = [id = ids.back()](RZHttpAgent& agent, AsyncCallback done) {
        FestivalStocks::getInstance().discard(id, agent, std::move(done));
    };
    ids.pop_back();
    askServer(this, request, [this, ids](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            discard(ids);
        } else {
            leaveForCoop();
        }
    });
}

// Works through the ids like discard(), but counts the successes and gathers the characters in
// "received". For {4, 7} stock 7 brings the count to 1 and stock 4 to 2; then the result is shown,
// and closing it loads the list again.
void FestivalStocksScene::receive(std::vector<uint64_t> ids, const std::shared_ptr<Drawn>& received,
                                  int count) {
    if (ids.empty()) {
        showReceived(*received, count, [this] { load(); });
        return;
    }
    const auto request = [id = ids.back(), received](RZHttpAgent& agent, AsyncCallback done) {
        FestivalStocks::getInstance().receive(id, agent, received, std::move(done));
    };
    ids.pop_back();
    askServer(this, request, [this, ids, received, count](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            receive(ids, received, count + 1);
        } else if (count > 0) {
            // The characters that came before the failure are his.
            showReceived(*received, count, [this] { leaveForCoop(); });
        } else {
            leaveForCoop();
        }
    });
}

// "count" is the number of stocks received, while the number of characters comes from what was
// gathered; the text names both. "received" is read only before the popup opens, and "closed"
// decides where the player goes afterwards.
void FestivalStocksScene::showReceived(const Drawn& received, int count,
                                       std::function<void()> closed) {
    namespace mark = rzlayout::bar;
    std::vector<Node*> icons;
    for (const Drawn::One& one : received.characters) {
        auto* icon = RZCharacterIconSprite::create(*one.character);
        if (one.isNew) {
            Node* isNew = UtilityForLayout::safeCreateForCCSprite(
                mark::FASHA_RESULT_NEW_CHARACTER_ICON.getFilename());
            isNew->setScale(0.8f);
            isNew->setPosition({41, 50});
            // One above the highest order the icon uses itself, so that its own parts don't cover
            // the mark.
            icon->addChild(isNew, RZCharacterIconSprite::getMaxZOrder() + 1);
        }
        icons.push_back(icon);
    }
    popups().show({.rows = {0, RZSSPlayer::create("trail_reward_get.ssd", 1), 40,
                            formatText(text::RESULT_POPUP_TEXT_FORMAT.get(), count,
                                       static_cast<int>(received.characters.size())),
                            8, PopupRow::characters(icons)},
                   .buttons = {Popup::close(std::move(closed))}});
}

// ---- leaving ------------------------------------------------------------------------------------

// The player came from a draw, whose screen lies below, or from the start of the game.
void FestivalStocksScene::goOn() {
    // A count of 1 means that this scene stands alone: popping it would leave nothing to show, so
    // the festival's bar takes its place.
    if (engine::Director::instance().getSceneCount() > 1) {
        popScene();
    } else {
        replaceScene(BarLook::festival().createBar());
    }
}

// The common way out after a failed request and for the back button.
void FestivalStocksScene::leaveForCoop() {
    BarLook::festival().goBack(*this);
}

void FestivalStocksScene::backButtonPressed() {
    if (!m_isSubmitting && !isBusy()) {
        SoundManager::playTapSE();
        leaveForCoop();
    }
}

// Receiving keeps the usual behaviour of the key. While choosing the key is refused with a toast,
// as the surplus must be settled first. While looking it does the same as the button, but not
// before the first load has created that button.
void FestivalStocksScene::keyBackClickedForScene() {
    if (m_use == StockUse::Receive) {
        RZNormalScene::keyBackClickedForScene();
        return;
    }
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_use == StockUse::Choose) {
        BackKeyNotAvailableToastDisplay::getInstance()->show();
    } else if (m_button) {
        submit();
    }
}
