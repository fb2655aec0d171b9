/*
 * Runs an area's map from arrival to departure. Arriving is a chain in which each step starts the
 * next: resources, ground, stories, an ambush, and at last arrive(), which builds the buttons and
 * the menu. From then on the menu's callbacks drive the scene, and showMenu() redraws title, hint
 * and entries after a change of what is listed. A choice sets m_isStarting until goOnChoosing()
 * clears it, while m_isLeaving marks that the scene is being replaced; isBusy() reads both, and
 * the handlers of taps ask it first.
 */
#include "scenes/map/AreaMapScene.h"

#include <algorithm>
#include <set>

#include "data/boardgame/BoardRecord.h"
#include "data/deck/DeckManager.h"
#include "data/quest/QuestDataManager.h"
#include "data/trail/TrailRun.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/world/CampaignCatch.h"
#include "data/world/WorldMapCondition.h"
#include "db/models/user/AreaMapConditionModel.h"
#include "db/models/user/UserScenarioModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/map/AreaMapGround.h"
#include "scenes/map/AreaMapTabs.h"
#include "scenes/map/EventOpenSelectScene.h"
#include "scenes/map/ExtraQuestScene.h"
#include "scenes/map/MapTransition.h"
#include "scenes/map/OfferButton.h"
#include "scenes/map/QuestInformationLayer.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/story/AdvLayer.h"
#include "sound/SoundFiles.h"
#include "sound/SoundManager.h"
#include "text/areamap.h"
#include "text/colosseum.h"
#include "text/tobble_errand.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/errand/ErrandMascot.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/area_map.h"
#include "ui/layout/colosseum.h"
#include "ui/layout/common.h"
#include "ui/news/NoticesLayer.h"
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/reward/NoticeCreature.h"
#include "ui/scene/LastPlace.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/StaminaOffer.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace text = rzresource::areamap;

namespace {

constexpr const char* kMusic = "bgm_03_fun.ogg";

enum Depth {
    DEPTH_GROUND = 0,
    DEPTH_HINT = 2,
    DEPTH_MENU = 3,
    DEPTH_MASCOT = 4,
    DEPTH_FADE = 100,
};

}  // namespace

AreaMapScene::AreaMapScene(MapGoal goal)
    : m_goal(std::move(goal)),
      m_menu({.moved = [this](const MapEntry& entry) { moved(entry); },
              .chosen = [this](const MapEntry& entry) { chosen(entry); },
              .emptied =
                  [this] {
                      // A player who is just being asked about a quest may still start it.
                      if (!isBusy()) {
                          showMenu();
                      }
                  },
              .back = [this] { backButtonPressed(); },
              .plates = {[this](const QuestInfo& quest) { showInformation(quest); },
                         [this](int id) { showNotice(id); }}}) {
    AreaMapMenu::arrive(m_goal);
}

// ---- arriving -----------------------------------------------------------------------------------

void AreaMapScene::initAppearance() {
    // The goal has already been handed to AreaMapMenu by the constructor, so isFolderOpen() below
    // is asked only after arrive() has run.
    BoardRecord::getInstance().leaveBoard();
    TrailRun::getInstance().forget();
    m_place = MapArrival(m_goal, AreaMapMenu::isFolderOpen());
    // The function is kept for later use and so captures plain values instead of the scene. The
    // last quest is taken over only if it was recorded for the area shown here; otherwise -1 is
    // passed as the quest.
    LastPlace::set([areaId = m_goal.areaId, shownAreaId = m_place.areaId,
                    isOpened = m_goal.isColosseumOpened] {
        // Where the player stood when he left.
        const auto last = AreaMapConditionModel::getCondition();
        return ScreenEntries::areaMap.create(
            {.type = MapGoal::TRANSITION_CANCELED,
             .areaId = areaId,
             .questId = last.areaId == shownAreaId ? last.questId : -1,
             .isColosseumOpened = isOpened});
    });
    DeckManager::getInstance().clearTrialDeck();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);
    // The footer stays untouchable through the whole arrival, until arrive() switches it on. A tap
    // on it would otherwise lead away in the middle of the loading or of a story.
    getCommonMenu()->getFooter().setTouchable(false);
    loadResources(this, m_resources, RESOURCE_AREA_MAP, {m_place.areaId},
                  {this, &AreaMapScene::loadChampions});
}

