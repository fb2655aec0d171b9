#include "battle/characters/FallStep.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"

namespace Quest {
namespace {

// Up and away from the other side.
constexpr std::array<engine::Point, 11> kFlight{{{19, 24},
                                                 {43, 49},
                                                 {59, 64},
                                                 {76, 79},
                                                 {86, 85},
                                                 {95, 90},
                                                 {104, 94},
                                                 {112, 97},
                                                 {119, 100},
                                                 {125, 102},
                                                 {130, 104}}};
constexpr engine::Point kOutside{-300, -20};
// The attacker's last blow is seen before its victim flies.
constexpr int kDelay = 10;

}  // namespace

FallStep::FallStep(CharacterScElm& character, const orders::Fall& fall)
    : m_character(character), m_fall(fall) {}

void FallStep::start() {
    const auto& place = m_character.actor().transform;
    m_from = {place.currentX, place.currentY};
    m_delay = m_fall.killer && m_fall.killer->team == Team::Allies ? kDelay : 0;
    m_character.show(Motion::Damage, Motion::Fall);
    m_character.motions().lean(10);
    m_character.run().elements->shakeScreen(ScreenShake::Fall);
    playBattleSE("se_pirates_blow_off.ogg");
}

bool FallStep::tick() {
    if (m_delay > 0) {
        --m_delay;
        return true;
    }
    Actor& actor = m_character.actor();
    auto& place = actor.transform;
    if (m_ticks < static_cast<int>(kFlight.size())) {
        const engine::Point& offset = kFlight[m_ticks++];
        place.currentX = m_from.x + (actor.team == Team::Enemies ? offset.x : -offset.x);
        place.currentY = m_from.y + offset.y;
        return true;
    }
    if (actor.team == Team::Enemies) {
        actor.status.actionState = ActionState::Dead;
        if (m_character.battle().field.enemies.all(&Actor::isDead)) {
            m_character.battle().taps.clearAttacks();
        }
    } else {
        place.currentX = place.x + kOutside.x;
        place.currentY = place.y + kOutside.y;
    }
    return false;
}

}  // namespace Quest
