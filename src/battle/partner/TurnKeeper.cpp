/*
 * Derives whose turn it is from who played last, so passing a turn on means entering oneself as
 * the last player. handOver() and skip() do that within a wave, enterWave() between waves. write()
 * and read() carry the count of turns and the skippers from one game to the other.
 */
#include "battle/partner/TurnKeeper.h"

#include <algorithm>
#include <utility>

namespace Quest {

bool TurnKeeper::handOver() {
    // In a new wave nothing is handed over until settle() has been called.
    if (m_isWaveNew || turn() != Who::Me) {
        return false;
    }
    m_lastPlayer = m_me;
    ++m_handOvers;
    m_skips = m_hasPartnerSkipped = m_hasTurnEnded = false;
    return true;
}

bool TurnKeeper::skip() {
    if (turn() != Who::Me) {
        return false;
    }
    m_lastPlayer = m_me;
    ++m_handOvers;
    m_skips = true;
    m_hasPartnerSkipped = false;
    return true;
}

void TurnKeeper::endTurn(bool isWaveWon) {
    m_hasTurnEnded = true;
    m_isBetweenWaves |= isWaveWon;
}

void TurnKeeper::leaveWave() {
    if (m_lastPlayer != 0 && m_hasTurnEnded) {
        m_isBetweenWaves = true;
        m_opener = m_isWavePartners ? m_partner : m_me;
    }
}

bool TurnKeeper::enterWave(bool isStarting) {
    if ((!m_hasTurnEnded && isStarting) || m_lastPlayer == 0) {
        return false;
    }
    m_isWaveNew = true;
    // If the partner played last and this player isn't following him, the wave fell in the own
    // turn. The partner is then on; otherwise this player is.
    const bool isWonHere = m_lastPlayer != m_me && !m_isWavePartners;
    if (isWonHere) {
        m_skips = m_hasPartnerSkipped = false;
        ++m_handOvers;
    }
    m_lastPlayer = isWonHere ? m_me : m_partner;
    m_hasTurnEnded = m_isBetweenWaves = m_isWavePartners = false;
    return isWonHere;
}

void TurnKeeper::follow(int64_t player) {
    m_opener = player;
    m_isWavePartners = m_isBetweenWaves = true;
    m_lastPlayer = m_partner;
}

HandOver TurnKeeper::write() {
    const auto other =
        std::ranges::find_if(m_record.skippers.rbegin(), m_record.skippers.rend(),
                             [this](int64_t skipper) { return skipper > 0 && skipper != m_me; });
    const int64_t partner = other == m_record.skippers.rend() ? 0 : *other;
    // The partner's newest skip is kept and older own ones drop out: for player 7, {7, 9} becomes
    // {9}, or {9, 7} if he skips now.
    m_record = {m_me, m_handOvers, {}};
    if (partner != 0) {
        m_record.skippers.push_back(partner);
    }
    if (std::exchange(m_skips, false)) {
        m_record.skippers.push_back(m_me);
    }
    m_hasPartnerSkipped = false;
    return m_record;
}

void TurnKeeper::read(const HandOver& record) {
    m_record = record;
    m_handOvers = record.count;
    m_hasPartnerSkipped =
        std::ranges::any_of(record.skippers, [this](int64_t skipper) { return skipper != m_me; });
}

}  // namespace Quest
