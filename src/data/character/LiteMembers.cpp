/*
 * Builds the members of a character from master data and gives them the state of the player's own
 * one. Master members are read once for each kind of character and shared; createLiteMembers()
 * copies them before it applies the step and skills of the whole, so the shared ones stay as they
 * were.
 */
#include "data/character/LiteMembers.h"

#include <memory>
#include <unordered_map>

#include "data/character/CharacterDataFactory.h"
#include "data/character/LevelLimitBreak.h"
#include "db/models/MasterCache.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "framework/json/JsonText.h"

namespace {

using Members = std::vector<std::shared_ptr<const CharacterDataLite>>;

class MembersOfKinds final : MasterCache {
public:
    // A character without a row is remembered with an empty list, so it isn't looked up again
    // until empty() is called. The reference holds until then.
    const Members& of(int characterId) {
        const auto known = m_members.find(characterId);
        return known != m_members.end() ? known->second
                                        : m_members[characterId] = read(characterId);
    }

private:
    void empty() override { m_members.clear(); }

    static Members read(int characterId) {
        const auto row = MstCharacterModel::createModel(characterId);
        if (!row) {
            return {};
        }
        // The default child leads the list, and ids already in it are skipped: default 12 with
        // children 11 and 12 gives 12, 11.
        std::vector<int> ids;
        if (!row->childCharacterIds->empty()) {
            ids.push_back(static_cast<int>(row->defaultChildId));
        }
        for (const std::string& json :
             {row->childCharacterIds.value(), row->versusChildCharacterIds.value()}) {
            for (const int64_t id : rizud::alt_json::readIds(json)) {
                if (std::ranges::count(ids, id) == 0) {
                    ids.push_back(static_cast<int>(id));
                }
            }
        }
        return CharacterDataFactory::getAllFromMasterData(ids);
    }

    std::unordered_map<int, Members> m_members;
};

}  // namespace

std::vector<CharacterDataLite> createLiteMembers(const CharacterDataLite& whole) {
    static MembersOfKinds kinds;
    std::vector<CharacterDataLite> members;
    if (!whole.hasForms()) {
        return members;
    }
    for (const auto& member : kinds.of(whole.characterId)) {
        CharacterDataLite& own = members.emplace_back(*member);
        // The count has to be there before applyLevelLimitBreak(), which works out the step from
        // it.
        own.levelLimitBreakCompositionCount = whole.levelLimitBreakCompositionCount;
        applyLevelLimitBreak(
            own, {0, whole.limitBreakMemberSkillIds[0], whole.limitBreakMemberSkillIds[1]});
        if (whole.hasVersusChildCharacters) {
            own.potentialSkills = whole.potentialSkills;
        }
    }
    return members;
}
