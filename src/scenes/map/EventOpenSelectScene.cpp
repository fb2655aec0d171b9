/*
 * Lets the player pick an event from a list and spend points to open it again. The points are
 * fetched first, then the event list is awaited, and only then are the list and its buttons built.
 * A tap on an entry copies it into m_chosen, which the information popup, the price check, the
 * confirmation and the server request read afterwards. checkPoints leads either to a recovery of
 * points and back to itself, or to the confirmation. A failed recovery or opening ends in
 * lookAgain, which fetches the present state before going on.
 */
#include "scenes/map/EventOpenSelectScene.h"

#include "data/event/EventOpenDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/event/MstEventOpenModel.h"
#include "db/models/user/UserConditionModel.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/map/EventLibraryList.h"
#include "scenes/map/EventOpenSelectInfoPopup.h"
#include "scenes/map/QuestInformationLayer.h"
#include "sound/SoundManager.h"
#include "text/event_open.h"
#include "ui/character/CharacterVisit.h"
#include "ui/character/SortFilterPopup.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/common.h"
#include "ui/layout/event_open.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/AskServer.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::event_open;

namespace {

EventOpenDataManager& data() {
    return EventOpenDataManager::getInstance();
}

// The words are centred at (125, 12), half of the fixed 250 by 24. They are not measured, so a
// longer text does not widen the frame.
engine::Node* createFramed(const std::string& words) {
    constexpr engine::Size kFrame{250, 24};
    auto* frame =
        engine::NineSlice::create("common_box_frame_01.png", {0, 0, 12, 12}, {4, 4, 4, 4});
    frame->setContentSize(kFrame);
    UtilityForKorvel::addChildAt(frame,
                                 RZLabelTTF::createNormalFont(words, RZLabelTTF::FONT_PATTERN_12),
                                 {kFrame.width / 2, kFrame.height / 2});
    return frame;
}

PopupRow inOrange(const std::string& words) {
    return {words, FontCodes::FONT_COLOR_ORANGE};
}

PopupButton opening(std::function<void()> then) {
    return {.label = text::OPEN, .then = std::move(then), .color = RZCommonButton::BUTTON_ORANGE};
}

PopupButton cancel() {
    return {.label = text::CANCEL, .isBack = true};
}

// Reads the points anew at each call. addList uses it for the first text and then hands the
// function itself to LiveText, so it has to work without arguments.
std::string pointsText() {
    return formatText(text::TOTAL_POINT.get(), data().getPoint(), data().getMaxPoint());
}

}  // namespace

// The list does not exist yet when this returns; it follows from the server's answer. The back key
// is enabled on failure as well as on success, and a failure goes straight back to the map.
void EventOpenSelectScene::initAppearance() {
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_CHARACTER);
    setSceneTitleWithBackButton(
        text::SCENE_TITLE, false,
        {rzlayout::common::TITLE_LABEL_EVENT_OPEN, UtilityForScene::title::MINI});
    startFade();
    const auto request = [](RZHttpAgent& agent, auto done) {
        data().syncReprintPointInfo(agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        m_isBackKeyEnabled = true;
        if (result == ASYNC_RESULT_SUCCESS) {
            data().waitEventOpenListLoaded({this, &EventOpenSelectScene::addList});
        } else {
            leave(false);
        }
    });
}

// ---- the list -----------------------------------------------------------------------------------

void EventOpenSelectScene::addList() {
    engine::Sprite* frame =
        UtilityForLayout::safeCreateForCCSprite(rzlayout::event_open::BUTTOM_FRAME.getFilename());
    frame->setAnchorPoint({0.5f, 0});
    frame->setPosition({UtilityForKorvel::getGameWindowCenter().x, 0});
    getBaseLayer()->addChild(frame);
    RZLabelTTF* points = RZLabelTTF::createNormalFont(pointsText(), RZLabelTTF::FONT_PATTERN_12);
    const engine::Size& size = frame->getContentSize();
    points->setAnchorPoint({0.5f, 1});
    points->setPosition({size.width / 2 + 35, size.height - 16});
    LiveText::keep(points, pointsText);
    frame->addChild(points);
    // The entry is copied because the popups and requests that follow outlive this call. It is
    // stored before showInformation, which takes no argument and reads m_chosen.
    const auto choose = [this](const EventOpenInfo& event) {
        if (!isBusy()) {
            m_chosen = event;
            SoundManager::playTapSE();
            showInformation();
        }
    };
    const auto look = [this](const EventOpenInfo& event) {
        if (!isBusy()) {
            CharacterVisit::highest().ofKind(event.character->characterId).open(*this);
        }
    };
    // Set before the title buttons are made, since showFilter works on m_list.
    m_list = EventLibraryList::create(data().getEventOpenList(), choose, look);
    getBaseLayer()->addChild(m_list);
    using namespace rzlayout;
    addTitleButton("common_filter_btn.png", common::TITLE_FUNCTION_BUTTON,
                   [this] { showFilter(); });
    addTitleButton(event_open::HELP_BUTTON.getFilename(), event_open::HELP_BUTTON,
                   [this] { showHelp(); });
    // The flag is set before the help opens, so the help comes up by itself once and after that
    // only from its button.
    if (!UserConditionModel::isShowedEventOpenHelpFlag()) {
        UserConditionModel::updateShowedEventOpenHelpFlag(true);
        showHelp();
    }
}

