/*
 * Four shared counters, each made at its first use, whose count stays between zero and a limit of
 * its own.
 */
#include "data/user/HeldTickets.h"

#include <algorithm>
#include <limits>

HeldTickets& HeldTickets::arenaTickets() {
    static HeldTickets tickets(std::numeric_limits<int>::max());
    return tickets;
}

HeldTickets& HeldTickets::raidProofs() {
    static HeldTickets proofs(99'999'999);
    return proofs;
}

HeldTickets& HeldTickets::raidLevelUps() {
    static HeldTickets items(999);
    return items;
}

HeldTickets& HeldTickets::trailTickets() {
    static HeldTickets tickets(999'999'999);
    return tickets;
}

void HeldTickets::set(int64_t count) {
    // Also bounds add(): at 990 of 999, adding 20 leaves 999, and taking 1000 leaves 0.
    m_count = std::clamp<int64_t>(count, 0, m_most);
}
