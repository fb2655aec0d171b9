/*
 * Runs the screen of one room for two players. Each frame update() lets m_lobby advance, then
 * carries out what the lobby has come to: phase changes, server calls, a changed crew position,
 * the sound of an arrival and the redrawing of m_view. Messages from LiveRoom, taps and server
 * answers go into m_lobby, and their effects are picked up by the next update(). The screen ends
 * in one of two ways, goBack() to the rooms or depart() to the battle, and both set m_isOver so
 * that later frames do nothing.
 */
#include "scenes/coop/CoopLobbyScene.h"

#include "battle/data/QuestChoice.h"
#include "data/coop/CoopRequests.h"
#include "data/deck/DeckManager.h"
#include "data/user/UserDataManager.h"
#include "framework/platform/AppBridge.h"
#include "framework/platform/WNToast.h"
#include "scenes/coop/CoopLobbyView.h"
#include "scenes/coop/CoopRoomsScene.h"
#include "scenes/map/QuestInformationLayer.h"
#include "scenes/quest/QuestScene.h"
#include "sound/SoundManager.h"
#include "text/initialize.h"
#include "text/multi_quest_event_room_matching.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/widgets/RZTouchStopLayer.h"

using Phase = CoopLobby::Phase;

namespace text = rzresource::multi_quest_event_room_matching;

namespace {

DeckManager& crews() {
    return DeckManager::getInstance(DECK_TYPE_MULTI_QUEST_EVENT);
}

// Pages count from 0, positions in a room from FIRST_COOP_POSITION. phaseChanged() and depart()
// subtract the same constant to get back to a page, so the three must change together.
int positionOf(size_t page) {
    return FIRST_COOP_POSITION + static_cast<int>(page);
}

}  // namespace

CoopLobbyScene::CoopLobbyScene(CoopRoom room, const QuestInfo& quest, bool isFromFriends)
    : m_lobby(std::move(room), UserDataManager::getInstance().createUserData().getUserId(),
              positionOf(crews().getActiveDeckNo())),
      m_quest(quest),
      m_isFromFriends(isFromFriends) {}

void CoopLobbyScene::initAppearance() {
    addFrame();
    getCommonMenu()->getFooter().setEnabled(false);
    m_view = CoopLobbyView::create(
        *this, m_quest, m_lobby.room(),
        {.back = [this] { backButtonCallback(); },
         .submit = [this] { submit(); },
         .information = [this] { showInformation(); },
         .copyPasscode = [this] { copyPasscode(); },
         .turned = [this](size_t page) { m_lobby.choosePosition(positionOf(page)); }});
    getBaseLayer()->addChild(m_view);
    m_view->show(m_lobby);
    LiveRoom::getInstance().addListener(this);
    // Something may have come before this listened.
    roomChanged();
    scheduleUpdate();
    m_isBackKeyEnabled = true;
}

void CoopLobbyScene::roomChanged() {
    const LiveRoom& live = LiveRoom::getInstance();
    // Just the last message in the list is heard, and one from another kind of room is ignored.
    if (live.getKind() == RoomKind::CoopRoom && !live.messages().empty()) {
        m_lobby.hear(live.messages().back()->json);
    }
}

void CoopLobbyScene::update(float dt) {
    if (m_isOver) {
        return;
    }
    // The order of the steps matters: the phase is compared after the lobby has advanced, so a
    // change made by an answer, a message or a tap since the last frame is also caught here. A
    // phase that comes and goes between two frames never reaches phaseChanged().
    m_lobby.update(dt, isBusy());
    if (m_lobby.phase() != m_phase) {
        m_phase = m_lobby.phase();
        phaseChanged();
    }
    if (const CoopLobby::Call call = m_lobby.takeCall(); call != CoopLobby::Call::None) {
        ask(call);
    }
    writePosition();
    if (m_lobby.takeArrival()) {
        SoundManager::playSE("se_quest_coop.ogg");
    }
    m_view->show(m_lobby);
    // left() stays empty until the lobby is done with the room. What it then holds tells whether
    // the server answered, which goBack() needs.
    if (m_lobby.left()) {
        goBack();
    }
}

