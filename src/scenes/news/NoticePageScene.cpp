/*
 * Shows a page of news as a scrolling list, with address, title, ground and look taken from a
 * table by the kind of page. The steps follow one another by callback: initAppearance asks the
 * server, its answer fills m_entries, loadCharacters fetches the pictures of the characters, and
 * showList builds the cards from both. A failed request leaves the page at once. Taps on the list
 * come back through itemTouchSelected, which asks the cards for a link under the finger.
 */
#include "scenes/news/NoticePageScene.h"

#include <algorithm>

#include "data/boardgame/MapGameEventDataManager.h"
#include "data/shop/ExchangeStore.h"
#include "db/models/master/shop/MstPrizeExchangeModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/ColorLayer.h"
#include "engine/Touch.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/map/AreaMapBgSprite.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/steering_information.h"
#include "ui/news/NoticeLinks.h"
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using engine::Node;

namespace {

constexpr float kDimming = 0.6f;
const engine::Rect kListArea{5, 55, NoticeCards::WIDTH, 325};

// What tells one kind of page from another. The path and list name go into the request, and the
// look is copied into the page's NoticeCards.
struct Page {
    NoticePage page;
    const char* path;
    const char* listName;
    const rzresource::StringResource& title;
    NoticeCards::Look look;
    Node* (*createGround)();  // null: the usual one
};

Node* createIsland() {
    Node* island = AreaMapBgSprite::create(MstAreaModel::SPECIAL_AREA_ID);
    island->addChild(UtilityForScene::createBlackBackground(kDimming));
    return island;
}

Node* createBoard() {
    return UtilityForScene::createBackGroundSprite(
        MapGameEventDataManager::getInstance().getCurrentDepartureDisplayFilename());
}

// The rows are made once and live on, so references to them may be kept. A page that sorts after
// BoardGame is lowered to it by std::min and shares its row. Each page before it needs a row of
// its own, because the search result is dereferenced without a check.
const Page& find(NoticePage page) {
    using namespace rzresource::misc_menu;
    constexpr float kLarge = 1.2f;
    const rzlayout::Layout& boardText =
        rzlayout::steering_information::MAP_GAME_INFORMATION_DESCRIPTION;
    static const Page kPages[] = {
        {NoticePage::Operators,
         "/steering_informations",
         "steering_information_data",
         STEERING_INFORMATION,
         {},
         nullptr},
        {NoticePage::Campaigns,
         "/campaign_informations",
         "campaign_information_data",
         DETAIL_INFORMATIONS,
         {},
         nullptr},
        {NoticePage::OldEvents,
         "/reprint_event_informations",
         "reprint_event_informations",
         REPRINT_EVENT_INFORMATIONS,
         {.pictureScale = kLarge},
         createIsland},
        {NoticePage::SuperEvolutions,
         "/super_evolution_informations",
         "super_evolution_informations",
         SUPER_EVOLUTION_CHARACTER_INFORMATIONS,
         {.pictureScale = kLarge},
         createIsland},
        {NoticePage::BoardGame,
         "/map_game_event_informations",
         "map_game_event_informations",
         MAP_GAME_INFORMATIONS,
         {.pictureScale = kLarge, .text = boardText, .textWidth = boardText.getRect().width},
         createBoard},
    };
    return *std::ranges::find(kPages, std::min(page, NoticePage::BoardGame), &Page::page);
}

}  // namespace

// The cards get a way to the crews only for pages from BoardGame on, and only if that content is
// unlocked at this moment; otherwise the empty function makes them leave the button out. The cards
// keep a reference to this scene, and the callback captures it too.
NoticePageScene::NoticePageScene(NoticePage page, bool hasFooter)
    : m_page(page),
      m_hasFooter(hasFooter),
      m_cards(*this, find(page).look,
              page >= NoticePage::BoardGame && TutorialContentLockUtility::isUnlockContentCategory(
                                                   MstUnlockLevelModel::UNLOCK_CATEGORY_MAP_GAME)
                  ? [this] { editCrews(); }
                  : std::function<void()>()) {
    if (isOfBoardGame()) {
        m_boosts.emplace();
    }
}

void NoticePageScene::initAppearance() {
    const Page& page = find(m_page);
    if (page.createGround) {
        getBaseLayer()->addChild(page.createGround());
    } else {
        setBackground();
    }
    setSceneLongTitleWithBackButton(page.title, true);
    setCommonMenu(HEADER_NORMAL);
    if (m_hasFooter) {
        getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    } else {
        getCommonMenu()->getFooter().setEnabled(false);
    }
    // The page row is static, so the request may still use it after this method has returned. Both
    // the answer and the later steps work on this scene's members.
    askServer(
        this,
        [this, &page](RZHttpAgent& agent, auto done) {
            requestNoticeEntries(page.path, page.listName, m_pictures, agent, std::move(done));
        },
        [this](ASYNC_RESULT result, std::vector<NoticeEntry> entries) {
            // Set before the result is looked at, so the back key works after a failure as well as
            // after a success.
            m_isBackKeyEnabled = true;
            if (result != ASYNC_RESULT_SUCCESS) {
                leave();
                return;
            }
            m_entries = std::move(entries);
            loadCharacters();
        });
}

