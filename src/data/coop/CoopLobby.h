#pragma once

#include <cstdint>
#include <optional>
#include <utility>

#include "data/coop/CoopRoom.h"

// Two players in a room, until both go into the battle or one leaves. It hears two voices, the
// room's value in the realtime database and the server's answers, decides, and says what is to be
// asked next. It knows no screen, no request and no clock.
class CoopLobby {
public:
    enum class Phase {
        Choosing,
        // A guest is ready, and may still change his mind.
        Grace,
        // The server is being told.
        Telling,
        // A guest waits for the host.
        Ready,
        // It is over; the player is told why.
        Ending,
        Leaving,
        Departing,
    };
    enum class Call { None, Status, Crews, Ready, Leave };
    // A closed event is a refusal, any other error of the server's own a fault.
    enum class Answer { Done, Refused, Fault, NoConnection };
    enum class End {
        None,
        Dissolved,  // by the host
        Lost,
    };

    CoopLobby(CoopRoom room, int64_t player, int position);

    void hear(yajl_val state);
    // The answer to a call that was dropped changes nothing.
    void answer(Call call, Answer answer, yajl_val reply);
    void choosePosition(int position) { m_room.own().deckPosition = position; }
    // The main button.
    void submit();
    // The player has agreed to leave, or has read why it is over.
    void leave();
    // Back from the background.
    void wake() { m_isStatusDue = true; }
    // The lobby may be covered by a popup, or by the page about the quest.
    void update(float seconds, bool isCovered);

    // The request to be sent now, in place of the last one.
    Call takeCall() { return std::exchange(m_toSend, Call::None); }
    // The player's own crew, to be written into the room.
    std::optional<int> takePosition();
    void positionPosted(bool isPosted);
    // Somebody new has come, and what there is to know of him is there.
    bool takeArrival() { return std::exchange(m_hasArrival, false); }

    Phase phase() const { return m_phase; }
    End end() const { return m_end; }
    bool canSubmit() const;
    bool canLeave() const { return m_phase == Phase::Choosing || m_phase == Phase::Ready; }
    // Once he has left: whether the server knows, so that it needs no notice of it any more.
    std::optional<bool> left() const { return m_left; }
    // With whom he departs.
    const CoopPlayer& partner() const;
    // Of the crew that plays; 0 when the server was told of none.
    int sentPosition() const { return m_sentPosition; }
    const CoopRoom& room() const { return m_room; }

private:
    void begin(Call call);
    void drop() { m_call = m_toSend = Call::None; }
    bool isAsking(Call call) const { return m_call == call; }
    void tell();
    void told(bool isTaken);
    void settle(bool isTaken);
    void statusCame(yajl_val reply);
    void fail(Call call, bool isRefusal);
    void missCrews();
    void depart();
    void finish(End end);
    void judge();
    void followPartner(int64_t before);
    void miss();
    void updateCall(float seconds);
    void askForMore(bool isCovered);

    CoopRoom m_room;
    const int64_t m_player;
    Phase m_phase = Phase::Choosing;
    End m_end = End::None;
    std::optional<bool> m_left;

    float m_silence = 0;  // since anything was heard of the room
    float m_grace = 0;
    bool m_isStatusDue = false;
    // Whose crews the server has refused, until it answers again.
    int64_t m_unknownCrewsOf = 0;
    bool m_hasArrival = false;

    // One request at a time, with its repeats.
    Call m_call = Call::None;
    Call m_toSend = Call::None;
    bool m_isUnderWay = false;   // or waits for its next try
    bool m_isOvertaken = false;  // by a state that was heard meanwhile
    float m_callTime = 0;
    float m_tryTime = 0;

    CoopPlayer m_pressedWith;
    int m_sentPosition = 0;
    bool m_isUnsure = false;  // a try to tell the server had no answer
    bool m_isTaken = false;

    int m_posted = 0;
    int m_posting = 0;
    int m_postsToLast = 0;  // posts under way to a partner who has gone
    float m_postPause = 0;
};
