/*
 * Judges allies by the lists in a condition's arguments and counts those that fit. An ally is
 * first spread out into persons, its present self and then its other forms, and each person is
 * compared with the lists of groups, trademarks, types and tags. hasCrew runs a given test over
 * the party's allies and holds the number against a range. countAskedFor goes through the members
 * that the caller hands in and keeps a separate number for three of the lists.
 */
#include "battle/special/Crew.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/passives/MemberSkills.h"
#include "battle/rules/Forms.h"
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
    // Refers to the tags of the actor or record that the person was built from, so a Person must
    // not outlive it.
    const std::vector<int>& tags;
};

Person personOf(const CharacterRecord& record) {
    return {record.characterGroupId, record.attribute, record.characterType,
            record.subCharacterType, record.characterTags};
}

// Which lists of a condition name the character.
struct Hits {
    bool isOfGroup = false;
    bool isOfAttribute = false;
    bool isOfType = false;

    bool any() const { return isOfGroup || isOfAttribute || isOfType; }
};

Hits hitsOf(const Person& person, const Arguments& arguments) {
    // One list serves for both type and sub type: a character of type 1 and sub type 4 is hit by a
    // list that holds only 4.
    const std::vector<int> types = arguments.integers("character_types");
    return {std::ranges::any_of(arguments.integers("character_group_ids"),
                                [&person](int group) {
                                    return CharacterGroups::isIdentical(person.groupId, group);
                                }),
            contains(arguments.integers("trademarks"), person.attribute),
            contains(types, person.type) || contains(types, person.subType)};
}

bool needsAll(const Arguments& arguments) {
    return arguments.integer("is_evaluate_and") != 0;
}

bool hasTags(const Person& person, const Arguments& arguments) {
    const std::vector<int> tags = arguments.integers("character_tags");
    // An empty list of tags hits nobody. For is_chara_tags_and its presence decides, not its
    // value.
    return !tags.empty() && carriesTags(person.tags, tags, arguments.has("is_chara_tags_and"));
}

bool fits(const Person& person, const Arguments& arguments) {
    const Hits hits = hitsOf(person, arguments);
    // Here an empty list hits nobody, so a condition without lists fits no one. When all must
    // hold, an empty list is passed over instead, and a condition without lists fits everyone.
    if (!needsAll(arguments)) {
        return hits.any() || hasTags(person, arguments);
    }
    const auto isLeftOut = [&arguments](const char* list) {
        return arguments.integers(list).empty();
    };
    // With groups {10}, types {2} and the other two lists empty, a person of group 10 and type 2
    // fits, whatever the attribute and tags are.
    return (hits.isOfGroup || isLeftOut("character_group_ids")) &&
           (hits.isOfAttribute || isLeftOut("trademarks")) &&
           (hits.isOfType || isLeftOut("character_types")) &&
           (hasTags(person, arguments) || isLeftOut("character_tags"));
}

// Itself as it is now, and all that it is or can be besides.
std::vector<Person> personsOf(const Battle& battle, const Actor& member) {
    const CharacterParameter& own = member.parameter;
    // Attribute and types are those in force at the moment, while group and tags come from the
    // actor's parameters.
    std::vector<Person> persons{{own.characterGroupId, static_cast<int>(member.attributeInForce()),
                                 static_cast<int>(typeInForce(battle.field, member)),
                                 static_cast<int>(subTypeInForce(battle.field, member)),
                                 own.characterTags}};
    for (const CharacterRecord* const other : otherPersonsOf(battle, member)) {
        persons.push_back(personOf(*other));
    }
    return persons;
}

}  // namespace

bool isAskedFor(const Battle& battle, const Actor& member, const Arguments& arguments) {
    // One person has to fit alone. Where all lists must hold, the group of one form and the type
    // of another don't add up.
    return std::ranges::any_of(personsOf(battle, member), [&arguments](const Person& person) {
        return fits(person, arguments);
    });
}

bool hasAskedPotentials(const Battle&, const Actor& member, const Arguments& arguments) {
    const std::vector<int> types = arguments.integers("potential_types");
    const auto hasIt = [&](int type) { return owns(member, static_cast<PotentialEffect>(type)); };
    // all_of holds for an empty list, so without the check for potential_types a condition that
    // lacks them would be met by everyone when is_potential_and is set.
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
    // Both ends belong to the range: with min 2 and max 3, four fitting allies fail just as one
    // does.
    return count >= arguments.integer("min", 1) && count <= arguments.integer("max", Party::PLACES);
}

CrewCount countAskedFor(const Battle& battle, const Actor& owner, const CrewMembers& members,
                        const Arguments& arguments) {
    const bool countsOwner = arguments.has("target_self");
    CrewCount count;
    for (const Actor* const member : members) {
        const bool isOwner = member == &owner;
        if (isOwner && !countsOwner) {
            continue;
        }
        // Where all lists must hold, only members is counted and the other numbers stay 0. The
        // owner has to fit like the others here.
        if (needsAll(arguments)) {
            count.members += isAskedFor(battle, *member, arguments);
            continue;
        }
        // Hits are gathered over all persons of the member before anything is counted, so two
        // forms on the same list add 1, not 2. If one form hits the groups and another the types,
        // members, groups and types rise by 1 each. Tags play no part in this branch.
        Hits hits;
        for (const Person& person : personsOf(battle, *member)) {
            const Hits own = hitsOf(person, arguments);
            hits.isOfGroup |= own.isOfGroup;
            hits.isOfAttribute |= own.isOfAttribute;
            hits.isOfType |= own.isOfType;
        }
        // An owner who hits nothing raises members alone.
        count.members += hits.any() || isOwner;
        count.groups += hits.isOfGroup;
        count.attributes += hits.isOfAttribute;
        count.types += hits.isOfType;
    }
    return count;
}

bool isUnhindered(const Actor& actor) {
    return actor.isOnField() && !actor.isHeld();
}

bool isFree(const Actor& actor) {
    // A jumpTurns of 1 still passes; from 2 on the actor isn't free.
    return isUnhindered(actor) && !actor.isHungry() && actor.uniqueAbnormalState.toyTurns <= 0 &&
           actor.uniqueAbnormalState.jumpTurns < 2;
}

}  // namespace Quest
