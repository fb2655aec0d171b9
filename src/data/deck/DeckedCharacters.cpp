/*
 * Tells in how many crews a character stands. The first question after the cache was emptied has
 * all crews of DeckManager and ArenaDecks add themselves to one map; later ones are answered from
 * it until empty() drops it, so update() must follow each change of crews.
 */
#include "data/deck/DeckedCharacters.h"

#include <optional>
#include <unordered_map>
#include <utility>

#include "data/deck/ArenaDecks.h"
#include "data/deck/DeckManager.h"

namespace {

using Counts = std::unordered_map<uint64_t, int>;

class Cache final : AccountCache {
public:
    const Counts& get() {
        if (!m_counts) {
            Counts counts;  // crews that are only made now empty the cache
            for (const DeckManager* const manager : DeckManager::all()) {
                manager->countCharacters(counts);
            }
            ArenaDecks::getInstance().countCharacters(counts);
            m_counts = std::move(counts);
        }
        return *m_counts;
    }
    void empty() override { m_counts.reset(); }

private:
    std::optional<Counts> m_counts;
};

Cache& cache() {
    static Cache cache;
    return cache;
}

}  // namespace

int DeckedCharacters::count(uint64_t userCharacterId) {
    const Counts& counts = cache().get();
    const auto found = counts.find(userCharacterId);
    // Who stands in no crew has no entry.
    return found == counts.end() ? 0 : found->second;
}

void DeckedCharacters::update() {
    cache().empty();
}