// Whoever stands in the hall, and whom the fights there are against; on the island, whose heads
// stand on the plates of the colosseums.
void AreaMapScene::loadChampions() {
    // The set keeps each character once, though the same one may be a champion and also the boss
    // of several quests.
    std::set<int64_t> ids;
    for (const MapEntry& champion : m_place.champions) {
        ids.insert(champion.characterId);
        for (const QuestInfo& quest : champion.quests) {
            ids.insert(quest.bossCharacterId);
        }
    }
    for (const MapEntry& colosseum : m_place.colosseums) {
        ids.insert(colosseum.championIds.begin(), colosseum.championIds.end());
    }
    loadResources(this, m_resources, RESOURCE_CHARACTERS, {ids.begin(), ids.end()},
                  {this, &AreaMapScene::showArea});
}

void AreaMapScene::showArea() {
    m_ground = AreaMapGround::create(m_place);
    getBaseLayer()->addChild(m_ground, DEPTH_GROUND);
    scheduleUpdate();
    // Here the animation itself leads on to the stories, so begin() must not be scheduled as well.
    // If play() returns false, the normal fade below takes its place and the arrival still goes
    // on.
    if (m_place.isVisit && isInHall() &&
        MapTransition::play(*this, MapTransition::HALL_OPENS, [this] { playStories(); })) {
        return;
    }
    const bool isIsland = m_place.isVisit && MstAreaModel::isSpecialArea(m_place.areaId);
    // The callback is empty because begin() is scheduled below whether the white animation plays
    // or the plain fade does.
    if (isIsland && MapTransition::play(*this, MapTransition::WHITE_IN, {})) {
        m_ground->zoomIn();
    } else {
        startFade(DEPTH_FADE);
    }
    // begin() may lead on to another screen, once this one is there.
    scheduleOnce(&AreaMapScene::begin, 0);
}

// The area's own track comes first, provided its file is there. Without one the usual map music
// plays, except in the tutorial, where no new music is started.
void AreaMapScene::playBgm() {
    if (!m_place.bgm.empty() && SoundFiles::exists(m_place.bgm)) {
        SoundManager::fadeOutAndPlayBGM(m_place.bgm);
    } else if (!TutorialProgress::isInTutorial()) {
        SoundManager::fadeOutAndPlayBGM(kMusic);
    }
}

// Plays the stories one after another by calling itself at the end of each. With two stories it
// runs three times: two calls play one each, and the third finds the list empty and goes on to
// meetEnemy().
void AreaMapScene::playStories() {
    if (m_place.stories.empty()) {
        meetEnemy();
        return;
    }
    // Taken as a copy, since the erase below destroys the element. Removing it before it plays
    // also keeps the next call from starting the same story again.
    const AreaMapScenarioData story = m_place.stories.front();
    m_place.stories.erase(m_place.stories.begin());
    getCommonMenu()->setVisible(false);
    // A visitor whose phone couldn't get the story would be led away each time.
    const auto leadsAway = [this, story] {
        return story.isReturnToWorldMap &&
               (!m_place.isVisit || UserScenarioModel::isReadScenario(story.scenarioId));
    };
    AdvLayer::playOver(*this, story.scenarioId, story.scenarioName, story.isTransparentBackground,
                       [this, leadsAway] {
                           // This is asked after the story has ended, so that the read mark is
                           // looked up as it is then. If the story leads away, the remaining ones
                           // are dropped, and the flag makes endArrival() leave instead of showing
                           // the menu.
                           if (leadsAway()) {
                               m_place.stories.clear();
                               m_place.goesOnToWorldMap = true;
                           }
                           playStories();
                       });
}

