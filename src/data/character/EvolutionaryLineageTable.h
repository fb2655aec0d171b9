#pragma once

#include <set>
#include <unordered_map>
#include <vector>

#include "db/models/MasterCache.h"

// Characters that evolve into each other, or that the master data call matching, are of one
// lineage: they raise each other's skills.
class EvolutionaryLineageTable final : private MasterCache {
public:
    static EvolutionaryLineageTable& getInstance();

    // A number of its own for each; a character without relatives is a lineage by itself.
    int getEvolutionaryLineage(int characterId);
    std::set<int> getMembers(int lineage);
    // Whether the other one is of the first one's lineage. A few are so in one direction only.
    bool existsEvolutionLineage(int characterId, int otherId);
    bool isSuperEvolutionCharacter(int characterId);

private:
    void load();
    void link(int before, int after);
    void empty() override;

    bool m_isLoaded = false;
    std::vector<std::set<int>> m_lineages;
    std::unordered_map<int, int> m_lineageOf;
    std::set<int> m_superEvolved;
};
