/*
 * Lists the helpers for a chosen quest and takes the one picked on to the choice of crew, or in a
 * tutorial straight to the battle. initAppearance makes the quest's terms and has the helpers
 * brought up to date; load then fills a HelperList, which showHelpers turns into rows. A tap goes
 * through tapped to a refusal, a choice between members or a menu, and from there to start, which
 * writes the helper into m_choice. The deck type in m_choice decides whose helpers are asked for,
 * so it must be right before bringUpToDate runs. m_opened holds the one layer that may stand over
 * the list.
 */
#include "scenes/map/SelectHelperScene.h"

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterGrowth.h"
#include "data/quest/QuestDataManager.h"
#include "data/social/FriendSync.h"
#include "db/models/RZAppConfig.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "scenes/deck/CrewSelectionScene.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/map/QuestBackground.h"
#include "scenes/map/QuestDeparture.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/quest/QuestScene.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/select_helper.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/FriendLeaderPanel.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/publish_friend.h"
#include "ui/popup/ChildCharacterSelectPopup.h"
#include "ui/popup/UserProfileLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/MapGoal.h"
#include "ui/social/FriendListLayer.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace text = rzresource::select_helper;
using engine::Node;

namespace {

constexpr int kMenuPriority = -600;
constexpr int kMemberPriority = -400;
constexpr int kProfilePriority = -801;

// Copies out what the battle needs to know, so the result no longer depends on the FriendData. The
// leader is dereferenced unchecked and must be set. childIndex carries the choice made in
// chooseMember.
Quest::Helper toHelper(const FriendData& player) {
    const CharacterDataDetail& leader = *player.leader;
    const PlusValues plus = getPlusValues(leader);
    Quest::Helper helper{.userId = player.userId,
                         .isMainDeck = player.isMainDeckLeader,
                         .characterId = leader.characterId,
                         .level = leader.level,
                         .skillLevel = leader.abilityLevel,
                         .plusStamina = plus.stamina,
                         .plusAttack = plus.attack,
                         .plusHealing = plus.healing,
                         .limitBreakSequence = leader.limitBreakSequence,
                         .defaultMultipleChild = player.childIndex,
                         .levelLimitBreakCompositionCount = leader.levelLimitBreakCompositionCount};
    const auto skills = leader.getActiveOptionSkills();
    helper.teamSkills.assign(skills.begin(), skills.end());
    // The helper's own array sets the count, so the leader needs at least as many potential
    // skills.
    for (size_t i = 0; i < helper.potentialLevels.size(); ++i) {
        helper.potentialLevels[i] = leader.potentialSkills[i].level;
    }
    return helper;
}

// The event for which some helpers are worth more. On the board the usual crews bring nothing.
std::optional<EventCharacterBoosts::Event> findEvent(const Quest::QuestChoice& choice) {
    using enum EventCharacterBoosts::Event;
    // The deck type goes before the area: a board or raid crew gets its own event even in a trail
    // area. Without an event createRow looks for no boost.
    switch (choice.deckType) {
    case DECK_TYPE_MAP_GAME: return MapGame;
    case DECK_TYPE_VINCLA: return Raid;
    default: return MstAreaModel::isTrailArea(choice.areaId) ? std::optional(Trail) : std::nullopt;
    }
}

// A character flagged as having children but with a single one counts as an ordinary one, since
// there would be nothing to choose.
bool isUnit(const CharacterDataDetail& character) {
    return character.hasChildCharacters && character.childCharacters.size() >= 2;
}

}  // namespace

SelectHelperScene::SelectHelperScene(Quest::QuestChoice choice) : m_choice(std::move(choice)) {}

SelectHelperScene::~SelectHelperScene() = default;

void SelectHelperScene::initAppearance() {
    const Quest::QuestKind& kind = Quest::kindOf(m_choice.areaId);
    // Made before all else here, because the background takes its picture from the terms. Later
    // isAllowed reads them for each row, so they must be there before the list is.
    m_terms = std::make_unique<QuestTerms>(m_choice, std::nullopt);
    getBaseLayer()->addChild(createQuestBackground(m_choice, m_terms->quest.subBgId));
    setCommonMenu(kind.header);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);
    getCommonMenu()->getFooter().setVisible(kind.hasFooter);
    setSceneTitle(createQuestTitle(m_choice, text::SELECT_HELPER_TITLE,
                                   {this, &SelectHelperScene::backButtonCallback}),
                  true);
    bringUpToDate();
}

// ---- the list -----------------------------------------------------------------------------------

void SelectHelperScene::bringUpToDate() {
    const auto request = [this](RZHttpAgent& agent, auto done) {
        FriendSync::bringHelpersUpToDate(agent, deckType(), helperPosition(), done);
    };
    // Any result but success leaves the scene, and then load does not run and m_list stays null.
    askServer(this, request,
              [this](ASYNC_RESULT result) { result == ASYNC_RESULT_SUCCESS ? load() : goBack(); });
}

