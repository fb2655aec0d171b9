#include "battle/partner/replay/Replay.h"

namespace Quest {

void Replay::tick() {
    if (!m_entries.empty()) {
        m_entries.pop_front();
    }
}

}  // namespace Quest
