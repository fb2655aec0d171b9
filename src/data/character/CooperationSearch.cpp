/*
 * Finds the patterns in which characters cooperate and lists each with its members and what the
 * player has of them. A search goes from characters to pattern ids to pattern rows, and from there
 * back to all members, so partners outside the crew show up too. Costs, held characters and the
 * dictionary are looked up once for all patterns and then matched in memory.
 */
#include "data/character/CooperationSearch.h"

#include <map>
#include <set>

#include "db/master/MstCooperation.h"
#include "db/models/MasterTable.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstCooperationMemberModel.h"
#include "db/user/UserCharacter.h"
#include "db/user/UserCharacterDictionary.h"

using korveldb::UserCharacter;
using korveldb::UserCharacterDictionary;
using masterdb9::MstCooperation;
using Member = masterdb9::MstCooperationMember;

namespace {

// A pattern's id comes back once for each given character that belongs to it. The repeats make no
// difference, as the ids only serve as a filter for the pattern rows.
std::vector<int> patternsOf(const std::vector<int>& characterIds) {
    return findRows<Member>(Member::CharacterId.in(characterIds))
        .all(&Member::mstCooperationUniqueId);
}

// Asks once for all members of all patterns.
std::vector<CooperationPattern> fill(const std::vector<MstCooperation>& rows,
                                     const std::vector<int>& crew) {
    std::map<int, std::vector<int>> members;
    std::vector<int> ids;
    for (const Member& member : findRows<Member>(Member::MstCooperationUniqueId.in([&rows] {
                                    std::vector<int> patterns;
                                    for (const MstCooperation& row : rows) {
                                        patterns.push_back(row.uniqueId);
                                    }
                                    return patterns;
                                }()))
                                    .all()) {
        members[member.mstCooperationUniqueId].push_back(member.characterId);
        ids.push_back(member.characterId);
    }
    // The ids can name a character several times, once for each of its patterns. They only filter
    // the lookups, whose results end up in a map and in sets.
    const std::map<int, MstCharacterModel> known = MstCharacterModel::getModels(ids);
    const auto held = findRows<UserCharacter>(UserCharacter::CharacterId.in(ids))
                          .all(&UserCharacter::characterId);
    const auto logged =
        findRows<UserCharacterDictionary>(UserCharacterDictionary::CharacterId.in(ids))
            .all(&UserCharacterDictionary::characterId);
    // A character held several times comes back as several rows. The set reduces them to one and
    // spares a scan of the rows for each member.
    const std::set<int64_t> isHeld(held.begin(), held.end());
    const std::set<int64_t> isLogged(logged.begin(), logged.end());
    const std::set<int> isInCrew(crew.begin(), crew.end());

    std::vector<CooperationPattern> patterns;
    for (const MstCooperation& row : rows) {
        // This reference is valid only until the next emplace_back(), so the pattern has to be
        // filled within this turn of the loop.
        CooperationPattern& pattern = patterns.emplace_back();
        pattern.type = row.typeId;
        pattern.name = row.name;
        pattern.subName = row.subName;
        pattern.description = row.description;
        // For a pattern without member rows, the map supplies an empty list and the pattern is
        // still returned.
        for (const int id : members[row.uniqueId]) {
            const auto character = known.find(id);
            // A member that the master data don't know keeps its place as a default entry, so the
            // pattern shows as many characters as it has members.
            pattern.characters.push_back(
                character == known.end()
                    ? CooperationCharacter()
                    : CooperationCharacter{id, character->second.cost, isInCrew.contains(id),
                                           isHeld.contains(id), isLogged.contains(id)});
        }
    }
    return patterns;
}

}  // namespace

int CooperationPattern::getTotalCost() const {
    int cost = 0;
    // Counts every member, also those who are neither held nor in the crew.
    for (const CooperationCharacter& character : characters) {
        cost += character.cost;
    }
    return cost;
}

// The ids serve twice: they select the patterns, and they are the crew against which each member
// is marked.
std::vector<CooperationPattern> searchCooperationPatterns(const std::vector<int>& characterIds) {
    return fill(
        findRows<MstCooperation>(MstCooperation::UniqueId.in(patternsOf(characterIds))).all(),
        characterIds);
}

std::vector<CooperationPattern> getAllCooperationPatterns() {
    // With an empty crew no member is marked as being in it.
    return fill(findRows<MstCooperation>().all(), {});
}

bool hasCooperationPattern(const std::vector<int>& characterIds) {
    // True as soon as one of the characters belongs to some pattern, whether or not its partners
    // are among them. The member table alone answers this, without building any pattern.
    return findRows<Member>(Member::CharacterId.in(characterIds)).isExist();
}

bool hasCooperationPatterns() {
    return findRows<MstCooperation>().isExist();
}
