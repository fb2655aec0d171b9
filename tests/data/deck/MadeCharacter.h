#pragma once

#include <gtest/gtest.h>

#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataDetail.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/JsonTree.h"
#include "tests/kit/TestPhone.h"

// Characters of the player.

// As the server tells of one; "more" begins with a comma.
inline std::string characterText(int id, int kind, const std::string& more = {}) {
    return R"({"id":)" + std::to_string(id) + R"(,"character_id":)" + std::to_string(kind) +
           R"(,"level":50)" + more + "}";
}

inline void storeCharacter(int id, int kind, const std::string& more = {}) {
    UserCharacterModel::updateOrInsertFromJson(JsonTree(characterText(id, kind, more)));
}

// As crews hold one, of a kind of his own.
inline std::shared_ptr<CharacterDataDetail> makeCharacter(int id, int cost = 5) {
    auto made = std::make_shared<CharacterDataDetail>();
    made->userCharacterId = made->characterId = made->groupId = id;
    made->cost = cost;
    made->rarity = 3;
    return made;
}

// Reads all that are stored.
inline void openBox() {
    CharacterBox::startLoading();
    ASSERT_TRUE(testPhone().runUntil([] { return CharacterBox::isLoaded(); }, 30));
}
