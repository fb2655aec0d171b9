/*
 * Searches an outcome's entries from front to back and changes none of them.
 */
#include "battle/rules/Outcome.h"

#include <algorithm>

#include "battle/actors/Actor.h"

namespace Quest {

// The start may be at most the number of entries; exactly that many leaves nothing to search, so
// false.
bool hasCue(const Outcome& outcome, CueKind kind, size_t first) {
    return std::any_of(outcome.entries.begin() + static_cast<ptrdiff_t>(first),
                       outcome.entries.end(), [kind](const Outcome::Entry& entry) {
                           const Cue* const cue = std::get_if<Cue>(&entry);
                           return cue && cue->kind == kind;
                       });
}

engine::Ref<Actor> strikerOf(const Outcome& outcome, const Actor* struck) {
    engine::Ref<Actor> striker;
    for (const Outcome::Entry& entry : outcome.entries) {
        if (const auto* blow = std::get_if<Blow>(&entry); blow && blow->target.get() == struck) {
            // The first blow on him settles it, even with nobody as the answer.
            return blow->hasAttribute ? blow->attacker : nullptr;
        }
        const auto* order = std::get_if<Order>(&entry);
        const auto* hit = order && order->actor.get() == struck
                              ? std::get_if<orders::KnockBack>(&order->order)
                              : nullptr;
        if (hit) {
            // A knock-back is only remembered: a later one replaces it, and a later blow overrules
            // it.
            striker = hit->attacker;
        }
    }
    return striker;
}

}  // namespace Quest
