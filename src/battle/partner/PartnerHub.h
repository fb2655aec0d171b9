#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "battle/partner/Courier.h"
#include "battle/partner/LogRecorder.h"
#include "battle/partner/TurnClocks.h"
#include "battle/partner/TurnKeeper.h"
#include "battle/partner/replay/Replay.h"

namespace Quest {

// A battle for two: whose turn it is, and what both players must know of each other. Who plays
// runs the battle and writes down what is seen; at the end of his turn the whole state goes to the
// other one, who has watched meanwhile and plays on.
class PartnerHub : public WeakTarget {
public:
    // The player's id, and what carries the battle.
    PartnerHub(BattleRun& run, int64_t player, std::unique_ptr<PartnerLink> link);

    const TurnKeeper& turns() const { return m_turns; }
    TurnClocks& clocks() { return m_clocks; }
    Replay& replay() { return m_replay; }
    LogRecorder& recorder() { return m_recorder; }

    // ---- the screen ----
    void reportLoading(int percent);
    // Tells the partner that the battle can begin on this phone.
    void reportLoaded();
    // The player has come back to the game, which was aside.
    void reportReturn();
    // Once a frame.
    void update();
    // How far the partner is; 100 once he plays.
    int partnersProgress() const { return m_partnersProgress; }
    bool hasPartnerBegun() const { return m_hasBegun.mine && m_hasBegun.partners; }
    // Rises with each sign of life from the partner.
    int signsOfLife() const { return m_signsOfLife; }
    // How often the partner has come back to an interrupted battle.
    int returns() const { return m_returns; }
    // How often the partner was silent for too long.
    int alerts() const { return m_alerts; }
    void noteAlert();
    // The stamps that have come, the oldest first.
    struct Stamp {
        int id = 0;
        bool isOwn = false;
    };
    std::vector<Stamp> takeStamps() { return std::exchange(m_stamps, {}); }
    void sendStamp(int id);

    // ---- the director ----
    // A battle that was interrupted goes on where the server has it.
    void begin(bool isResumed);
    // After a resume: the server was asked for the newest turn and hasn't answered yet.
    bool isAsking() const { return m_resume == Resume::Asking; }
    // The turn that the server has answered isn't taken over yet.
    bool isLoading() const { return m_resume == Resume::Loading; }
    // The own turn is over, and so is that of the enemies. Nothing happens when there was none.
    void handOver();
    bool skipTurn();
    void endTurn(bool isWaveWon) { m_turns.endTurn(isWaveWon); }
    void leaveWave() { m_turns.leaveWave(); }
    void enterWave();
    // The battle was won or lost on this phone: hands it over for the last time.
    void sendEnd();
    // Takes the partner's turn over if it is there and all of it was seen.
    void loadTurn();
    // The newest turn has won the battle, though not all of it was seen here.
    bool bringsVictory() const { return m_turn && m_turn->isBattleOver; }
    // His turn has left something for this party, which is told once.
    bool takesGifts() { return std::exchange(m_bringsGifts, false); }
    // The wait for the partner has begun, or his enemies' first turn is over.
    void settle();
    // A turn begins: from now on the time of whoever plays it runs.
    void startClock();
    // Something of what he has to see is still on its way to the partner.
    bool isTelling() const { return m_courier.hasEntries(); }
    bool isSending() const { return m_due || m_isSending; }
    // The server is asked for something; nobody is thought to be late meanwhile.
    bool isRequesting() const { return m_courier.isBusy(); }
    // One of the players has left; nothing comes any more.
    bool isOver() const { return m_isOver; }
    bool hasPartnerLeft() const { return m_hasPartnerLeft; }
    // Asks the server whether he has left; hasPartnerLeft() knows once the request is over.
    void lookForPartner();

private:
    enum class Resume { None, Asking, Loading };

    bool isPartners(const RoomPost& post) const { return post.sender == m_turns.partner(); }
    void hear(const RoomPost& post);
    void hearStart(const RoomPost& post);
    void fetch();
    void take(Courier::Fetched fetched);
    void apply(const TurnData& turn);
    void send();
    void sent(PartnerLink::End end);
    void keep();
    // The first wave stands: nobody draws other slots, or another opening, by coming back to it.
    void keepFirstTurn();
    // Only what happens in the own turn is told.
    void tell(const LogEntry& entry);

    BattleRun& m_run;
    TurnKeeper m_turns;
    Courier m_courier;
    TurnClocks m_clocks;
    Replay m_replay;
    LogRecorder m_recorder;

    // Until the first wait for the partner nothing is handed over.
    bool m_isStarting = true;
    bool m_isRunning = false;
    // The battle was resumed; something was heard from the room.
    bool m_isBack = false;
    bool m_hasHeard = false;
    Resume m_resume = Resume::None;
    // After a resume the time for the next own turn is used up.
    bool m_isLate = false;
    // The turn that was skipped before the game ended has to be skipped anew.
    bool m_owesSkip = false;
    std::optional<TurnStep> m_due;
    bool m_isSending = false;
    std::optional<TurnData> m_turn;
    bool m_bringsGifts = false;
    // Posts of the room that wait while a request runs.
    std::deque<RoomPost> m_posts;

    struct {
        bool mine = false;
        bool partners = false;
    } m_hasBegun;
    int m_partnersProgress = 0;
    int64_t m_lastReport = 0;
    int m_signsOfLife = 0;
    int m_returns = 0;
    int m_alerts = 0;
    std::vector<Stamp> m_stamps;
    bool m_isOver = false;
    bool m_hasPartnerLeft = false;
};

}  // namespace Quest
