/*
 * Shows the rooms waiting for a second player and takes the player into one of them. The scene
 * works in two ways, set by whether m_quest holds a quest: with one, its rooms are listed and a
 * room can be made or a partner matched; without one, each room brings its own quest and a
 * passcode can be typed. The server's answer fills m_rows, from which the list builds its rows by
 * index. Joining, making and the passcode all run through enter() and openLobby(), while matching
 * goes straight to the quest scene.
 */
#include "scenes/coop/CoopRoomsScene.h"

#include <algorithm>

#include "battle/data/QuestChoice.h"
#include "data/character/CharacterDataDetail.h"
#include "data/deck/DeckManager.h"
#include "data/quest/QuestDataManager.h"
#include "data/social/ImportantNewsCheck.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserStaminaChecker.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "scenes/coop/CoopHeader.h"
#include "scenes/coop/CoopLobbyScene.h"
#include "scenes/coop/CoopQuestScene.h"
#include "scenes/coop/NewRoomPopup.h"
#include "scenes/quest/QuestScene.h"
#include "sound/SoundManager.h"
#include "text/PlayerTexts.h"
#include "text/misc_menu.h"
#include "text/multi_quest_event_room_select.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/coop/CoopParts.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/social/PlateRow.h"
#include "ui/social/RowList.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/RZTouchStopLayer.h"

using engine::Node;
using engine::Point;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace text = rzresource::multi_quest_event_room_select;

namespace {

const engine::Rect kListArea{10, 118, 300, 292};
constexpr engine::Size kRowSize{300, 76};
constexpr float kQuestPlate = 15;  // above the row of a friend
constexpr float kButtons = 82;
// Tag of the join picture inside a row, by which the tap handler finds it again.
constexpr int kJoin = 1;

// Looks in one fixed area and narrows the id to int. Callers test the questId of the result to
// learn whether a quest was found.
QuestInfo findQuest(int64_t questId) {
    return QuestDataManager::getQuestInfo(MstAreaModel::MULTI_QUEST_EVENT_AREA_ID,
                                          static_cast<int>(questId));
}

}  // namespace

// Builds the children before asking for the rooms, since show() uses the list, the empty box and
// the reload button without testing them for null.
void CoopRoomsScene::initAppearance() {
    addFrame();
    getCommonMenu()->setDayChangeChecked(true);
    const auto back = [this] { backButtonCallback(); };
    m_header = m_quest ? CoopHeader::create(*this, *m_quest, back)
                       : CoopHeader::create(*this, text::HEADER_TITLE_FRIEND_COOP, back);
    getBaseLayer()->addChild(m_header, 4);
    // Rows are 76 high for a quest's rooms and 76 + 15 = 91 where each carries its quest's plate
    // on top. The callbacks index m_rows, so the count given to the list must match it.
    m_list =
        RowList::create({.area = kListArea,
                         .rowSize = {kRowSize.width, kRowSize.height + (m_quest ? 0 : kQuestPlate)},
                         .gap = 5,
                         .createRow = [this](size_t index) { return createRow(m_rows[index]); },
                         .tapped =
                             [this](size_t index, Node& row, const Point& place) {
                                 // The row itself doesn't react: a tap has to fall on the join
                                 // picture, and is dropped while the scene is busy.
                                 if (!isBusy() && PlateRow::isOn(row.getChildByTag(kJoin), place)) {
                                     SoundManager::playTapSE();
                                     join(m_rows[index]);
                                 }
                             }});
    getBaseLayer()->addChild(m_list, 2);
    addButtons();
    scheduleUpdate();
    load();
}