// Whoever lies in wait asks first.
void AreaMapScene::meetEnemy() {
    // The exchange sets the id to -1, so an ambush is offered once. If its scene was pushed, the
    // arrival pauses here and callbackFromPopScene() continues it; if there is none or the push
    // fails, it goes on at once.
    const int questId = std::exchange(m_place.extraQuestId, -1);
    ExtraQuestScene* ambush = questId > 0 ? ExtraQuestScene::create(questId) : nullptr;
    if (questId > 0 && !ambush) {
        QuestResultParameter::getInstance().passAmbush();
    }
    if (!ambush || !pushScene(ambush)) {
        endArrival();
    }
}

void AreaMapScene::endArrival() {
    if (m_place.goesOnToWorldMap) {
        leave();
        return;
    }
    playBgm();
    arrive();
}

void AreaMapScene::callbackFromPopScene() {
    // Without a menu the scene that was popped had interrupted the arrival, which must now be
    // finished. With a menu the arrival is over, and running it again would add the tabs and
    // buttons a second time.
    if (!getMenu()) {
        endArrival();
    }
}

void AreaMapScene::arrive() {
    using namespace rzlayout::common;
    getCommonMenu()->setVisible(true);
    getCommonMenu()->getFooter().setTouchable(true);
    getCommonMenu()->getHeader().setEnableStaminaHealButton(true);
    getCommonMenu()->getHeader().setStaminaHealTouchEnabled(true);
    m_isBackKeyEnabled = true;
    // A scene returned here takes the place of the map before any quest can be chosen, so nothing
    // of the menu is built.
    if (RZSceneBase* next = QuestDeparture::createFullBox(
            {.questId = m_place.questId,
             .areaId = m_place.areaId,
             .colosseumData = {.isEventOpenColosseum = m_goal.isColosseumOpened}})) {
        m_isLeaving = replaceScene(next);
        return;
    }
    if (MstAreaModel::isSpecialArea(m_place.areaId)) {
        addTabs();
        if (ErrandMascot* mascot = ErrandMascot::create(*this, ErrandMascot::Place::Island)) {
            getBaseLayer()->addChild(mascot, DEPTH_MASCOT);
        }
        // The pointer stays null if no button was created or the area isn't the island.
        // showOffers() and tabOpened() test it for that reason.
        if ((m_offerButton = OfferButton::create(listOffers(m_place.quests)))) {
            addTitleButton(m_offerButton, JEWEL_QUEST_SPRITE, &AreaMapScene::showOffers);
        }
    }
    if (m_tabs || isInHall()) {
        const char* picture = rzlayout::area_map::EVENT_HELP_BUTTON.getFilename();
        addTitleButton(RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(picture)),
                       HELP_BUTTON_SPRITE, &AreaMapScene::showHelp);
    }
    if (const auto place = CampaignCatch::findInArea(m_place.areaId, Clock::wallSeconds())) {
        getBaseLayer()->addChild(NoticeCreature::create(*this, *place), DEPTH_MASCOT);
    }
    // The menu must have its entries before goTo() can look for one among them, and addTabs() must
    // have set m_tab before, because the tab decides which entries are listed.
    listQuests();
    if (m_goal.type == MapGoal::TRANSITION_EVENT_OPENING) {
        m_menu.goTo(MapEntry::Kind::Library);
    }
    goTo(m_place.questId);
    if (!m_tabs) {
        return;
    }
    // On the first visit the tabs are explained; a new one opens afterwards.
    const auto openTabs = [this] { ContentOpeningLayer::show(this, m_tabs->getOpenings()); };
    if (!m_help.explainTabs(openTabs)) {
        openTabs();
    }
}

// ---- the menu -----------------------------------------------------------------------------------

