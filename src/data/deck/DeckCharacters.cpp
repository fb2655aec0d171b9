#include "data/deck/DeckCharacters.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/VersusForms.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/core/Log.h"
#include "litesql/DataSource.h"

namespace {

DeckCharacter inForm(const DeckCharacter& whole, int childIndex) {
    if (!whole || childIndex < 0 || childIndex >= std::ssize(whole->childCharacters)) {
        return whole;
    }
    if (whole->hasVersusChildCharacters) {
        return VersusForms::createForm(*whole, childIndex);
    }
    const auto unit = std::make_shared<CharacterDataDetail>(*whole);
    unit->childIndex = childIndex;
    return unit;
}

}  // namespace

DeckCharacter DeckCharacters::get(uint64_t userCharacterId, int childIndex) {
    const auto [character, isNew] = m_characters.try_emplace(userCharacterId);
    if (isNew && userCharacterId) {
        character->second = CharacterDataFactory::createHoldCharacter(userCharacterId);
    }
    return inForm(character->second, childIndex);
}

DeckCharacter DeckCharacters::renew(const CharacterDataLite& member,
                                    const std::vector<int>& evolvedChildIds) {
    const DeckCharacter now = get(member.userCharacterId, member.childIndex);
    const auto form = static_cast<size_t>(member.childIndex);
    const bool isGone = now && now->isVersusForm() && form < evolvedChildIds.size() &&
                        evolvedChildIds[form] != now->characterId;
    return isGone ? get(member.userCharacterId, form == 0 ? 1 : 0) : now;
}

bool DeckCharacters::isGone(uint64_t userCharacterId) try {
    return UserCharacterModel::isClean() &&
           !litesql::select<UserCharacterModel>(UserCharacterModel::ServerId == userCharacterId)
                .isExist();
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "DeckCharacters", "%s", fault.what());
    return false;
}

DeckCharacter findFirstFighter(const litesql::Expr& condition,
                               const std::function<bool(const CharacterDataLite&)>& isSuitable) {
    auto rows = litesql::select<UserCharacterModel>(condition).cursor();
    while (const auto row = rows.next()) {
        const auto character = CharacterDataFactory::createLiteCharacterData(*row);
        if (character && !character->belongsToExceptionalGroup() &&
            (!isSuitable || isSuitable(*character))) {
            return DeckCharacters().get(row->serverId, character->hasForms() ? 0 : -1);
        }
    }
    return nullptr;
}
