/*
 * Plays the attack of a partner in a cooperation without dealing any damage here. Starting it sets
 * the state, the motion and the voice, and then either begins his slot or adds the backdrop of a
 * super cooperation. Each tick lines his animation up with the joint blow, until the motion is
 * over.
 */
#include "battle/characters/JoinStep.h"

#include "battle/actors/Actor.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/SlotUses.h"
#include "battle/run/BattleRun.h"
#include "battle/taps/Timing.h"

namespace Quest {

void JoinStep::start() {
    m_character.actor().status.actionState = ActionState::Attacking;
    m_character.show(Motion::Attack, Motion::Cooperation, false);
    m_character.speakAtAttack();
    if (!m_isSuper) {
        Outcome outcome;
        slotBegins(m_character.battle(), m_character.actor(), outcome);
        m_character.run().logic->show(outcome);
    } else {
        m_character.run().elements->add<Effect>(m_character.motions().fileOf("attack_bg"),
                                                standOf(m_character.actor()),
                                                FieldDepth::AttackBackdrop);
    }
}

bool JoinStep::tick() {
    CharacterMotions& motions = m_character.motions();
    // All blows fall together, at the third one from the end.
    const HitFrames marks = hitFramesOf(m_character.actor());
    // Acts on the frame of the first hit mark. With exactly three hits the first is already the
    // third from the end, and with fewer there is no such hit, so nothing is shifted.
    if (marks.count() > 3 && motions.frame() == marks.frames.front()) {
        motions.keepStep(marks.fromEnd(3));
    }
    return !motions.isOver();
}

}  // namespace Quest
