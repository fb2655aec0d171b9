#include "battle/effects/Banner.h"

#include <algorithm>

#include "battle/flow/BattleRun.h"
#include "battle/flow/EventManager.h"

namespace Quest {

Banner::Banner(BattleRun& run, const Look& look)
    : Effect(run, look.file, {}, look.depth, look.changes), m_look(look) {}

void Banner::tick() {
    if (isFading()) {
        ++m_faded;
        const int left = std::max(0, m_look.fadeTicks - m_faded);
        player()->setOpacity(left * 255 / std::max(1, m_look.fadeTicks));
        if (left == 0) {
            skip();
        }
    } else if (m_taps < m_look.tapsToSkip && m_window > 0 && --m_window == 0) {
        m_taps = 0;
    }
    Effect::tick();
}

void Banner::skip() {
    m_run.events->tell(BannerSkip{player()->getTotalFrame() - player()->getCurrentFrame()});
    player()->tail();
}

bool Banner::message(const Message& message) {
    if (message.kind == Message::Kind::Ended && m_taps < m_look.tapsToSkip) {
        ++m_taps;
        m_window = m_look.tapWindow;
    }
    return false;
}

}  // namespace Quest