void CoopRoomsScene::addButtons() {
    addChildAt(getBaseLayer(), safeCreateForCCSprite("common_grd_bottom.png"),
               {UtilityForKorvel::getWinSize().width / 2, 0}, {0.5f, 0});
    // Every button made here shares the same guards: a busy scene swallows the tap silently, then
    // the sound plays, and the action follows if the event is still running.
    const auto add = [this](const char* picture, float x, void (CoopRoomsScene::*action)()) {
        return CoopParts::addButton(getBaseLayer(), picture, {x, kButtons}, {0.5f, 0.5f},
                                    [this, action] {
                                        if (!isBusy()) {
                                            SoundManager::playTapSE();
                                            // Tested at each tap, not when the button is built, as
                                            // the screen can stay open for long. The first load()
                                            // from initAppearance() doesn't pass through here.
                                            if (isEventRunning()) {
                                                (this->*action)();
                                            }
                                        }
                                    });
    };
    // Both actions in this branch read m_quest without testing it, so their buttons must not be
    // offered when there is no quest.
    if (m_quest) {
        add("fight_together_btn_room_matching.png", 44, &CoopRoomsScene::playWithAnybody);
        add("fight_together_btn_room_create.png", 160, &CoopRoomsScene::makeRoom);
    } else {
        add("fight_together_btn_room_search.png", 44, &CoopRoomsScene::findByPasscode);
    }
    // Kept because show() disables it after a load and update() enables it again.
    m_reload = add("fight_together_btn_reload_list.png", 276, &CoopRoomsScene::load);

    constexpr engine::Size kBox{270, 100};
    m_empty = engine::NineSlice::create("common_box_frame_02.png", {0, 0, 12, 12}, {5, 5, 2, 2});
    m_empty->setContentSize(kBox);
    addChildAt(
        m_empty,
        RZTextArea::createTextAreaAutoResizeHeight(
            text::ROOM_EMPTY_TEXT, 250,
            {.pattern = FontCodes::FONT_PATTERN_13, .alignment = FontCodes::FONT_ALIGNMENT_CENTER}),
        {kBox.width / 2, kBox.height / 2});
    addChildAt(getBaseLayer(), m_empty, {160, 264});
    // Hidden until an answer has come, so that the list isn't called empty while it is still
    // loading.
    m_empty->setVisible(false);
}

void CoopRoomsScene::load() {
    // The id is copied into the request, which therefore needs nothing from the scene while it
    // runs. Without a quest an empty optional is passed.
    const auto request = [quest = m_quest ? std::optional<int64_t>(m_quest->questId)
                                          : std::nullopt](RZHttpAgent& agent, auto done) {
        CoopRequests::fetchRooms(quest, agent, done);
    };
    askServer(this, request, [this](ASYNC_RESULT result, const CoopRequests::Entries& rooms) {
        show(result, rooms);
    });
}

// Takes the rooms by value so that they can be moved into the rows. A failed request leaves for
// the top and keeps the old rows untouched.
void CoopRoomsScene::show(ASYNC_RESULT result, CoopRequests::Entries rooms) {
    constexpr int64_t kRest = 3000;
    // Set before the result is looked at, so it holds after a failure as well.
    m_isBackKeyEnabled = true;
    if (result != ASYNC_RESULT_SUCCESS) {
        goToTop();
        return;
    }
    // The old rows go first; the list is given the new count further down in this same call,
    // before it can ask for an index that no longer exists.
    m_rows.clear();
    for (CoopRoomEntry& room : rooms) {
        // With a quest set, each room gets that quest and its own questId isn't looked at;
        // otherwise the quest is looked up room by room.
        const QuestInfo quest = m_quest ? *m_quest : findQuest(room.questId);
        // createRow() dereferences the host and its leader without a test, so this filter is what
        // keeps it from a null pointer. Rooms whose quest isn't found are dropped too.
        if (room.host && room.host->leader && quest.questId > 0) {
            m_rows.push_back({std::move(room), quest});
        }
    }
    m_empty->setVisible(m_rows.empty());
    m_list->show(m_rows.size());
    // Reloading rests for three seconds after each successful answer. An answer at 10000 ms makes
    // the button usable in the first update at 13000 ms or later. The monotonic clock keeps a
    // change of the device's time from stretching or cutting this.
    CoopParts::setUsable(m_reload, false);
    m_reloadAt = Clock::monotonicMilliseconds() + kRest;
}

// Setting m_reloadAt back to 0 makes the button change once per load and not in every frame.
void CoopRoomsScene::update(float dt) {
    if (m_reloadAt > 0 && Clock::monotonicMilliseconds() >= m_reloadAt) {
        m_reloadAt = 0;
        CoopParts::setUsable(m_reload, true);
    }
}

