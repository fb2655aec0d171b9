/*
 * Runs the lobby as a state machine driven by hear(), answer(), update() and the player's buttons.
 * Each of them may change the phase or begin a call, which the owner fetches with takeCall() and
 * whose result comes back through answer(). One call exists at a time, and update() repeats it or
 * gives it up. A heard state and an answer can both settle the same question, so whichever comes
 * first drops the call and the later one is ignored. Posting the own crew runs beside this with
 * its own bookkeeping.
 */
#include "data/coop/CoopLobby.h"

#include <algorithm>

namespace {

// Seconds. A phone that was asleep hasn't lost its partner.
constexpr float kLongestFrame = 1;
constexpr float kGrace = 3;
constexpr float kSilence = 10;
constexpr float kTry = 8;
constexpr float kPause = 2;
constexpr float kPatience = 30;
constexpr float kPatienceToLeave = 10;
// No try begins later: one that is given up at once may still count with the server.
constexpr float kLastTryToTell = 22;

}  // namespace

CoopLobby::CoopLobby(CoopRoom room, int64_t player, int position)
    : m_room(std::move(room)), m_player(player) {
    m_room.own().deckPosition = position;
}

// When the partner has gone from the room, the one remembered by tell() still says with whom the
// battle begins.
const CoopPlayer& CoopLobby::partner() const {
    return m_room.partner().player ? *m_room.partner().player : m_pressedWith;
}

// In Grace the button takes the readiness back. While the status is being asked a press is
// refused, as tell() would replace that call.
bool CoopLobby::canSubmit() const {
    if (m_phase != Phase::Choosing) {
        return m_phase == Phase::Grace;
    }
    return !isAsking(Call::Status) && (!m_room.isHost() || m_room.partner().isReady);
}

// ---- what the player does -----------------------------------------------------------------------

void CoopLobby::submit() {
    if (!canSubmit()) {
        return;
    }
    if (m_phase == Phase::Grace) {
        m_phase = Phase::Choosing;
    } else if (m_room.isHost()) {
        tell();
    } else {
        m_phase = Phase::Grace;
        m_grace = 0;
    }
}

void CoopLobby::leave() {
    if (!canLeave() && m_phase != Phase::Ending) {
        return;
    }
    m_phase = Phase::Leaving;
    // A room dissolved by the host needs no call to leave it; after a loss the server is still
    // told.
    if (m_end == End::Dissolved) {
        m_left = true;
    } else {
        begin(Call::Leave);
    }
}

void CoopLobby::tell() {
    m_phase = Phase::Telling;
    // Position and partner are kept as they are at the press, since both may change before the
    // answer comes.
    m_sentPosition = m_room.own().deckPosition;
    m_pressedWith = partner();
    m_isUnsure = m_isTaken = false;
    begin(Call::Ready);
}

// ---- what is heard ------------------------------------------------------------------------------

void CoopLobby::hear(yajl_val state) {
    // Relies on the order of Phase: Ending, Leaving and Departing come last, and nothing heard
    // changes them.
    if (m_phase >= Phase::Ending) {
        return;
    }
    // Read before follow() changes the room, or followPartner() could not notice that the partner
    // is another one.
    const int64_t before = m_room.partner().userId();
    if (!m_room.follow(state, m_player)) {
        return;
    }
    m_silence = 0;
    m_isOvertaken = true;
    followPartner(before);
    if (m_phase == Phase::Telling) {
        // The reply may be lost, or a second try be refused because the first one has counted.
        if (m_room.isShownReady()) {
            settle(true);
        }
        return;
    }
    if (isAsking(Call::Status)) {
        drop();
    }
    m_isStatusDue = false;
    judge();
}

void CoopLobby::followPartner(int64_t before) {
    if (m_room.partner().userId() == before) {
        return;
    }
    // A post still under way was meant for the old partner, so its result has to be skipped later.
    // Clearing m_posted makes takePosition() offer the same crew again to the new one.
    m_postsToLast += m_posting > 0;
    m_posted = m_posting = 0;
    m_unknownCrewsOf = 0;
    // The reply doesn't say whose crews it holds.
    if (isAsking(Call::Crews)) {
        drop();
    }
}

