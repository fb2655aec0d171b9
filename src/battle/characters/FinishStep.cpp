#include "battle/characters/FinishStep.h"

#include "battle/characters/CharacterScElm.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/EventManager.h"

namespace Quest {
namespace {

constexpr int kShortest = 16;

}  // namespace

void FinishStep::start() {
    m_character.show(Motion::Finish, Motion::Finish, false);
    m_character.actor().status.chanceSlot = Slot::Blank;
}

bool FinishStep::tick() {
    if (++m_ticks < kShortest || !m_character.motions().isOver()) {
        return true;
    }
    m_character.actor().status.actionState = ActionState::Idle;
    m_character.run().events->send(FinishAttack{&m_character.actor()});
    return false;
}

}  // namespace Quest
