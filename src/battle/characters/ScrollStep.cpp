/*
 * Takes a character out of the field and back by the clock m_ticks alone: a straight run to
 * kOutside, a wait there until m_jumpStart, and a jump of kJumpTicks home. The offset is taken
 * from transform.x and y, the home place, which stay as they are, so nothing adds up over the
 * ticks. The wait for the entrance is held from the constructor on, before start() is called.
 */
#include "battle/characters/ScrollStep.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/FortressWays.h"
#include "battle/effects/BattleSound.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

// Indexed by originalSlotIndex + 1, so an index of -1 finds an entry too; slot 1 waits 15 ticks
// and slot 4 waits 3.
constexpr std::array kDelays{0, 0, 15, 6, 12, 3, 9};
// Of a party that has become one.
constexpr int kDelayOfOne = 15;
constexpr engine::Point kOutside{250, 20};
constexpr int kJumpTicks = 15;
constexpr int kTicksPerStride = 6;

// From the outside over a high bow to the home place.
engine::Point bow(float share) {
    constexpr engine::Point kHighest{200, 150};
    const float rest = 1 - share;
    return kHighest * (3 * share * share * rest) + kOutside * (share * share * share);
}

}  // namespace

// m_jumpStart reads m_runTicks, so m_runTicks must stay declared before it.
ScrollStep::ScrollStep(CharacterScElm& character, int ticks)
    : m_character(character),
      m_runTicks(std::max(1, ticks)),
      m_jumpStart(m_runTicks +
                  (character.battle().fieldOf(character.actor()).isCombined()
                       ? kDelayOfOne
                       : kDelays[static_cast<size_t>(character.actor().originalSlotIndex + 1)])),
      m_wait(character.run().waits->hold(Wait::Entrance)) {}

void ScrollStep::start() {
    const bool isHeavy = isFortress(m_character.battle(), m_character.actor());
    m_character.show(isHeavy ? Motion::Scroll : Motion::Go, Motion::Scroll);
}

bool ScrollStep::tick() {
    Actor& actor = m_character.actor();
    auto& place = actor.transform;
    const int tick = m_ticks++;
    engine::Point away;
    if (tick < m_runTicks) {
        away = kOutside * (static_cast<float>(tick + 1) / static_cast<float>(m_runTicks));
        if (actor.parameter.isLeader && tick % kTicksPerStride == kTicksPerStride - 1) {
            playBattleSE("se_quest_move.ogg");
        }
    } else if (tick < m_jumpStart) {
        away = kOutside;
    } else {
        // bow(0) is zero and bow(1) is kOutside, so the jump begins outside and ends exactly at
        // home.
        away = kOutside - bow(static_cast<float>(tick - m_jumpStart) / kJumpTicks);
    }
    place.currentX = place.x - away.x;
    place.currentY = place.y - away.y;
    if (tick < m_jumpStart + kJumpTicks) {
        return true;
    }
    playBattleSE("se_quest_move.ogg");
    return false;
}

}  // namespace Quest
