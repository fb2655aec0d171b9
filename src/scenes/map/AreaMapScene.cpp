#include "scenes/map/AreaMapScene.h"

#include <algorithm>
#include <set>

#include "battle/scene/QuestSceneParameter.h"
#include "data/quest/QuestDataManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserStaminaChecker.h"
#include "data/world/AreaInfo.h"
#include "data/world/AreaMapObjectInfo.h"
#include "data/world/AreaMapSceneParameter.h"
#include "db/models/master/event/MstEventScheduleModel.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/quest/MstTrialDeckModel.h"
#include "db/models/user/AreaMapConditionModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/map/AreaMapBgSprite.h"
#include "scenes/map/AreaMapHelp.h"
#include "scenes/map/AreaMapObjects.h"
#include "scenes/map/AreaMapTabs.h"
#include "scenes/map/ColosseumHall.h"
#include "scenes/map/EventOpenSelectScene.h"
#include "scenes/map/JewelOfferPopups.h"
#include "scenes/map/MapEntryLook.h"
#include "scenes/map/QuestInformationLayer.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/map/SelectionStrip.h"
#include "scenes/story/AdvLayer.h"
#include "sound/SoundManager.h"
#include "text/areamap.h"
#include "text/colosseum.h"
#include "text/initialize.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/TapTalk.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/area_map.h"
#include "ui/layout/common.h"
#include "ui/popup/PopupOverlay.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"
#include "ui/popup/UtilityForLock.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/stamina/MagicStoneEmptyWindow.h"
#include "ui/stamina/StaminaOffer.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::areamap;

namespace {

constexpr int kPopupPriority = -600;
constexpr int kTitlePriority = -300;
constexpr const char* kMusic = "bgm_03_fun.ogg";
constexpr const char* kColosseumMusic = "bgm_colosseum_001.ogg";

enum Depth {
    DEPTH_MAP = 0,
    DEPTH_OBJECTS = 1,
    DEPTH_MARKER = 2,
    DEPTH_MENU = 3,
    DEPTH_FADE = 100,
};

// What is new comes into the frame first.
size_t findNew(const std::vector<MapEntry>& entries) {
    const auto found = std::ranges::find_if(entries, &MapEntry::isNew);
    return found == entries.end() ? 0 : static_cast<size_t>(found - entries.begin());
}

}  // namespace

// ---- arriving -----------------------------------------------------------------------------------

void AreaMapScene::initAppearance() {
    findPlace();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);
    getCommonMenu()->getFooter().setTouchable(false);
    loadResources(this, m_resources, RESOURCE_AREA_MAP, {m_areaId},
                  {this, &AreaMapScene::loadChampions});
}

// Where the player comes from says what he sees first.
void AreaMapScene::findPlace() {
    using Parameter = AreaMapSceneParameter;
    Parameter& parameter = Parameter::getInstance();
    const auto type = std::exchange(parameter.transitionType, Parameter::TRANSITION_ENTER);
    m_areaId = parameter.areaId;
    m_questId = parameter.questId;
    if (m_launch == Launch::Resume) {
        const AreaMapConditionModel condition = AreaMapConditionModel::getCondition();
        m_areaId = condition.areaId;
        m_questId = condition.questId;
    }
    if (MstAreaModel::isExtraQuest(m_areaId)) {
        m_areaId = MstAreaModel::SPECIAL_AREA_ID;
    }
    findQuests();
    if (m_launch == Launch::Resume) {
        return;
    }

    const bool isInTutorial = TutorialProgress::isInTutorial();
    if (type == Parameter::TRANSITION_CLEARED) {
        m_stories = MstAreaMapScenarioModel::searchAreaMapScenario(
            SCENARIO_TIMING_RETURN_AS_WINNER, m_areaId, m_questId, isInTutorial);
        // On to the next one, after the first time.
        const auto quest = std::ranges::find(m_quests, m_questId, &QuestInfo::questId);
        if (quest != m_quests.end() && quest->clearCount == 1 &&
            std::next(quest) != m_quests.end() && belongTogether(*quest, *std::next(quest))) {
            m_questId = std::next(quest)->questId;
        }
    } else if (type == Parameter::TRANSITION_ENTER || type == Parameter::TRANSITION_GUIDE) {
        const auto unplayed = std::ranges::find_if_not(m_quests, &QuestInfo::isClear);
        if (const int eventId = std::exchange(parameter.guideEventId, -1); eventId > 0) {
            const auto quest = std::ranges::find(m_quests, eventId, &QuestInfo::eventId);
            m_questId = quest == m_quests.end() ? 0 : quest->questId;
        } else if (m_questId <= 0 && unplayed != m_quests.end() &&
                   !MstAreaModel::isSpecialArea(m_areaId) && m_champions.empty()) {
            m_questId = unplayed->questId;
        }
        m_stories = MstAreaMapScenarioModel::searchAreaMapScenario(SCENARIO_TIMING_ENTER_AREA,
                                                                   m_areaId, 0, isInTutorial);
    }
}

