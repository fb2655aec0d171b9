/*
 * Fetches the event's state, loads the pictures of one character and only then builds the entrance
 * with its buttons. Each button drops taps while the screen is busy, and the ways to a quest or to
 * the rooms also pass mayDepart. What is shown follows the event: once it is over, the ship is
 * closed and some buttons are disabled. A sign for the gacha festival stands beside them and is
 * looked up again when it is tapped.
 */
#include "scenes/coop/CoopTopScene.h"

#include <algorithm>
#include <iterator>

#include "data/character/CharacterDataDetail.h"
#include "data/character/VersusForms.h"
#include "data/coop/CoopEvent.h"
#include "data/deck/DeckManager.h"
#include "data/user/Login.h"
#include "db/models/master/event/MstGreatFeastModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "scenes/coop/CoopGuide.h"
#include "scenes/coop/CoopHeader.h"
#include "scenes/coop/CoopQuestScene.h"
#include "scenes/coop/CoopRoomsScene.h"
#include "scenes/coop/CoopRules.h"
#include "scenes/gacha/BarLook.h"
#include "scenes/ranking/RewardPages.h"
#include "sound/SoundManager.h"
#include "text/great_feast_stocklist.h"
#include "text/multi_quest_event_help_popup.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/coop/CoopParts.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/multi_quest_event_help_popup.h"
#include "ui/popup/HelpTopics.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/FullBox.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItem.h"
#include "ui/widgets/RZTouchStopLayer.h"

using engine::Point;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr engine::Size kWindow = UtilityForKorvel::getWinSize();
constexpr Point kMiddle{0.5f, 0.5f};
// Shared by the ship, its push animation and the area that takes the tap, so that the three stay
// on top of each other.
constexpr Point kDeparture{160, 148};

// Whoever leads both players speaks for the event; without one the usual captain does.
int findFeatured() {
    // The event's own crews are asked first, then the captain of the active usual crew. With
    // neither the result is 0, for which show() draws nobody.
    const auto leader = DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT)
                            .getActiveDeck()
                            .getMultiBattleLeaderCharacterData();
    const auto featured =
        leader ? leader
               : DeckManager::getInstance().getActiveDeck().getCharacterData(Deck::CAPTAIN);
    if (!featured) {
        return 0;
    }
    // A versus form is shown as the whole character made from it. Where none can be made, the
    // form's own id serves.
    const auto whole = featured->isVersusForm() ? VersusForms::createWhole(*featured) : nullptr;
    return whole ? whole->characterId : featured->characterId;
}

// An area without a picture that takes taps over something drawn separately. The menu lies at the
// origin, so the centre is given in the coordinates of the node to which the menu is added.
RZMenu* createArea(const Point& center, const engine::Size& size, const TapAction& action) {
    RZMenuItem* area = RZMenuItem::create(action);
    area->setContentSize(size);
    area->setPosition(center);
    RZMenu* menu = RZMenu::createWithItem(area);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    return menu;
}

}  // namespace

// Only the frame stands at first. Stones, badge and lesson are read from CoopEvent in show(), so
// everything else waits for the fetch.
void CoopTopScene::initAppearance() {
    addFrame();
    const auto request = [](RZHttpAgent& agent, AsyncCallback done) {
        CoopEvent::getInstance().fetch(agent, std::move(done));
    };
    askServer(this, request, [this](ASYNC_RESULT result) { load(result); });
}

// The top has no other event screen to fall back on, so a failure leads home instead of through
// hasLeftAfter.
void CoopTopScene::load(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_SUCCESS) {
        loadCaptain();
    } else {
        goHomeAfter(*this, result);
    }
}

// The id is set before loading because it names the resources, and show() draws the same id later.
// Choosing again there could ask for a picture that was not loaded.
void CoopTopScene::loadCaptain() {
    m_captainId = findFeatured();
    loadResources(this, m_resources, RESOURCE_CHARACTERS, {m_captainId},
                  {this, &CoopTopScene::show});
}

