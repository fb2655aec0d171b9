#include "battle/special/Crew.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/passives/MemberSkills.h"
#include "battle/rules/States.h"
#include "data/character/CharacterGroups.h"

namespace Quest {
namespace {

// What a character is, now or in another form.
struct Person {
    int groupId = 0;
    int attribute = 0;
    int type = 0;
    int subType = 0;
    const std::vector<int>& tags;
};

Person personOf(const CharacterRecord& record) {
    return {record.characterGroupId, record.attribute, record.characterType, record.subCharacterType,
            record.characterTags};
}

bool contains(const std::vector<int>& codes, int code) {
    return std::ranges::find(codes, code) != codes.end();
}

bool fits(const Person& person, const Arguments& arguments) {
    const auto isOf = [&person](int group) {
        return CharacterGroups::isIdentical(person.groupId, group);
    };
    const std::vector<int> groups = arguments.integers("character_group_ids");
    const std::vector<int> attributes = arguments.integers("trademarks");
    const std::vector<int> types = arguments.integers("character_types");
    const std::pair<bool, bool> restrictions[] = {
        {!groups.empty(), std::ranges::any_of(groups, isOf)},
        {!attributes.empty(), contains(attributes, person.attribute)},
        {!types.empty(), contains(types, person.type) || contains(types, person.subType)},
    };
    if (arguments.integer("is_evaluate_and") != 0) {
        return std::ranges::all_of(restrictions, [](const auto& restriction) {
            return !restriction.first || restriction.second;
        });
    }
    const std::vector<int> tags = arguments.integers("character_tags");
    return std::ranges::any_of(restrictions,
                               [](const auto& restriction) { return restriction.second; }) ||
           std::ranges::any_of(tags, [&person](int tag) { return contains(person.tags, tag); });
}

}  // namespace

bool isAskedFor(const Battle& battle, const Actor& member, const Arguments& arguments) {
    const CharacterParameter& own = member.parameter;
    const Person now{own.characterGroupId, static_cast<int>(member.attributeInForce()),
                     static_cast<int>(typeInForce(battle.field, member)),
                     static_cast<int>(subTypeInForce(battle.field, member)), own.characterTags};
    if (fits(now, arguments)) {
        return true;
    }
    const Deck& deck = battle.quest.allyDeck;
    const auto place = static_cast<size_t>(member.originalSlotIndex);
    const bool isChanged = member.uniqueAbnormalState.changeCharacterTurns > 0;
    return member.isMultipleCharacter() &&
           ((isChanged && place < deck.members.size() &&
             fits(personOf(deck.members[place]), arguments)) ||
            std::ranges::any_of(deck.childCharacters, [&](const CharacterRecord& form) {
                return form.parentIndex == member.originalSlotIndex &&
                       fits(personOf(form), arguments);
            }));
}

bool hasAskedPotentials(const Battle& battle, const Actor& member, const Arguments& arguments) {
    const std::vector<int> types = arguments.integers("potential_types");
    const auto hasIt = [&](int type) {
        return has(battle, member, static_cast<PotentialEffect>(type));
    };
    return arguments.has("potential_types") &&
           (arguments.integer("is_potential_and") != 0 ? std::ranges::all_of(types, hasIt)
                                                       : std::ranges::any_of(types, hasIt));
}

bool hasCrew(const Battle& battle, const Actor& owner, const Arguments& arguments, CrewTest test) {
    const bool countsOwner = arguments.has("target_self");
    const int count = battle.field.allies.count([&](const Actor& ally) {
        return !ally.isBlownAway() && (countsOwner || &ally != &owner) &&
               test(battle, ally, arguments);
    });
    return count >= arguments.integer("min", 1) && count <= arguments.integer("max", Party::PLACES);
}

bool isFree(const Actor& actor) {
    return !actor.isBound() && !actor.isBlownAway() && !actor.abnormalState.fainted &&
           actor.isStanding() && !actor.isHungry() && actor.uniqueAbnormalState.toyTurns <= 0 &&
           actor.uniqueAbnormalState.jumpTurns < 2;
}

}  // namespace Quest
