/*
 * Builds crews and groups of enemies from the server's lists and sorts the other forms of each
 * character into separate vectors. A form starts as a copy of its character, has its own object
 * read over it, and is tied by parentIndex to a place in members or, for enemies, in characters.
 * Where a member has child characters, readChildren() exchanges the record at that place for the
 * default child, and wholeOf() finds the one that stood there before. Deck::read() and
 * EnemyGroup::read() append and don't clear what is there.
 */
#include "battle/data/Deck.h"

#include "framework/json/ServerObject.h"

namespace Quest {

namespace {

bool isFirst(const CharacterRecord& character) {
    return character.column == 1 && character.row == 1;
}

CharacterRecord formOf(const CharacterRecord& character, int place, yajl_val object,
                       bool isPartnersCaptain = false) {
    CharacterRecord form = character;
    form.parentIndex = place;
    form.read(object, isPartnersCaptain);
    return form;
}

}  // namespace

void Deck::read(yajl_val characters, yajl_val speeches, bool hasPartner) {
    for (const yajl_val item : arrayItems(characters)) {
        // Nobody stands there, and whoever follows moves up.
        if (!YAJL_IS_OBJECT(item)) {
            continue;
        }
        // Places count the entries that are kept: if entry 1 of four is null, entries 0, 2 and 3
        // get places 0, 1 and 2.
        const int place = static_cast<int>(members.size());
        const ServerObject json(item);
        CharacterRecord member;
        // Column and row are read ahead, because member.read() has to be told whether this is the
        // partner's captain.
        member.column = static_cast<int>(json.integer("column"));
        member.row = static_cast<int>(json.integer("row"));
        const bool isPartnersCaptain = hasPartner && isFirst(member);
        member.read(item, isPartnersCaptain);
        member.readSpeeches(speeches);

        const yajl_val forms = json.member("sub_statuses");
        member.subStatusCount = static_cast<int>(arrayItems(forms).size());
        for (int i = 0; i < member.subStatusCount; ++i) {
            if (const yajl_val form = arrayItems(forms)[i]; YAJL_IS_OBJECT(form)) {
                subStatuses.push_back(formOf(member, place, form, isPartnersCaptain));
                // The index in the server's list, gaps included, just as subStatusCount counts
                // them.
                subStatuses.back().subStatusIndex = i;
            }
        }
        if (YAJL_IS_OBJECT(forms)) {
            subStatuses.push_back(formOf(member, place, forms, isPartnersCaptain));
        }
        for (const yajl_val form : json.items("combination_statuses")) {
            combinationStatuses.push_back(formOf(member, place, form, isPartnersCaptain));
        }
        // readChildren() works on members[place], so the member has to be in the list by then.
        members.push_back(std::move(member));
        const auto children = json.items("child_characters");
        if (!isPartnersCaptain || children.size() == 1) {
            readChildren(json.member("child_characters"), speeches, place, isPartnersCaptain);
        }
        if (const yajl_val object = json.member("support_character"); YAJL_IS_OBJECT(object)) {
            CharacterRecord& supporter = supportCharacters.emplace_back();
            supporter.read(object);
            supporter.readSpeeches(speeches);
            supporter.supportedCharacterIndex = place;
        }
    }
}

// Of several characters in one, the default one takes the member's place.
void Deck::readChildren(yajl_val children, yajl_val speeches, int place, bool isPartnersCaptain) {
    const size_t count = arrayItems(children).size();
    // Copied before any exchange, so that each child starts from the member itself and not from a
    // default child that took its place.
    CharacterRecord shared = members[place];
    shared.removeOwnForm();
    int defaultAbility = 0;
    int otherAbility = 0;
    CharacterRecord* other = nullptr;
    // The pointer other leads into this vector, and room for all children keeps the pushes below
    // from moving its records.
    childCharacters.reserve(childCharacters.size() + count);
    for (const yajl_val item : arrayItems(children)) {
        CharacterRecord child = formOf(shared, place, item, isPartnersCaptain);
        child.readSpeeches(speeches);
        shared.chargesBeyondFull |= child.chargesBeyondFull;
        const ServerObject json(item);
        if (count > 1) {
            child.isChildForm = true;
            child.characterGroupIsDefault = json.flag("character_group_is_default");
            // Once the exchange is done this is the default child, which was given the same exceed
            // skills before.
            const AllySkills& own = members[place].alliesSkill;
            AllySkills& skills = child.alliesSkill;
            skills.exceedTrademarkSkill = own.exceedTrademarkSkill;
            skills.exceedTrademarkSkillId = own.exceedTrademarkSkillId;
            skills.exceedCharacterTypeSkill = own.exceedCharacterTypeSkill;
            skills.exceedCharacterTypeSkillId = own.exceedCharacterTypeSkillId;
            skills.exceedCharacterType = own.exceedCharacterType;
            skills.extraExceedSkill = own.extraExceedSkill;
            skills.extraExceedSkillId = own.extraExceedSkillId;
            skills.extraExceedCharacterTrademarks = own.extraExceedCharacterTrademarks;
            skills.extraExceedCharacterTypes = own.extraExceedCharacterTypes;
        }
        const bool isDefault = count == 1 || json.flag("is_default");
        (isDefault ? defaultAbility : otherAbility) = child.alliesSkill.abilityId;
        // The default child goes into members without a parent, and the swap leaves the former
        // member in child, to be kept below as the original form.
        if (isDefault) {
            child.parentIndex = -1;
            std::swap(child, members[place]);
            child.parentIndex = place;
            child.isOriginalForm = true;
        }
        childCharacters.push_back(std::move(child));
        other = isDefault ? other : &childCharacters.back();
    }
    // Abilities 7 and 9 set it, 7 and 7 don't; among several other children the last one read
    // counts.
    members[place].hasDifferentChildAbility = count > 1 && defaultAbility != otherAbility;
    if (other) {
        other->hasDifferentChildAbility = members[place].hasDifferentChildAbility;
    }
}

// The result points into childCharacters, so reading more children can invalidate it.
const CharacterRecord* Deck::wholeOf(int place) const {
    const auto whole = std::ranges::find_if(childCharacters, [place](const CharacterRecord& form) {
        return form.parentIndex == place && form.isOriginalForm;
    });
    return whole == childCharacters.end() ? nullptr : &*whole;
}

// A range with fewer than two numbers never holds. With cost 60 and ownCost 45, {50, 70} holds
// only with the friend.
bool Deck::costsWithin(const std::vector<int>& range, bool withFriend) const {
    const int asked = withFriend ? cost : ownCost;
    return range.size() >= 2 && range[0] <= asked && asked <= range[1];
}

void EnemyGroup::read(yajl_val enemies) {
    for (const yajl_val item : arrayItems(enemies)) {
        if (!YAJL_IS_OBJECT(item)) {
            continue;
        }
        const int place = static_cast<int>(characters.size());
        readValue(characters.emplace_back(), item);
        if (const yajl_val form = ServerObject(item).member("sub_statuses"); YAJL_IS_OBJECT(form)) {
            subStatuses.push_back(formOf(characters.back(), place, form));
        }
    }
}

// Clears the group even when the list is no array; the result false tells that it wasn't one.
bool readValue(EnemyGroup& group, yajl_val list) {
    group = {};
    group.read(list);
    return YAJL_IS_ARRAY(list);
}

void Wave::read(yajl_val object) {
    readFields(*this, object);
    EnemyGroup::read(ServerObject(object).member("characters"));
}

}  // namespace Quest