void AreaMapScene::findQuests() {
    if (const auto area = AreaInfo::createAreaInfo(m_areaId)) {
        m_areaName = area->name;
        m_bgm = area->bgmFileName;
    }
    if (!MstAreaModel::isColosseumArea(m_areaId)) {
        m_quests = QuestDataManager::getQuestList(m_areaId);
        return;
    }
    m_areaName = rzresource::colosseum::COLOSSEUM_CHAMPION_SELECT_TITLE;
    m_bgm = kColosseumMusic;
    m_champions = listChampions(m_areaId);
    for (const MapEntry& champion : m_champions) {
        std::ranges::copy(champion.quests, std::back_inserter(m_quests));
    }
    UserConditionModel::updateEnterColosseumTime();
}

bool AreaMapScene::belongTogether(const QuestInfo& quest, const QuestInfo& next) const {
    return quest.eventId == next.eventId &&
           (m_champions.empty() || std::ranges::any_of(m_champions, [&](const MapEntry& champion) {
                return champion.holds(quest.questId) && champion.holds(next.questId);
            }));
}

// Whoever stands in the hall, and whom the fights there are against.
void AreaMapScene::loadChampions() {
    std::set<int64_t> ids;
    for (const MapEntry& champion : m_champions) {
        ids.insert(champion.characterId);
        for (const QuestInfo& quest : champion.quests) {
            ids.insert(quest.bossCharacterId);
        }
    }
    loadResources(this, m_resources, RESOURCE_CHARACTERS, {ids.begin(), ids.end()},
                  {this, &AreaMapScene::showArea});
}

void AreaMapScene::showArea() {
    addMap();
    startFade(DEPTH_FADE);
    scheduleUpdate();
    playStories();
}

void AreaMapScene::addMap() {
    engine::Layer* base = getBaseLayer();
    base->addChild(AreaMapBgSprite::create(m_areaId), DEPTH_MAP);
    const auto own = std::ranges::find_if(
        m_quests, [](int id) { return id > 0; }, &QuestInfo::subBgId);
    if (own != m_quests.end()) {
        m_subBackgroundSprite = AreaMapBgSprite::create(m_areaId, own->subBgId);
        m_subBackgroundSprite->setOpacity(0);
        base->addChild(m_subBackgroundSprite, DEPTH_MAP);
    }
    base->addChild(
        AreaMapObjects::create(AreaMapObjectInfo::getAreaMapObjectList(m_areaId, m_quests)),
        DEPTH_OBJECTS);
    if (!m_champions.empty()) {
        m_hall = ColosseumHall::create(m_champions);
        base->addChild(m_hall, DEPTH_OBJECTS);
        return;
    }
    m_marker = RZSSPlayer::create("area_map_position_anim.ssd", 0);
    if (m_marker) {
        m_marker->setVisible(false);
        base->addChild(m_marker, DEPTH_MARKER);
    }
}

void AreaMapScene::playBgm() {
    if (!m_bgm.empty() && UtilityForFile::isExistFile(m_bgm)) {
        SoundManager::fadeOutAndPlayBGM(m_bgm);
    } else if (!TutorialProgress::isInTutorial()) {
        SoundManager::fadeOutAndPlayBGM(kMusic);
    }
}