// Who is there counts, not what has happened.
void CoopLobby::judge() {
    const CoopRoom::Side& partner = m_room.partner();
    if (m_phase >= Phase::Ending || m_phase == Phase::Telling) {
        return;
    }
    // A host whose partner has gone just waits for another, while for a guest an empty place means
    // that the room is over. A guest departs as soon as the host is ready.
    if (m_room.isOut()) {
        finish(End::Lost);
    } else if (!m_room.isHost() && !partner.player) {
        finish(End::Dissolved);
    } else if (!m_room.isHost() && partner.isReady) {
        depart();
    }
}

void CoopLobby::finish(End end) {
    drop();
    m_end = end;
    m_phase = Phase::Ending;
}

void CoopLobby::depart() {
    drop();
    m_phase = Phase::Departing;
}

// ---- requests -----------------------------------------------------------------------------------

void CoopLobby::begin(Call call) {
    m_call = m_toSend = call;
    m_isUnderWay = true;
    m_isOvertaken = false;
    m_callTime = m_tryTime = 0;
}

void CoopLobby::answer(Call call, Answer answer, yajl_val reply) {
    // Also ignores an answer that comes in the pause between two tries.
    if (!isAsking(call) || !m_isUnderWay) {
        return;
    }
    // Both lead to another try. A fault on Ready doesn't tell whether the server has counted it,
    // so it can't be taken as a refusal.
    if (answer == Answer::NoConnection || (call == Call::Ready && answer == Answer::Fault)) {
        miss();
        return;
    }
    // Dropped before the answer is handled, because told() may begin the next call.
    drop();
    if (answer != Answer::Done) {
        fail(call, answer == Answer::Refused);
        return;
    }
    switch (call) {
    case Call::Status: statusCame(reply); break;
    case Call::Crews:
        m_room.setPartnerDecks(readPartnerDecks(reply, "decks"));
        m_hasArrival = true;
        break;
    case Call::Ready: told(true); break;
    case Call::Leave: m_left = true; break;
    case Call::None: break;
    }
}

// The server has said whether the player counts as ready.
void CoopLobby::told(bool isTaken) {
    if (m_room.isHost() && m_isUnsure && !m_room.isShownReady()) {
        // An earlier try may have counted, with somebody who has gone since: the status names him.
        m_isTaken = isTaken;
        begin(Call::Status);
    } else {
        settle(isTaken);
    }
}

void CoopLobby::settle(bool isTaken) {
    drop();
    m_silence = 0;
    if (isTaken && m_room.isHost()) {
        depart();
        return;
    }
    // Without success the player chooses again, and the status is asked for soon. judge() then
    // lets a guest depart at once if the host has become ready in the meantime.
    m_phase = isTaken ? Phase::Ready : Phase::Choosing;
    m_isStatusDue = !isTaken;
    judge();
}

void CoopLobby::statusCame(yajl_val reply) {
    m_silence = 0;
    m_unknownCrewsOf = 0;
    const int64_t before = m_room.partner().userId();
    m_room.followStatus(reply, m_isOvertaken);
    followPartner(before);
    if (m_phase == Phase::Telling) {
        const CoopRoom::Side& partner = m_room.partner();
        // Even after a refusal an earlier try may have counted: it did if the partner is ready and
        // is still the one with whom the player pressed.
        settle(m_isTaken || (partner.isReady && partner.userId() == m_pressedWith.userId));
    } else {
        judge();
    }
}

// Refused, or without an answer for so long that it counts as that.
void CoopLobby::fail(Call call, bool isRefusal) {
    if (call == Call::Leave) {
        // A refusal means that the server needs no further notice; a fault or a timeout leaves
        // that open, so left() becomes false.
        m_left = isRefusal;
    } else if (call == Call::Crews) {
        missCrews();
    } else if (call == Call::Ready && isRefusal) {
        told(false);
    } else if (m_phase == Phase::Telling && m_isTaken) {
        // The server had already accepted the player, so a failed status doesn't hold up the
        // departure.
        settle(true);
    } else {
        finish(End::Lost);
    }
}

