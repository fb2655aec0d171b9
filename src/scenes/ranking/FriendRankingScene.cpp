/*
 * Runs two screens: one that announces new rankings, and the ranking screen it leads to. The
 * ranking screen loads the visible rankings, brings the ranks and friends up to date, and then
 * builds one FriendRankingPage for each ranking inside a pager. The pages report taps to it, and
 * it turns pages, switches all boards at once or leaves for a quest, ignoring these while it is
 * busy. The opening screen shows its notices one after another, each starting the next when tapped
 * away, and then replaces itself with the ranking screen.
 */
#include "scenes/ranking/FriendRankingScene.h"

#include "data/quest/QuestDataManager.h"
#include "data/social/FellowRankDataSynchronizer.h"
#include "data/social/FriendSync.h"
#include "data/social/KnownPlayers.h"
#include "db/models/master/quest/MstQuestModel.h"
#include "db/models/user/RankingDataModel.h"
#include "engine/Actions.h"
#include "framework/core/Clock.h"
#include "framework/ui/list/WNPager.h"
#include "sound/SoundManager.h"
#include "text/friend_ranking.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/TapTalk.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/layout/friend_ranking.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/MapGoal.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZTouchLayer.h"

namespace text = rzresource::friend_ranking;
using lussetApp::ui::WNPager;

namespace {

constexpr engine::Size kPage{320, 480};

}  // namespace

void FriendRankingScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_HOME);
    setInformationBarText(text::INFORMATION_BAR_TEXT);
    setSceneTitleWithBackButton(text::FRIEND_RANKING_TITLE, true,
                                {.text = UtilityForScene::title::MINI});
    startFade();
    m_isBackKeyEnabled = true;
    m_rankings = MstFellowRankModel::getCurrentVisibleRankings(Clock::wallSeconds());
    // Without a ranking nothing is fetched and no pages are built; the notice is all there is.
    if (m_rankings.empty()) {
        const Popup notice{.rows = {text::NO_RUNNING_RANKING_3, 8, text::NO_RUNNING_RANKING_2, 8,
                                    text::NO_RUNNING_RANKING_1}};
        getBaseLayer()->addChild(notice.create(TouchPriority::LIST));
    } else {
        fetch();
    }
}

// Chains two requests: first the ranks, if they need it, then the friends. When the ranks are up
// to date, friends is called directly with a success, so both ways go on through the same code. A
// failure of the ranks skips the friends and goes straight to done. build runs after both have
// succeeded; any other result leads home.
void FriendRankingScene::fetch() {
    const auto request = [](RZHttpAgent& agent, AsyncCallback done) {
        const auto friends = [done](RZHttpAgent& next, ASYNC_RESULT result) {
            result == ASYNC_RESULT_SUCCESS ? FriendSync::bringUpToDate(next, done)
                                           : done(next, result);
        };
        FellowRankDataSynchronizer::isNeedSync()
            ? FellowRankDataSynchronizer::syncUserFellowRanks(agent, friends)
            : friends(agent, ASYNC_RESULT_SUCCESS);
    };
    // Building waits for the answer, since the pages read ranks and friends as they are created.
    askServer(this, request,
              [this](ASYNC_RESULT result) { result == ASYNC_RESULT_SUCCESS ? build() : goHome(); });
}

