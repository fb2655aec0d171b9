/*
 * Turns the conditions of a quest into numbers and test functions once, and then judges any number
 * of crews by them. The constructor sorts the rows by type; the tests own the ids they look for,
 * so judging doesn't parse the JSON again. judge() goes on after a failure and fills in the whole
 * verdict, so that a caller can tell each reason. What is asked of a single character is left to
 * m_characters.
 */
#include "data/deck/CrewLimits.h"

#include <algorithm>
#include <limits>

#include "db/models/master/quest/MstQuestConditionModel.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::readIds;
using Condition = MstQuestConditionModel;

namespace {

bool contains(const std::vector<int64_t>& values, int64_t value) {
    return std::ranges::count(values, value) > 0;
}

// A unit counts for each of its members.
template <class Test>
auto ofAnyMember(Test test) {
    // The unit itself is tried first, then its members, and one hit is enough. The test is moved
    // into the result, which is kept long after this call.
    return [test = std::move(test)](const CharacterDataDetail& character) {
        return test(character) || std::ranges::any_of(character.childCharacters, test);
    };
}

// The lowest and the highest value; a missing end is open.
template <class Value>
auto inRange(const std::vector<int64_t>& ends, Value CharacterDataLite::*value) {
    // The ends 10 and 20 let both 10 and 20 pass; 10 alone lets everything from 10 up pass, and an
    // empty list lets everybody pass.
    const int64_t lowest = ends.empty() ? std::numeric_limits<int64_t>::min() : ends[0];
    const int64_t highest = ends.size() < 2 ? std::numeric_limits<int64_t>::max() : ends[1];
    return [=](const CharacterDataDetail& character) {
        return character.*value >= lowest && character.*value <= highest;
    };
}

}  // namespace

CrewLimits::CrewLimits(int questId) : m_characters(questId) {
    for (const Condition& condition : Condition::getConditionData(questId)) {
        const std::string effects = condition.effectsJson;
        const JsonTree tree(effects);
        const ServerObject json(tree);
        switch (condition.conditionType) {
        case Condition::CONDITION_TYPE_CLEAR_LIMIT:
            // The first row with a limit other than 0 wins, and later ones are passed over.
            if (tree && !m_clearLimit) {
                m_clearLimit = static_cast<int>(json.integer("limit", -1));
            }
            break;
        case Condition::CONDITION_TYPE_MUST_REVIEW: m_asksForReview = true; break;
        // Sets the flag alone: the sums in judge() are held against m_mostCosts, to which this
        // type adds nothing.
        case Condition::CONDITION_TYPE_MAX_COST_LIMIT: m_hasCostLimit = true; break;
        case Condition::CONDITION_TYPE_TOTAL_COST_LIMIT:
            m_hasCostLimit = true;
            m_mostCosts.push_back(json.integer("limit", -1));
            break;
        case Condition::CONDITION_TYPE_DISABLE_SUPPORTER_SAME_CHARACTER:
            m_wantsOtherHelper = true;
            break;
        case Condition::CONDITION_TYPE_MULTIPLE_LIMIT: addKinds(effects); break;
        case Condition::CONDITION_TYPE_SUPPORT_CHARACTER:
            // The ids of one row are alternatives, but each row is a test of its own. Rows with 1,
            // 2 and with 5 want a supporter who is 1 or 2, and also one who is 5.
            m_supporters.push_back(
                ofAnyMember([wanted = readIds(effects)](const CharacterDataDetail& each) {
                    return contains(wanted, each.characterId);
                }));
            break;
        case Condition::CONDITION_TYPE_SUPPORT_CHARACTER_GROUP:
            // Compares groups instead of characters, so anybody of a wanted group will do.
            m_supporters.push_back(
                ofAnyMember([wanted = readIds(effects)](const CharacterDataDetail& each) {
                    return contains(wanted, each.groupId);
                }));
            break;
        default: break;
        }
    }
}

