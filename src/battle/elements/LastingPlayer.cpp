/*
 * Plays up to three animations in turn under a parent node, with a single player at a time. The
 * owner calls tick() with whether the thing still lasts, and the phases only move forward until it
 * returns false.
 */
#include "battle/elements/LastingPlayer.h"

#include <utility>

#include "ui/elements/Parts.h"

namespace Quest {

LastingPlayer::LastingPlayer(engine::Node& parent, Look look)
    : m_parent(parent), m_look(std::move(look)) {
    play(Phase::Beginning);
}

LastingPlayer::~LastingPlayer() {
    removePart(m_player);
}

void LastingPlayer::play(Phase phase) {
    m_phase = phase;
    removePart(m_player);
    const std::string& file = phase == Phase::Beginning ? m_look.beginning
                              : phase == Phase::Loop    ? m_look.loop
                                                        : m_look.ending;
    if (!file.empty()) {
        m_player = addAnimation(m_parent, file, phase == Phase::Loop ? 0 : 1, m_look.place,
                                m_look.depth, m_look.changes);
    }
    // Each phase has a new player, which needs the colour set earlier.
    setColor(m_color);
}

void LastingPlayer::setColor(const engine::Color3& color) {
    m_color = color;
    if (m_player) {
        m_player->setColor(color);
    }
}

bool LastingPlayer::isPlayed() const {
    return !m_player || m_player->isEndOfAnimation();
}

// The beginning plays out even if lasts is already false, and an ending can't be called back. The
// checks follow one another so that missing parts cost no tick: with no beginning and no ending, a
// first call with false passes through all phases and returns false. A missing loop just shows
// nothing while it lasts.
bool LastingPlayer::tick(bool lasts) {
    if (m_phase == Phase::Beginning && isPlayed()) {
        play(Phase::Loop);
    }
    if (m_phase == Phase::Loop && !lasts) {
        play(Phase::Ending);
    }
    if (m_phase == Phase::Ending && isPlayed()) {
        return false;
    }
    if (m_player) {
        m_player->next();
    }
    return true;
}

}  // namespace Quest
