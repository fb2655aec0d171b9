#include "battle/actors/TeamStatus.h"

namespace Quest {

const AbnormalState& TeamStatus::state(StateKind kind) const {
    static const AbnormalState none;
    const auto number = static_cast<size_t>(kind);
    return number < states.size() ? states[number] : none;
}

AbnormalState& TeamStatus::state(StateKind kind) {
    // The first entry belongs to no state; whoever writes to it writes to nothing.
    const auto number = static_cast<size_t>(kind);
    if (number == 0 || number >= states.size()) {
        states.resize(STATE_COUNT);
        return states[0] = {};
    }
    return states[number];
}

}  // namespace Quest
