#pragma once

#include <cstdint>
#include <vector>

#include "battle/data/FieldLists.h"

namespace Quest {

// Travels with each turn that is handed over.
struct HandOver {
    int64_t userId = 0;
    int count = 0;
    // Who has skipped a turn: at most the partner his last one, and this player the present one.
    std::vector<int64_t> skippers;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.userId, self.count, self.skippers);
    }
};

// Whose turn it is in a battle for two. A turn is the player's own and that of the enemies after
// it. Who has beaten a wave hands over when the next one stands; the partner beats his copy of it
// then and follows.
class TurnKeeper {
public:
    enum class Who { Unknown, Me, Partner };

    TurnKeeper(int64_t me, int64_t partner) : m_me(me), m_partner(partner) {}

    int64_t me() const { return m_me; }
    int64_t partner() const { return m_partner; }
    // Who plays now: the one who hasn't played last.
    Who turn() const { return whoIs(m_lastPlayer == 0 ? 0 : otherThan(m_lastPlayer)); }
    bool isTurnOf(Who who) const { return turn() == who; }

    void begin(bool isMineFirst) { m_lastPlayer = isMineFirst ? m_partner : m_me; }
    // Nobody knows until the server has told.
    void forget() { m_lastPlayer = 0; }
    // The newest turn that the server has is this player's.
    void take(int64_t player) {
        m_lastPlayer = player;
        m_opener = 0;
    }

    // The own turn is over, or skipped. False when there is none to hand over.
    bool handOver();
    bool skip();
    // The own turn was skipped, and that isn't written yet.
    bool skips() const { return m_skips; }

    // The own turn, or the wave with it, has ended here.
    void endTurn(bool isWaveWon);
    void leaveWave();
    // The next wave stands. True when the partner has to be told, since it was won here.
    bool enterWave(bool isStarting);
    // The partner is a wave ahead.
    void follow(int64_t player);
    // The first turn of a wave is under way.
    void settle() { m_isWaveNew = false; }

    // Between the end of a wave and the next one nothing of the partner's is taken in.
    bool isBetweenWaves() const { return m_isBetweenWaves; }
    bool followsPartner() const { return m_isWavePartners; }
    // Who has moved the battle into this wave.
    Who opener() const { return whoIs(m_opener != 0 ? m_opener : m_lastPlayer); }

    // What goes with the turn that is sent now.
    HandOver write();
    void read(const HandOver& record);
    // The partner has skipped the turn before this one.
    bool hasPartnerSkipped() const { return m_hasPartnerSkipped; }
    // This player has skipped his own last turn.
    bool hasSkipped() const {
        return !m_record.skippers.empty() && m_record.skippers.front() == m_me;
    }
    // Nobody skips after the other one, nor twice in a row.
    bool maySkip() const { return m_record.skippers.empty(); }

private:
    Who whoIs(int64_t player) const {
        return player == 0 ? Who::Unknown : player == m_me ? Who::Me : Who::Partner;
    }
    int64_t otherThan(int64_t player) const { return player == m_me ? m_partner : m_me; }

    const int64_t m_me;
    const int64_t m_partner;
    int64_t m_lastPlayer = 0;
    int64_t m_opener = 0;
    HandOver m_record;
    int m_handOvers = 0;
    bool m_skips = false;
    bool m_hasPartnerSkipped = false;

    bool m_hasTurnEnded = false;
    bool m_isBetweenWaves = false;
    bool m_isWavePartners = false;
    // The wave has just been entered, and nobody has played in it yet.
    bool m_isWaveNew = false;
};

}  // namespace Quest
