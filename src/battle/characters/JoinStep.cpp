#include "battle/characters/JoinStep.h"

#include "battle/actors/Actor.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/taps/Timing.h"

namespace Quest {

void JoinStep::start() {
    m_character.actor().status.actionState = ActionState::Attacking;
    m_character.show(Motion::Wait, Motion::Cooperation);
}

bool JoinStep::tick() {
    const Actor& actor = m_character.actor();
    CharacterMotions& motions = m_character.motions();
    if (!m_isStriking) {
        m_isStriking = !actor.status.cooperationSub;
        if (m_isStriking) {
            m_character.show(Motion::Attack, Motion::Cooperation, false);
        }
        return true;
    }
    // All blows fall together, at the third one from the end.
    const HitFrames marks = hitFramesOf(actor);
    if (marks.count() > 3 && motions.frame() == marks.frames.front()) {
        motions.keepStep(marks.fromEnd(3));
    }
    return !motions.isOver();
}

}  // namespace Quest