// Runs once the resources are loaded. The buttons are made before the guide begins, since it is
// handed some of them.
void CoopTopScene::show() {
    getCommonMenu()->setDayChangeChecked(true);
    SoundManager::fadeOutAndPlayBGM("coop_adventures_top.awb");
    const CoopEvent& event = CoopEvent::getInstance();
    engine::Node* base = getBaseLayer();
    // The check for a busy screen is made at the tap, not when the button is built, so a second
    // tap during a change of screen neither sounds nor acts.
    const auto add = [this, base](const char* picture, const Point& place, const Point& anchor,
                                  std::function<void()> action) {
        return CoopParts::addButton(base, picture, place, anchor,
                                    [this, action = std::move(action)] {
                                        if (!isBusy()) {
                                            SoundManager::playTapSE();
                                            action();
                                        }
                                    });
    };
    // 0 means that no captain was found; the screen then goes without a portrait.
    if (m_captainId > 0) {
        constexpr float kScale = 0.95f;
        engine::Node* captain = UtilityForCharacter::createCharacterEntireSprite(m_captainId);
        captain->setScale(kScale);
        addChildAt(base, captain, {kWindow.width / 2, kWindow.height * 0.6f});
    }
    base->addChild(CoopHeader::createForTop(*this), 2);
    addChildAt(base, safeCreateForCCSprite("fight_together_footer.png"), {0, 0}, {0, 0});
    add("fight_together_btn_friend.png", {2, 60}, {0, 0}, [this] { showFriends(); });
    RZCommonButton* errands = add("fight_together_btn_mission.png", {kWindow.width - 2, 60}, {1, 0},
                                  [this] { openErrands(); });
    addChildAt(base, safeCreateForCCSprite(event.stoneIcon()), {108, 70});
    CoopParts::addNumber(base, std::to_string(event.stones()), RZLabelAtlas::FONT_TYPE_NUMBER_14_3,
                         120, 222, 70);
    add("fight_together_btn_rule.png", {4, 116}, {0, 0}, [this] { CoopRules::show(*this); });
    // Collects what the guide is given: crews, captains and the ship. The departure stays null
    // while the event is closed.
    CoopGuide::Buttons guided;
    RZCommonButton* crews =
        add("fight_together_btn_deck_edit.png", {224, 118}, {0, 0}, [this] { editCrews(); });
    guided.crews = crews;
    // Rooms need the same checks as a quest of one's own, so this goes through mayDepart too.
    RZCommonButton* rescue = add("fight_together_btn_rescue.png", {2, 170}, {0, 0}, [this] {
        if (mayDepart()) {
            topScene(new CoopRoomsScene());
        }
    });
    guided.captains = add("fight_together_btn_captain.png", {318, 180}, {1, 0},
                          [this] { topScene(ScreenEntries::coopCaptains.create()); });
    add("common_btn_help_small.png", {302, 395}, kMiddle, [this] { showHelp(); });
    // After the event's end errands and rescue are disabled. The crews stay open to a player who
    // has finished the lesson and are closed to one who has not. The badge can appear only while
    // the event runs.
    if (!event.isRunning()) {
        CoopParts::setUsable(errands, false);
        CoopParts::setUsable(rescue, false);
        if (!event.hasFinishedLesson()) {
            CoopParts::setUsable(crews, false);
        }
    } else if (event.hasBadge()) {
        addChildAt(rescue, safeCreateForCCSprite("common_attention_exclamation.png"), {74, 44});
    }
    guided.departure = addDeparture();
    addFestival();
    m_isBackKeyEnabled = true;
    // Comes last, when all the buttons in guided have been set.
    CoopGuide::begin(*this, guided);
}

// Returns the ship for the guide, or null when the event is over. In that case only a closed sign
// is drawn and no area for taps is laid over it.
engine::Node* CoopTopScene::addDeparture() {
    constexpr Point kSign{160, 204};
    const CoopEvent& event = CoopEvent::getInstance();
    if (!event.isRunning()) {
        addChildAt(
            getBaseLayer(),
            UtilityForLayout::safeCreateForSSPlayer("fight_together_btn_departure_closed.ssd"),
            kDeparture);
        return nullptr;
    }
    engine::Node* ship =
        UtilityForLayout::safeCreateForSSPlayer("fight_together_btn_departure.ssd");
    addChildAt(getBaseLayer(), ship, kDeparture);
    // The gift for a first clear goes before the campaign: a player without a clear sees the book
    // even during a campaign. After a clear the stones are shown while a campaign lasts, and
    // otherwise nothing.
    if (const char* const gift = !event.hasClearedOnce() ? "fight_together_campaign_book.png"
                                 : event.hasCampaign()   ? "fight_together_campaign_stone_10.png"
                                                         : nullptr) {
        addChildAt(getBaseLayer(), safeCreateForCCSprite(gift), kSign);
    }
    // The ship is an animation and no button, so this area takes its taps and repeats the check
    // for a busy screen that add() makes for the others.
    getBaseLayer()->addChild(createArea(kDeparture, {100, 100}, [this, ship] {
        if (isBusy()) {
            return;
        }
        SoundManager::playTapSE();
        // Holds back further taps while the push animation plays; without it a second tap could
        // start the departure twice.
        auto* const blocker = RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP);
        popups().add(blocker);
        UIAnimation::buttonPushAction(ship);
        RZSSPlayer* push = RZSSPlayer::create("fight_together_btn_departure_push.ssd", 1);
        if (push) {
            addChildAt(getBaseLayer(), push, kDeparture);
        }
        // The blocker goes first, because mayDepart may open a popup that the player has to
        // answer. The checks wait for the end of the animation, so an event that ends meanwhile is
        // still noticed.
        playToEnd(push, [this, blocker](Node*) {
            blocker->removeFromParent();
            if (mayDepart()) {
                topScene(new CoopQuestScene());
            }
        });
    }));
    return ship;
}

// The order matters, as each check may show a popup or leave the screen. The first that objects
// ends the chain, so a player who is led to a room isn't also asked about his crews. Crews come
// last: they don't matter if the event is over.
bool CoopTopScene::mayDepart() {
    return isEventRunning() && !leaveForRoom(*this, {BoxRules::quest, getWayBack()}) &&
           areCrewsReady();
}

