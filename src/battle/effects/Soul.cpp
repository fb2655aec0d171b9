/*
 * Draws the light a fallen enemy leaves and ends it in one of two ways. tick() plays the shine,
 * then the waiting animation, until fly() replaces the soul by a Flyer to the party's bar. If the
 * souls are gone or nobody absorbs them, m_isLost is set for good, and from the next tick on
 * fade() takes the light away.
 */
#include "battle/effects/Soul.h"

#include "battle/actors/Battle.h"
#include "battle/bars/PartyBar.h"
#include "battle/effects/Flyer.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/passives/AttacksEnd.h"
#include "battle/run/BattleRun.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr const char* kShine = "effect_tap_cure_shine.ssd";
constexpr const char* kWaiting = "effect_tap_cure_shine_wait.ssd";
constexpr float kSoulSwing = -50;

}  // namespace

Soul::Soul(BattleRun& run, const Actor& enemy)
    : BaseScreenElement(run), m_place(standOf(enemy) + engine::Point{0, 25}) {
    auto* node = engine::Node::create();
    m_player = addAnimation(*node, kShine, 1, m_place, 0);
    place(node, characterDepth(m_place.y) + 1);
}

void Soul::tick() {
    if (hasEnded()) {
        return;
    }
    if (m_isLost) {
        fade();
        return;
    }
    // Nobody is left who could absorb it.
    m_isLost = m_run.battle->memory.souls == 0 || !absorbsSouls(*m_run.battle);
    if (m_player && m_player->isEndOfAnimation()) {
        removePart(m_player);
        m_player = addAnimation(*m_node, kWaiting, 0, m_place, 0);
    }
    if (m_player) {
        m_player->next();
    }
}

void Soul::fade() {
    constexpr int kStep = 51;
    // 255 goes to 204, 153, 102 and 51; the fifth call ends it.
    if (m_player && m_player->getOpacity() > kStep) {
        m_player->setOpacity(static_cast<uint8_t>(m_player->getOpacity() - kStep));
    } else {
        end();
    }
}

void Soul::fly() {
    // A lost soul doesn't fly; it goes on fading.
    if (!hasEnded() && !m_isLost) {
        const Flyer::Way way{onScreen(m_run, m_place), endOfPartyBar(m_run), kSoulSwing};
        m_run.elements->add<Flyer>(kWaiting, way)->hold(Wait::TurnDamage);
        end();
    }
}

}  // namespace Quest