// Whoever is shown on the page; it comes without those whose pictures are missing.
void NoticePageScene::loadCharacters() {
    // An id of -1 means that the entry has no such character. Entries may name the same one, and
    // repeated ids stay in the list. Even with no ids the call below is made, since the list is
    // shown only through its callback.
    std::vector<int64_t> ids;
    for (const NoticeEntry& entry : m_entries) {
        for (const int64_t id : {entry.characterId, entry.rewardCharacterId}) {
            if (id != -1) {
                ids.push_back(id);
            }
        }
    }
    loadResources(this, m_characters, RESOURCE_CHARACTERS, ids, {this, &NoticePageScene::showList});
}

void NoticePageScene::showList() {
    auto* list = lussetApp::ui::WNListView::createVertical(kListArea.size());
    list->setPosition(kListArea.origin());
    list->setSpaces({.row = 6});
    list->setTouchPriority(TouchPriority::LIST);
    list->registerEventListener(this);
    for (const NoticeEntry& entry : m_entries) {
        // The entry's own category counts too, so an entry of the board game gets its special
        // layout even on a page of another kind.
        list->addItem(isOfBoardGame() || entry.category == NoticeEntry::CATEGORY_BOARD_GAME
                          ? m_cards.createForBoardGame(entry)
                          : m_cards.create(entry));
    }
    getBaseLayer()->addChild(list);
    UtilityForList::addVerticalScrollBar(getBaseLayer(), list);
    UIAnimation::fadeInAll(list);
    if (isOfBoardGame() && MstPrizeExchangeModel::hasMapGameExchanges()) {
        addExchange();
    }
}

// The mark for new goods is made before the button, because the button's callback has to know it
// in order to hide it. It is null when there is nothing new, and each use checks for that.
void NoticePageScene::addExchange() {
    using namespace rzlayout::steering_information;
    engine::Sprite* const news =
        ExchangeStore::TREASURE.hasNews()
            ? UtilityForLayout::createSpriteFromRZLayout(MAP_GAME_INFORMATION_ITEM_EXCHANGE_NEW)
            : nullptr;
    const auto open = [this, news] {
        SoundManager::playTapSE();
        // The lock is tested at each tap. While it holds, its message is laid over the page and
        // the method ends there, so the mark stays visible and the store is not opened.
        if (auto* const lock = UtilityForLock::checkUnlockAndCreateAttention(
                MstUnlockLevelModel::UNLOCK_CATEGORY_MAP_GAME)) {
            constexpr int kAboveAll = 10002;
            engine::Node::addChild(lock, kAboveAll);
            return;
        }
        if (news) {
            news->setVisible(false);
        }
        // The store is pushed on top, so this page remains below with its mark already hidden.
        pushScene(WaysOut::create(WayOut::TreasureStore, *this));
    };
    RZMenu* const button = UtilityForLayout::createCCMenuFromRZLayout(
        MAP_GAME_INFORMATION_ITEM_EXCHANGE, open, kNoTag, TouchPriority::TITLE);
    if (news) {
        // At its own place the mark would lie under the header.
        news->setPosition(news->getPosition() - engine::Point{0, 20});
        button->addChild(news, 1);
    }
    addLayerAboveSceneTitle(button);
}

// ---- taps ---------------------------------------------------------------------------------------

void NoticePageScene::editCrews() {
    // Reached from the button that the cards build, through the callback given in the constructor.
    // The editor is pushed, so the player comes back to this page.
    SoundManager::playTapSE();
    pushScene(new CrewEditor(QuestCrews::visitOfBoard()));
}

void NoticePageScene::itemTouchSelected(lussetApp::ui::WNListView*,
                                        lussetApp::ui::WNListViewEventArgs* args) {
    // The selection may come without a touch, and then there is no place to search. A tap that
    // hits no link does nothing and makes no sound.
    const TextAreaImageObject* const link =
        args->touch ? m_cards.findLink(args->touch->getLocation()) : nullptr;
    if (link) {
        SoundManager::playTapSE();
        NoticeLinks::follow(*this, *link, 0);
    }
}

void NoticePageScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}

// Shared by the back button and the failed request, which is why the sound is played by the former
// and not here. NextBoardGame gives way to the menu instead of returning to the scene below; the
// other pages are popped and uncover whatever opened them.
void NoticePageScene::leave() {
    if (m_page == NoticePage::NextBoardGame) {
        replaceScene(WaysOut::create(WayOut::Menu, *this));
    } else {
        popScene();
    }
}
