/*
 * Sorts characters into lineages by the pairs that evolution recipes and matching ids form. Each
 * public question calls load first, which builds the tables once and again after empty has cleared
 * them. The sets hold the members of each lineage, and a map leads from a character to the index
 * of his set.
 */
#include "data/character/EvolutionaryLineageTable.h"

#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstEvolutionModel.h"

EvolutionaryLineageTable& EvolutionaryLineageTable::getInstance() {
    static EvolutionaryLineageTable table;
    return table;
}

void EvolutionaryLineageTable::empty() {
    m_isLoaded = false;
    m_lineages.clear();
    m_lineageOf.clear();
    m_superEvolved.clear();
}

void EvolutionaryLineageTable::load() {
    if (m_isLoaded || !masterdb::MstCharacter::Database::current) {
        return;
    }
    // Their order matters: two lineages that exist already don't become one.
    std::multiset<std::pair<int, int>> links;
    // The multiset sorts the pairs by first and then second id, so the result doesn't depend on
    // the order of the rows.
    for (const MstEvolutionModel& recipe : MstEvolutionModel::getAllModels()) {
        links.emplace(recipe.beforeCharacterId, recipe.afterCharacterId);
        if (recipe.recipeType == MstEvolutionModel::EVOLUTION_TYPE_SUPER) {
            m_superEvolved.insert(recipe.afterCharacterId);
        }
    }
    using Character = MstCharacterModel;
    for (const Character& row : findRows<Character>(Character::MatchingIdsJSON != "").all()) {
        for (const int64_t id : row.getMatchingIds()) {
            links.emplace(row.serverId, static_cast<int>(id));
            links.emplace(static_cast<int>(id), row.serverId);
        }
    }
    for (const auto& [before, after] : links) {
        link(before, after);
    }
    // There are always links. Without any they couldn't be read, and the next question tries again.
    m_isLoaded = !links.empty();
}

// The lineage of the first character wins, then that of the second, else a new one begins. Take
// the pairs 1-5, 2-6 and 5-6: the last puts 6 into the set of 1 and 5, but emplace leaves 6
// assigned to the set of 2. So 6 is of the lineage of 5, but 5 isn't of that of 6.
void EvolutionaryLineageTable::link(int before, int after) {
    const auto known = [this](int id) { return m_lineageOf.contains(id); };
    const int lineage = known(before)  ? m_lineageOf[before]
                        : known(after) ? m_lineageOf[after]
                                       : static_cast<int>(m_lineages.size());
    if (lineage == std::ssize(m_lineages)) {
        m_lineages.emplace_back();
    }
    for (const int id : {before, after}) {
        m_lineages[lineage].insert(id);
        m_lineageOf.emplace(id, lineage);
    }
}

int EvolutionaryLineageTable::getEvolutionaryLineage(int characterId) {
    load();
    const auto found = m_lineageOf.find(characterId);
    // Indexes start at 0, so the negative id can't clash with one. getMembers turns it back into
    // the character.
    return found == m_lineageOf.end() ? -characterId : found->second;
}

std::set<int> EvolutionaryLineageTable::getMembers(int lineage) {
    load();
    return lineage < 0                        ? std::set{-lineage}
           : lineage < std::ssize(m_lineages) ? m_lineages[lineage]
                                              : std::set<int>();
}

bool EvolutionaryLineageTable::existsEvolutionLineage(int characterId, int otherId) {
    load();
    const auto found = m_lineageOf.find(characterId);
    return found == m_lineageOf.end() ? characterId == otherId
                                      : m_lineages[found->second].contains(otherId);
}

bool EvolutionaryLineageTable::isSuperEvolutionCharacter(int characterId) {
    load();
    return m_superEvolved.contains(characterId);
}