void AreaMapScene::playStories() {
    if (m_stories.empty()) {
        playBgm();
        arrive();
        return;
    }
    const AreaMapScenarioData data = m_stories.front();
    m_stories.erase(m_stories.begin());
    AdvLayer* story =
        AdvLayer::create(data.scenarioId, data.scenarioName, data.isTransparentBackground,
                         MstAreaMapScenarioModel::getAreaIdByScenarioId(data.scenarioId));
    if (!story) {
        playStories();
        return;
    }
    story->setFinishCallback([this, story, leaves = data.isReturnToWorldMap] {
        story->removeFromParent();
        leaves ? leave() : playStories();
    });
    addLayerAboveAllFront(story);
}

void AreaMapScene::arrive() {
    getCommonMenu()->getFooter().setTouchable(true);
    getCommonMenu()->getHeader().setEnableStaminaHealButton(true);
    getCommonMenu()->getHeader().setStaminaHealTouchEnabled(true);
    getCommonMenu()->setDayChangeChecked(true);
    m_isBackKeyEnabled = true;
    if (UserDataManager::getInstance().createUserData().getOverCapacity() > 0) {
        // No room for whom a quest brings.
        if (RZSceneBase* next = ScreenEntries::fullBox.create()) {
            m_isLeaving = replaceScene(next);
            return;
        }
    }
    if (MstAreaModel::isSpecialArea(m_areaId)) {
        addTabs();
        addTitleButtons();
    } else {
        // The icons lie over it.
        getBaseLayer()->addChild(
            UtilityForScene::createBottomInformationSprite(
                m_hall ? rzresource::colosseum::COLOSSEUM_CHAMPION_SELECT_MARQUEE.get()
                       : text::SELECT_QUEST.get()),
            DEPTH_MARKER);
    }
    listQuests();
    goTo(m_questId);
    explainTabs();
}

// ---- the menu -----------------------------------------------------------------------------------

void AreaMapScene::addTabs() {
    const auto hasQuests = [this](MapTab tab) { return !listTab(m_quests, tab).empty(); };
    const int asked = std::exchange(AreaMapSceneParameter::getInstance().category,
                                    AreaMapSceneParameter::INVALID_CATEGORY);
    if (asked >= 0 && asked < static_cast<int>(std::size(kMapTabs)) && hasQuests(kMapTabs[asked])) {
        m_tab = kMapTabs[asked];
    } else {
        const auto first = std::ranges::find_if(kMapTabs, hasQuests);
        m_tab = first == std::end(kMapTabs) ? MapTab::Attention : *first;
    }
    const auto wished = std::ranges::find(m_quests, m_questId, &QuestInfo::questId);
    if (wished != m_quests.end() && !wished->isAttentionQuest() && hasQuests(mapTabOf(*wished))) {
        m_tab = mapTabOf(*wished);
    }
    const auto choose = [this](MapTab tab) {
        if (!m_isStarting && !isShowingPopup()) {
            chooseTab(tab);
        }
    };
    const auto tellLock = [this](MstUnlockLevelModel::UNLOCK_CATEGORY category) {
        if (auto* speech = UtilityForLock::checkUnlockAndCreateAttention(category)) {
            addLayerAboveAllFront(speech);
        }
    };
    m_tabs = AreaMapTabs::create(m_tab, {.chosen = choose, .locked = tellLock});
    getBaseLayer()->addChild(m_tabs, DEPTH_MENU);
    ContentOpeningLayer::show(this, m_tabs->getOpenings());
}

void AreaMapScene::addTitleButtons() {
    const auto add = [this](const rzlayout::Layout& picture, const rzlayout::Layout& place,
                            void (AreaMapScene::*action)()) {
        auto* item = RZMenuItemSprite::create(
            UtilityForLayout::safeCreateForCCSprite(picture.getFilename()));
        item->setPosition(place.getRect().center());
        item->enableTapAnimation();
        item->setCallback({this, action});
        RZMenu* menu = RZMenu::createWithItem(item);
        menu->setPosition({0, 0});
        menu->setTouchPriority(kTitlePriority);
        addLayerAboveSceneTitle(menu);
    };
    using namespace rzlayout::common;
    add(rzlayout::area_map::EVENT_HELP_BUTTON, HELP_BUTTON_SPRITE, &AreaMapScene::showHelp);
    if (TutorialContentLockUtility::isUnlockContentCategory(
            MstUnlockLevelModel::UNLOCK_CATEGORY_EVENT_QUEST) &&
        !listOffers().empty()) {
        add(JEWEL_QUEST_SPRITE, JEWEL_QUEST_SPRITE, &AreaMapScene::showOffers);
    }
}

