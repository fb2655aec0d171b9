/*
 * Fades a character out over 20 ticks, switches place and look while nothing of it can be seen,
 * and fades it in over 20 more. When the party falls apart, the fade is put off until the flash
 * effect reaches its tag.
 */
#include "battle/characters/GatherStep.h"

#include <algorithm>
#include <cstdlib>

#include "battle/characters/CharacterScElm.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {
namespace {

constexpr int kFadeTicks = 20;

}  // namespace

void GatherStep::start() {
    m_wait = m_character.run().waits->hold(Wait::Change);
    if (!m_fallsApart) {
        return;
    }
    constexpr const char* kFlash = "combine_release_effect_anim.ssd";
    // All come out of the flash of the one who was seen.
    if (const RZSSPlayer* const flash = RZSSPlayer::create(kFlash, 1)) {
        // A count below zero is the delay. With the tag at frame 30 it starts at -30, thirty ticks
        // pass idle, and the next one begins the fade.
        m_ticks = -std::max(0, flash->getFrameNoOfTag("shogun_fade_start"));
    }
    if (m_character.isSeen()) {
        m_character.run().elements->add<Effect>(kFlash, standOf(m_character.actor()),
                                                FieldDepth::Hit);
    }
}

bool GatherStep::tick() {
    if (++m_ticks <= 0) {
        return true;
    }
    if (m_ticks == kFadeTicks) {
        CharacterPlace& place = m_character.actor().transform;
        place.currentX = place.x;
        place.currentY = place.y;
        m_character.changeLook();
        if (!m_fallsApart) {
            m_character.motions().goToTag("combine_finish");
        }
    }
    // Tick 5 gives 255 * 15 / 20 = 191, tick 20 gives 0 and tick 40 gives 255 again, which is also
    // the last.
    m_character.motions().setOpacity(255 * std::abs(kFadeTicks - m_ticks) / kFadeTicks);
    return m_ticks < 2 * kFadeTicks;
}

}  // namespace Quest