// Needs a host with a leader, which show() ensures for all that is in m_rows. Everything is placed
// from the row's lower left corner, so the plate on top doesn't shift the rest.
Node* CoopRoomsScene::createRow(const Row& row) const {
    constexpr int kSmall = FontCodes::FONT_PATTERN_10;
    constexpr auto kTiny = FontCodes::FONT_PATTERN_9;
    const CoopPlayer& host = *row.room.host;
    Node* whole = Node::create();
    // Stays at 76 in the taller rows as well; the quest's plate is put at 76 - 3 = 73 and reaches
    // out above this size.
    whole->setContentSize(kRowSize);
    addChildAt(whole, safeCreateForCCSprite("fight_together_base_room.png"), {0, 0}, {0, 0});
    CoopParts::addLine(whole, host.nickname, {66, 55, 160, 16}, FontCodes::FONT_PATTERN_10, true);
    CoopParts::addNumber(whole, std::to_string(host.level), RZLabelAtlas::FONT_TYPE_NUMBER_14_3,
                         100, 124, 47);
    auto* icon = RZCharacterIconSprite::create(*host.leader);
    icon->setScale(0.95f);
    if (host.leader->hasChildCharacters) {
        icon->addMultipleCharacterChildIcon();
    }
    icon->showTypeIcon(true);
    icon->showStyleIcon(true);
    icon->selfUpdate();
    addChildAt(whole, icon, {33, 46});
    CoopParts::addLuck(whole, *host.leader, 20, 50, 11);
    addChildAt(whole, RZLabelTTF::createNormalFont(host.bounty, kTiny), {226, 47}, {1, 0.5f});
    // The furthest quest of the host is optional: an id of 0 skips the lookup, and an id without a
    // quest leaves the line out.
    if (const QuestInfo furthest =
            row.room.hostMaxQuestId > 0 ? findQuest(row.room.hostMaxQuestId) : QuestInfo();
        furthest.questId > 0) {
        CoopParts::addLine(whole, furthest.questTitle, {114, 23, 114, 14}, kSmall);
    }
    if (row.room.isHostFellow || row.room.isHostAllianceMember) {
        // A host who is both a friend and in the alliance gets the friend's mark, as there is one
        // place for the two.
        addChildAt(whole,
                   safeCreateForCCSprite(row.room.isHostFellow ? "friend_list_friend.png"
                                                               : "friend_list_alliance_member.png"),
                   {255, 63});
    }
    // The age is worked out in seconds when the row is built; it doesn't count on by itself
    // afterwards.
    addChildAt(
        whole,
        RZLabelTTF::createNormalFont(timeAgoText(Clock::wallSeconds() - row.room.createdAt), kTiny),
        {238, 47}, {0, 0.5f});
    addChildAt(whole, safeCreateForCCSprite("fight_together_btn_join.png"), {240, 5}, {0, 0},
               kJoin);
    // Tags stand 56 apart from 92 on: the first at 92, the second at 148, the third at 204. The
    // purpose's number picks the picture, so a new purpose needs a picture of that name.
    float x = 92;
    for (const int purpose : row.room.purposes) {
        constexpr float kStep = 56;
        Node* tag =
            safeCreateForCCSprite("fight_together_room_tag_" + std::to_string(purpose) + ".png");
        tag->setScale(0.75f);
        addChildAt(whole, tag, {x, 12});
        x += kStep;
    }
    if (!m_quest) {
        Node* plate = safeCreateForCCSprite("fight_together_base_difficulty.png");
        addChildAt(whole, plate, {3, kRowSize.height - 3}, {0, 0});
        CoopParts::addLine(plate, row.quest.questTitle, {15, 2, 150, 14}, kSmall);
    }
    return whole;
}

// ---- getting in ---------------------------------------------------------------------------------

void CoopRoomsScene::join(const Row& row) {
    if (!isEventRunning()) {
        return;
    }
    // Where the rooms are those of a quest, its stamina was checked before they were shown.
    const int needed = row.quest.getStamina();
    // Among mixed quests the stamina needed differs from row to row, so it is checked here. If it
    // falls short, the header offers more and the server isn't asked.
    if (!m_quest && !UserStaminaChecker().check(needed)) {
        m_header->offerStamina(needed);
        return;
    }
    // The id is copied because row refers into m_rows, which a later load empties.
    enter(
        [id = row.room.id](RZHttpAgent& agent, CoopRequests::Entered entered) {
            CoopRequests::join(id, agent, std::move(entered));
        },
        text::ERROR_ROOM_JOIN);
}

void CoopRoomsScene::makeRoom() {
    NewRoomPopup::show(*this, [this](int scope, const std::vector<int64_t>& purposes) {
        // Asked again although the button did so already, since the event may end while the popup
        // is open.
        if (!isEventRunning()) {
            return;
        }
        // Reads m_quest at the time the popup answers, so this needs a scene that was made with a
        // quest.
        enter(
            [quest = m_quest->questId, scope, purposes](RZHttpAgent& agent,
                                                        CoopRequests::Entered entered) {
                CoopRequests::make(quest, scope, purposes, agent, std::move(entered));
            },
            text::ERROR_ROOM_CREATE);
    });
}