void AreaMapScene::chooseTab(MapTab tab) {
    m_tab = tab;
    m_tabs->setCurrent(tab);
    listQuests();
    showLevel();
}

void AreaMapScene::listQuests() {
    m_levels = {{.title = m_areaName,
                 .entries = m_tabs   ? listTab(m_quests, m_tab)
                            : m_hall ? m_champions
                                     : listMapEntries(m_quests)}};
    level().current = findNew(level().entries);
}

void AreaMapScene::goTo(int questId) {
    using Kind = MapEntry::Kind;
    const AreaMapSceneParameter& parameter = AreaMapSceneParameter::getInstance();
    while (true) {
        const auto found = std::ranges::find_if(
            level().entries, [questId](const MapEntry& entry) { return entry.holds(questId); });
        if (found == level().entries.end()) {
            break;
        }
        level().current = static_cast<size_t>(found - level().entries.begin());
        const bool wasOpen = found->kind == Kind::Group
                                 ? parameter.isEventGroupOpen
                                 : found->kind != Kind::Quest && parameter.isQuestFolderOpen;
        if (!wasOpen) {
            break;
        }
        const MapEntry opened = *found;
        m_levels.push_back({.title = opened.title, .entries = opened.open()});
    }
    showLevel();
}

void AreaMapScene::open(const MapEntry& entry) {
    AreaMapSceneParameter& parameter = AreaMapSceneParameter::getInstance();
    (entry.kind == MapEntry::Kind::Group ? parameter.isEventGroupOpen
                                         : parameter.isQuestFolderOpen) = true;
    m_levels.push_back({.title = entry.title, .entries = entry.open()});
    level().current = findNew(level().entries);
    showLevel();
}

void AreaMapScene::closeLevel() {
    m_levels.pop_back();
    AreaMapSceneParameter& parameter = AreaMapSceneParameter::getInstance();
    parameter.isQuestFolderOpen = false;
    parameter.isEventGroupOpen = m_levels.size() > 1;
    showLevel();
}

void AreaMapScene::showLevel() {
    if (m_menu) {
        m_menu->removeFromParent();
        m_menu = nullptr;
    }
    goOnChoosing();
    if (m_hall && m_levels.size() > 1) {
        m_hall->callForward(m_levels[0].entries[m_levels[0].current].id);
    } else if (m_hall) {
        m_hall->letBack();
    }
    setSceneTitleWithBackButton(level().title, true,
                                {rzlayout::common::TITLE_LABEL, UtilityForScene::title::SLIDE});
    if (level().entries.empty()) {
        showEmptyMenu();
        return;
    }
    std::vector<SelectionStrip::Entry> entries;
    for (const MapEntry& entry : level().entries) {
        entries.push_back({.createIcon = [entry] { return createMapIcon(entry); },
                           .createPlate =
                               [this, entry] {
                                   return createMapPlate(entry, [this](const QuestInfo& quest) {
                                       showInformation(quest);
                                   });
                               },
                           .endTime = entry.endTime});
    }
    m_menu = SelectionStrip::create(std::move(entries), level().current,
                                    {.moved = [this](size_t index) { moved(index); },
                                     .chosen = [this](size_t index) { chosen(index); },
                                     .ended = [this](size_t index) { ended(index); }});
    getBaseLayer()->addChild(m_menu, DEPTH_MENU);
    moved(level().current);
}

// What was opened closes; an empty tab leads to one that has something.
void AreaMapScene::showEmptyMenu() {
    if (m_levels.size() > 1) {
        closeLevel();
        return;
    }
    const auto other = std::ranges::find_if(
        kMapTabs, [this](MapTab tab) { return !listTab(m_quests, tab).empty(); });
    if (m_tabs && other != std::end(kMapTabs)) {
        showNotice(text::NO_QUEST_IN_THIS_AREA_2, [this, tab = *other] { chooseTab(tab); });
    } else {
        showNotice(text::NO_QUEST_IN_THIS_AREA_2.get() + std::string(text::NO_QUEST_IN_THIS_AREA_1),
                   [this] { leave(); });
    }
}

