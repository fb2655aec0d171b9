/*
 * Rebuilds the crew that a quest's row keeps as JSON into a Deck. Each entry gives a place, the id
 * of the player's character and the master id he had then; the player's own copy is taken while
 * both still agree, otherwise one from the master data at highest level. Supporters go the same
 * way, while the helper is made from master data alone.
 */
#include "data/deck/ClearedCrew.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/HighestForm.h"
#include "db/models/Rows.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/json/ServerObject.h"

namespace {

std::unique_ptr<CharacterDataDetail> createHighest(int characterId) {
    auto character = CharacterDataFactory::createCharacterDataFromMasterData(characterId);
    if (character) {
        setMaxLevelParamter(*character, true);
    }
    return character;
}

// Null leaves the place empty. Had the player's character 900 been 12 when the quest was cleared
// and is 13 now, the ids differ and 12 is made from the master data instead.
DeckCharacter createMember(uint64_t userCharacterId, int characterId, int formId, int memberIndex) {
    std::unique_ptr<CharacterDataDetail> member =
        userCharacterId ? CharacterDataFactory::createHoldCharacter(userCharacterId) : nullptr;
    if (!member || member->characterId != characterId) {
        member = characterId > 0 ? createHighest(characterId) : nullptr;
    }
    if (!member) {
        return nullptr;
    }
    // The stored index goes first, and 0 is a proper one: with index 0 and form 25 the index stays
    // 0. With -1 and form 25 it is looked up, and with neither the character keeps his own.
    member->childIndex = memberIndex >= 0 ? memberIndex
                         : formId > 0     ? member->getChildCharacterIndex(formId)
                                          : member->childIndex;
    // A versus form becomes a full character of its own, or the form's master data when that
    // fails.
    if (member->hasVersusChildCharacters && member->childIndex >= 0) {
        auto form = member->createFullCharacterData();
        return form ? std::move(form) : createHighest(formId);
    }
    return member;
}

}  // namespace

ClearedCrew ClearedCrew::read(QuestKey quest) {
    ClearedCrew cleared;
    const JsonTree tree(findRows<UserQuestModel>(UserQuestModel::AreaId == quest.areaId &&
                                                 UserQuestModel::QuestId == quest.questId)
                            .first(&UserQuestModel::lastClearedDeckJson, ""));
    const ServerObject json(tree);
    for (const yajl_val entry : json.items("deck_characters")) {
        const ServerObject place(entry);
        // Stored places count from 1, so position 1 is slot 0.
        const int slot = static_cast<int>(place.integer("position", -1)) - 1;
        const auto number = [&place](const char* name) {
            return static_cast<int>(place.integer(name, -1));
        };
        cleared.crew.setCharacterData(
            slot, createMember(place.id("user_character_id"), number("character_id"),
                               number("versus_child_character_id"),
                               number("default_multiple_child_character_index")));
        // Set after the member, since an empty main place would clear the supporter too. The two
        // -1 leave him in the form he has.
        if (const uint64_t supporter = place.id("support_user_character_id")) {
            cleared.crew.setSupportCharacterData(
                slot, createMember(supporter, number("support_character_id"), -1, -1));
        }
    }
    cleared.crew.shipUniqueId = json.id("user_ship_id");
    const int helper = static_cast<int>(json.integer("friend_character_id", -1));
    cleared.helper = helper > 0 ? createHighest(helper) : nullptr;
    return cleared;
}

// Somebody made from master data has no id of the player's and doesn't count as captain.
bool ClearedCrew::hasCaptain() const {
    const DeckCharacter& captain = crew.getCharacterData(Deck::CAPTAIN);
    return captain && captain->userCharacterId;
}