void AreaMapScene::addTabs() {
    // Picks the tab to start with. The category asked for wins if it has entries, otherwise the
    // first tab with entries is taken, and Attention if all are empty.
    const auto hasQuests = [this](MapTab tab) { return !listEntriesOf(tab).empty(); };
    const int asked = m_goal.category;
    // The number is used as an index into kMapTabs, while leave() passes the value of
    // MapTab::Challenge. The order of the array and the values of the enum therefore have to
    // agree.
    if (asked >= 0 && asked < static_cast<int>(std::size(kMapTabs)) && hasQuests(kMapTabs[asked])) {
        m_tab = kMapTabs[asked];
    } else {
        const auto first = std::ranges::find_if(kMapTabs, hasQuests);
        m_tab = first == std::end(kMapTabs) ? MapTab::Attention : *first;
    }
    const auto wished = std::ranges::find(m_place.quests, m_place.questId, &QuestInfo::questId);
    // A quest the player is to be led to overrides the choice above, since goTo() can find it only
    // in the tab that lists it. An attention quest leaves the choice as it is.
    if (wished != m_place.quests.end() && !wished->isAttentionQuest() &&
        hasQuests(mapTabOf(*wished))) {
        m_tab = mapTabOf(*wished);
    }
    const auto choose = [this](MapTab tab) {
        if (!isBusy()) {
            chooseTab(tab);
        }
    };
    const auto tellLock = [this](MstUnlockLevelModel::UNLOCK_CATEGORY category) {
        if (auto* speech = UtilityForLock::checkUnlockAndCreateAttention(category)) {
            addLayerAboveAllFront(speech);
        }
    };
    m_tabs = AreaMapTabs::create(
        m_tab,
        {.chosen = choose, .locked = tellLock, .opened = [this](MapTab tab) { tabOpened(tab); }});
    getBaseLayer()->addChild(m_tabs, DEPTH_MENU);
}

void AreaMapScene::addTitleButton(RZMenuItemSprite* item, const rzlayout::Layout& place,
                                  void (AreaMapScene::*action)()) {
    item->setPosition(place.getRect().center());
    item->enableTapAnimation();
    item->setCallback({this, action});
    RZMenu* menu = RZMenu::createWithItem(item);
    // With the menu at the origin, the item's position from the layout counts from the corner of
    // the layer and not from the menu.
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::TITLE);
    addLayerAboveSceneTitle(menu);
}

void AreaMapScene::chooseTab(MapTab tab) {
    // The order matters: listQuests() reads m_tab, and what was opened in the old tab must be
    // forgotten before the new entries are shown.
    m_tab = tab;
    m_tabs->setCurrent(tab);
    m_menu.forgetOpened();
    listQuests();
    showMenu();
}

void AreaMapScene::tabOpened(MapTab tab) {
    // The offer button is locked together with the Event tab, so opening the tab frees it too.
    if (tab == MapTab::Event && m_offerButton) {
        m_offerButton->unlock();
    }
}

void AreaMapScene::listQuests() {
    // With tabs the current one decides what is listed. Without them a hall lists its champions,
    // and an ordinary area lists its quests.
    m_menu.begin(m_place.areaName, m_tabs       ? listEntriesOf(m_tab)
                                   : isInHall() ? m_place.champions
                                                : listMapEntries(m_place.quests));
}

void AreaMapScene::goTo(int questId) {
    m_menu.goTo(questId);
    showMenu();
}

void AreaMapScene::closeMenu() {
    m_menu.close();
    showMenu();
}

void AreaMapScene::showMenu() {
    m_menu.hide();
    // chosen() has set m_isStarting before it opens an entry. Without this reset isBusy() would
    // stay true, and the newly shown menu would answer no tap.
    goOnChoosing();
    if (isInHall() && m_menu.isOpened()) {
        m_ground->callForward(m_menu.chosenFirst());
    } else {
        m_ground->letBack();
    }
    showHint();
    showTitle();
    // An empty menu is never shown. leaveEmptyMenu() closes an opened one, which comes back here
    // for the menu below it, or it tells the player and moves on.
    if (m_menu.isEmpty()) {
        leaveEmptyMenu();
    } else {
        m_menu.show(*getBaseLayer(), DEPTH_MENU, m_tabs);
    }
}

void AreaMapScene::showTitle() {
    using namespace rzlayout::colosseum;
    const std::string& title = m_menu.getTitle();
    if (!isInHall()) {
        setSceneTitleWithBackButton(title, true,
                                    {rzlayout::common::TITLE_LABEL, UtilityForScene::title::SLIDE});
        return;
    }
    // In the hall the title stands in one place over the champions and in another over the fights
    // of the one chosen, so it is made anew at each showMenu().
    const rzlayout::Layout& place =
        m_menu.isOpened() ? COLOSSEUM_FLOOR_TITLE_LABEL : COLOSSEUM_TITLE_LABEL;
    setSceneTitle(UtilityForScene::createTitleAndBackButtonMenu(
                      title, {this, &AreaMapScene::backButtonCallback},
                      {COLOSSEUM_TITLE_LABEL_BG, {place, place}, BACK_BUTTON_SPRITE}),
                  true);
}