// In the board game friends put up helpers for each of its bosses, in the raid for each crew.
int SelectHelperScene::helperPosition() const {
    // The board counts by the boss, everything else by the active crew. Boss position 2 with an
    // offset of 10 gives 2 + 1 + 10 = 13. Both the request to the server and the HelperList use
    // this number, so that what is fetched is also what is shown.
    const int number =
        deckType() == DECK_TYPE_MAP_GAME
            ? m_choice.mapGameBossPosition
            : static_cast<int>(DeckManager::getInstance(deckType()).getActiveDeckNo());
    return number + 1 + getDeckOffset(deckType());
}

void SelectHelperScene::load() {
    m_isBackKeyEnabled = true;
    // Keeps touches away while the helpers are loading; showHelpers takes it down. Without the
    // animation it still does so, just with no sign to be seen.
    m_loading = RZTouchStopLayer::createTouchStopLayer(kMenuPriority);
    getBaseLayer()->addChild(m_loading, 1);
    if (Node* sign = RZSSPlayer::create(rzresource::common::LOADING_WORLD_ANIM.get(), 0)) {
        sign->setPosition(UtilityForKorvel::getGameWindowCenter());
        m_loading->addChild(sign);
    }
    const RZAppConfig& config = RZAppConfig::getInstance();
    // Replaces the list of an earlier load when the player has come back with another kind of
    // crew. It is a member because its answer may come after this method has returned.
    m_helpers = std::make_unique<HelperList>(
        HelperList::Wanted{.deckType = deckType(),
                           .position = helperPosition(),
                           .timeFactor = MstAreaModel::isMapGameQuest(m_choice.areaId)
                                             ? config.mapGameFriendTimeCoefficient
                                             : config.questFriendTimeCoefficient});
    m_helpers->load({this, &SelectHelperScene::showHelpers});
}

void SelectHelperScene::showHelpers() {
    m_loading->removeFromParent();
    m_loading = nullptr;
    // From here on the scene works with its own vector; m_helpers is not read again until load
    // makes a new one.
    std::vector<FriendData> helpers = std::move(m_helpers->getPlayers());
    const bool isFirstChallenge = isFirstChallengeQuest();
    if (isFirstChallenge) {
        // Without the player's own helpers: he learns here how much others help.
        std::erase_if(
            helpers, [](const FriendData& helper) { return helper.kind == FriendData::Kind::Own; });
    }
    // A lent helper takes the place of the whole list, whatever was filtered before. If none is
    // lent, the list stays as it was.
    if (const auto lent =
            m_choice.isDeckLent ? QuestDeparture::getLentHelper() : std::optional<FriendData>()) {
        helpers = {*lent};
    }
    FriendListLayer::Options options{
        .createRow = [this](const FriendData& helper) { return createRow(helper); },
        .tapped = [this](FriendRow* row, const FriendData* helper) { tapped(*row, helper); },
        .profileTapped =
            [this](const FriendData& helper) {
                SoundManager::playTapSE();
                addLayerAboveAllFront(UserProfileLayer::create(helper.userCode, kProfilePriority));
            },
        .iconHeld = [this](const FriendData& helper) { showDetails(helper); }};
    // The row without a helper is there if nobody else is, so that the player can go on even when
    // the filter above has emptied the list. Otherwise the configuration must allow it and this
    // must not be the first challenge. With a lent crew it is left out.
    if (!m_choice.isDeckLent &&
        (helpers.empty() ||
         (RZAppConfig::getInstance().enableQuestWithoutFriend && !isFirstChallenge))) {
        options.createLastRow = FriendRow::createWithoutHelper;
    }
    if (deckType() == DECK_TYPE_MAP_GAME) {
        options.moreOrders = {FRIEND_SORT_BOOST, FRIEND_SORT_CAPTURE};
    } else if (deckType() == DECK_TYPE_VINCLA) {
        options.moreOrders = {FRIEND_SORT_BOOST};
    }
    m_list = FriendListLayer::create(std::move(options));
    getBaseLayer()->addChild(m_list);
    m_list->show(std::move(helpers));
    m_list->setSortButtonVisible(m_choice.trailBeginnerTutorial <= 0);
    // Waits for the next tick, as makeRoom may replace the scene, which should not happen while
    // the HelperList is still calling back.
    scheduleOnce(&SelectHelperScene::makeRoom, 0);
}

void SelectHelperScene::makeRoom(float) {
    if (!Quest::kindOf(m_choice.areaId).needsRoom) {
        return;
    }
    // Null means that nothing stands in the way, and the player stays with the list.
    if (RZSceneBase* next = QuestDeparture::createFullBox(m_choice)) {
        replaceScene(next);
    }
}