void EventOpenSelectScene::addTitleButton(const char* picture, const rzlayout::Layout& place,
                                          const std::function<void()>& action) {
    auto* item = RZMenuItemSprite::create(UtilityForLayout::safeCreateForCCSprite(picture));
    item->setPosition(place.getCenterPoint());
    item->enableTapAnimation();
    // The action is captured by value, because the parameter is a reference that may end with this
    // call. Whether the scene is busy is asked at the tap, and a tap at such a time does not even
    // make a sound.
    item->setCallback([this, action] {
        if (!isBusy()) {
            SoundManager::playTapSE();
            action();
        }
    });
    RZMenu* menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::TITLE);
    addLayerAboveSceneTitle(menu);
}

void EventOpenSelectScene::showHelp() {
    constexpr int kHeight = 240;
    showHelpPictures(*this, {rzlayout::event_open::HELP_SPRITE.getFilename()}, kHeight);
}

void EventOpenSelectScene::showFilter() {
    // Condition and flag are captured by value: they are applied from the callback given to close,
    // when the popup that passed them may be gone.
    const auto done = [this](const SortFilterCondition& condition, bool hasSeenFilters) {
        popups().close(
            [this, condition, hasSeenFilters] { m_list->setCondition(condition, hasSeenFilters); });
    };
    SortFilterPopup* popup = SortFilterPopup::create(
        m_list->getConditionToChange(),
        {.hasTags = false, .done = done, .priority = ScreenPopups::BUTTON_PRIORITY});
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    popups().show(popup, [this] { popups().close(); });
}

void EventOpenSelectScene::showInformation() {
    EventOpenSelectInfoPopup::Actions actions;
    // The open action stays unset for an event that is already open or runs anyway, so the way to
    // checkPoints and the payment is not offered for it.
    if (!data().isOpen(m_chosen) && !EventOpenDataManager::runsAnyway(m_chosen)) {
        actions.open = [this] {
            closeInformation();
            checkPoints();
        };
    }
    actions.close = [this] { closeInformation(); };
    actions.showCharacter = [this](const CharacterDataDetail& character) {
        CharacterVisit::highest().of(character).open(*this);
    };
    actions.showQuest = [this](const QuestInfo& quest) {
        popups().add(QuestInformationLayer::create(*this, quest, {}, TouchPriority::POPUP));
    };
    m_information = EventOpenSelectInfoPopup::create(
        m_chosen, EventOpenDataManager::loadQuests(m_chosen), actions);
    popups().add(m_information);
}

// Needs an information popup to be there. The member is emptied in the same step that removes the
// node, so no pointer to a removed child stays behind.
void EventOpenSelectScene::closeInformation() {
    SoundManager::playTapSE();
    std::exchange(m_information, nullptr)->removeFromParent();
}

// ---- opening ------------------------------------------------------------------------------------

void EventOpenSelectScene::checkPoints() {
    // Having exactly the price is enough: with 50 points and a price of 50 the player is asked to
    // open, with 49 he is offered a recovery. recover comes back here after a success, so the
    // balance is weighed again.
    data().getPoint() < EventOpenDataManager::getOpenReprintPoint(m_chosen.type) ? offerRecovery()
                                                                                 : askToOpen();
}