void AreaMapScene::removeHint() {
    // The member is cleared along with the removal, so a second call finds null and does nothing.
    if (engine::Node* const hint = std::exchange(m_hint, nullptr)) {
        hint->removeFromParent();
    }
}

// A hint that tells what to do here. The icons lie over it.
void AreaMapScene::showHint() {
    if (m_tabs) {
        return;
    }
    removeHint();
    using namespace rzresource::colosseum;
    m_hint = UtilityForScene::createBottomInformationSprite(
        !isInHall()         ? text::SELECT_QUEST.get()
        : m_menu.isOpened() ? COLOSSEUM_FLOOR_SELECT_MARQUEE.get()
                            : COLOSSEUM_CHAMPION_SELECT_MARQUEE.get());
    getBaseLayer()->addChild(m_hint, DEPTH_HINT);
}

void AreaMapScene::showHelp() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        isInHall() ? m_help.showColosseum() : m_help.showTopics();
    }
}

// A menu that was opened from another closes; an empty tab leads to one that has something.
void AreaMapScene::leaveEmptyMenu() {
    removeHint();
    if (m_menu.isOpened()) {
        closeMenu();
        return;
    }
    // The area is asked here and not isInHall(): with no champions left isInHall() is false,
    // although the area is still a colosseum.
    if (MstAreaModel::isColosseumArea(m_place.areaId)) {
        popups().showNotice(rzresource::tobble_errand::TOBBLE_ERRAND_TARGET_QUEST_NOT_HELD,
                            [this] { leave(); });
        return;
    }
    const auto other =
        std::ranges::find_if(kMapTabs, [this](MapTab tab) { return !listEntriesOf(tab).empty(); });
    // The current tab cannot be the one found, because it is empty. The search also runs where
    // there are no tabs, so m_tabs has to be tested before its result counts.
    if (m_tabs && other != std::end(kMapTabs)) {
        popups().showNotice(text::NO_QUEST_IN_THIS_AREA_2,
                            [this, tab = *other] { chooseTab(tab); });
    } else {
        popups().showNotice(
            text::NO_QUEST_IN_THIS_AREA_2.get() + std::string(text::NO_QUEST_IN_THIS_AREA_1),
            [this] { leave(); });
    }
}

void AreaMapScene::showInformation(const QuestInfo& quest) {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    getCommonMenu()->addLayerAboveHeaderMenu(
        QuestInformationLayer::create(*this, quest, {}, TouchPriority::POPUP));
}

void AreaMapScene::showNotice(int noticeId) {
    if (!isBusy()) {
        SoundManager::playTapSE();
        getCommonMenu()->addLayerAboveHeaderMenu(NoticesLayer::createForNotice(*this, noticeId));
    }
}

void AreaMapScene::moved(const MapEntry& entry) {
    m_ground->show(entry);
    // Records the quest at each move. The function given to LastPlace reads it back to bring the
    // player to the same entry.
    AreaMapConditionModel::setCondition(m_place.areaId, entry.firstQuest().questId);
}

