/*
 * Shows the list of opponents for one fight type and leads on to the fight. Control runs from
 * ask() to loadPictures() to show(), each starting the next when the server or the download is
 * done; showAll() then fills the screen. A search for others ends in ask() again, so the same path
 * also rebuilds a list that is already there. What is shown hangs under m_content and is thrown
 * away as a whole, with m_choices as its source. Differences between the kinds mostly come from
 * OpponentList, through kind().
 */
#include "scenes/arena/OpponentsScene.h"

#include <algorithm>

#include "data/arena/ArenaLessons.h"
#include "data/arena/ArenaSeason.h"
#include "data/character/CharacterDataDetail.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "scenes/arena/CardList.h"
#include "scenes/arena/MatchKind.h"
#include "scenes/arena/OpponentCrewIcons.h"
#include "scenes/arena/PartyCards.h"
#include "scenes/arena/UnlockedOpponentLayer.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_rival_select.h"
#include "text/zurovez_eraro_tutorial_1.h"
#include "text/zurovez_eraro_tutorial_6.h"
#include "ui/arena/ArenaPeriod.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/NewsFirst.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::zurovez_eraro_rival_select_scene;
using engine::Node;
using engine::Sprite;

namespace text = rzresource::zurovez_eraro_rival_select;

namespace {

// Reaches from 62 to 394 in height; addLists() takes the tabs' height off the top.
const engine::Rect kList{0, 62, 320, 332};
constexpr float kTabHeight = 36;

// The shown one can't be pressed.
RZMenuItemSprite* createTab(const std::string& name, const TapAction& tap) {
    const std::string file = "ZurovezEraro_OpponentConfirm_tab_btn_" + name;
    RZMenuItemSprite* const tab = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite(file + "_off.png"), nullptr,
        UtilityForLayout::safeCreateForCCSprite(file + "_on.png"));
    // The "_on" picture belongs to the disabled state, into which turnTo() puts the tab that is
    // shown.
    tab->setEndTapTarget(tap);
    return tab;
}

}  // namespace

void OpponentsScene::initAppearance() {
    startFade();
    setDimBackground();
    getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(P_LIST_BG));
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setVisible(false);
    setSceneTitleWithBackButton(text::SCENE_TITLE_SELECT);
    // Only the frame of the screen is there so far; the opponents follow when the server has
    // answered.
    ask();
}

// Runs at the start and again after each search. The old choices are replaced only on success;
// after a failure a notice leads back.
void OpponentsScene::ask() {
    askServer(
        this,
        [this](RZHttpAgent& agent, OpponentList::Done done) {
            kind().fetch(agent, std::move(done));
        },
        [this](ASYNC_RESULT result, OpponentChoices choices) {
            // Stands before the look at the result, so the back key works after a failure too.
            m_isBackKeyEnabled = true;
            if (result == ASYNC_RESULT_SUCCESS) {
                m_choices = std::move(choices);
                loadPictures();
            } else {
                popups().showNotice(text::POPUP_LOAD_DATA_ERROR, [this] { backButtonPressed(); });
            }
        });
}

void OpponentsScene::loadPictures() {
    std::vector<int64_t> ids;
    // The footer of a grand party shows the player's own crews, whose pictures aren't among those
    // of the choices.
    if (m_type == FightType::GrandParty) {
        ids = PartyCards::getOwnFirsts();
    }
    for (const OpponentChoices::Choice& choice : m_choices.all) {
        ids.insert(ids.end(), choice.characterIds.begin(), choice.characterIds.end());
    }
    // unique() drops only equal neighbours, so the ids have to be sorted first: 7, 3, 7 becomes 3,
    // 7, 7 and then 3, 7.
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, ids, {this, &OpponentsScene::show});
}

