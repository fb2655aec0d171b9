/*
 * Takes a beaten character off the field in one of two ways: it flies along a fixed path, or it
 * fades beside an effect named by the order. The start notes where it stands and sets the delay;
 * tick waits that out, moves or fades it, and calls finish once when that is over. There an ally
 * is parked outside, while an enemy is marked dead and its spoils are taken. Both ways share one
 * tick count, which stands still during the delay.
 */
#include "battle/characters/FallStep.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Drops.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/rules/Kills.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"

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
// Added to an ally's resting place, not to where he fell, so the flight has no influence on where
// he waits.
constexpr engine::Point kFallenOutside{-300, -20};
// The attacker's last blow is seen before its victim flies.
constexpr int kDelay = 10;
constexpr int kFallFadeTicks = 5;

// It stays behind when the party runs on.
class Smoke : public Effect, public Hears<SetBGScroll> {
public:
    Smoke(BattleRun& run, const engine::Point& place)
        : Effect(run, "quest_effect_death.ssd", place, FieldDepth::Smoke) {
        run.events->addListener<SetBGScroll>(this);
    }
    void hear(const SetBGScroll&) override { end(); }
};

}  // namespace

FallStep::FallStep(CharacterScElm& character, const orders::Fall& fall)
    : m_character(character), m_fall(fall) {}

void FallStep::start() {
    BattleRun& run = m_character.run();
    const Actor& actor = m_character.actor();
    m_from = standOf(actor);
    m_delay = m_fall.delay;
    // The hurt animation plays while it counts as falling, a motion for which CharacterShadow
    // hides the shadow.
    m_character.show(Motion::Damage, Motion::Fall);
    // It may have been fading in or out.
    m_character.motions().setOpacity(255);
    // This way returns early: no smoke, shaking, sound or leaning, and no extra delay for an
    // ally's kill.
    if (m_fall.kind == orders::FallKind::Custom) {
        if (!m_fall.effectFile.empty()) {
            m_effect = run.elements->add<Effect>(m_fall.effectFile + ".ssd", m_from,
                                                 characterDepth(m_from.y) + 1);
            m_effect->setDelay(m_fall.delay);
            // A mark in the effect overrides the frame given by the order; a negative result means
            // there is none, and the order's frame stays.
            const int mark = m_effect->lastFrameOf("fade_start");
            m_fall.effectFrame = mark >= 0 ? mark : m_fall.effectFrame;
        }
        return;
    }
    // With a delay of 5 in the order, a victim of an ally waits 15 ticks; without a killer, or
    // with one from the enemies, it waits 5.
    m_delay += m_fall.killer && m_fall.killer->team == Team::Allies ? kDelay : 0;
    m_character.motions().lean(10);
    auto* smoke = run.elements->add<Smoke>(m_from);
    smoke->setMirrored(actor.team == Team::Allies);
    run.elements->shakeScreen(ScreenShake::Fall);
    playBattleSE("se_pirates_blow_off.ogg");
}

bool FallStep::tick() {
    if (m_delay > 0) {
        --m_delay;
        return true;
    }
    // True once, in the first tick after the delay. A flying enemy drops its spoils here, a fading
    // one not until finish.
    if (m_ticks++ == 0 && m_character.actor().team == Team::Enemies) {
        m_character.speak({m_character.actor().dyingVoice});
        if (m_fall.kind != orders::FallKind::Custom) {
            dropSpoils();
        }
    }
    if (m_fall.kind == orders::FallKind::Custom ? fade() : fly()) {
        return true;
    }
    finish();
    return false;
}

void FallStep::dropSpoils() {
    if (!m_character.actor().isPartners) {
        showDrops(m_character.run(), m_character.actor(), m_from,
                  m_fall.kind == orders::FallKind::Custom);
    }
}

// The count has already been raised, so ticks 1 to 11 use entries 0 to 10 and the 12th ends the
// flight. Offsets are from the starting point and don't add up: from x = 400 an enemy is at 419 in
// the first tick and an ally, mirrored, at 381.
bool FallStep::fly() {
    const auto tick = static_cast<size_t>(m_ticks - 1);
    if (tick >= kFlight.size()) {
        return false;
    }
    auto& place = m_character.actor().transform;
    const bool isEnemy = m_character.actor().team == Team::Enemies;
    place.currentX = m_from.x + (isEnemy ? kFlight[tick].x : -kFlight[tick].x);
    place.currentY = m_from.y + kFlight[tick].y;
    return true;
}

// With effectFrame 20, tick 20 still gives 255, tick 21 gives 255 - 1 * 255 / 5 = 204, and tick 25
// gives 0. The step then lasts on, unseen, until the effect has ended too; an effect that is gone
// or never existed holds nothing up.
bool FallStep::fade() {
    const int faded = m_ticks - m_fall.effectFrame;
    m_character.motions().setOpacity(255 -
                                     std::clamp(faded, 0, kFallFadeTicks) * 255 / kFallFadeTicks);
    return faded < kFallFadeTicks || (m_effect && !m_effect->hasEnded());
}

void FallStep::finish() {
    Actor& actor = m_character.actor();
    Battle& battle = m_character.battle();
    auto& place = actor.transform;
    if (actor.team == Team::Allies) {
        place.currentX = place.x + kFallenOutside.x;
        place.currentY = place.y + kFallenOutside.y;
        return;
    }
    if (m_fall.kind == orders::FallKind::Custom) {
        dropSpoils();
    }
    // Set before the check below whether all enemies are dead, since this one has to count among
    // them. Partners stop after this, so they yield no spoils.
    actor.status.actionState = ActionState::Dead;
    if (actor.isPartners) {
        return;
    }
    Outcome outcome;
    takeSpoils(battle, actor, outcome);
    m_character.run().logic->show(outcome);
    if (battle.field.enemies.all(&Actor::isDead)) {
        battle.taps.clearAttacks();
    }
}

}  // namespace Quest
