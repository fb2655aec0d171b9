/*
 * Keeps a queue of ways and a table of counters in memory that forked processes have in common.
 * Slots are filled in order and not used again: add() claims one, take() hands out the next, and
 * end() or takeOver() closes it. There are atomics but no locks, so a process that dies leaves
 * none held. m_open counts the ways added and not yet ended, and isOver() goes by it.
 */
#include "tests/road/SharedWays.h"

#include <sys/mman.h>

#include <algorithm>
#include <functional>
#include <new>
#include <sstream>
#include <stdexcept>
#include <thread>
#include <utility>

namespace {

constexpr int kNone = -1;

template <size_t SIZE>
void write(char (&place)[SIZE], const std::string& text) {
    place[text.copy(place, SIZE - 1)] = 0;
}

}  // namespace

SharedWays& SharedWays::create() {
    void* const memory = ::mmap(nullptr, sizeof(SharedWays), PROT_READ | PROT_WRITE,
                                MAP_SHARED | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
    if (memory == MAP_FAILED) {
        throw std::runtime_error("no room for the ways");
    }
    auto& ways = *new (memory) SharedWays;
    for (Explorer& explorer : ways.m_explorers) {
        explorer.way = kNone;
    }
    return ways;
}

bool SharedWays::add(const Way& way) {
    std::string text;
    for (const std::string& name : way) {
        text += name + "\n";
    }
    // Counted before a slot is claimed, so that isOver() can't be true while a way is still being
    // written.
    ++m_open;
    const int place = text.size() < sizeof(Entry::text) ? m_added++ : kWays;
    if (place >= kWays) {
        --m_open;
        return false;
    }
    write(m_ways[place].text, text);
    m_ways[place].isReady = true;
    return true;
}

std::optional<SharedWays::Way> SharedWays::take(int explorer) {
    int next = m_taken;
    while (next < getCount()) {
        if (m_taken.compare_exchange_weak(next, next + 1)) {
            // m_added rises before the text is there, so a slot just claimed may still be empty.
            while (!m_ways[next].isReady) {
                std::this_thread::yield();
            }
            m_explorers[explorer].way = next;
            return get(next);
        }
    }
    return std::nullopt;
}

void SharedWays::end(int explorer) {
    if (std::exchange(m_explorers[explorer].way, kNone) != kNone) {
        --m_open;
    }
}

void SharedWays::note(int explorer, const std::string& doing) {
    write(m_explorers[explorer].doing, doing);
}

std::string SharedWays::takeOver(int explorer) {
    if (m_explorers[explorer].way != kNone) {
        // Added again before the old one ends, or m_open could touch zero in between and the
        // others would stop.
        add(get(m_explorers[explorer].way));
        end(explorer);
    }
    return m_explorers[explorer].doing;
}

SharedWays::Way SharedWays::get(int index) const {
    Way way;
    std::istringstream text(m_ways[index].text);
    for (std::string name; std::getline(text, name);) {
        way.push_back(name);
    }
    return way;
}

std::atomic<int>& SharedWays::find(std::string_view what) {
    // The lowest bit is set so that no key is 0, which stands for a free slot.
    const size_t key = std::hash<std::string_view>()(what) | 1;
    for (size_t i = key, tries = 0; tries < kMarks; ++i, ++tries) {
        Mark& mark = m_marks[i % kMarks];
        size_t found = 0;
        if (mark.what.compare_exchange_strong(found, key) || found == key) {
            return mark.times;
        }
    }
    throw std::runtime_error("no room for a mark");
}
