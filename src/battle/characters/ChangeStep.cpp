#include "battle/characters/ChangeStep.h"

#include "battle/characters/CharacterScElm.h"
#include "battle/effects/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"

namespace Quest {
namespace {

// The light hides the character when it changes.
constexpr int kBrightest = 10;
constexpr int kTicks = 20;

}  // namespace

void ChangeStep::start() {
    BattleRun& run = m_character.run();
    m_wait = run.waits->hold(Wait::Change);
    run.elements->add<Effect>("lite_transform.ssd", standOf(m_character.actor()),
                              FieldDepth::Hit);
}

bool ChangeStep::tick() {
    if (++m_ticks == kBrightest) {
        m_character.motions().reload();
        m_character.show(Motion::Wait, Motion::Wait);
    }
    return m_ticks < kTicks;
}

}  // namespace Quest
