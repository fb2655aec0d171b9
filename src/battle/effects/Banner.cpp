/*
 * Counts taps on an announcement and, once there are enough and the frame allows it, fades it and
 * calls skip. message adds the taps, tick lets them lapse or carries out the fade, and skip ends
 * the animation or jumps ahead.
 */
#include "battle/effects/Banner.h"

#include <algorithm>

#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"

namespace Quest {

Banner::Banner(BattleRun& run, const Look& look)
    : Effect(run, look.file, look.place, look.depth, look.changes), m_look(look) {}

void Banner::tick() {
    if (isFading()) {
        ++m_faded;
        // With 5 fade ticks the opacity goes 204, 153, 102, 51, 0; with 0 it skips in the first
        // tick.
        const int left = std::max(0, m_look.fadeTicks - m_faded);
        player()->setOpacity(left * 255 / std::max(1, m_look.fadeTicks));
        if (left == 0) {
            skip();
        }
    } else if (m_taps < m_look.tapsToSkip && m_window > 0 && --m_window == 0) {
        // The next tap came too late, so counting starts again.
        m_taps = 0;
    }
    Effect::tick();
}

void Banner::skip() {
    const int frame = player()->getCurrentFrame();
    if (m_look.skipTo == 0 || m_look.skipTo >= player()->getTotalFrame()) {
        // Told before tail, while the frames left are still known.
        m_run.events->tell(BannerSkip{player()->getTotalFrame() - frame});
        player()->tail();
        return;
    }
    keepPlaying();
    player()->setOpacity(255);
    if (frame < m_look.skipTo) {
        player()->specifyFrame(m_look.skipTo);
    }
}

bool Banner::message(const Message& message) {
    if (message.kind == Message::Kind::Ended && m_taps < m_look.tapsToSkip) {
        ++m_taps;
        m_window = m_look.tapWindow;
    }
    return false;
}

}  // namespace Quest