void FriendRankingScene::build() {
    const FriendData self = KnownPlayers::createSelf();
    for (FriendData& player : KnownPlayers::findFriends()) {
        m_players.emplace(player.userId, std::move(player));
    }
    // Comes after the friends and overwrites, so the player's own data wins if the id is already
    // there. The map has to be complete before the first page is made: pages keep a pointer to it,
    // drop entries whose player is missing and look the player up by id.
    m_players.insert_or_assign(self.userId, self);

    m_pager = WNPager::create(kPage, true);
    // Flicking is off, so pages change through turn, which keeps m_index in step with the pager.
    m_pager->setDoFlickPaging(false);
    const FriendRankingPage::Events events{
        .turned = [this](int direction) { turn(direction); },
        .boardTapped = [this] { switchBoards(); },
        .questTapped = [this](int questId) { goToQuest(questId); },
        .playerHeld =
            [this](const FriendData& player) {
                // Nothing opens for a player without a leader.
                if (player.leader && !isBusy()) {
                    CharacterVisit::somebodyElses().of(*player.leader).open(*this);
                }
            }};
    // Each page gets its own copy of events. m_pages and the pager are filled in the same order,
    // so one index fits both.
    for (size_t i = 0; i < m_rankings.size(); ++i) {
        FriendRankingPage* page = FriendRankingPage::create({.ranking = m_rankings[i],
                                                             .players = m_players,
                                                             .ownId = self.userId,
                                                             .number = i,
                                                             .count = m_rankings.size()},
                                                            events);
        m_pages.push_back(page);
        engine::Node* holder = engine::Node::create();
        holder->setContentSize(kPage);
        holder->addChild(page);
        m_pager->addItem(holder);
    }
    getBaseLayer()->addChild(m_pager);

    RZCommonButton* help = RZCommonButton::createSmallButton("");
    help->setPosition(rzlayout::common::TITLE_FUNCTION_BUTTON.getCenterPoint());
    engine::Sprite* sign = UtilityForLayout::safeCreateForCCSprite(
        rzlayout::friend_ranking::HELP_BUTTON.getFilename());
    sign->setPosition({help->getContentSize().width / 2, help->getContentSize().height / 2});
    help->addChild(sign);
    help->setCallback([this] { showHelp(); });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(help, TouchPriority::TITLE),
                             200);
    if (!RankingDataModel::isHelpShowed()) {
        showHelp();
        RankingDataModel::updateHelpShowed(true);
    }
}

void FriendRankingScene::turn(int direction) {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    // The size is added first so that a step back from 0 doesn't go below zero. With three pages,
    // 0 and -1 give (0 + 3 - 1) % 3 = 2, and 2 and 1 give (2 + 3 + 1) % 3 = 0.
    m_index = (m_index + m_pages.size() + direction) % m_pages.size();
    m_pager->setIndex(static_cast<unsigned>(m_index), true);
}

void FriendRankingScene::switchBoards() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    m_isLong = !m_isLong;
    // The long board takes their place, with a button of its own where the footer's would be.
    setInformationVisible(!m_isLong);
    getCommonMenu()->getFooter().setVisible(!m_isLong);
    // All pages switch, not just the visible one, so turning the page keeps the same kind of
    // board.
    for (FriendRankingPage* page : m_pages) {
        page->showLongBoard(m_isLong);
    }
}

void FriendRankingScene::showHelp() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        showHelpPictures(*this,
                         {"ranking_help_description_001.png", "ranking_help_description_002.png"});
    }
}

void FriendRankingScene::goToQuest(int questId) {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    const auto quest = findRows<MstQuestModel>(MstQuestModel::QuestId == questId).first();
    // A quest that isn't in the master data is treated like one that is still locked: both end in
    // the popup below.
    if (quest && QuestDataManager::canMoveQuest(static_cast<int>(quest->areaId), questId)) {
        MapGoal goal = MapGoal::toQuest(quest->areaId, questId);
        goal.type = MapGoal::TRANSITION_GUIDE;
        goal.isQuestFolderOpen = true;
        replaceScene(ScreenEntries::areaMap.create(goal));
        // The scene is being replaced, so the popup for locked quests must not follow.
        return;
    }
    popups().show(
        {.rows = {text::NOT_YET_UNLOCK_TARGET_QUEST_5, 8,
                  PopupRow::red(text::NOT_YET_UNLOCK_TARGET_QUEST_4), 8,
                  text::NOT_YET_UNLOCK_TARGET_QUEST_3, 8, text::NOT_YET_UNLOCK_TARGET_QUEST_2, 8,
                  text::NOT_YET_UNLOCK_TARGET_QUEST_1},
         .buttons = {Popup::ok()}});
}

void FriendRankingScene::backButtonPressed() {
    // On the long board, back means the short board. switchBoards plays the tap sound itself,
    // hence the return before the one below.
    if (m_isLong) {
        switchBoards();
        return;
    }
    SoundManager::playTapSE();
    goHome();
}

// ---- what is new --------------------------------------------------------------------------------

