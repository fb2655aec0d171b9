/*
 * Turns the conditions of a quest into tests that a character has to pass. The constructor reads
 * the condition rows once and puts closures into one list for fighters, one for supporters, or
 * both; the queries then run a character through their list. The closures hold copies of the
 * limits and ids, so they don't depend on the rows after construction.
 */
#include "data/character/CharacterLimits.h"

#include <algorithm>

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterGroups.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::readIds;
using Condition = MstQuestConditionModel;

namespace {

// A unit counts for each of its members.
template <class Test>
bool anyOf(const CharacterDataDetail& character, const Test& test) {
    // Looks at the character itself and its direct children, not at children of those.
    return test(character) || std::ranges::any_of(character.childCharacters, test);
}

bool contains(const std::vector<int64_t>& values, int64_t value) {
    return std::ranges::count(values, value) > 0;
}

}  // namespace

CharacterLimits::CharacterLimits(int questId) {
    for (const Condition& condition : Condition::getConditionData(questId)) {
        const JsonTree tree(condition.effectsJson);
        const ServerObject json(tree);
        switch (condition.conditionType) {
        case Condition::CONDITION_TYPE_MAX_COST_LIMIT:
            // The limit itself is still allowed: with 30, a cost of 30 passes and 31 doesn't.
            // Without a limit in the data it is -1, which no cost from 0 up can pass.
            m_tests.push_back([limit = json.integer("limit", -1)](const auto& character) {
                return character.cost <= limit;
            });
            m_supporterTests.push_back(m_tests.back());
            break;
        case Condition::CONDITION_TYPE_TRADEMARK_LIMIT:
            // One fitting member lets the whole unit in. An empty list fits nobody.
            m_tests.push_back(
                [wanted = readIds(condition.effectsJson.value())](const auto& character) {
                    return anyOf(character, [&](const CharacterDataDetail& each) {
                        return contains(wanted, each.attribute);
                    });
                });
            break;
        case Condition::CONDITION_TYPE_CHARACTER_TYPE_LIMIT:
            m_tests.push_back(
                [wanted = readIds(condition.effectsJson.value())](const auto& character) {
                    return anyOf(character, [&](const CharacterDataDetail& each) {
                        return contains(wanted, each.characterType) ||
                               contains(wanted, each.subCharacterType);
                    });
                });
            break;
        case Condition::CONDITION_TYPE_DISABLE_CHARACTER: {
            // Here the sense is reversed: one barred member keeps the whole unit out. The two
            // flags choose whom this concerns; with neither set, the condition does nothing.
            const auto isFree = [ids = readIds(json.member("character_ids")),
                                 groups = readIds(json.member("character_group_ids"))](
                                    const CharacterDataDetail& character) {
                return !anyOf(character, [&](const CharacterDataDetail& each) {
                    return contains(ids, each.characterId) ||
                           std::ranges::any_of(groups, [&each](int64_t group) {
                               return CharacterGroups::isIdentical(each.groupId,
                                                                   static_cast<int>(group));
                           });
                });
            };
            if (json.flag("main_character")) {
                m_tests.push_back(isFree);
            }
            if (json.flag("support_character")) {
                m_supporterTests.push_back(isFree);
            }
            break;
        }
        default: break;
        }
    }
}

// An empty list lets everyone pass, as for a quest without conditions.
bool CharacterLimits::passes(const Tests& tests, const CharacterDataDetail& character) {
    return std::ranges::all_of(tests, [&](const auto& test) { return test(character); });
}
