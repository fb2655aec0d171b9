/*
 * Builds character records in layers: the master data of the kind come first, then what a database
 * row or a server reply says of the one character is laid over them. Detailed records read the
 * master row anew, while light ones are copied from a cache that lives as long as the program and
 * is filled in one go before lists are built. Records made from owned rows also have a first
 * illustration saved for them; those made from replies don't. The tutorial and blank characters
 * get fixed values.
 */
#include "data/character/CharacterDataFactory.h"

#include <unordered_map>

#include "data/character/CharacterRows.h"
#include "db/models/MasterCache.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/models/user/UserCharacterSelectIllustModel.h"
#include "framework/json/ServerObject.h"

using Factory = CharacterDataFactory;
using korveldb::UserCharacter;

namespace {

using MasterForm = std::shared_ptr<const CharacterDataLite>;

// What the master data tell of the characters that lists have shown. Players own many of a kind and
// have them read again and again.
class MasterForms final : MasterCache {
public:
    // Null for an unknown character.
    MasterForm find(int characterId) {
        const auto known = m_forms.find(characterId);
        if (known != m_forms.end()) {
            return known->second;
        }
        // An unknown id is not remembered, so asking for it again costs another query.
        const auto row = MstCharacterModel::createModel(characterId);
        return row ? add(*row) : nullptr;
    }

    // Takes its own copy of the ids because it strikes out those already held; the rest are read
    // together instead of one by one.
    void load(std::vector<int> characterIds) {
        std::erase_if(characterIds, [this](int id) { return m_forms.contains(id); });
        if (!characterIds.empty()) {
            for (const auto& [id, row] : MstCharacterModel::getModels(characterIds)) {
                add(row);
            }
        }
    }

private:
    // Forms that were handed out before stay valid, since their holders share the ownership.
    void empty() override { m_forms.clear(); }

    MasterForm add(const MstCharacterModel& row) {
        const auto form = std::make_shared<CharacterDataLite>();
        readMaster(*form, row);
        m_forms[row.serverId] = form;
        return form;
    }

    std::unordered_map<int, MasterForm> m_forms;
};

// Created on first use and shared by all the functions below.
MasterForms& masterForms() {
    static MasterForms forms;
    return forms;
}

// What a reply tells of a character besides the columns that owned ones have. Some replies leave it
// out.
void readShown(CharacterDataDetail& character, const ServerObject& json) {
    // The field's present value goes in as the fallback, so a name that the reply lacks leaves
    // what the master data gave. The cast brings the number to the field's own type, as some are
    // int and others int64_t.
    const auto read = [&json](const char* name, auto& value) {
        value = static_cast<std::remove_reference_t<decltype(value)>>(json.integer(name, value));
    };
    read("extension_potential_skill_count", character.extensionPotentialSkillCount);
    read("pirates_active_skill_id", character.piratesActiveSkillId);
    read("pirates_passive_skill_id", character.piratesPassiveSkillId);
    read("pirates_ability_id", character.piratesAbilityId);
    read("pirates_gp_ability_id", character.piratesGpAbilityId);
    read("pirates_speed", character.piratesSpeed);
    read("pirates_defense", character.piratesDefense);
}

void chooseFirstIllust(const CharacterDataLite& character) {
    UserCharacterSelectIllustModel::firstSaveSelectCharacterIllust(
        character.userCharacterId, character.immersiveIllustCharacterIds);
}

}  // namespace

Factory::Detail Factory::createCharacterDataFromMasterData(int characterId, int illustCharacterId) {
    const auto row = MstCharacterModel::createModel(characterId);
    if (!row) {
        return nullptr;
    }
    auto character = std::make_unique<CharacterDataDetail>();
    readMaster(*character, *row);
    // The default of -1 adds nothing. The id goes behind whatever readMaster has put in the list.
    if (illustCharacterId > 0) {
        character->immersiveIllustCharacterIds.push_back(illustCharacterId);
    }
    return character;
}

Factory::Lite Factory::createLiteCharacterDataFromMasterData(int characterId) {
    const MasterForm form = masterForms().find(characterId);
    // A copy, because the cached form is shared and const while the caller may fill in the figures
    // of one owned character.
    return form ? std::make_unique<CharacterDataLite>(*form) : nullptr;
}

