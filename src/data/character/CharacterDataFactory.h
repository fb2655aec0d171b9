#pragma once

#include <yajl/yajl_tree.h>

#include <memory>
#include <span>
#include <vector>

#include "data/character/CharacterDataDetail.h"

namespace korveldb {
class UserCharacter;
}

// Makes the records of characters. They are null for a character that the master data don't know.
class CharacterDataFactory {
public:
    using Lite = std::unique_ptr<CharacterDataLite>;
    using Detail = std::unique_ptr<CharacterDataDetail>;

    // As nobody has raised it yet; shown in the illustration of another character when one is
    // given.
    static Detail createCharacterDataFromMasterData(int characterId, int illustCharacterId = -1);
    static Lite createLiteCharacterDataFromMasterData(int characterId);
    // For long lists, which share the records. Unknown ones are left out.
    static std::vector<std::shared_ptr<const CharacterDataLite>> getAllFromMasterData(
        const std::vector<int>& characterIds);

    // Owned characters. Those that the player has no longer are null too.
    static Detail createHoldCharacter(uint64_t userCharacterId);
    static Lite createHoldLiteCharacter(uint64_t userCharacterId);
    static Detail createCharacterData(const korveldb::UserCharacter& row);
    static Lite createLiteCharacterData(const korveldb::UserCharacter& row);

    static std::vector<Lite> bulkCreateLiteCharacterData(
        std::span<const korveldb::UserCharacter> rows);

    // A character as a reply of the server describes it. Its locks count only where the reply has
    // them.
    static Detail createCharacterDataFromJson(yajl_val character, bool hasLocks = false);

    // Stands for "no character" where a screen needs one.
    static const CharacterDataDetail& getBlankCharacter();
    static Detail createTutorialLeaderCharacter();
    static Detail createTutorialHelperCharacter();
};
