#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "battle/partner/PartnerLink.h"
#include "battle/partner/TurnData.h"
#include "framework/core/WeakPointer.h"

namespace Quest {

struct LogEntry;

// Takes to the partner and brings from him what a battle for two needs: words and entries of the
// log at the pace that the room allows, whole turns by way of the server. One request runs at a
// time.
class Courier : public WeakTarget {
public:
    Courier(std::unique_ptr<PartnerLink> link, int writeIntervalMsec);

    // ---- the room ----
    std::vector<RoomPost> takePosts() { return m_link->takePosts(); }
    // Posts the word at once; while the room isn't open it is lost.
    void say(const std::string& text);
    // Waits its turn: write() posts what waits at the pace that the room allows.
    void sayLater(std::string text);
    void tell(const LogEntry& entry);
    bool hasEntries() const { return !m_entries.empty(); }
    // Forgets all that still waits to be posted: it is out of date.
    void drop();
    // To be called once a frame. Answers whether anything was written.
    bool write();

    // ---- the server ----
    // A request runs, or waits to be sent again.
    bool isBusy() const { return m_isBusy; }
    // Called with End::Gone also when the player has given up trying.
    using Sent = std::function<void(PartnerLink::End end)>;
    void sendTurn(std::string turn, Sent done);

    struct Fetched {
        PartnerLink::End end = PartnerLink::End::Failed;
        // Nothing when the server has no newer turn, or none at all.
        std::optional<TurnData> turn;
        bool isFirstOpen = false;
    };
    void fetchTurn(bool isResume, std::function<void(Fetched fetched)> done);
    // Whether it is time to ask the server for news of the partner.
    bool isPollDue() const;
    // No need to ask for now: the partner was heard of, or the server was asked just now.
    void putOffPoll(int seconds = 0);
    // The turn that was fetched last is part of the battle now. Answers its digest, to be saved.
    const std::string& confirm();
    // What was fetched last isn't part of the battle yet.
    bool hasNews() const { return m_digest != m_confirmed; }
    void resumeFrom(const std::string& digest) { m_confirmed = digest; }

private:
    // The answer counts until the next question is sent; without any it gets End::Failed.
    PartnerLink::Answer expect(PartnerLink::Answer answer);
    void send();
    // After a failure: the server may have the turn already, and the partner may have played on.
    void sendAgain();
    // The first tries fail silently; after many the player is asked whether to go on.
    bool asksPlayer() const;
    void sent(PartnerLink::End end, const JsonTree& reply);
    Fetched read(const JsonTree& reply);

    const std::unique_ptr<PartnerLink> m_link;
    const int64_t m_writeInterval;
    int64_t m_lastWrite = 0;
    std::deque<std::string> m_texts;
    std::deque<RoomPost::Entry> m_entries;

    bool m_isBusy = false;
    PartnerLink::Answer m_answer;
    int m_question = 0;
    int64_t m_askedAt = 0;
    std::string m_turn;
    Sent m_sent;
    int m_failures = 0;
    int m_brokenTurns = 0;
    // When a turn that couldn't be sent is tried again; 0 for not at all.
    int64_t m_retryAt = 0;
    int64_t m_nextPoll = 0;
    // Of the newest turn that the server has told of, and of the last that both players know.
    std::string m_digest;
    std::string m_confirmed;
};

}  // namespace Quest