void CoopLobby::missCrews() {
    // Remembers him so that askForMore() doesn't ask for the same crews each frame. He is still
    // announced as arrived, only without crews.
    m_unknownCrewsOf = m_room.partner().userId();
    m_hasArrival = true;
}

void CoopLobby::miss() {
    // Kept over the later tries, until tell() starts anew, since told() has to know of any try
    // without an answer.
    m_isUnsure |= isAsking(Call::Ready);
    m_isUnderWay = false;
    m_tryTime = 0;
}

// ---- time ---------------------------------------------------------------------------------------

void CoopLobby::update(float seconds, bool isCovered) {
    const float passed = std::min(seconds, kLongestFrame);
    m_silence += passed;
    m_postPause = std::max(0.0f, m_postPause - passed);
    if (m_phase == Phase::Grace && (m_grace += passed) >= kGrace) {
        tell();
    } else {
        updateCall(passed);
    }
    askForMore(isCovered);
}

void CoopLobby::updateCall(float seconds) {
    if (isAsking(Call::None)) {
        return;
    }
    m_callTime += seconds;
    m_tryTime += seconds;
    if (m_callTime >= (isAsking(Call::Leave) ? kPatienceToLeave : kPatience)) {
        // Copied first, as drop() clears it and fail() needs to know which call it was.
        const Call call = m_call;
        drop();
        fail(call, false);
    } else if (m_isUnderWay) {
        if (m_tryTime >= kTry) {
            miss();
        }
    } else if (m_tryTime >= kPause && (!isAsking(Call::Ready) || m_callTime < kLastTryToTell)) {
        // Unanswered tries start at about 0, 10 and 20 seconds: 8 of waiting and 2 of pause each.
        // A try to tell begins before 22, so its 8 seconds fit into the 30 of patience.
        m_toSend = m_call;
        m_isUnderWay = true;
        m_tryTime = 0;
    }
}

void CoopLobby::askForMore(bool isCovered) {
    const bool isStatusDue = m_isStatusDue || m_silence >= kSilence;
    // A ready guest departs with the host, whatever he is being asked.
    const bool canAsk = m_phase == Phase::Ready || (m_phase == Phase::Choosing && !isCovered);
    // The status may push aside a call for crews; that one is begun again below once the status is
    // through, as the crews are still missing.
    if (canAsk && isStatusDue && (isAsking(Call::None) || isAsking(Call::Crews))) {
        m_isStatusDue = false;
        begin(Call::Status);
    }
    const int64_t partner = m_room.partner().userId();
    if (m_phase == Phase::Choosing && m_room.isHost() && isAsking(Call::None) && partner > 0 &&
        !m_room.hasPartnerDecks() && partner != m_unknownCrewsOf) {
        begin(Call::Crews);
    }
}

// ---- the own crew in the room -------------------------------------------------------------------

std::optional<int> CoopLobby::takePosition() {
    // One post at a time, only with a partner present, and not for a position of 0 or one that he
    // already has.
    const int position = m_room.own().deckPosition;
    if (m_phase >= Phase::Ending || !m_room.partner().player || m_posting > 0 || m_postPause > 0 ||
        position == 0 || position == m_posted) {
        return std::nullopt;
    }
    m_posting = position;
    return position;
}

void CoopLobby::positionPosted(bool isPosted) {
    // Results are matched by order alone: those of posts to partners who have gone are counted off
    // before one counts for the present partner.
    if (m_postsToLast > 0) {
        --m_postsToLast;
        return;
    }
    const int position = std::exchange(m_posting, 0);
    if (isPosted) {
        m_posted = position;
    } else {
        // m_posted stays as it was, so takePosition() offers the crew again after 2 seconds.
        m_postPause = kPause;
    }
}