// ---- requests -----------------------------------------------------------------------------------

void CoopLobbyScene::ask(CoopLobby::Call call) {
    // Each call gets a number, and its answer counts only while no later call has been made. If
    // call 1 is still open when call 2 goes out, m_lastCall is 2, so the answer to 1 is dropped
    // and the answer to 2 gets through.
    const int number = ++m_lastCall;
    const auto done = [this, call, number](CoopLobby::Answer answer, const JsonTree& reply,
                                           const std::string& reason) {
        if (number == m_lastCall) {
            answered(call, answer, reply, reason);
        }
    };
    CoopRequests::ask(call, m_lobby.room().entry().id, m_lobby.sentPosition(),
                      RZHttpAgent::getInstance(), whileAlive(this, done));
}

void CoopLobbyScene::answered(CoopLobby::Call call, CoopLobby::Answer answer, const JsonTree& reply,
                              const std::string& reason) {
    // The lobby must take the answer first, because the test below reads the phase that results
    // from it. The server's reason is shown only if the refusal has brought the player back to
    // choosing.
    m_lobby.answer(call, answer, reply);
    if (call == CoopLobby::Call::Ready && answer == CoopLobby::Answer::Refused && !reason.empty() &&
        m_lobby.phase() == Phase::Choosing) {
        // The cover goes now and not at the next update(), since it takes touches above all else
        // and would keep the player from closing the notice.
        cover();
        popups().showNotice(reason);
    }
}

void CoopLobbyScene::writePosition() {
    LiveRoom& live = LiveRoom::getInstance();
    if (!live.isOpen() || live.getKind() != RoomKind::CoopRoom) {
        return;
    }
    // The position is taken from the lobby only after the connection has been found open, so a
    // choice made before that stays with the lobby until it can be written. Host and guest each
    // write a field of their own.
    if (const auto position = m_lobby.takePosition()) {
        live.writeNumber(
            RoomKind::CoopRoom,
            m_lobby.room().isHost() ? "host_user_deck_position" : "guest_user_deck_position",
            *position,
            whileAlive(this, [this](bool isWritten) { m_lobby.positionPosted(isWritten); }));
    }
}

// Covers the screen while the server is told something.
void CoopLobbyScene::cover() {
    const Phase phase = m_lobby.phase();
    const bool isWaiting = phase == Phase::Telling || phase == Phase::Leaving;
    // Can be called again in the same phase without effect: a cover is made only if there is none,
    // and m_cover is weak, so it is empty once the layer is gone.
    if (!isWaiting && m_cover) {
        m_cover->takeOff();
    } else if (isWaiting && !m_cover) {
        m_cover = RZCommunicationLayer::overwrapLayer(getCommonMenu());
        m_cover->setTouchPriority(TouchPriority::ABOVE_ALL);
        m_cover->setDimmed(phase == Phase::Leaving);
    }
}

// ---- phases -------------------------------------------------------------------------------------

void CoopLobbyScene::phaseChanged() {
    cover();
    // A sent position of 0 or less means that none was sent, and then the active crew stays as it
    // was. FIRST_COOP_POSITION + 2 saves crew 2, counted from 0.
    if ((m_phase == Phase::Ready || m_phase == Phase::Departing) && m_lobby.sentPosition() > 0) {
        crews().saveActiveDeckNo(static_cast<size_t>(m_lobby.sentPosition() - FIRST_COOP_POSITION));
    }
    if (m_phase == Phase::Ending || m_phase == Phase::Departing) {
        // What is open speaks of a room that is over.
        popups().removeAll();
        // This has to come before tellEnd() and depart(), which put up popups of their own that
        // would otherwise be removed as well.
        if (m_information) {
            m_information->removeFromParent();
        }
    }
    if (m_phase == Phase::Ending) {
        tellEnd();
    } else if (m_phase == Phase::Departing) {
        depart();
    }
}