void EventOpenSelectScene::offerRecovery() {
    const int points = data().getPoint();
    const int most = data().getMaxPoint();
    const int items = data().getRecoverItemCount();
    const PopupButton recovery{.label = text::RECOVERY,
                               .then = [this] { recover(); },
                               .when = [items] { return items > 0; }};
    // The framed row shows a recovery as adding one full maximum, with twice the maximum as the
    // ceiling. At a maximum of 100, 30 points become 130, while 120 become 200 and not 220.
    popups().show({.rows = {text::RECOVERY_CONFIRM, 8,
                            items > 0 ? std::string() : text::RECOVERY_NO_ITEM.get(), 8,
                            inOrange(formatText(text::RECOVERY_HAS_ITEM.get(), items)), 8,
                            createFramed(formatText(text::RECOVERY_POINT.get(), points,
                                                    std::min(points + most, 2 * most), most)),
                            8, PopupRow::red(text::RECOVERY_ATTENTION), 8},
                   .buttons = {recovery, cancel()}});
}

void EventOpenSelectScene::recover() {
    const auto request = [](RZHttpAgent& agent, auto done) {
        data().reprintPointRecovery(agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            popups().showNotice(text::RECOVERED_POINT, [this] { checkPoints(); });
        } else {
            lookAgain();
        }
    });
}

// checkPoints comes before this, so the remainder in the framed row does not fall below zero: 80
// points and a price of 50 show 80 and 30. The limit is looked up when the button is tapped, not
// when the popup is built, and may lead to a second question.
void EventOpenSelectScene::askToOpen() {
    const int price = EventOpenDataManager::getOpenReprintPoint(m_chosen.type);
    const int64_t seconds = MstEventOpenModel::getReleaseSecond(getCategoryString(m_chosen.type));
    popups().show(
        {.rows = {text::OPEN_CONFIRM, 8,
                  inOrange(formatText(text::OPEN_TIME.get(), UtilityForDateTime::timeStr(seconds))),
                  8, inOrange(formatText(text::OPEN_NEED_POINT.get(), price)), 8,
                  createFramed(formatText(text::OPEN_HAS_POINT.get(), data().getPoint(),
                                          data().getPoint() - price, data().getMaxPoint())),
                  8},
         .buttons = {opening([this] { data().isOpenLimit() ? askToReplace() : open(); }),
                     cancel()}});
}

void EventOpenSelectScene::askToReplace() {
    popups().show({.rows = {text::OPEN_LIMIT}, .buttons = {opening([this] { open(); }), cancel()}});
}

void EventOpenSelectScene::open() {
    const auto request = [this](RZHttpAgent& agent, auto done) {
        data().reprintEventOpen(m_chosen, agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        result == ASYNC_RESULT_SUCCESS ? opened() : lookAgain();
    });
}

// The server may have opened the event and taken the points all the same.
void EventOpenSelectScene::lookAgain() {
    // Two requests run in turn. The result of the first is dropped, so the user data is renewed
    // even if the points could not be fetched, and done is passed on to the second.
    const auto request = [this](RZHttpAgent& agent, auto done) {
        data().syncReprintPointInfo(agent, [done](RZHttpAgent& same, ASYNC_RESULT) {
            UserDataManager::renewUserData(same, done);
        });
    };
    // The result does not count here, only whether the chosen event is open now. If it is not, the
    // player stays in this scene and can choose again.
    askServer(this, request, [this](ASYNC_RESULT) {
        if (data().isOpen(m_chosen)) {
            opened();
        }
    });
}

// The bonuses are moved out of the manager and an empty list is left in their place, so they are
// not shown a second time. The scene is left from the callback that follows the gifts.
void EventOpenSelectScene::opened() {
    GiftsLayer::show(*this, std::exchange(data().getBonuses(), {}), [this] { leave(true); });
}

// ---- leaving ------------------------------------------------------------------------------------

void EventOpenSelectScene::backButtonPressed() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        leave(false);
    }
}

// The flag picks both the transition and the tab of the map. Going back and a failed first request
// count as nothing opened and lead to the Challenge tab.
void EventOpenSelectScene::leave(bool hasOpened) {
    replaceScene(new AreaMapScene(
        {.type = hasOpened ? MapGoal::TRANSITION_ENTER : MapGoal::TRANSITION_EVENT_OPENING,
         .areaId = MstAreaModel::SPECIAL_AREA_ID,
         // What he has opened lies in the first tab.
         .category = static_cast<int>(hasOpened ? MapTab::Attention : MapTab::Challenge)}));
}