void AreaMapScene::update(float dt) {
    getCommonMenu()->setDayChangeChecked(getMenu());
    // The music fades out before the colosseum's gates open or close.
    constexpr float kPerSecond = 2;
    // Zero means that no fade is running. The volume falls by 2 a second, so from 1 it would reach
    // silence in half a second; a frame of 0.1 seconds takes off 0.2. This stands before the busy
    // check because the fade runs while m_isLeaving is set.
    if (m_fadingMusic > 0) {
        m_fadingMusic = std::max(m_fadingMusic - dt * kPerSecond, 0.0f);
        SoundManager::setVolumeBGM(m_fadingMusic);
    }
    if (!getMenu() || isBusy()) {
        return;
    }
    // The flag is cleared in the first frame in which the player can choose, so the offers don't
    // open again in every frame after they are closed.
    if (std::exchange(m_place.isForSale, false)) {
        showOffers();
        return;
    }
    // When some champions' time is over the player is led out: on his return they are gone. The
    // hall closes by itself when nobody is left.
    const auto isOver = [now = Clock::wallSeconds()](const MapEntry& champion) {
        return champion.endTime > 0 && champion.endTime <= now;
    };
    // Of three champions, one whose time is over leads the player out, but three of three don't.
    // An endTime of 0 sets no limit. While a champion's fights are open nothing happens, and the
    // check takes effect once that menu is closed.
    if (!m_menu.isOpened() && std::ranges::any_of(m_place.champions, isOver) &&
        !std::ranges::all_of(m_place.champions, isOver)) {
        leave();
    }
}

// ---- starting -----------------------------------------------------------------------------------

void AreaMapScene::chosen(const MapEntry& entry) {
    if (isBusy()) {
        return;
    }
    // Blocks further taps from here on. Each way out either replaces the scene or comes to
    // goOnChoosing(), directly or by way of showMenu() or goOn().
    m_isStarting = true;
    if (entry.kind == MapEntry::Kind::Colosseum) {
        enterColosseum(entry);
        return;
    }
    if (entry.kind == MapEntry::Kind::Library) {
        m_isLeaving = true;
        cover(MapTransition::WHITE_OUT, [this] { replaceScene(new EventOpenSelectScene); });
        return;
    }
    if (entry.kind != MapEntry::Kind::Quest) {
        m_menu.open(entry);
        showMenu();
        return;
    }
    getCommonMenu()->getFooter().setTouchable(false);
    // The entry is copied into the callback, which runs later, when the light has closed and the
    // menu's own entry may have changed.
    m_ground->closeLight([this, entry] { askForFight(entry); });
}

void AreaMapScene::askForFight(const MapEntry& entry) {
    if (entry.isLocked) {
        using namespace rzresource::colosseum;
        popups().showNotice(formatText("%s\n%s\n%s", LOCKED_QUEST_POPUP_1.get(),
                                       LOCKED_QUEST_POPUP_2.get(), LOCKED_QUEST_POPUP_3.get()),
                            goOn());
        return;
    }
    const QuestInfo& quest = entry.quests[0];
    // The quest is captured by value, since the check may answer after this function has returned.
    // Cancelling hands the map back to the player by goOn().
    m_departure.check(quest, {.ready = [this, quest] { start(quest); }, .cancelled = goOn()});
}

void AreaMapScene::enterColosseum(const MapEntry& colosseum) {
    m_isLeaving = true;
    getCommonMenu()->getFooter().setTouchable(false);
    m_fadingMusic = SoundManager::STANDARD_VOLUME;
    // The goal is put together now, while the entry is at hand. The new scene is made only when
    // the screen is covered.
    cover(MapTransition::GATE_OPENS,
          [this, goal = MapGoal{.areaId = static_cast<int>(colosseum.id),
                                .isColosseumOpened = colosseum.isOpenedByPlayer}] {
              replaceScene(new AreaMapScene(goal));
          });
}

void AreaMapScene::start(const QuestInfo& quest) {
    Quest::QuestChoice choice{.questId = quest.questId, .areaId = m_place.areaId};
    choice.multiBattleData.isMultiBattle = quest.coop;
    // A fight in the hall also needs its champion. The menu of his fights is open at this moment,
    // so chosenFirst() gives the champion and not the quest.
    if (isInHall()) {
        const MapEntry& champion = m_menu.chosenFirst();
        choice.colosseumData = {.isColosseum = true,
                                .colosseumId = static_cast<int>(champion.id),
                                .colosseumBossCharacterId = champion.characterId,
                                .isEventOpenColosseum = m_goal.isColosseumOpened};
    }
    getMenu()->leave();
    m_isLeaving = m_departure.leave(std::move(choice));
}

std::function<void()> AreaMapScene::goOn() {
    return [this] { goOnChoosing(); };
}