// One condition can hold several entries, and each becomes a kind with its own count. What "limit"
// means depends on the type: a list of accepted values for trademarks and character types, the two
// ends of a range for costs and rarities.
void CrewLimits::addKinds(const std::string& json) {
    const JsonTree tree(json);
    for (const yajl_val entry : arrayItems(tree)) {
        const ServerObject kind(entry);
        const std::string type = kind.text("type");
        const std::vector<int64_t> wanted = readIds(kind.member("limit"));
        Matches matches;
        if (type == "trademarks") {
            matches = ofAnyMember([wanted](const CharacterDataDetail& each) {
                return contains(wanted, each.attribute);
            });
        } else if (type == "character_types") {
            matches = ofAnyMember([wanted](const CharacterDataDetail& each) {
                // A character has two types, and either of them may be the wanted one.
                return contains(wanted, each.characterType) ||
                       contains(wanted, each.subCharacterType);
            });
        } else if (type == "character_costs") {
            // A range looks at the unit's own value, not at those of its members, unlike the tests
            // above.
            matches = inRange(wanted, &CharacterDataLite::cost);
        } else if (type == "character_rarities") {
            matches = inRange(wanted, &CharacterDataLite::rarity);
        } else {
            logMessage(LogLevel::Error, "CrewLimits", "unknown kind of characters: %s",
                       type.c_str());
            // Matches nobody, so that a count above 0 can't be reached: a condition that isn't
            // understood keeps crews out instead of being dropped.
            matches = [](const CharacterDataDetail&) { return false; };
        }
        m_kinds.push_back({std::move(matches), kind.integer("count")});
    }
}

CrewLimits::Verdict CrewLimits::judge(const Deck& crew, const CharacterDataDetail* helper) const {
    Verdict verdict;
    // The helper is held to the same limits as a main member; without one there is nothing to
    // refuse.
    verdict.areMembersAllowed = !helper || m_characters.allow(*helper);
    for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
        const DeckCharacter& member = crew.getCharacterData(slot);
        const DeckCharacter& supporter = crew.getSupportCharacterData(slot);
        // One refusal stays, whatever the later slots say. Supporters have a check of their own.
        verdict.areMembersAllowed &= (!member || m_characters.allow(*member)) &&
                                     (!supporter || m_characters.allowSupporter(*supporter));
    }
    // The sum has the supporters in it already, so only the helper is added.
    const int cost = crew.getSumOfCost() + (helper ? helper->cost : 0);
    for (const int64_t most : m_mostCosts) {
        // A cost equal to the limit is allowed. Only the first limit that is passed gets told: a
        // cost of 55 with limits 50 and 40 gives " 55/50".
        if (cost > most && verdict.isCostAllowed) {
            verdict.isCostAllowed = false;
            verdict.cost = formatText(" %d/%lld", cost, static_cast<long long>(most));
        }
    }
    // No slot has this number, so none is left out of the comparison.
    constexpr int kNobody = -1;
    verdict.isHelperSomebodyElse =
        !(m_wantsOtherHelper && helper && crew.isSameGroupMainCharacterInDeck(*helper, kNobody));
    verdict.areKindsThere = hasKinds(crew, helper);
    verdict.areSupportersThere = hasSupporters(crew);
    return verdict;
}

// The helper counts like a main member, supporters don't count. For a count of 3, two matching
// members and a matching helper are enough. One character may count for several kinds.
bool CrewLimits::hasKinds(const Deck& crew, const CharacterDataDetail* helper) const {
    return std::ranges::all_of(m_kinds, [&](const Kind& kind) {
        int64_t count = helper && kind.matches(*helper) ? 1 : 0;
        for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
            const DeckCharacter& member = crew.getCharacterData(slot);
            count += member && kind.matches(*member) ? 1 : 0;
        }
        return count >= kind.count;
    });
}

// Each test needs one supporter who passes it, and the same one may pass several. The helper isn't
// asked, and without such conditions the answer is true.
bool CrewLimits::hasSupporters(const Deck& crew) const {
    return std::ranges::all_of(m_supporters, [&](const Matches& matches) {
        for (int slot = 0; slot < crew.getSlotCount(); ++slot) {
            const DeckCharacter& supporter = crew.getSupportCharacterData(slot);
            if (supporter && matches(*supporter)) {
                return true;
            }
        }
        return false;
    });
}