void CoopRoomsScene::findByPasscode() {
    constexpr int kLength = 5;
    RZPopupEditBox* box = RZPopupEditBox::create(1);
    box->setMaxLength(kLength);
    box->setInputMode(engine::InputMode::SingleLine);
    box->setInputFlag(engine::InputFlag::Sensitive);
    box->setDefaultTouchPriority(ScreenPopups::BUTTON_PRIORITY);
    // The text is read when the button is tapped, not when the popup is built. The raw pointer
    // holds as long as the popup keeps the box; the button is marked to stay, so another code can
    // be typed after a refusal.
    const auto join = [this, box] {
        if (isEventRunning()) {
            enter(
                [code = box->getText()](RZHttpAgent& agent, CoopRequests::Entered entered) {
                    CoopRequests::joinByPasscode(code, agent, std::move(entered));
                },
                text::ERROR_ROOM_JOIN);
        }
    };
    popups().show({.title = text::FIND_ROOM_BY_ROOM_CODE,
                   .isTitleOnBand = true,
                   .rows = {8,
                            text::ENTER_ROOM_CODE,
                            box,
                            {text::ROOM_CODE_HINTS, FontCodes::FONT_PATTERN_11}},
                   .buttons = {{.label = text::JOIN_ROOM, .then = join, .stays = true},
                               {.label = rzresource::misc_menu::CANCEL, .isBack = true}}});
}

// The three ways in differ in their request and in the text shown on failure; what follows the
// answer is the same for them and is decided here.
void CoopRoomsScene::enter(const CoopEntrance::Request& request, const std::string& failure) {
    // The text is captured by value, since the reference may be gone when the answer comes.
    CoopEntrance::enter(
        *this, request,
        [this, failure](ASYNC_RESULT result, bool isSignedIn, std::optional<CoopRoom> room) {
            // A room decides before anything else, and the result isn't consulted then. Without a
            // room, isSignedIn being false shows the caller's text and stays here; being true, it
            // leaves the result to hasLeftAfter().
            if (room) {
                openLobby(std::move(*room));
            } else if (!isSignedIn) {
                popups().showNotice(failure);
            } else {
                hasLeftAfter(result);
            }
        });
}

void CoopRoomsScene::openLobby(CoopRoom room) {
    const QuestInfo quest = m_quest ? *m_quest : findQuest(room.entry().questId);
    // The player is already in the room at this point, so without a quest to play the room must be
    // left first; the notice follows from the callback.
    if (quest.questId == 0) {
        CoopEntrance::leave(*this, room.entry().id,
                            [this] { popups().showNotice(text::ERROR_ROOM_JOIN); });
        return;
    }
    // The last argument is true when the player came from the list without a fixed quest. The room
    // is moved, so it can't be read after this.
    topScene(new CoopLobbyScene(std::move(room), quest, !m_quest));
}

// ---- with whoever comes next --------------------------------------------------------------------

void CoopRoomsScene::playWithAnybody() {
    // The news check comes before the departure, and anything but success ends in hasLeftAfter()
    // without leaving for the quest.
    askServer(this, checkImportantNews, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            depart();
        } else {
            hasLeftAfter(result);
        }
    });
}

// Reads m_quest without a test, which holds because its button is made just when there is a quest.
void CoopRoomsScene::depart() {
    Quest::QuestChoice choice;
    choice.areaId = m_quest->areaId;
    choice.questId = m_quest->questId;
    choice.deckType = DECK_TYPE_MULTI_QUEST_EVENT;
    // Decks are counted from 0 in the manager but from 1 in the choice: active deck 0 becomes
    // position 1.
    choice.deckPosition = static_cast<int>(
        DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT).getActiveDeckNo() + 1);
    choice.multiBattleData.isMultiBattle = true;
    // Laid over everything before the fade begins, so that no tap can start something else while
    // the scene is on its way out.
    popups().add(RZTouchStopLayer::createTouchStopLayer(TouchPriority::ABOVE_ALL));
    SoundManager::playBGM("coop_adventures_departure.awb");
    // The choice is copied into the callback, as the local one is gone by the time the fade ends.
    endFade([this, choice] { topScene(new Quest::QuestScene(choice)); });
}

// Goes back to where the scene belongs: a new list of quests if it was made for one, otherwise the
// top.
void CoopRoomsScene::backButtonPressed() {
    if (isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    if (m_quest) {
        topScene(new CoopQuestScene());
    } else {
        goToTop();
    }
}