void CoopLobbyScene::tellEnd() {
    // The player leaves only when he closes the notice. leave() then sets the lobby going, and
    // update() calls goBack() once left() has a value.
    popups().showNotice(m_lobby.end() == CoopLobby::End::Dissolved
                            ? text::DISSOLVED_ROOM
                            : rzresource::initialize::RETRY_UNDER_GOOD_NETWORK_CONDITION,
                        [this] { m_lobby.leave(); });
}

void CoopLobbyScene::goBack() {
    m_isOver = true;
    LiveRoom& live = LiveRoom::getInstance();
    // Without the server's answer, only tellWhenGone() can still free his place in the room.
    if (*m_lobby.left()) {
        live.cancelTellWhenGone();
    }
    live.leave();
    topScene(m_isFromFriends ? new CoopRoomsScene() : new CoopRoomsScene(m_quest));
}

void CoopLobbyScene::depart() {
    m_isOver = true;
    const CoopRoom& room = m_lobby.room();
    const CoopPlayer& partner = m_lobby.partner();
    Quest::QuestChoice choice;
    choice.areaId = m_quest.areaId;
    choice.questId = m_quest.questId;
    choice.deckType = DECK_TYPE_MULTI_QUEST_EVENT;
    // If no position was ever sent, the crew now in view is taken.
    const int position =
        m_lobby.sentPosition() > 0 ? m_lobby.sentPosition() : positionOf(m_view->getPage());
    // The battle counts crews from 1: FIRST_COOP_POSITION + 2 becomes 3.
    choice.deckPosition = position - FIRST_COOP_POSITION + 1;
    Quest::CoopBattle& battle = choice.multiBattleData;
    battle.isMultiBattle = true;
    battle.realtimeDatabaseUrl = room.realtimeDatabaseUrl();
    battle.userCoopRoomId = room.entry().id;
    battle.isHostUser = battle.isTurnFirst = room.isHost();
    battle.partnerUserId = partner.userId;
    battle.partnerNickname = partner.nickname;
    // His place must not be freed when he goes on to the battle. Unlike goBack(), this does not
    // leave the live room.
    LiveRoom::getInstance().cancelTellWhenGone();
    m_view->show(m_lobby);
    popups().add(RZTouchStopLayer::createTouchStopLayer(TouchPriority::ABOVE_ALL));
    SoundManager::playBGM("coop_adventures_departure.awb");
    // The choice is copied into the callback, as the local one is gone before the fade ends.
    endFade([this, choice] { topScene(new Quest::QuestScene(choice)); });
}

// ---- what the player does -----------------------------------------------------------------------

void CoopLobbyScene::submit() {
    // While a crew is being turned, the page in view is not settled, so the tap is ignored.
    if (isBusy() || m_view->isTurning()) {
        return;
    }
    SoundManager::playTapSE();
    m_lobby.submit();
}

void CoopLobbyScene::askWhetherToLeave() {
    popups().show(
        {.rows = {m_lobby.room().isHost() ? text::CONFIRM_DISSOLVE_ROOM : text::CONFIRM_LEAVE_ROOM},
         .buttons = {Popup::yes([this] { m_lobby.leave(); }), Popup::no()}});
}

void CoopLobbyScene::backButtonPressed() {
    if (isBusy()) {
        return;
    }
    // In the grace phase, going back does the same as the main button, and submit() plays the tap
    // sound itself. In other phases in which he can't leave, nothing happens.
    if (m_lobby.canLeave()) {
        SoundManager::playTapSE();
        askWhetherToLeave();
    } else if (m_lobby.phase() == Phase::Grace) {
        submit();
    }
}

void CoopLobbyScene::showInformation() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        m_information = QuestInformationLayer::createForTwo(*this, m_quest, false);
        popups().add(m_information.get());
    }
}

void CoopLobbyScene::copyPasscode() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        setStringToClipboard(m_lobby.room().passcode().c_str());
        lussetApp::ui::WNToast::showMessage(text::COPIED_PASSCODE.get());
    }
}