// Undoes what choosing has locked: the flag, the light and the footer. It does no harm when
// nothing was locked, so showMenu() can call it every time.
void AreaMapScene::goOnChoosing() {
    m_isStarting = false;
    m_ground->openLight();
    getCommonMenu()->getFooter().setTouchable(true);
}

bool AreaMapScene::beforeRecoveryCallback() {
    if (!getMenu() || isBusy()) {
        return false;
    }
    // The map counts as busy while the stamina offer is open. Both of its outcomes go to goOn(),
    // without which the map would stay blocked.
    m_isStarting = true;
    SoundManager::playTapSE();
    StaminaOffer::show(*this, *getCommonMenu(), 0, {.recovered = goOn(), .cancelled = goOn()});
    return true;
}

// ---- events for jewels ----

void AreaMapScene::showOffers() {
    // update() comes here as well as the button's tap, so a missing or locked button has to be
    // ruled out here.
    if (isBusy() || !m_offerButton || m_offerButton->isLocked()) {
        return;
    }
    SoundManager::playTapSE();
    // An event may have begun since he came.
    m_sale.showOffers(listOffers(QuestDataManager::getQuestList(m_place.areaId)),
                      {.opened = [this](int eventId) { goToEvent(eventId); }, .ended = goOn()});
    m_offerButton->removeMark();
}

void AreaMapScene::goToEvent(int eventId) {
    // The offers were listed from fresh data, so the event may be absent from the quests loaded on
    // arrival. They are read again before the search.
    m_place.quests = QuestDataManager::getQuestList(m_place.areaId);
    const auto quest = std::ranges::find(m_place.quests, eventId, &QuestInfo::eventId);
    if (quest != m_place.quests.end()) {
        m_tab = mapTabOf(*quest);
        m_tabs->setCurrent(m_tab);
    }
    listQuests();
    // If the event has no quest here, the tab stays as it was and 0 is passed instead of a quest's
    // id.
    goTo(quest == m_place.quests.end() ? 0 : quest->questId);
}

// ---- leaving ------------------------------------------------------------------------------------

void AreaMapScene::backButtonPressed() {
    // The second of two quick taps would meet the next menu's button, in the same place.
    const SelectionStrip* const strip = m_menu.getStrip();
    if (isBusy() || (strip && strip->isArriving())) {
        return;
    }
    SoundManager::playTapSE();
    m_menu.isOpened() ? closeMenu() : leave();
}

void AreaMapScene::leave() {
    // Only the first call gets through. update(), the back button and the notices can all ask to
    // leave, and a second transition would replace the scene twice.
    if (std::exchange(m_isLeaving, true)) {
        return;
    }
    getCommonMenu()->getFooter().setTouchable(false);
    if (MstAreaModel::isColosseumArea(m_place.areaId)) {
        m_fadingMusic = SoundManager::STANDARD_VOLUME;
        cover(MapTransition::HALL_CLOSES, [this] {
            // A hall leads back to the island with its Challenge tab asked for, not to the world
            // map, so leaveArea() below isn't reached.
            replaceScene(new AreaMapScene({.type = MapGoal::TRANSITION_CANCELED,
                                           .areaId = MstAreaModel::SPECIAL_AREA_ID,
                                           .category = static_cast<int>(MapTab::Challenge)}));
        });
        return;
    }
    WorldMapCondition::leaveArea(m_place.areaId);
    const bool isIsland = MstAreaModel::isSpecialArea(m_place.areaId);
    if (isIsland) {
        m_ground->zoomOut();
    }
    cover(isIsland ? MapTransition::WHITE_OUT : nullptr, [this] {
        RZSceneBase* world = ScreenEntries::worldMap.create();
        // If no world map is created, the home screen is shown, so the covered screen never stays
        // without a successor.
        replaceScene(world ? world : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
    });
}

// Covers the screen by the animation, or in black without one.
void AreaMapScene::cover(const char* animation, const std::function<void()>& then) {
    if (SelectionStrip* const menu = getMenu()) {
        menu->leave();
    }
    // The same callback goes to the animation or to the black fade, never to both: the fade starts
    // only if there is no animation or play() refuses it.
    if (!animation || !MapTransition::play(*this, animation, then)) {
        endFade(then);
    }
}
