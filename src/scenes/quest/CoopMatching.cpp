/*
 * Finds a partner for a battle for two and reports the outcome once through m_done. After the
 * sign-in a ticket or a trial room is requested; then news in the live room and questions from
 * poll compete to find the partner. matched fetches his deck, and end closes the popup and
 * reports. m_nextQuestion is above 0 only while news is awaited, m_isAsking is set while a request
 * runs, and m_isCancelled keeps a cancel until that request is answered.
 */
#include "scenes/quest/CoopMatching.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "data/deck/DeckManager.h"
#include "data/user/UserDataManager.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "scenes/quest/QuestKind.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/quest.h"
#include "ui/animation/UIAnimation.h"
#include "ui/popup/Popup.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/scene/RZSceneBase.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZPopupWindow.h"

using rizud::alt_json::jsonObject;

namespace Quest {
namespace {

// In seconds, like now(). After that long the ticket is withdrawn instead of being asked about
// again.
constexpr int kPatience = 300;
// The overlay below keeps all other touches away.
constexpr int kPopupPriority = TouchPriority::POPUP - 2;

// Whole seconds of a monotonic clock, so setting the device's clock doesn't move the deadlines.
// 12999 milliseconds count as 12.
int64_t now() {
    return Clock::monotonicMilliseconds() / 1000;
}

bool isMatch(yajl_val result) {
    return ServerObject(result).text("status") == "matched";
}

}  // namespace

CoopMatching::CoopMatching(RZSceneBase& scene, QuestChoice& quest, Done done)
    : m_scene(scene),
      m_battle(quest.multiBattleData),
      m_questId(quest.questId),
      m_areaId(quest.areaId),
      m_done(std::move(done)) {
    LiveRoom::getInstance().addListener(this);
}

CoopMatching::~CoopMatching() = default;

bool CoopMatching::isTrial() const {
    return DeckManager::getInstance().getTrialDeckData();
}

void CoopMatching::begin() {
    // A partner who is known from the start needs neither a popup nor a sign-in, just his deck.
    if (m_battle.hasPartner()) {
        matched();
        return;
    }
    m_battle.isRandomMatching = true;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(kPopupPriority);
    // A trial can't be cancelled from the popup.
    if (!isTrial()) {
        popup->addButton(rzresource::common::CANCEL_STR, [this] {
            SoundManager::playTapSE();
            cancel();
        });
        popup->addHeight(RZPopupWindow::MARGIN);
    }
    popup->addScrollText(rzresource::quest::NOW_MATCHING_DESCRIPTION.get(), 120);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitle(rzresource::quest::NOW_MATCHING);
    popup->addNaviCharacter();
    popup->resizeHeight();
    show(popup);
    LiveRoom::getInstance().signIn(
        whileAlive(this, [this](bool isSignedIn) { signedIn(isSignedIn); }));
}

// The requests of the matching go through here. "read" takes the reply into m_battle, and "done"
// decides from there what comes next. A refusal is remembered in m_isRefused, and its kind in
// m_refusal, which end hands to the caller.
void CoopMatching::call(const std::string& path, const std::string& body,
                        std::function<void(yajl_val reply)> read,
                        std::function<void(int result)> done, HTTPERROR_HANDLING_TYPE refusal) {
    m_isAsking = true;
    m_isRefused = false;
    ServerCall question{
        .path = path, .errorHandling = refusal, .judge = [this](const RZHttpError& error) {
            m_isRefused = true;
            m_refusal = kindOf(m_areaId).judgeStart(error);
            return ASYNC_RESULT_FAILURE;
        }};
    // A question whose id stands in the path passes no body, and none is set.
    if (!body.empty()) {
        question.body = body;
    }
    callServer(
        RZCommunicationLayer::agent(), question,
        [read = std::move(read)](const JsonTree& reply) { read(reply); },
        AsyncCallback(whileAlive(this, [this, done = std::move(done)](RZHttpAgent&, int result) {
            // Lowered before done runs, because done may start the next request, which raises it
            // again.
            m_isAsking = false;
            done(result);
        })));
}

void CoopMatching::signedIn(bool isSignedIn) {
    // After a cancel no ticket may be requested. end may have run already; it doesn't report
    // twice.
    if (m_isCancelled) {
        end(false);
        return;
    }
    if (!isSignedIn) {
        fail();
        return;
    }
    const auto done = [this](int result) { requested(result); };
    if (isTrial()) {
        // Decks are counted from 0 here and from 1 in the request: deck 0 is sent as 1.
        const auto deck = static_cast<int>(DeckManager::getInstance().getActiveDeckNo()) + 1;
        call(
            "/coops/request_trial_matching",
            jsonObject({{"quest_id", m_questId}, {"trial_deck_position", deck}}),
            [this](yajl_val reply) { m_battle.readMatch(reply); }, done);
    } else {
        call(
            "/coops/request_matching", jsonObject({{"quest_id", m_questId}}),
            [this](yajl_val reply) { m_battle.readTicket(reply); }, done);
    }
}

void CoopMatching::requested(int result) {
    if (result != ASYNC_RESULT_SUCCESS) {
        end(false);
        return;
    }
    LiveRoom& room = LiveRoom::getInstance();
    if (isTrial()) {
        enterTrialRoom();
        // The reply may name a partner who waits already. Then this player is the one who comes
        // and has to announce himself.
        if (m_battle.hasPartner()) {
            greet();
            return;
        }
    } else {
        room.enter(RoomKind::Matching, m_battle.realtimeDatabaseUrl, m_battle.ticketId, m_questId);
        // Taken back in matched, and in end when nobody was found.
        room.tellWhenGone();
    }
    if (m_isCancelled) {
        // cancel does nothing while the flag is up, so it is lowered first. Now there is a ticket
        // that can be withdrawn.
        m_isCancelled = false;
        cancel();
        return;
    }
    // The patience is counted from here, not from the popup or the sign-in.
    m_start = now();
    wait();
}

void CoopMatching::wait() {
    // At least one second ahead, even when the server names 0. It has to be set before
    // roomChanged, which ignores news while it is 0.
    m_nextQuestion = now() + std::max(1, m_battle.timeoutSec);
    // The news of a partner may have come while the server was asked.
    roomChanged();
}

void CoopMatching::roomChanged() {
    if (m_nextQuestion == 0) {
        return;
    }
    const LiveRoom::Messages& messages = LiveRoom::getInstance().messages();
    if (!isTrial()) {
        if (!messages.empty()) {
            // With a ticket the latest message alone counts.
            readResult(messages.back()->json);
        }
        return;
    }
    // Looks from the newest message back to the oldest. The player's own are skipped, since his
    // greeting says "matched" too and he would become his own partner.
    for (const auto& message : messages | std::views::reverse) {
        const ServerObject json(message->json);
        if (json.flag("matched") && !message->isMine) {
            m_battle.partnerUserId = message->userId;
            m_battle.partnerNickname = json.text("user_name");
            matched();
            return;
        }
    }
}

// Reads news from the room and answers of the server alike. A status not named here changes
// nothing, and the waiting goes on.
void CoopMatching::readResult(yajl_val result) {
    const std::string status = ServerObject(result).text("status");
    if (isMatch(result)) {
        m_battle.readMatch(result);
        // A match that names no partner is treated as a failure.
        m_battle.hasPartner() ? matched() : fail();
    } else if (status == "canceled" || status == "timeout") {
        fail();
    }
}

void CoopMatching::poll() {
    // The comparison is strict and in whole seconds: with a deadline of 101 the question goes out
    // at 102.
    if (m_nextQuestion > 0 && now() > m_nextQuestion) {
        // Set to 0 first, so that the next calls don't ask again while this question is under way.
        m_nextQuestion = 0;
        askForResult();
    }
}

// A trial asks a single time, and the answer decides. With a ticket the question is repeated until
// a status settles it or the patience runs out.
void CoopMatching::askForResult() {
    const auto done = [this](int result) { resultCame(result); };
    if (isTrial()) {
        call(
            "/coops/timeout_trial_matching",
            jsonObject({{"user_coop_room_id", m_battle.userCoopRoomId}}),
            [this](yajl_val reply) { m_battle.readMatch(reply); }, done);
    } else if (now() >= m_start + kPatience) {
        // Nobody shall be matched with a player who has gone.
        withdraw([this] { fail(); });
    } else {
        call(
            "/coops/matching_result?ticket_id=" + m_battle.ticketId, "",
            [this](yajl_val reply) {
                // Set before the reply is read, because matched and fail put it back to 0.
                // resultCame sees by this whether the waiting goes on.
                m_nextQuestion = now() + std::max(1, m_battle.timeoutSec);
                readResult(reply);
            },
            done, HTTPERROR_HANDLING_CALLBACK);
    }
}

void CoopMatching::resultCame(int result) {
    // Once end has reported, a late answer has no effect.
    if (!m_done) {
        return;
    }
    if (m_isCancelled) {
        m_isCancelled = false;
        cancel();
    } else if (result != ASYNC_RESULT_SUCCESS && !isTrial() && !m_isRefused) {
        // This answer can't be used; the next one may be.
        wait();
    } else if (result != ASYNC_RESULT_SUCCESS) {
        // Reached by a refusal, or by any failure in a trial.
        end(false);
    } else if (!isTrial()) {
        // 0 means that readResult has already led to matched or fail.
        if (m_nextQuestion > 0) {
            wait();
        }
    } else if (!m_battle.hasPartner()) {
        fail();
    } else if (m_battle.isHostUser) {
        // The host greets nobody; the one who comes announces himself and goes on from there.
        matched();
    } else {
        greet();
    }
}

void CoopMatching::enterTrialRoom() {
    LiveRoom::getInstance().enter(RoomKind::TrialMatching, m_battle.realtimeDatabaseUrl,
                                  std::to_string(m_battle.userCoopRoomId));
}

// Tells the host who has come. The room may be another one than that in which the player waited.
void CoopMatching::greet() {
    enterTrialRoom();
    const std::string name = UserDataManager::getInstance().createUserData().getUserName();
    // Goes on to matched whether or not the message got through. On the host's side roomChanged
    // finds the name and the "matched" in it.
    LiveRoom::getInstance().post(RoomKind::TrialMatching, {{"user_name", name}, {"matched", true}},
                                 whileAlive(this, [this](bool) { matched(); }));
}

void CoopMatching::cancel() {
    // A second tap changes nothing while the first is being carried out.
    if (std::exchange(m_isCancelled, true)) {
        return;
    }
    // Stops both poll and the news from the room.
    m_nextQuestion = 0;
    // What is under way comes to its end first; before the sign-in nothing has begun.
    if (m_isAsking) {
        // The flag stays up, and requested or resultCame takes up the cancel when the answer is
        // there.
        return;
    }
    if (!LiveRoom::getInstance().isSignedIn()) {
        end(false);
        return;
    }
    withdraw([this] { end(false); });
}

// Takes the ticket back in three steps: cancel it, look at the last message in the room, then ask
// the server for the result. A match that came before the cancel still counts and leads to
// matched; nobodyFound runs when no partner is known after that.
void CoopMatching::withdraw(std::function<void()> nobodyFound) {
    const auto read = [this](yajl_val result) {
        if (isMatch(result)) {
            m_battle.readMatch(result);
        }
    };
    // The result is ignored: if the last question fails, what m_battle knows decides.
    const auto decide = [this, nobodyFound = std::move(nobodyFound)](int) {
        m_battle.hasPartner() ? matched() : nobodyFound();
    };
    const auto look = [this, read, decide](int result) {
        const LiveRoom::Messages& messages = LiveRoom::getInstance().messages();
        if (!messages.empty()) {
            read(messages.back()->json);
        }
        if (m_battle.hasPartner()) {
            decide(result);
            return;
        }
        // The news may still be on its way to the room.
        call("/coops/matching_result?ticket_id=" + m_battle.ticketId, "", read, decide,
             HTTPERROR_HANDLING_CALLBACK);
    };
    // The reply isn't read and look runs even after an error, as a refused cancel may mean that a
    // partner was found.
    call(
        "/coops/cancel_matching",
        jsonObject({{"quest_id", m_questId}, {"ticket_id", m_battle.ticketId}}), [](yajl_val) {},
        look, HTTPERROR_HANDLING_CALLBACK);
}

bool CoopMatching::goBack() {
    // Worked out before end, which closes the popup and clears the pointer. While the search is
    // running this is false and the press has no effect here.
    const bool isShown = m_hasFailed && m_popup;
    if (isShown) {
        SoundManager::playTapSE();
        end(false);
    }
    return isShown;
}

// Shows the failure but reports nothing yet; that happens in end, through the button or goBack.
void CoopMatching::fail() {
    m_nextQuestion = 0;
    m_hasFailed = true;
    // The search popup goes first, since show overwrites the pointer to it.
    closePopup();
    show(Popup{.rows = {lines({rzresource::quest::MATCHING_FAILED,
                               isTrial() ? rzresource::quest::BACK_TO_EVENT_ISLAND.get() : ""})},
               .buttons = {Popup::ok([this] { end(false); })}}
             .create(kPopupPriority));
}

void CoopMatching::matched() {
    m_nextQuestion = 0;
    // The partner waits for him already: he can't give up any more.
    m_isCancelled = false;
    closePopup();
    LiveRoom::getInstance().cancelTellWhenGone();
    // A partner without his deck is not enough: if this request fails, the matching ends as
    // failed.
    call(
        isTrial() ? "/coops/coop_user_trial_deck" : "/coops/coop_user_deck",
        jsonObject({{"user_coop_room_id", m_battle.userCoopRoomId}}),
        [this](yajl_val reply) { m_battle.readPartnerDeck(reply); },
        [this](int result) { end(result == ASYNC_RESULT_SUCCESS); });
}

void CoopMatching::end(bool isMatched) {
    m_nextQuestion = 0;
    closePopup();
    // After a match the room is kept; otherwise it is left.
    if (!isMatched) {
        LiveRoom::getInstance().cancelTellWhenGone();
        LiveRoom::getInstance().leave();
    }
    // m_done is emptied before the call, so a second end reports nothing. The caller gets nullopt
    // for a match and otherwise the kind of refusal.
    if (const Done done = std::exchange(m_done, nullptr)) {
        done(isMatched ? std::nullopt : std::optional(m_refusal));
    }
}

void CoopMatching::show(RZPopupWindow* popup) {
    m_popup = popup;
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    if (RZCommunicationLayer* overlay = RZCommunicationLayer::getInstance(&m_scene)) {
        overlay->addChild(popup);
        UIAnimation::showPopup(popup);
    }
}

void CoopMatching::closePopup() {
    if (m_popup) {
        // The pointer is cleared along with the removal, so closing again does nothing.
        std::exchange(m_popup, nullptr)->removeFromParent();
    }
}

}  // namespace Quest