void AreaMapScene::showInformation(const QuestInfo& quest) {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    getCommonMenu()->addLayerAboveHeaderMenu(
        QuestInformationLayer::create(quest, {}, kPopupPriority));
}

void AreaMapScene::moved(size_t index) {
    level().current = index;
    const MapEntry& entry = level().entries[index];
    const QuestInfo& quest = entry.firstQuest();
    if (m_hall && m_levels.size() == 1) {
        m_hall->lookAt(entry.id);
    }
    if (m_marker) {
        m_marker->setVisible(!quest.eventOpenReleased && !entry.quests.empty() &&
                             entry.kind != MapEntry::Kind::Group);
        m_marker->setPosition({static_cast<float>(quest.x), static_cast<float>(quest.y)});
        m_marker->head();
        m_marker->play();
    }
    AreaMapConditionModel::setCondition(m_areaId, quest.questId);
}

void AreaMapScene::ended(size_t index) {
    level().entries.erase(level().entries.begin() + static_cast<std::ptrdiff_t>(index));
    if (level().entries.empty()) {
        // The strip goes once it has told this.
        scheduleOnce(&AreaMapScene::leaveEmptyLevel, 0);
    } else {
        moved(m_menu->getCurrent());
    }
}

void AreaMapScene::update(float dt) {
    if (m_subBackgroundSprite && m_menu && !level().entries.empty()) {
        showSubBackground(dt);
    }
}

void AreaMapScene::showSubBackground(float dt) {
    constexpr float kSeconds = 1.0f / 6;
    const bool isSeen = level().entries[level().current].firstQuest().subBgId > 0;
    const float next = std::clamp(m_subBackground + (isSeen ? dt : -dt) / kSeconds, 0.0f, 1.0f);
    if (next != m_subBackground) {
        m_subBackground = next;
        m_subBackgroundSprite->setOpacity(static_cast<uint8_t>(next * 255));
    }
}

// ---- starting -----------------------------------------------------------------------------------

void AreaMapScene::chosen(size_t index) {
    if (m_isLeaving || isShowingPopup() || std::exchange(m_isStarting, true)) {
        return;
    }
    const MapEntry entry = level().entries[index];
    if (entry.kind == MapEntry::Kind::Colosseum) {
        enterColosseum(entry);
        return;
    }
    if (entry.kind == MapEntry::Kind::Library) {
        m_isLeaving = true;
        endFade([this] { replaceScene(new EventOpenSelectScene); });
        return;
    }
    if (entry.kind == MapEntry::Kind::Offer) {
        chooseOffer(entry);
        return;
    }
    if (entry.kind != MapEntry::Kind::Quest) {
        open(entry);
        return;
    }
    if (entry.isLocked) {
        using namespace rzresource::colosseum;
        showNotice(formatText("%s\n%s\n%s", LOCKED_QUEST_POPUP_1.get(), LOCKED_QUEST_POPUP_2.get(),
                              LOCKED_QUEST_POPUP_3.get()),
                   [this] { goOnChoosing(); });
        return;
    }
    m_chosen = entry.quests[0];
    getCommonMenu()->getFooter().setTouchable(false);
    if (MstTrialDeckModel::isTrialQuest(m_chosen.questId)) {
        notBuilt("quest with a crew that is lent");
        goOnChoosing();
        return;
    }
    const int keys = MstQuestConditionModel::getNumberOfAdventureKey(m_chosen.questId);
    if (m_chosen.conditionQuest &&
        UserDataManager::getInstance().createUserData().getAdventureKey() < keys) {
        showNotice(text::ADVENTURE_KEY_NOT_ENOUGH_POPUP_LABEL_3, [this] { goOnChoosing(); });
        return;
    }
    checkTimeLimit();
}

void AreaMapScene::enterColosseum(const MapEntry& colosseum) {
    AreaMapSceneParameter& parameter = AreaMapSceneParameter::getInstance();
    parameter.setParameter(AreaMapSceneParameter::TRANSITION_ENTER, static_cast<int>(colosseum.id));
    parameter.isColosseumOpened = colosseum.isOpenedByPlayer;
    m_isLeaving = true;
    getCommonMenu()->getFooter().setTouchable(false);
    endFade([this] { replaceScene(new AreaMapScene); });
}

