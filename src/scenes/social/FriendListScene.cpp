/*
 * Lists the player's friends with their number, and offers a menu for each: mark as favourite,
 * look at the leader, end the friendship. The content is built only after the friends have been
 * brought up to date with the server. From then on load() is the one way to refresh the screen: it
 * reads the friends again and renews list and count, and every change made here ends in it.
 * Whether m_comeBack is set decides the first sort order and where the back button leads.
 */
#include "scenes/social/FriendListScene.h"

#include "data/character/CharacterDataDetail.h"
#include "data/coop/CoopEvent.h"
#include "data/social/FriendRequests.h"
#include "data/social/FriendSync.h"
#include "data/social/KnownPlayers.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/FriendFavoriteModel.h"
#include "engine/NineSlice.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/friend_search.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/FriendLeaderPanel.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/layout/friend_list.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/social/EntryMenu.h"
#include "ui/social/FriendListLayer.h"
#include "ui/social/PlayerPopups.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::friend_search;
using namespace rzlayout::friend_list;

void FriendListScene::initAppearance() {
    setDimBackground();
    setSceneTitleWithBackButton(text::FRIEND_LIST);
    setCommonMenu(HEADER_NORMAL);
    startFade(1000);
    // Until the answer comes there is a title and a menu but no list, so m_list is still null. On
    // failure the scene gives way to the world map. The cast drops the result of topScene(), since
    // both branches have to be void like build().
    askServer(this, FriendSync::bringUpToDate, [this](ASYNC_RESULT result) {
        result == ASYNC_RESULT_SUCCESS
            ? build()
            : static_cast<void>(topScene(ScreenEntries::worldMap.create()));
    });
}

void FriendListScene::build() {
    m_isBackKeyEnabled = true;
    FriendListLayer::Options options{
        .createRow = [this](const FriendData& player) { return createRow(player); },
        .tapped =
            [this](FriendRow*, const FriendData* player) {
                if (!isBusy()) {
                    SoundManager::playTapSE();
                    showMenu(*player);
                }
            },
        .profileTapped =
            [this](const FriendData& player) { PlayerPopups::showProfile(*this, player.userCode); },
        .iconHeld =
            [this](const FriendData& player) {
                // A friend may have no leader; holding the icon then does nothing.
                if (player.leader) {
                    SoundManager::playTapSE();
                    CharacterVisit::somebodyElses().of(*player.leader).open(*this);
                }
            }};
    // Coming from the event, the list offers the order by stones as well and starts with it.
    if (m_comeBack) {
        options.moreOrders = {FRIEND_SORT_GREAT_FEAST_STONE};
        options.firstOrder = FRIEND_SORT_GREAT_FEAST_STONE;
    }
    m_list = FriendListLayer::create(std::move(options));
    getBaseLayer()->addChild(m_list);
    load(true);
}

FriendRow* FriendListScene::createRow(const FriendData& player) const {
    // The kind of row follows the order in force when the row is made: the stones are shown only
    // while the list is sorted by them.
    return m_list->getSortOrder() == FRIEND_SORT_GREAT_FEAST_STONE
               ? FriendRow::createWithStones(player, CoopEvent::getInstance().stoneIcon())
               : FriendRow::createForFriend(player);
}

// Reads the friends anew and hands the list a fresh set. It slides in only at the first call, from
// build(); after a change the rows are simply replaced.
void FriendListScene::load(bool slidesIn) {
    std::vector<FriendData> friends = KnownPlayers::findFriends();
    const bool isLonely = friends.empty();
    m_list->setSortButtonVisible(!isLonely);
    m_list->show(std::move(friends), slidesIn);
    // The message is made once. Another load() with no friends finds m_lonely set and does not add
    // a second one.
    if (isLonely && !m_lonely) {
        m_lonely = UtilityForPopup::createLabelOnlyPopup(
            {text::NO_FRIEND_MESSAGE_1, text::NO_FRIEND_MESSAGE_2, text::NO_FRIEND_MESSAGE_3,
             text::NO_FRIEND_MESSAGE_4, text::NO_FRIEND_MESSAGE_5, text::NO_FRIEND_MESSAGE_6});
        m_lonely->setPosition(rzlayout::common::POPUP_POSITION.getCenterPoint());
        getBaseLayer()->addChild(m_lonely, 1);
        UIAnimation::slidIn(m_lonely);
    }
    showCount();
}