FriendRow* SelectHelperScene::createRow(const FriendData& helper) {
    FriendRow* row = FriendRow::createForHelper(helper, Quest::kindOf(m_choice.areaId).boosts);
    row->getIcon()->setBoosts(deckType() == DECK_TYPE_MAP_GAME ? IconBoosts::IN_QUESTS
                              : deckType() == DECK_TYPE_VINCLA ? IconBoosts::IN_RAIDS
                                                               : IconBoosts::NONE);
    if (!isAllowed(helper)) {
        row->getIcon()->setMark(IconMark::Exclamation);
    }
    const auto event = findEvent(m_choice);
    // The mark is for leaders that the event knows; without an event nothing is looked up.
    if (event && EventCharacterBoosts::find(*event, helper.leader->characterId)) {
        row->getIcon()->setMark(IconMark::BoardGameBoost);
    }
    return row;
}

// On the board whoever has fought has to rest.
bool SelectHelperScene::isAllowed(const FriendData& helper) const {
    // Asked when the row is made and again on the tap, so the exclamation mark and the refusal
    // follow the same rule.
    return m_terms->limits.ofCharacters().allow(*helper.leader) &&
           !m_terms->hasFought(*helper.leader);
}

// ---- who it is ----------------------------------------------------------------------------------

void SelectHelperScene::tapped(FriendRow& row, const FriendData* helper) {
    SoundManager::playTapSE();
    // The row without a helper hands over null. Permission is checked before the pair, so a
    // forbidden pair gets the balloon and is not asked who goes first.
    if (!helper) {
        start(nullptr);
    } else if (!isAllowed(*helper)) {
        refuse(row);
    } else if (isUnit(*helper->leader)) {
        chooseMember(*helper);
    } else {
        showMenu(*helper);
    }
}

void SelectHelperScene::refuse(FriendRow& row) {
    constexpr engine::Point kPlace{112, 38};
    constexpr int kTag = 0x1000;
    // The tag shows that a balloon is still fading on this row, so quick taps do not pile up
    // several. Once it has removed itself, the next tap brings a new one.
    if (row.getChildByTag(kTag)) {
        return;
    }
    engine::Sprite* balloon =
        UtilityForLayout::safeCreateForCCSprite(text::INVALID_FRIEND_MESSAGE.get());
    balloon->setOpacity(0);
    balloon->setPosition(kPlace);
    row.addChild(balloon, 1, kTag);
    UIAnimation::fadeInOut(balloon,
                           engine::Call::create([balloon] { balloon->removeFromParent(); }), 1);
}

// Asks which of the helper's pair goes first.
void SelectHelperScene::chooseMember(const FriendData& helper) {
    // Holds a copy of the helper, as the reference need not last until the player decides. The
    // item's tag is the index of the member; it travels in the copy through showMenu and start
    // into toHelper.
    const auto chosen = [this, helper](engine::MenuItem* item) {
        SoundManager::playTapSE();
        FriendData member = helper;
        member.childIndex = item->getTag();
        close();
        showMenu(member);
    };
    const auto closed = [this] {
        SoundManager::playTapSE();
        close();
    };
    RZPopupWindow* popup = UtilityForPopup::createMultipleChildCharacterSelectPopup(
        {.character = *helper.leader, .chosen = chosen, .closed = closed});
    // Without a popup the menu opens at once, with the index that the helper came with.
    if (!popup) {
        showMenu(helper);
        return;
    }
    open(popup, kMemberPriority);
    UIAnimation::showPopup(popup);
}

void SelectHelperScene::showMenu(const FriendData& helper) {
    engine::Layer* panel = UtilityForFriend::createFriendLeaderCharacterDetailLayer(
        {.name = helper.nickname,
         .userId = helper.isFriend() ? helper.userCode : std::string(),
         .character = *helper.leader,
         .childCharacterIndex = helper.childIndex},
        true);
    using namespace rzlayout::publish_friend;
    // Each action that needs the helper has its own copy, because the buttons are pressed long
    // after this call is over. start gets the address of such a copy, which lasts no longer than
    // the button's callback.
    const struct {
        const std::string label;
        const rzlayout::Layout& layout;
        std::function<void()> act;
    } buttons[] = {
        {text::SELECT, SELECT_BUTTON, [this, helper] { start(&helper); }},
        {text::INFO, SHOW_INFO_BUTTON, [this, helper] { showDetails(helper); }},
        {text::BACK, BACK_BUTTON, [this] { close(); }},
    };
    std::vector<engine::MenuItem*> items;
    for (const auto& button : buttons) {
        RZCommonButton* item =
            RZCommonButton::createLargeButton(button.label, RZCommonButton::BUTTON_BROWN,
                                              FontCodes::FONT_COLOR_NORMAL, &button.layout);
        // Copies the action, since the array of buttons ends with this method.
        item->setCallback([act = button.act] {
            SoundManager::playTapSE();
            act();
        });
        items.push_back(item);
    }
    RZMenu* menu = RZMenu::create(items);
    menu->setPosition({0, 0});
    // One below the layer that stops touches, -601 against -600, so that the buttons are asked
    // first and still react.
    menu->setTouchPriority(kMenuPriority - 1);
    panel->addChild(menu);
    open(panel, kMenuPriority);
    // Comes last, so whoever overrides it finds the menu already open in m_opened.
    menuOpened(items);
}