// The first visit to some events begins the time that the player has for them.
void AreaMapScene::checkTimeLimit() {
    if (!m_chosen.conditionQuest ||
        !MstEventScheduleModel::isNeedTimeLimitPopup(m_chosen.eventScheduleId)) {
        checkStamina();
        return;
    }
    const int limit = MstEventScheduleModel::getTimeLimitToMinutes(m_chosen.eventScheduleId) / 60;
    const auto yes = [this] {
        SoundManager::playTapSE();
        closePopup([this] { checkStamina(); });
    };
    const auto no = [this] {
        SoundManager::playTapSE();
        closePopup([this] { goOnChoosing(); });
    };
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(kPopupPriority - 1);
    popup->addYesNoButton(yes, no);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextAreaLeft(formatText(text::TIMELIMIT_KAME_TEXT_2.get(), limit),
                           FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_10);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(formatText(text::TIMELIMIT_KAME_TEXT_1.get(), limit));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    show(popup, no);
}

void AreaMapScene::checkStamina() {
    const int needed = QuestDataManager::getStaminaOfNextPlay(m_chosen);
    if (UserStaminaChecker().check(needed)) {
        start();
        return;
    }
    StaminaOffer::show(
        *this, *getCommonMenu(), needed,
        {.recovered = [this] { checkStamina(); }, .cancelled = [this] { goOnChoosing(); }});
}

void AreaMapScene::start() {
    Quest::QuestSceneParameter::getInstance().setParameter(m_areaId, m_chosen.questId);
    m_menu->leave();
    m_isLeaving = replaceScene(new SelectHelperScene);
}

void AreaMapScene::goOnChoosing() {
    m_isStarting = false;
    m_isBackKeyEnabled = true;
    getCommonMenu()->getFooter().setTouchable(true);
}

bool AreaMapScene::beforeRecoveryCallback() {
    if (!m_menu || isShowingPopup() || m_isLeaving || std::exchange(m_isStarting, true)) {
        return false;
    }
    SoundManager::playTapSE();
    const auto goOn = [this] { goOnChoosing(); };
    StaminaOffer::show(*this, *getCommonMenu(), 0, {.recovered = goOn, .cancelled = goOn});
    return true;
}

// ---- events for jewels ----

void AreaMapScene::showOffers() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    m_levels.resize(1);
    m_levels.push_back({.title = m_areaName, .entries = listOffers()});
    showLevel();
}

void AreaMapScene::chooseOffer(const MapEntry& entry) {
    const JewelOffer offer = entry.offer;
    if (entry.isOpened()) {
        goToEvent(offer.eventId);
        return;
    }
    const auto cancel = [this] {
        SoundManager::playTapSE();
        closePopup([this] { goOnChoosing(); });
    };
    if (UserDataManager::getInstance().createUserData().getMagicStone() < offer.price) {
        const auto buy = [this] {
            closePopup([this] {
                goOnChoosing();
                MagicStoneEmptyWindow::openShop(*this, {});
            });
        };
        show(JewelOfferPopups::createShopQuestion(buy, cancel, kPopupPriority - 1), cancel);
        return;
    }
    const auto open = [this, offer] {
        SoundManager::playTapSE();
        closePopup([this, offer] { openEvent(offer); });
    };
    show(JewelOfferPopups::createConfirmation(offer, open, cancel, kPopupPriority - 1), cancel);
}

void AreaMapScene::openEvent(const JewelOffer& offer) {
    RZCommunicationLayer::overwrapLayer(this);
    releaseJewelOffer(RZCommunicationLayer::agent(), offer,
                      [this, offer](RZHttpAgent&, JewelRelease result) {
                          RZCommunicationLayer::unoverwrapLayer(this);
                          getCommonMenu()->getHeader().updateUserData();
                          if (result == JewelRelease::Done) {
                              goToEvent(offer.eventId);
                              showNotice(text::JEWEL_EVENT_RELEASED, [this] { goOnChoosing(); });
                          } else if (result == JewelRelease::ClockIsWrong) {
                              showNotice(rzresource::initialize::MSG_SET_CORRECT_TIME,
                                         [this] { goOnChoosing(); });
                          } else {
                              goOnChoosing();
                          }
                      });
}