// Keeps the order of the ids. An id that comes twice yields the same shared record twice.
std::vector<MasterForm> Factory::getAllFromMasterData(const std::vector<int>& characterIds) {
    masterForms().load(characterIds);
    std::vector<MasterForm> characters;
    for (const int id : characterIds) {
        if (MasterForm character = masterForms().find(id)) {
            characters.push_back(std::move(character));
        }
    }
    return characters;
}

Factory::Detail Factory::createHoldCharacter(uint64_t userCharacterId) {
    const auto row = findRows<UserCharacter>(UserCharacter::ServerId == userCharacterId).first();
    return row ? createCharacterData(*row) : nullptr;
}

Factory::Lite Factory::createHoldLiteCharacter(uint64_t userCharacterId) {
    const auto row = findRows<UserCharacter>(UserCharacter::ServerId == userCharacterId).first();
    return row ? createLiteCharacterData(*row) : nullptr;
}

Factory::Detail Factory::createCharacterData(const UserCharacter& row) {
    auto character = createCharacterDataFromMasterData(row.characterId);
    if (character) {
        // Has to follow the master data, which would otherwise overwrite the figures of this one
        // character.
        readOwned(*character, row);
        chooseFirstIllust(*character);
    }
    return character;
}

Factory::Lite Factory::createLiteCharacterData(const UserCharacter& row) {
    auto character = createLiteCharacterDataFromMasterData(row.characterId);
    if (character) {
        readOwned(*character, row);
        chooseFirstIllust(*character);
    }
    return character;
}

// The result can be shorter than the rows, so an index into one doesn't fit the other.
std::vector<Factory::Lite> Factory::bulkCreateLiteCharacterData(
    std::span<const UserCharacter> rows) {
    std::vector<int> characterIds;
    for (const UserCharacter& row : rows) {
        characterIds.push_back(row.characterId);
    }
    // Without this, the loop below would query the master data once for each kind not yet held.
    masterForms().load(std::move(characterIds));
    std::vector<Lite> characters;
    for (const UserCharacter& row : rows) {
        if (auto character = createLiteCharacterData(row)) {
            characters.push_back(std::move(character));
        }
    }
    return characters;
}

// Reads the reply into an unsaved row, so that readOwned can treat it like one from the database.
Factory::Detail Factory::createCharacterDataFromJson(yajl_val json, bool hasLocks) {
    UserCharacterModel row;
    row.setData(json);
    auto character = createCharacterDataFromMasterData(row.characterId);
    if (character) {
        if (!hasLocks) {
            // With no word on locks, all counts as open: no slot is locked, and -1 stands for all
            // option skills. This must happen before readOwned takes the row over.
            row.lockedSupportSkill = row.lockedPotentialSkill1 = row.lockedPotentialSkill2 =
                row.lockedPotentialSkill3 = false;
            row.unlockedOptionSkillCount = -1;
        }
        readShown(*character, ServerObject(json));
        readOwned(*character, row);
    }
    return character;
}

const CharacterDataDetail& Factory::getBlankCharacter() {
    // Built at the first call and then shared, hence const; a caller that wants to change it needs
    // a copy.
    static const CharacterDataDetail blank = [] {
        CharacterDataDetail character;
        character.characterId = character.groupId = CharacterDataLite::BLANK_CHARACTER_ID;
        return character;
    }();
    return blank;
}

// Reads no master data, so it is never null, but name, figures and skills keep their empty
// defaults.
Factory::Detail Factory::createTutorialLeaderCharacter() {
    auto character = std::make_unique<CharacterDataDetail>();
    character->characterId = 13817;
    character->level = 40;
    character->maxLevel = character->baseMaxLevel = 70;
    return character;
}

// Null when the master data lack the character. Level, the three figures and the name are
// replaced; the rest, such as the highest level, stays as the master data have it.
Factory::Detail Factory::createTutorialHelperCharacter() {
    auto character = createCharacterDataFromMasterData(13780);
    if (character) {
        character->level = 20;
        character->health = 466;
        character->attackDamage = 282;
        character->restoration = 116;
        character->name.clear();
    }
    return character;
}