// Starts with a new, empty m_content. On a second run the old one goes first, together with its
// lists, tabs and footer.
void OpponentsScene::show() {
    if (m_content) {
        m_content->removeFromParent();
        // Without this addOwnCrews() would call a node that went with the old content.
        m_ownCrews = nullptr;  // a part of it
    }
    // After a fight the result's music still plays.
    const auto stage = ArenaSeason::getInstance().getStage();
    if (m_type == FightType::Computer && stage) {
        SoundManager::fadeOutAndPlayBGM(stage->bgmFileName);
    }
    m_content = engine::make<Node>();
    getBaseLayer()->addChild(m_content);
    // Somebody newly unlocked is presented first, and the list is built only when that layer has
    // finished. Until then m_ownCrews is null, which callbackFromPopScene() relies on.
    if (m_choices.createUnlocked) {
        popups().add(UnlockedOpponentLayer::create(m_choices.createUnlocked(*this),
                                                   m_choices.unlockedWords, [this] { showAll(); }));
    } else {
        showAll();
    }
}

// Over the list.
void OpponentsScene::tellNews(size_t index) {
    if (index < m_choices.news.size()) {
        // Closing one notice opens the next, so they come one at a time and in order. With two
        // pieces of news the call for index 2 finds nothing and ends the chain.
        popups().showNotice(m_choices.news[index], [this, index] { tellNews(index + 1); });
    }
}

// The lists must come first, as the lesson looks for its card in them.
void OpponentsScene::showAll() {
    addLists();
    addOwnCrews();
    if (kind().search) {
        addSearchButton();
    }
    teach();
    tellNews(0);
}

// Who has come by a lesson fights the first one there.
void OpponentsScene::teach() {
    using namespace rzresource::zurovez_eraro_tutorial_1;
    using namespace rzresource::zurovez_eraro_tutorial_6;
    const auto step = ArenaLessons::getInstance().get(ArenaLessons::Course::Arena);
    // Two steps of the course are taught here: the first fight in the list of computers and the
    // rival fight in the list of rivals. With any other pair of step and type there is no lesson.
    const bool isFirstFight =
        m_type == FightType::Computer && step == ArenaLessons::Step::FirstFight;
    if (!isFirstFight && (m_type != FightType::Rival || step != ArenaLessons::Step::RivalFight)) {
        return;
    }
    // Emptiness is tested first, since front() needs an element. The function for the lesson may
    // be empty as well.
    if (m_choices.all.empty() || !m_choices.all.front().fightInLesson) {
        // The arena would only lead here again.
        popups().showNotice(text::POPUP_LOAD_DATA_ERROR, [this] { goHome(); });
        return;
    }
    std::vector<LessonStep> steps =
        isFirstFight
            ? std::vector<LessonStep>{{.words = {CPU_SELECT_2}},
                                      {.words = {CPU_SELECT_3}, .arrow = CPU_SELECT_3_ARROW}}
            : std::vector<LessonStep>{{.words = {RIVAL_SELECT_1}},
                                      {.words = {RIVAL_SELECT_2}},
                                      {.words = {RIVAL_SELECT_3}, .arrow = RIVAL_SELECT_3_ARROW}};
    // Looks the card up when it is called, not when the steps are put together.
    const auto card = [this] { return m_lists[0]->findCard(0); };
    if (isFirstFight) {
        steps.front().lifted = {card};
    }
    // The last step makes the card itself the button. When the lesson is over, the first
    // opponent's own function opens the fight.
    steps.back().button = card;
    steps.back().act = LessonStep::goOn;
    Lesson::show(*this, std::move(steps), [this] { m_choices.all.front().fightInLesson(*this); });
}

void OpponentsScene::addLists() {
    std::vector<CrewPage*> cards[2];
    for (const OpponentChoices::Choice& choice : m_choices.all) {
        // The flag serves as an index: 0 for the normal list, 1 for the event. Within each list
        // the order of the choices is kept.
        cards[choice.isOfEvent].push_back(choice.createCard(*this));
    }
    engine::Rect frame = kList;
    // With tabs the height is 332 - 36 = 296, and the lower edge stays at 62.
    frame.height -= kind().hasTabs ? kTabHeight : 0;
    if (m_type == FightType::Rival) {
        // All three rivals have room, so that the list stands still.
        constexpr float kMissing = 4;
        // The lower edge goes down by as much as the height grows, so the upper edge stays: 62 +
        // 332 and 58 + 336 are both 394.
        frame.y -= kMissing;
        frame.height += kMissing;
    }
    for (const bool isEvent : {false, true}) {
        // Without tabs only the first list exists, and m_lists[1] must not be used. Rivals and
        // parties set isOfEvent to false, so no card is made for a list that isn't there.
        if (!isEvent || kind().hasTabs) {
            m_lists[isEvent] = CardList::create(frame, cards[isEvent]);
            m_content->addChild(m_lists[isEvent]);
        }
    }
    if (kind().hasTabs) {
        addTabs();
    }
}

