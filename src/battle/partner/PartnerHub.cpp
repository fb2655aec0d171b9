#include "battle/partner/PartnerHub.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/LogEntry.h"
#include "battle/partner/PartnerField.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "framework/core/Clock.h"

namespace Quest {
namespace {

// What is said in the room.
constexpr std::string_view kLoading = "GameLoad,";
constexpr std::string_view kLoaded = "GameStart";
constexpr std::string_view kTurnSent = "TebanEnd";
constexpr std::string_view kReceiving = "Receive";
constexpr std::string_view kResumed = "Restore";
constexpr std::string_view kReturned = "Foreground";
constexpr std::string_view kStamp = "Stamp";

constexpr int kSecondsBetweenReports = 3;

// Nothing when no number follows the word.
std::optional<int> numberAfter(std::string_view word, const std::string& text) {
    if (!text.starts_with(word)) {
        return std::nullopt;
    }
    int number = 0;
    const char* const end = text.data() + text.size();
    const auto result = std::from_chars(text.data() + word.size(), end, number);
    return result.ec == std::errc() ? std::optional(number) : std::nullopt;
}

}  // namespace

PartnerHub::PartnerHub(BattleRun& run, int64_t player, std::unique_ptr<PartnerLink> link)
    : m_run(run),
      m_turns(player, run.battle->quest.multiBattleData.partnerUserId),
      m_courier(std::move(link), run.battle->quest.multiBattleData.writeIntervalMsec),
      m_replay(run),
      m_recorder(run, [this](const LogEntry& entry) { tell(entry); }) {}

void PartnerHub::reportLoading(int percent) {
    const int64_t now = Clock::monotonicMilliseconds() / 1000;
    if (now > m_lastReport + kSecondsBetweenReports) {
        m_lastReport = now;
        m_courier.say(std::string(kLoading) + std::to_string(percent));
    }
}

void PartnerHub::reportLoaded() {
    m_courier.say(std::string(kLoaded));
}

void PartnerHub::reportReturn() {
    if (m_turns.isTurnOf(TurnKeeper::Who::Me)) {
        m_courier.sayLater(std::string(kReturned));
    } else if (m_turn) {
        // The partner has played; only this player was away from what he sees of it.
        m_clocks.restartPartners();
    }
}

void PartnerHub::sendStamp(int id) {
    m_courier.say(std::string(kStamp) + std::to_string(id));
}

void PartnerHub::begin(bool isResumed) {
    const CoopBattle& coop = m_run.battle->quest.multiBattleData;
    addPartnersCrew(*m_run.battle);
    m_isRunning = true;
    if (isResumed) {
        m_resume = Resume::Asking;
        m_isLate = m_isBack = true;
        m_turns.forget();
        m_courier.resumeFrom(coop.syncKey);
        fetch();
    } else if (coop.hasPartner()) {
        m_turns.begin(coop.isTurnFirst);
        keep();
    }
}

void PartnerHub::update() {
    std::vector<RoomPost> posts = m_courier.takePosts();
    // What was said before this player came in is of no concern: it comes first, and all at once.
    const bool areFirst = !posts.empty() && !std::exchange(m_hasHeard, true);
    const bool isOld = m_resume == Resume::Asking || (m_isBack && areFirst);
    for (RoomPost& post : posts) {
        hearStart(post);
        if (m_isRunning && !isOld) {
            m_posts.push_back(std::move(post));
        }
    }
    while (!m_posts.empty() && !m_courier.isBusy()) {
        const RoomPost post = std::move(m_posts.front());
        m_posts.pop_front();
        hear(post);
    }
    if (!m_isRunning || m_isOver) {
        return;
    }
    m_courier.write();
    // What has happened in the turn is seen before it counts, unless the player is on his way out.
    // A party that falls as it enters a wave may still be raised; told of it, the partner would
    // have lost.
    const bool isSeen = !m_courier.hasEntries() && m_replay.isDone() &&
                        !m_run.waits->any({Wait::Scroll, Wait::Skill}) &&
                        (m_due != TurnStep::NextWave || m_run.battle->field.status.teamHp > 0);
    if (m_due && !m_courier.isBusy() &&
        (isSeen || m_run.logic->state() == DirectorState::QuestExit)) {
        send();
    }
    const bool isWaiting = m_turns.isTurnOf(TurnKeeper::Who::Partner) && !m_turn;
    if ((isWaiting || m_resume == Resume::Asking) && !m_courier.isBusy() && m_courier.isPollDue()) {
        fetch();
    }
}

void PartnerHub::hearStart(const RoomPost& post) {
    constexpr int kWhole = 100;
    const bool isTheirs = isPartners(post);
    const bool hadBegun = hasPartnerBegun();
    if (post.text == kLoaded) {
        (isTheirs ? m_hasBegun.partners : m_hasBegun.mine) = true;
    }
    const int percent =
        isTheirs ? std::min(numberAfter(kLoading, post.text).value_or(0), kWhole) : 0;
    const bool isFurther = percent > m_partnersProgress;
    m_partnersProgress = std::max(m_partnersProgress, percent);
    // However long he loads, he has his whole time when he can begin.
    if ((isFurther || hadBegun != hasPartnerBegun()) &&
        m_turns.isTurnOf(TurnKeeper::Who::Partner)) {
        m_clocks.startPartners();
    }
}

void PartnerHub::hear(const RoomPost& post) {
    if (const auto stamp = numberAfter(kStamp, post.text)) {
        m_stamps.push_back({*stamp, post.sender == m_turns.me()});
        if (isPartners(post)) {
            m_courier.putOffPoll();
        }
        return;
    }
    if (!isPartners(post)) {
        return;
    }
    m_courier.putOffPoll();
    if (post.text == kReturned) {
        return;
    }
    m_clocks.restartPartners();
    ++m_signsOfLife;
    // Late words about a turn that is over here already.
    if (!m_turns.isTurnOf(TurnKeeper::Who::Partner) || m_turns.isBetweenWaves() || m_turn) {
        return;
    }
    if (post.text == kResumed) {
        // He plays his turn anew.
        ++m_returns;
        m_replay.beginAnew();
    } else if (post.text == kTurnSent && !m_isOver) {
        m_courier.sayLater(std::string(kReceiving));
        fetch();
    }
    for (const RoomPost::Entry& texts : post.entries) {
        for (auto& entry : {readWholeEntry(texts.whole), readShortEntry(texts.brief)}) {
            if (entry) {
                m_replay.add(*entry);
            }
        }
    }
}

void PartnerHub::fetch() {
    m_courier.fetchTurn(m_resume == Resume::Asking,
                        [this](Courier::Fetched fetched) { take(std::move(fetched)); });
}

void PartnerHub::lookForPartner() {
    if (!m_courier.isBusy()) {
        // A turn that comes with the answer is one that was played already.
        m_courier.fetchTurn(false, [this](const Courier::Fetched& fetched) {
            m_hasPartnerLeft |= fetched.end == PartnerLink::End::Gone;
        });
    }
}

void PartnerHub::take(Courier::Fetched fetched) {
    if (fetched.end == PartnerLink::End::Gone) {
        m_hasPartnerLeft = true;
        m_resume = Resume::None;
    }
    if (fetched.end != PartnerLink::End::Done) {
        return;
    }
    if (fetched.turn) {
        m_hasBegun = {true, true};
        m_turn = std::move(fetched.turn);
        ++m_signsOfLife;
        // Nobody waits for him while his turn is seen to its end.
        m_clocks.hidePartners();
        m_clocks.restartPartners();
    }
    if (m_resume != Resume::Asking) {
        return;
    }
    m_courier.sayLater(std::string(kResumed));
    // Without any turn on the server the first one hasn't come to its end.
    m_turn ? m_turns.take(m_turn->userId)
           : m_turns.begin(m_run.battle->quest.multiBattleData.isTurnFirst);
    const bool wasHandedOver = m_run.resumed->turn == static_cast<int>(TurnKeeper::Who::Partner);
    if (wasHandedOver && m_turns.isTurnOf(TurnKeeper::Who::Me) && !m_courier.hasNews()) {
        // The server has never got this player's turn: it is handed over as the battle begins.
        if (const std::optional<TurnData> last = std::exchange(m_turn, std::nullopt)) {
            loadPartnersCrew(*m_run.battle, *last);
            m_turns.read(last->handOver);
        }
        m_isStarting = false;
        m_owesSkip = m_run.resumed->isSkipped;
        if (m_run.battle->field.status.teamHp <= 0) {
            // Nobody hands anything over any more.
            sendEnd();
        }
    }
    m_resume = m_turn ? Resume::Loading : Resume::None;
}

void PartnerHub::keepFirstTurn() {
    if (!std::exchange(m_run.battle->quest.multiBattleData.firstTurnStarted, true)) {
        keep();
    }
}

void PartnerHub::handOver() {
    keepFirstTurn();
    if (!m_isStarting && m_resume == Resume::None &&
        (std::exchange(m_owesSkip, false) ? m_turns.skip() : m_turns.handOver())) {
        m_due = TurnStep::End;
        m_courier.putOffPoll();
    }
}

bool PartnerHub::skipTurn() {
    if (isSending() || m_courier.isBusy() || !m_turns.maySkip() || !m_turns.skip()) {
        return false;
    }
    m_due = TurnStep::End;
    return true;
}

void PartnerHub::enterWave() {
    if (m_turns.enterWave(m_isStarting)) {
        m_due = TurnStep::NextWave;
        m_courier.putOffPoll();
    }
}

void PartnerHub::sendEnd() {
    if (!m_isOver && !m_turns.isTurnOf(TurnKeeper::Who::Unknown)) {
        m_due = TurnStep::End;
    }
}

void PartnerHub::send() {
    m_isSending = true;
    const TurnStep step = *std::exchange(m_due, std::nullopt);
    // The server may have the turn though its answer never comes: it can't be played anew.
    if (m_turns.isTurnOf(TurnKeeper::Who::Partner)) {
        keep();
    }
    m_courier.sendTurn(writeTurn(*m_run.battle, m_turns.write(), step),
                       [this](PartnerLink::End end) { sent(end); });
}

void PartnerHub::sent(PartnerLink::End end) {
    m_isSending = false;
    if (end != PartnerLink::End::Done) {
        m_hasPartnerLeft = true;
        // Whoever has won just before he left still has that victory after a restart.
        keep();
        return;
    }
    m_turns.take(m_turns.me());
    m_turn.reset();
    m_run.battle->field.status.multiBattleSkillEffects.clear();
    keep();
    m_courier.say(std::string(kTurnSent));
    m_clocks.startPartners();
    ++m_signsOfLife;
}

void PartnerHub::loadTurn() {
    if (m_turn && m_replay.isDone() && !m_turns.isBetweenWaves() &&
        m_run.battle->allStopped(Team::Allies)) {
        apply(*std::exchange(m_turn, std::nullopt));
    }
}

void PartnerHub::apply(const TurnData& turn) {
    Battle& battle = *m_run.battle;
    const bool isTheirs = turn.userId == m_turns.partner();
    m_resume = Resume::None;
    // The turn is one of an earlier wave, or somebody else's.
    if (turn.progress.wave < battle.progress.wave || (!isTheirs && turn.userId != m_turns.me())) {
        return;
    }
    m_bringsGifts = isTheirs && !turn.status.multiBattleSkillEffects.empty();
    if (isTheirs) {
        loadPartnersCrew(battle, turn);
    }
    if (turn.hasPartyFallen) {
        // The battle is lost, also between two waves or when the player was away.
        m_turns.take(turn.userId);
        battle.field.status.teamHpBefore = std::exchange(battle.field.status.teamHp, 0);
    } else if (turn.progress.wave > battle.progress.wave) {
        m_turns.follow(turn.userId);
        m_turns.read(turn.handOver);
        battle.field.status.multiBattleSkillEffects = turn.status.multiBattleSkillEffects;
        fellEnemies(m_run);
        // Whoever was called and fell in that turn has never stood here.
        Progress& own = battle.progress;
        own.money = std::max(own.money, turn.progress.money);
        own.experience = std::max(own.experience, turn.progress.experience);
        loadShared(battle.field, turn);
    } else {
        m_turns.take(turn.userId);
        m_turns.read(turn.handOver);
        Quest::loadTurn(m_run, turn);
    }
    if (turn.isBattleOver) {
        m_isOver = true;
        fellEnemies(m_run);
    }
    battle.quest.multiBattleData.syncKey = m_courier.confirm();
    keep();
}

void PartnerHub::noteAlert() {
    m_clocks.noteAlert();
    ++m_alerts;
}

void PartnerHub::settle() {
    m_isStarting = false;
    m_turns.settle();
    keepFirstTurn();
}

void PartnerHub::startClock() {
    m_turns.isTurnOf(TurnKeeper::Who::Me) ? m_clocks.startOwn(m_isLate) : m_clocks.startPartners();
    m_isLate = m_isLate && m_turns.isTurnOf(TurnKeeper::Who::Me);
}

void PartnerHub::tell(const LogEntry& entry) {
    // That somebody blown away has come back must be told in any case.
    const bool isWanted = entry.kind == LogKind::ClearBlown || !isSwitchedOff(entry.kind);
    if (m_turns.isTurnOf(TurnKeeper::Who::Me) && !m_isOver && isWanted) {
        m_courier.tell(entry);
    }
}

void PartnerHub::keep() {
    if (m_run.isKept) {
        keepCoopBattle(*m_run.battle, static_cast<int>(m_turns.turn()), m_turns.skips());
    }
}

}  // namespace Quest