void FriendListScene::showCount() {
    // The whole badge is made again at each load(), so the old one has to go first, or the two
    // would lie on top of each other.
    if (m_count) {
        m_count->removeFromParent();
    }
    // Taken afresh each time, as the number changes when a friendship ends.
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    auto* plate = engine::NineSlice::create(FRIEND_NUM_BADGE.getFilename());
    const engine::Rect box = FRIEND_NUM_BADGE.getRect();
    plate->setContentSize(box.size());
    plate->setAnchorPoint({0, 0});
    plate->setPosition(box.origin());
    m_count = engine::Node::create();
    m_count->addChild(plate);
    m_count->addChild(RZLabelTTF::createWithLayout(text::FRIEND, TEXT_BADGE_TITLE));
    // The number is padded to three places: 7 of 50 reads "  7/50".
    m_count->addChild(RZLabelTTF::createWithLayout(
        formatText("%3d/%d", user.getFriendNum(), user.getMaxFriendNum()), TEXT_BADGE_NUM));
    getBaseLayer()->addChild(m_count, 12);
}

void FriendListScene::backButtonPressed() {
    SoundManager::playTapSE();
    // An open sort popup takes the first press and only closes; the next one leaves the scene. The
    // title's button exists before the list does, hence the check for null.
    if (m_list && m_list->isSortPopupShown()) {
        m_list->closeSortPopup();
    } else {
        // m_comeBack is empty when the scene was opened from the home screen.
        replaceScene(m_comeBack ? m_comeBack()
                                : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
    }
}

// ---- a friend -----------------------------------------------------------------------------------

void FriendListScene::showMenu(const FriendData& player) {
    // Wraps an action so that a button first closes the menu and gives the action to close() to
    // run. Deleting opens a dialogue and marking a favourite reloads the list, neither of which
    // should meet the menu still open.
    const auto closing = [this](std::function<void()> then) {
        return [this, then = std::move(then)] { popups().close(then); };
    };
    const bool isFavorite = player.isFavorite;
    // The menu needs a head in any case; without a leader it is an empty node.
    engine::Node* panel = player.leader ? UtilityForFriend::createFriendLeaderCharacterDetailLayer(
                                              {.name = player.nickname,
                                               .userId = player.userCode,
                                               .character = *player.leader,
                                               .childCharacterIndex = player.childIndex},
                                              false)
                                        : engine::Node::create();
    // The buttons keep copies of the player, as the reference comes from the list, and load()
    // gives that a new set of friends.
    std::vector<EntryMenu::Button> buttons{
        {isFavorite ? text::UNREGISTER_FAVORITE : text::REGISTER_FAVORITE,
         closing([this, player, isFavorite] { setFavorite(player, !isFavorite); })}};
    if (player.leader) {
        // Not wrapped in closing(), so this button does not close the menu itself.
        buttons.push_back({text::DISPLAY_INFO, [this, player] {
                               CharacterVisit::somebodyElses().of(*player.leader).open(*this);
                           }});
    }
    // A favourite is safe from slips.
    if (!isFavorite) {
        buttons.push_back({text::DELETE, closing([this, player] { askToEnd(player); })});
    }
    constexpr float kBelowPanel = 248;
    EntryMenu{.head = panel, .buttons = std::move(buttons), .top = kBelowPanel}.open(*this,
                                                                                     text::BACK);
}

// The mark is stored by the user's id. Asking for a state that is already there changes nothing.
// The list is then loaded again, because its rows and the next menu go by the mark in the friend's
// data.
void FriendListScene::setFavorite(const FriendData& player, bool isFavorite) {
    if (isFavorite) {
        FriendFavoriteModel::insertIfNotExist(player.userId);
    } else {
        FriendFavoriteModel::deleteIfExist(player.userId);
    }
    load(false);
}

void FriendListScene::askToEnd(const FriendData& player) {
    // The request is sent only from this dialogue, and needs nothing of the player but his id.
    // What follows ignores the result and reads the list again in either case, so that it shows
    // whatever friends are then known.
    AskDialogue{.questions = {{text::DELETE_FRIEND,
                               {text::DELETE_FRIEND_MESSAGE_1, text::DELETE_FRIEND_MESSAGE_2}}},
                .addDetails = PlayerPopups::addRow(*this, player),
                .request =
                    [id = player.userId](RZHttpAgent& agent, AsyncCallback done) {
                        FriendRequests::endFriendship(id, agent, std::move(done));
                    },
                .then = [this](ASYNC_RESULT) { load(false); },
                .width = PlayerPopups::WIDTH}
        .open(*this);
}
