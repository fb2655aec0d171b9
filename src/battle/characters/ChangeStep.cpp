/*
 * Fades a character's new look in over the old one across several ticks. start() swaps the
 * animations and hangs the old player back on the motions' node; each tick() then raises one
 * opacity and lowers the other by the same amount. The hold taken in the constructor lasts as long
 * as the step.
 */
#include "battle/characters/ChangeStep.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/FortressWays.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/run/BattleRun.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {

ChangeStep::ChangeStep(CharacterScElm& character, const orders::Change& change)
    : m_character(character), m_change(change), m_wait(character.run().waits->hold(Wait::Change)) {}

// A fall can clear the steps in mid-fade, so the old look is taken off here and not at the last
// tick.
ChangeStep::~ChangeStep() {
    if (m_oldLook) {
        m_oldLook->removeFromParent();
    }
}

void ChangeStep::start() {
    if (m_change.sign == orders::ChangeSign::Unseen) {
        // Full opacity makes the first tick() answer false, so the step ends without a fade.
        m_opacity = 255;
        m_character.changeLook();
        return;
    }
    constexpr int kIntoForm = 8;
    constexpr int kBack = 12;
    BattleRun& run = m_character.run();
    const Actor& actor = m_character.actor();
    const bool isInFortress = m_character.battle().fieldOf(actor).fortressActor() != nullptr;
    // Another character had its place until now.
    const bool wasReplaced = m_change.kind == orders::ChangeKind::ReplaceBack;
    // A toy stays one, whoever it would be.
    const bool isToy = actor.uniqueAbnormalState.toyTurns > 0;
    if (wasReplaced && !isInFortress && !isToy) {
        showReplacedBack(run, m_character);
    } else if (!wasReplaced && !isSheltered(m_character.battle(), actor)) {
        showNewForm(run, actor, m_change.sign);
    }
    // 255 at 12 a tick takes 22 ticks, at 8 a tick 32.
    m_speed = wasReplaced || isItself(actor) ? kBack : kIntoForm;
    const engine::Ref<RZSSPlayer> before = m_character.changeLook();
    if (before && !isInFortress) {
        m_oldLook = before;
        // Only possible after changeLook(), which empties this node.
        m_character.motions().node()->addChild(m_oldLook, 10);
    }
    m_character.motions().setOpacity(0);
}

bool ChangeStep::tick() {
    m_opacity = std::min(m_opacity + m_speed, 255);
    m_character.motions().setOpacity(m_opacity);
    if (m_oldLook) {
        m_oldLook->setOpacity(static_cast<uint8_t>(255 - m_opacity));
        m_oldLook->next();
    }
    return m_opacity < 255;
}

}  // namespace Quest