// ---- the gacha festival of the season ----

namespace {

// Without the ranking: while the points are tallied nobody has a place in it.
RZSceneBase* createFestivalRewards() {
    // The page is made for the festival that is shown at the server's time, then altered for this
    // entrance: other music, no ranking, and a way back to the event's top.
    RewardsPage page =
        RewardPages::festival(MstGreatFeastModel::findShownId(Login::getServerTime()));
    page.music = "coop_adventures_zandor.awb";
    page.createRanking = {};
    page.createBack = [] { return new CoopTopScene; };
    return new RewardsScene(std::move(page));
}

// Ties a phase of the festival to its animation and to the screen behind it. The lambdas in the
// table capture nothing, which is what lets them be plain function pointers.
struct FestivalSign {
    MstGreatFeastModel::Phase phase;
    const char* animation;
    RZSceneBase* (*create)();
};

// Null while there is no festival.
const FestivalSign* findFestival() {
    using Feast = MstGreatFeastModel;
    // Static, because the function returns a pointer into the table that must outlive the call.
    static const FestivalSign signs[] = {
        {Feast::Phase::Open, "fight_together_btn_outage_fes_open.ssd",
         [] { return BarLook::festival().createBar(true); }},
        {Feast::Phase::Tallying, "fight_together_btn_outage_fes_result.ssd", createFestivalRewards},
        {Feast::Phase::Giving, "fight_together_btn_outage_fes_receive.ssd",
         [] { return ScreenEntries::festivalStocks.create(StockUse::Receive); }},
    };
    // The phase is looked up by server time at each call, so two calls may differ. Should several
    // phases match, the first in the table wins: Open, then Tallying, then Giving.
    const auto* const sign = std::ranges::find_if(signs, [](const FestivalSign& each) {
        return Feast::findIn(each.phase, Login::getServerTime()).has_value();
    });
    return sign == std::end(signs) ? nullptr : sign;
}

}  // namespace

// Without a festival neither sign nor area is added. One that begins while this screen is open
// appears only when the screen is built anew.
void CoopTopScene::addFestival() {
    constexpr Point kPlace{46, 395};
    const FestivalSign* const shown = findFestival();
    if (!shown) {
        return;
    }
    addChildAt(getBaseLayer(), UtilityForLayout::safeCreateForSSPlayer(shown->animation), kPlace);
    // The tap opens what belongs to the phase of that moment, not to the sign drawn. If the sign
    // was drawn while the festival was open and the tallying has begun since, the rewards open
    // instead of the gacha.
    getBaseLayer()->addChild(createArea(kPlace, {90, 70}, [this] {
        if (isBusy()) {
            return;
        }
        SoundManager::playTapSE();
        // Something else may have begun since.
        const FestivalSign* const now = findFestival();
        if (!now) {
            // The sign is out of date, so the top is built again after the notice, this time
            // without it.
            popups().showNotice(rzresource::great_feast_stocklist::MESSAGE_POPUP_CLOSE_GREAT_FES,
                                [this] { replaceScene(new CoopTopScene()); });
        } else if (RZSceneBase* const festival = now->create()) {
            // The screen is changed only if one was created; with null the player stays here.
            replaceScene(festival);
        }
    }));
}

// The screen of friends gets the function that makes this top anew, since replaceScene doesn't
// keep the present one to return to.
void CoopTopScene::showFriends() {
    if (RZSceneBase* friends = ScreenEntries::friendsOfEvent.create(getWayBack())) {
        replaceScene(friends);
    }
}

void CoopTopScene::showHelp() {
    using namespace rzlayout::multi_quest_event_help_popup;
    using namespace rzresource::multi_quest_event_help_popup;
    const auto file = [](const rzlayout::Layout& page) { return page.getFilename(); };
    // Each topic pairs a title with the layout files of its pages, shown in the order given here.
    // The numbers of the files don't follow those of the topics, and POPUP_HELP_2 serves both the
    // first and the third.
    showHelpTopics(*this, EVENT_HELP_TITLE,
                   {{EVENT_HELP_MESSAGE_1, {file(POPUP_HELP_1), file(POPUP_HELP_2)}},
                    {EVENT_HELP_MESSAGE_2, {file(POPUP_HELP_3)}},
                    {EVENT_HELP_MESSAGE_3, {file(POPUP_HELP_4), file(POPUP_HELP_2)}},
                    {EVENT_HELP_MESSAGE_4, {file(POPUP_HELP_5)}},
                    {EVENT_HELP_MESSAGE_5, {file(POPUP_HELP_9)}},
                    {EVENT_HELP_MESSAGE_6, {file(POPUP_HELP_6)}},
                    {EVENT_HELP_MESSAGE_7, {file(POPUP_HELP_7)}},
                    {EVENT_HELP_MESSAGE_8, {file(POPUP_HELP_8)}}});
}

// Leads home rather than popping a scene: other screens reach this one through topScene or
// replaceScene, so no particular screen need lie beneath it.
void CoopTopScene::backButtonPressed() {
    SoundManager::playTapSE();
    goHome();
}
