/*
 * Queues words and log entries for the room and carries whole turns to and from the server. The
 * frame's call of write() drives it all: besides posting, it ends questions that stay unanswered
 * and starts delayed retries. Requests share one answer slot, so a new question displaces an older
 * one, whose callback then isn't run; ask isBusy() first. Two digests track progress: m_digest
 * moves when a turn is read, m_confirmed only when the battle has taken it over or our own turn
 * has reached the server.
 */
#include "battle/partner/Courier.h"

#include <algorithm>
#include <utility>

#include "battle/partner/LogEntry.h"
#include "framework/core/Clock.h"
#include "framework/core/Log.h"
#include "framework/json/ServerObject.h"

namespace Quest {
namespace {

constexpr int kUsualInterval = 1500;
// Tries in a series, the pause after it, and the series after which the player is asked, too.
constexpr int kTries = 6;
constexpr int kRetryPause = 10'000;
// Multiplied by kTries when sending, so the player is asked after 12 failures; a resuming fetch
// compares it with single failures, so there 2 are enough.
constexpr int kSilentSeries = 2;
// After so many turns in a row that aren't whole, a battle can't be resumed.
constexpr int kMostBroken = 4;
constexpr int kAfterSending = 10;
// Another screen may have taken the answer away: after this time it counts as failed.
constexpr int kLongestAnswer = 180'000;

// Seconds between two questions; the server may change it, also for the next battles.
int g_pollInterval = 20;

int64_t now() {
    return Clock::monotonicMilliseconds();
}

}  // namespace

Courier::Courier(std::unique_ptr<PartnerLink> link, int writeIntervalMsec)
    : m_link(std::move(link)),
      m_writeInterval(writeIntervalMsec < 1 ? kUsualInterval : writeIntervalMsec) {
    putOffPoll();
}

void Courier::say(const std::string& text) {
    if (m_link->isOpen()) {
        m_link->post({.text = text});
    }
}

// Restarts the pace as well, so even after a long silence the text waits a full interval, and
// further calls put off what is already queued.
void Courier::sayLater(std::string text) {
    m_texts.push_back(std::move(text));
    m_lastWrite = now();
}

// The form decides which half of the entry is filled: the first for a whole HitEffect, the second
// for the short form.
void Courier::tell(const LogEntry& entry) {
    const bool isWhole = entry.kind == LogKind::HitEffect;
    std::string text = packEntry(entry);
    m_entries.push_back(isWhole ? RoomPost::Entry{std::move(text), {}}
                                : RoomPost::Entry{{}, std::move(text)});
}

void Courier::drop() {
    m_texts.clear();
    m_entries.clear();
}

bool Courier::write() {
    if (m_answer && now() > m_askedAt + kLongestAnswer) {
        // The slot is emptied before the call, since the answer may ask the next question at once
        // and fill it again.
        std::exchange(m_answer, nullptr)(PartnerLink::End::Failed, {});
    }
    if (m_retryAt > 0 && now() > m_retryAt) {
        // Cleared first, so that a new pause set by a failing retry isn't wiped out.
        m_retryAt = 0;
        sendAgain();
    }
    // One post goes out per interval, and words go before entries. Entries are sent in batches of
    // at most MOST_ENTRIES, oldest first; the rest waits for the next interval.
    if ((m_texts.empty() && m_entries.empty()) || now() <= m_lastWrite + m_writeInterval) {
        return false;
    }
    m_lastWrite = now();
    RoomPost post;
    if (!m_texts.empty()) {
        post.text = std::move(m_texts.front());
        m_texts.pop_front();
    } else {
        const size_t count = std::min(m_entries.size(), RoomPost::MOST_ENTRIES);
        const auto end = m_entries.begin() + static_cast<std::ptrdiff_t>(count);
        post.entries.assign(m_entries.begin(), end);
        m_entries.erase(m_entries.begin(), end);
    }
    // Nothing waits for a room that isn't there: the partner gets the whole turn later.
    if (m_link->isOpen()) {
        m_link->post(post);
    }
    // True also when the room was closed and the post was thrown away: it has left the queue all
    // the same.
    return true;
}

// What is still queued is dropped, as the turn replaces it. The text stays in m_turn until the
// request ends, because retries send it again and compare its user_id.
void Courier::sendTurn(std::string turn, Sent done) {
    drop();
    m_isBusy = true;
    m_turn = std::move(turn);
    m_sent = std::move(done);
    m_failures = 0;
    send();
}

PartnerLink::Answer Courier::expect(PartnerLink::Answer answer) {
    m_answer = std::move(answer);
    m_askedAt = now();
    // The number tells this question from later ones. A reply that comes after a newer question,
    // or after the time limit has emptied the slot, is ignored.
    return whileAlive(this,
                      [this, question = ++m_question](PartnerLink::End end, const JsonTree& reply) {
                          if (question == m_question && m_answer) {
                              std::exchange(m_answer, nullptr)(end, reply);
                          }
                      });
}

bool Courier::asksPlayer() const {
    return m_failures >= kSilentSeries * kTries;
}

void Courier::send() {
    m_link->sendTurn(
        m_turn, asksPlayer(),
        expect([this](PartnerLink::End end, const JsonTree& reply) { sent(end, reply); }));
}

void Courier::sendAgain() {
    const auto answer = [this](PartnerLink::End end, const JsonTree& reply) {
        // A readable reply without a turn object means that the server has nothing newer than
        // m_confirmed: our turn never arrived and is sent again. A turn of our own shows that only
        // the answer was lost, so its digest is taken as if the sending had just succeeded.
        const yajl_val newest = ServerObject(reply).member("sync_data_json");
        if (reply && !YAJL_IS_OBJECT(newest)) {
            send();
            return;
        }
        // If the newest turn is the partner's, its digest must not count as known yet.
        const JsonTree own(m_turn);
        const bool isOwn =
            ServerObject(newest).integer("user_id") == ServerObject(own).integer("user_id");
        // The empty object counts as success but carries no digest, so m_digest stays as it was
        // and a later poll can still fetch the partner's turn.
        sent(end, isOwn || !reply ? reply : JsonTree("{}"));
    };
    m_link->fetchTurn(false, m_confirmed, asksPlayer(), expect(answer));
}

void Courier::sent(PartnerLink::End end, const JsonTree& reply) {
    // What can't be read, as a page about maintenance, is no answer.
    if (end == PartnerLink::End::Failed || (end == PartnerLink::End::Done && !reply)) {
        // Failures 1 to 5 are retried at once; the 6th sets a pause of 10 seconds, which write()
        // ends, and the count runs on to the 12th.
        if (++m_failures % kTries == 0) {
            m_retryAt = now() + kRetryPause;
        } else {
            sendAgain();
        }
        return;
    }
    if (end == PartnerLink::End::Done) {
        if (const ServerObject json(reply); !json.text("digest").empty()) {
            // Both digests move together, so our own turn isn't taken for news.
            m_digest = m_confirmed = json.text("digest");
        }
        putOffPoll(kAfterSending);
    }
    m_isBusy = false;
    m_failures = 0;
    m_turn.clear();
    // The state is reset and m_sent emptied before the call, so that the callback may start the
    // next request itself.
    std::exchange(m_sent, nullptr)(end);
}

void Courier::fetchTurn(bool isResume, std::function<void(Fetched fetched)> done) {
    m_isBusy = true;
    putOffPoll();
    // A digest that was fetched but not confirmed is held back: the battle hasn't taken that turn
    // over, so it must be possible to get it again.
    const bool isKnown = m_digest.empty() || m_confirmed.empty() || m_digest == m_confirmed;
    // A battle that is resumed can't go on without the turn.
    const bool asksPlayer = isResume && m_failures >= kSilentSeries;
    m_link->fetchTurn(isResume, isKnown ? m_digest : "", asksPlayer,
                      expect([this, isResume, done = std::move(done)](PartnerLink::End end,
                                                                      const JsonTree& reply) {
                          // Cleared before done runs, so that it may ask again straight away.
                          m_isBusy = false;
                          Fetched fetched{.end = end};
                          if (end == PartnerLink::End::Done) {
                              fetched = read(reply);
                          }
                          // Only resuming gives up here. During a running battle broken turns
                          // count as failures and the caller can go on polling.
                          if (isResume && m_brokenTurns >= kMostBroken) {
                              fetched.end = PartnerLink::End::Gone;
                          }
                          m_failures = fetched.end == PartnerLink::End::Failed ? m_failures + 1 : 0;
                          done(std::move(fetched));
                      }));
}

Courier::Fetched Courier::read(const JsonTree& reply) {
    const ServerObject json(reply);
    const int64_t interval = json.integer("polling_interval_sec");
    if (interval > 0) {
        // Limited to an hour, which also keeps the milliseconds in putOffPoll() within an int.
        g_pollInterval = static_cast<int>(std::min<int64_t>(interval, 3600));
        putOffPoll();
    }
    const std::string digest = json.text("digest");
    // No turn is a success, too. Without a digest either, nobody has played yet, and isFirstOpen
    // says so.
    if (reply && (!json.has("sync_data_json") || json.isNull("sync_data_json"))) {
        return {.end = PartnerLink::End::Done, .isFirstOpen = digest.empty()};
    }
    Fetched fetched{.end = PartnerLink::End::Done, .turn = readTurn(json.member("sync_data_json"))};
    if (!fetched.turn) {
        logMessage(LogLevel::Warning, "Courier", "a partner's turn isn't whole");
        // Without a digest the next question asks for the whole turn.
        m_digest.clear();
        ++m_brokenTurns;
        // A default Fetched has End::Failed, so fetchTurn() counts this as a failure.
        return {};
    }
    m_brokenTurns = 0;
    m_digest = digest;
    return fetched;
}

bool Courier::isPollDue() const {
    return now() > m_nextPoll;
}

void Courier::putOffPoll(int seconds) {
    // With the usual 20 seconds and the 10 added after sending, the next poll is due after 30.
    m_nextPoll = now() + (g_pollInterval + seconds) * 1000;
}

const std::string& Courier::confirm() {
    return m_confirmed = m_digest;
}

}  // namespace Quest