// Needs both lists, because their being empty decides how the tabs look and whether they react.
// The cursor must be there before turnTo() moves it.
void OpponentsScene::addTabs() {
    constexpr engine::Point kHeader{160, 390};
    // From the middle outwards.
    constexpr engine::Point kPlaces[]{{155, 379}, {163, 379}};
    // The normal tab is held by its upper right corner and the event's by its upper left, so they
    // meet in the middle with a gap of 163 - 155 = 8.
    constexpr engine::Point kAnchors[]{{1, 1}, {0, 1}};
    constexpr engine::Point kRibbon{174, 362};
    constexpr float kLeft = 5.5f;
    constexpr engine::Color3 kGrey{166, 166, 166};
    Sprite* const header =
        UtilityForLayout::safeCreateForCCSprite("ZurovezEraro_OpponentConfirm_tab_header.png");
    header->setAnchorPoint({0.5f, 1});
    header->setPosition(kHeader);
    m_content->addChild(header);
    m_cursor =
        UtilityForLayout::safeCreateForCCSprite("ZurovezEraro_OpponentConfirm_tab_cursor.png");
    m_cursor->setAnchorPoint({0, 1});
    m_cursor->setPosition({kLeft, kHeader.y - 3});
    m_content->addChild(m_cursor);
    for (const bool isEvent : {false, true}) {
        m_tabs[isEvent] = createTab(isEvent ? "event" : "normal", [this, isEvent] {
            // A tab with an empty list doesn't react and is grey, but it isn't disabled; that
            // state means the shown one.
            if (!m_lists[isEvent]->isEmpty()) {
                SoundManager::playTapSE();
                turnTo(isEvent);
            }
        });
        m_tabs[isEvent]->setAnchorPoint(kAnchors[isEvent]);
        m_tabs[isEvent]->setPosition(kPlaces[isEvent]);
        if (m_lists[isEvent]->isEmpty()) {
            UtilityForKorvel::setColorRecursive(m_tabs[isEvent], kGrey);
        }
        RZMenu* const menu = RZMenu::createWithItem(m_tabs[isEvent]);
        menu->setPosition({0, 0});
        m_content->addChild(menu);
    }
    if (m_choices.hasLimitedBoss) {
        Sprite* const ribbon = UtilityForLayout::safeCreateForCCSprite(
            "ZurovezEraro_OpponentSelect_npc_ribbon_special_nolimit.png");
        ribbon->setAnchorPoint({0, 1});
        ribbon->setPosition(kRibbon);
        constexpr float kUp = 0.5f;
        constexpr float kDown = 0.3f;
        constexpr engine::Point kBob{0, 3};
        // Up by 3 in half a second and down by the same in 0.3, so the ribbon ends each round
        // where it began and doesn't drift.
        ribbon->runAction(engine::RepeatForever::create(engine::Sequence::create(
            {engine::MoveBy::create(kUp, kBob), engine::MoveBy::create(kDown, -kBob)})));
        m_content->addChild(ribbon);
    }
    // The list starts with the normal tab, even if that one is empty.
    turnTo(false);
}

void OpponentsScene::turnTo(bool isEvent) {
    constexpr float kCursors[]{5.5f, 154.8f};
    m_cursor->setPosition({kCursors[isEvent], m_cursor->getPosition().y});
    for (const bool each : {false, true}) {
        m_tabs[each]->setEnabled(each != isEvent);
        // The other list is hidden and also moved aside by the list's width of 320, so the two
        // don't lie over each other. Both lists have to exist.
        m_lists[each]->setPosition({each == isEvent ? 0.0f : kList.width, 0});
        m_lists[each]->setVisible(each == isEvent);
    }
}

