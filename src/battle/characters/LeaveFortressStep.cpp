/*
 * Brings everyone out of a falling fortress. The step runs for each character, but they share one
 * falling effect, found through the element manager, whose mark tells them when to appear. Each is
 * then put in his own place at his own scale and fades in over ten ticks.
 */
#include "battle/characters/LeaveFortressStep.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

// The battle waits until it lets its crew out.
class FallingFortress : public Effect {
public:
    FallingFortress(BattleRun& run, const engine::Point& place)
        : Effect(run, "special_attack_hollowmast_release_effect_anim.ssd", place, FieldDepth::Hit) {
        constexpr const char* kMark = "hollowmast_fade_start";
        hold(Wait::Fortress);
        onMark(kMark, [this] { m_isOpen = true; });
        letGoAt(lastFrameOf(kMark));
    }

    bool isOpen() const { return m_isOpen; }

private:
    bool m_isOpen = false;
};

}  // namespace

void LeaveFortressStep::start() {
    const Actor& actor = m_character.actor();
    // Just the character in the fortress's slot adds the effect, so there is one however many
    // leave.
    if (actor.slotIndex == m_character.battle().fieldOf(actor).status.fortressSlot) {
        m_character.run().elements->add<FallingFortress>(standOf(actor));
    }
}

bool LeaveFortressStep::tick() {
    constexpr int kFadeTicks = 10;
    // By then this step has begun for everybody in the fortress.
    constexpr int kShortest = 2;
    const auto* const fortress = m_character.run().elements->find<FallingFortress>();
    // The first two ticks always wait, as the effect may not have been added yet when another's
    // step ticks first. After that a missing effect counts as open. Once the fade has begun, the
    // effect is no longer asked.
    if (++m_ticks <= kShortest || (m_ticksOut == 0 && fortress && !fortress->isOpen())) {
        return true;
    }
    if (m_ticksOut == 0) {
        CharacterPlace& place = m_character.actor().transform;
        place.currentX = place.x;
        place.currentY = place.y;
        place.currentScale = place.scale;
    }
    // The first tick gives 25 and the tenth 255.
    m_character.motions().setOpacity(std::min(255, 255 * ++m_ticksOut / kFadeTicks));
    return m_ticksOut < kFadeTicks;
}

}  // namespace Quest
