#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "data/errand/BonusParser.h"
#include "data/social/FriendData.h"
#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// Somebody whom the player has brought into the game.
struct Invitee {
    enum class State { Invited = -1, Busy = 0, Done = 1 };

    int64_t userId = 0;
    std::string nickname;
    int level = 1;
    int64_t lastPlay = 0;
    int characterId = 0;
    int progress = 0;  // of his errands, in percent
    State state = State::Invited;
    bool canBeCheered = false;
};

// Friends who bring new players into the game: who has invited this one, and whom he has brought.
class Invitations final : private AccountCache {
public:
    static Invitations& getInstance();

    void sync(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);

    bool isOpen() const { return m_isOpen; }
    // A friend has invited the player, who does errands for both of them.
    bool hasFriendErrands() const { return m_isOpen && m_hasFriendErrands; }
    void endFriendErrands();

    // ---- for somebody new ----
    bool mayEnterCode() const;
    // Until he may no longer enter a code.
    int64_t getSecondsToEnter() const;
    // Somebody has asked for him by name.
    bool isInvited() const;

    // Who has that code, or who has asked for him.
    using InviterCallback =
        std::function<void(RZHttpAgent&, ASYNC_RESULT, std::optional<FriendData>)>;
    void confirm(const std::string& code, RZHttpAgent& agent, InviterCallback done);
    void confirmRequest(RZHttpAgent& agent, InviterCallback done);
    // The gifts are his already.
    using AcceptCallback =
        std::function<void(RZHttpAgent&, ASYNC_RESULT, std::vector<QuestResult::Bonus>)>;
    void accept(const std::string& code, RZHttpAgent& agent, AcceptCallback done);
    void acceptRequest(RZHttpAgent& agent, AcceptCallback done);
    // Who thinks better of it may enter another code.
    void forgetInviter();
    // With his code, as he is told of; empty without both.
    std::string getInviterName() const {
        return m_inviterCode.empty() || m_inviterName.empty() ? ""
                                                              : m_inviterCode + ":" + m_inviterName;
    }

    // ---- whom he has brought ----
    struct Overview {
        std::string code;
        int freePlaces = 0;
        std::vector<Invitee> invitees;
    };
    using OverviewCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, Overview)>;
    // Once they were fetched, no invitee counts as new any more.
    void fetch(RZHttpAgent& agent, OverviewCallback done);
    static void inviteInGame(RZHttpAgent& agent, AsyncCallback done);
    void cheer(int64_t userId, RZHttpAgent& agent, AsyncCallback done);

    bool hasNewInvitee() const { return m_isOpen && m_hasNewInvitee; }
    // Somebody waits for a cheer, or a place is free.
    bool hasSomethingToDo() const { return m_isOpen && (m_cheerable > 0 || m_freePlaces > 0); }

private:
    void empty() override;
    void askWho(const ServerCall& call, RZHttpAgent& agent, InviterCallback done);
    void take(const ServerCall& call, RZHttpAgent& agent, AcceptCallback done);

    bool m_isOpen = true;
    bool m_hasFriendErrands = false;
    int64_t m_codeEndsAt = 0;
    int64_t m_requestExpiresAt = 0;
    int64_t m_invitationId = 0;
    std::string m_inviterCode;
    std::string m_inviterName;
    bool m_hasNewInvitee = false;
    int m_cheerable = 0;  // how many wait for a cheer, or 1 as long as only that is known
    int m_freePlaces = 0;
};