void OpponentsScene::addOwnCrews() {
    // Removes the strip of an earlier call, so this can be repeated whenever the crews may have
    // changed.
    if (m_ownCrews) {
        m_ownCrews->removeFromParent();
    }
    // A kind without a function of its own must have a caption, as it is dereferenced here;
    // computers and rivals both do.
    m_ownCrews = kind().createOwnCrews ? kind().createOwnCrews(m_choices)
                                       : createOwnCrewIcons(*kind().caption, m_choices.standing,
                                                            m_choices.standingPattern);
    m_content->addChild(m_ownCrews);
}

// Takes over the new scene. Callers create it before they know whether the screen is busy, so it
// is deleted here if it can't be shown.
void OpponentsScene::open(RZSceneBase* next) {
    if (isBusy()) {
        delete next;
        return;
    }
    SoundManager::playTapSE();
    pushScene(next);
}

void OpponentsScene::callbackFromPopScene() {
    // The footer isn't built yet, and showAll() will make it from the current crews.
    if (!m_ownCrews) {
        return;
    }
    // For a party the pictures of the new leaders have to be loaded before the footer is built.
    // The other kinds rebuild it at once from the active deck.
    if (m_type == FightType::GrandParty) {
        // Others may lead the crews now.
        loadResources(this, m_pictures, RESOURCE_CHARACTERS, PartyCards::getOwnFirsts(),
                      {this, &OpponentsScene::addOwnCrews});
    } else {
        addOwnCrews();
    }
}

void OpponentsScene::backButtonPressed() {
    // The period is dereferenced, so m_type must be a kind that has one; a trail doesn't. If the
    // check fails, the screen does nothing more here.
    if (isBusy() || !checkArenaPeriod(*this, *MatchKind::of(m_type).period)) {
        return;
    }
    SoundManager::playTapSE();
    // Alone, the screen has none below to return to, so its home is created anew. The cast gives
    // both branches the type void, which the conditional operator needs here.
    m_isAlone ? static_cast<void>(topScene(MatchKind::of(m_type).createHome())) : popScene();
}

// ---- others ----

void OpponentsScene::addSearchButton() {
    // Below 0 there is no limit, and no count is written on the button. With a limit the picture
    // tells whether searches are left.
    const bool isLimited = m_choices.searchesLeft >= 0;
    const rzlayout::Layout& picture = !isLimited ? P_GRATIS_RIVAL_UPDATE_BUTTON
                                      : m_choices.searchesLeft > 0
                                          ? P_LIMITED_RIVAL_UPDATE_BUTTON
                                          : P_LIMITED_RIVAL_UPDATE_BUTTON_DEACTIVE;
    RZMenuItemSprite* const button = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(picture);
    // The button works at 0 too, and askForOthers() then explains why nothing is searched.
    button->setCallback([this] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            askForOthers();
        }
    });
    if (isLimited) {
        constexpr float kCount = 35;
        RZLabelTTF* const count = RZLabelTTF::createNormalFont(
            UtilityForKorvel::integerToZenkakuString(m_choices.searchesLeft),
            FontCodes::FONT_PATTERN_10);
        count->setPosition({kCount, button->getContentSize().height / 2});
        button->addChild(count);
    }
    m_content->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
}

// Asks for consent only when a search uses up one of a limited number. Without a limit it searches
// at once.
void OpponentsScene::askForOthers() {
    if (m_choices.searchesLeft < 0) {
        search();
    } else if (m_choices.searchesLeft == 0) {
        popups().showNotice(text::REMATCHING_LIMITED);
    } else {
        popups().show({.title = text::REMATCHING_TITLE,
                       .rows = {16, lines({formatText(text::REMAIN_MATCHING_COUNT.get(),
                                                      m_choices.searchesLeft),
                                           text::UPDATE_REMAIN_MATCHING_COUNT})},
                       .buttons = {Popup::yes([this] { search(); }), Popup::no()}});
    }
}

// Sends the count from the last fetch and throws no choices away itself. The old list stays until
// ask() has brought a new one and its pictures are loaded.
void OpponentsScene::search() {
    askServer(
        this,
        [this](RZHttpAgent& agent, AsyncCallback done) {
            kind().search(m_choices.searchesLeft, agent, std::move(done));
        },
        [this](ASYNC_RESULT result) {
            // If there is news to read first, the list isn't fetched here.
            if (!readNewsFirst(*this, result)) {
                // Also after a lost reply, as they may be others by now.
                ask();
            }
        });
}