void AreaMapScene::goToEvent(int eventId) {
    m_quests = QuestDataManager::getQuestList(m_areaId);
    const auto quest = std::ranges::find(m_quests, eventId, &QuestInfo::eventId);
    if (quest != m_quests.end()) {
        m_tab = mapTabOf(*quest);
        m_tabs->setCurrent(m_tab);
    }
    listQuests();
    goTo(quest == m_quests.end() ? 0 : quest->questId);
}

// ---- help ----

void AreaMapScene::showHelp() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    const auto close = [this] {
        SoundManager::playTapSE();
        closePopup([] {});
    };
    const auto choose = [this](int topic) {
        SoundManager::playTapSE();
        closePopup([this, topic] { showHelpTopic(topic); });
    };
    show(AreaMapHelp::createMenu(choose, close, kPopupPriority - 1), close);
}

void AreaMapScene::showHelpTopic(int topic) {
    const auto back = [this] { closePopup([this] { showHelp(); }); };
    show(AreaMapHelp::createTopic(topic, back, kPopupPriority - 1), back);
}

// On the first visit.
void AreaMapScene::explainTabs() {
    if (!m_tabs || AreaMapHelp::isTabTalkOver() ||
        !UtilityForFile::isExistFile(AreaMapHelp::kTabTalk)) {
        return;
    }
    m_isBackKeyEnabled = false;
    auto* cover = RZTouchStopLayer::createBlackTouchStopLayer(kPopupPriority);
    TapTalk* talk = TapTalk::create(AreaMapHelp::kTabTalk, [this, cover] {
        AreaMapHelp::endTabTalk();
        cover->removeFromParent();
        m_isBackKeyEnabled = true;
    });
    talk->setTouchPriority(kPopupPriority - 1);
    cover->addChild(talk);
    getCommonMenu()->addLayerAboveHeaderMenu(cover);
}

// ---- leaving ------------------------------------------------------------------------------------

void AreaMapScene::backButtonPressed() {
    m_isBackKeyEnabled = true;
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    m_levels.size() > 1 ? closeLevel() : leave();
}

void AreaMapScene::leave() {
    if (std::exchange(m_isLeaving, true)) {
        return;
    }
    getCommonMenu()->getFooter().setTouchable(false);
    if (MstAreaModel::isColosseumArea(m_areaId)) {
        AreaMapSceneParameter& parameter = AreaMapSceneParameter::getInstance();
        parameter.setParameter(AreaMapSceneParameter::TRANSITION_CANCELED,
                               MstAreaModel::SPECIAL_AREA_ID);
        parameter.category = static_cast<int>(MapTab::Challenge);
        endFade([this] { replaceScene(new AreaMapScene); });
        return;
    }
    endFade([this] {
        RZSceneBase* world = ScreenEntries::worldMap.create();
        replaceScene(world ? world : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
    });
}

void AreaMapScene::keyBackClickedForScene() {
    if (isShowingPopup()) {
        BackKeyExecuteStatus::instance()->setIsDone(true);
        m_popups.backKeyPressed();
        return;
    }
    RZNormalScene::keyBackClickedForScene();
}

// ---- popups -------------------------------------------------------------------------------------

void AreaMapScene::show(engine::Node* popup, std::function<void()> close) {
    PopupOverlay* overlay = PopupOverlay::create(popup, kPopupPriority, std::move(close));
    getCommonMenu()->addLayerAboveHeaderMenu(overlay);
    m_popups.showPopup(overlay);
}

void AreaMapScene::showNotice(const std::string& message, std::function<void()> closed) {
    const auto close = [this, closed = std::move(closed)] {
        SoundManager::playTapSE();
        closePopup(closed);
    };
    show(UtilityForPopup::createNoTitleLabelOnlyOKPopup(message, close, kPopupPriority - 1), close);
}

void AreaMapScene::closePopup(std::function<void()> then) {
    m_popups.closePopup(false, std::move(then));
}