void SelectHelperScene::showDetails(const FriendData& helper) {
    // Leaves m_opened alone: a visit begun from the menu does not close the menu.
    CharacterVisit::somebodyElses().of(*helper.leader).open(*this);
}

void SelectHelperScene::open(Node* content, int priority) {
    // Has to come first: it removes what was open before, and it makes the list visible again,
    // which would undo the hiding below. The list must exist by now.
    close();
    m_opened = RZTouchStopLayer::createBlackTouchStopLayer(priority);
    m_opened->addChild(content, 1);
    m_list->setVisible(false);
    getCommonMenu()->addLayerAboveHeaderMenu(m_opened);
}

void SelectHelperScene::close() {
    // m_opened is emptied before the layer goes. A second call finds null and does nothing, so
    // start may call this even when no menu was open.
    if (Node* opened = std::exchange(m_opened, nullptr)) {
        opened->removeFromParent();
        m_list->setVisible(true);
    }
}

// ---- away ---------------------------------------------------------------------------------------

void SelectHelperScene::start(const FriendData* helper) {
    // Going on without a helper writes an empty one, which also wipes out a helper taken before
    // the player came back from the crews.
    m_choice.helper = helper ? toHelper(*helper) : Quest::Helper();
    if (m_choice.trailBeginnerTutorial > 0) {
        // The crew that is lent to him has been explained before.
        m_choice.deckPosition =
            static_cast<int>(DeckManager::getInstance(deckType()).getActiveDeckNo()) + 1;
        topScene(new Quest::QuestScene(m_choice));
        return;
    }
    // The helper goes along twice: as values for the battle inside m_choice, and whole for the
    // scene of the crews.
    auto* crews = new CrewSelectionScene(
        m_choice, helper ? std::optional<FriendData>(*helper) : std::nullopt);
    // Only now, after the copy above: helper may point into the callback of a menu button, which
    // goes away with the menu.
    close();
    pushScene(crews);
}

// On the board the player may have gone over to the other kind of crews, for which friends put up
// others.
void SelectHelperScene::callbackFromPopScene() {
    openSlideinSceneTitle();
    // Elsewhere, or with the same kind of crews, the list on the screen still holds and nothing is
    // loaded again.
    if (!MstAreaModel::isMapGameQuest(m_choice.areaId) ||
        deckType() == QuestCrews::typeForBoard()) {
        return;
    }
    // Must be set before bringUpToDate, which takes both deck type and position from it.
    m_choice.deckType = QuestCrews::typeForBoard();
    if (m_list) {
        // With m_list null the back key does nothing until the new helpers are there.
        std::exchange(m_list, nullptr)->removeFromParent();
        bringUpToDate();
    }
}

void SelectHelperScene::backButtonPressed() {
    SoundManager::playTapSE();
    // Takes back one step at a time: first the layer over the list, then the popup for sorting,
    // then the scene itself. While the helpers are loading none of these applies.
    if (m_opened) {
        close();
    } else if (m_list && m_list->isSortPopupShown()) {
        m_list->closeSortPopup();
    } else if (m_list) {
        goBack();
    }
}

void SelectHelperScene::goBack() {
    // Whoever has come by the editor of the crews has it below.
    Quest::kindOf(m_choice.areaId).savesCrewsFirst ? popScene() : leave();
}

void SelectHelperScene::leave() {
    // The next scene is told that no battle took place, so this way out does not count as a
    // result.
    replaceScene(Quest::kindOf(m_choice.areaId)
                     .createNext({.quest = m_choice, .way = Quest::BattleEnd::NotBegun}));
}

bool SelectHelperScene::isFirstChallengeQuest() const {
    constexpr int kQuest = 4;
    // Looked up only if area and quest match. Once the quest is cleared, the player's own helpers
    // appear in its list again.
    return m_choice.areaId == MapGoal::DEFAULT_AREA_ID && m_choice.questId == kQuest &&
           !QuestDataManager::getQuestInfo(m_choice.areaId, kQuest).isClear();
}
