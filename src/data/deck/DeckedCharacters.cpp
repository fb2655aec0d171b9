#include "data/deck/DeckedCharacters.h"

#include <map>
#include <optional>
#include <set>
#include <unordered_map>

#include "data/deck/DeckManager.h"
#include "db/models/Rows.h"
#include "db/models/user/UserZurovezEraroDeckModel.h"

namespace {

using Counts = std::unordered_map<uint64_t, int>;

void addArenaCrews(Counts& counts) {
    std::map<int, std::set<uint64_t>> crews;
    for (const UserZurovezEraroDeckModel& row : findRows<UserZurovezEraroDeckModel>().all()) {
        crews[row.deckNo].insert(row.charaID);
    }
    for (const auto& [crew, members] : crews) {
        for (const uint64_t member : members) {
            ++counts[member];
        }
    }
}

class Cache final : AccountCache {
public:
    const Counts& get() {
        if (!m_counts) {
            m_counts.emplace();
            for (const DeckManager* const manager : DeckManager::all()) {
                manager->countCharacters(*m_counts);
            }
            addArenaCrews(*m_counts);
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
    return found == counts.end() ? 0 : found->second;
}

void DeckedCharacters::update() {
    cache().empty();
}