void FriendRankingOpeningScene::initAppearance() {
    SoundManager::fadeOutAndPlayBGM("bgm_worldmap_001.ogg");
    m_news = MstFellowRankModel::getNewRankings(Clock::wallSeconds());
    startFade();
    if (m_news.empty()) {
        // Leaves a moment later rather than replacing the scene from within its own
        // initAppearance.
        after(this, 0.1f, [this] { leave(); });
        return;
    }
    getBaseLayer()->addChild(UtilityForLayout::createCCMenuFromRZLayout(
                                 rzlayout::friend_ranking::SKIP_BUTTON, [this] { leave(); }, -1,
                                 TouchPriority::POPUP - 2),  // whoever speaks takes all other taps
                             2);
    static constexpr engine::Point kMiddle = UtilityForKorvel::getGameWindowCenter();
    // Run by the talk rather than called here, so the board and the first notice come after it.
    // kMiddle is static and constexpr, so the lambdas can use it without capturing it.
    const auto showBoard = [this] {
        const auto add = [this](const char* file, int depth) {
            RZSSPlayer* const board = UtilityForLayout::safeCreateForSSPlayer(file);
            board->setPosition(kMiddle);
            getBaseLayer()->addChild(board, depth);
            return board;
        };
        // Depths from back to front: this board at 0, the challenge animation at 1, the skip
        // button at 2.
        add("mirelle_notice_board_anim.ssd", 0)->pause();
        add("mirelle_notice_board_challenge_anim.ssd", 1);  // over the notices
        showNext();
    };
    getBaseLayer()->addChild(
        TapTalk::create("mirelle_talk_scene_anim.ssd", showBoard, {.place = kMiddle}));
}

// Shows one notice per call and is called again once that has slid out. With two rankings it runs
// three times: the third call finds m_shown equal to the size and leaves.
void FriendRankingOpeningScene::showNext() {
    if (m_shown == m_news.size()) {
        leave();
        return;
    }
    // A reference into m_news, which the callback below uses later; the vector must not change
    // while a notice is up.
    const MstFellowRankModel& ranking = m_news[m_shown++];
    engine::Node* notice = engine::Node::create();
    RZSSPlayer* window = RZSSPlayer::create("mirelle_notice_window_anim.ssd", 1);
    if (window) {
        window->setPosition(UtilityForKorvel::getGameWindowCenter());
        notice->addChild(window);
    }
    getBaseLayer()->addChild(notice);
    // Title, text and tap area are added in the callback, not along with the window, so a tap
    // can't dismiss the notice before they are there.
    playToEnd(window, whileAlive(notice, [this, notice, &ranking](auto*) {
                  RZLabelTTF* title =
                      RZLabelTTF::createNormalFont(ranking.title, FontCodes::FONT_PATTERN_16);
                  title->setPosition({160, 183});
                  notice->addChild(title);
                  RZTextArea* words = RZTextArea::createTextAreaAutoResizeHeight(
                      ranking.description, 240, {.pattern = FontCodes::FONT_PATTERN_12});
                  // Anchored at the top left, so a longer text grows downwards from the same
                  // place.
                  words->setAnchorPoint({0, 1});
                  words->setPosition(rzlayout::friend_ranking::RANKING_OPENING_TEXT.getPoint());
                  notice->addChild(words);
                  // Shared, so that all copies of the tap callback see the same flag.
                  // std::exchange returns the old value: the first tap gets false and starts the
                  // slide, later ones get true and do nothing. Otherwise a second tap during the
                  // slide would call showNext twice and pass over a notice.
                  const auto isLeaving = std::make_shared<bool>(false);
                  RZTouchLayer* taps = RZTouchLayer::create([this, notice, isLeaving] {
                      if (!std::exchange(*isLeaving, true)) {
                          UIAnimation::slidOut(notice, UIAnimation::kLocationLeft,
                                               engine::Call::create([this, notice] {
                                                   notice->removeFromParent();
                                                   showNext();
                                               }));
                      }
                  });
                  taps->setTouchRect({{}, UtilityForKorvel::getWinSize()});
                  notice->addChild(taps);
              }));
}

// Reached from the skip button, after the last notice, or at once when there is no news.
void FriendRankingOpeningScene::leave() {
    replaceScene(new FriendRankingScene);
}
