/*
 * Turns stored ids and form numbers into members of crews. DeckCharacters::get() builds a
 * character once, keeps that record, and lets inForm() derive the wanted form from it. seat() and
 * renew() put the result into a CrewPlace and decide whether somebody who can't be built still
 * holds his place. What an object has built it doesn't read again, so after a change of the
 * player's data a new object is needed.
 */
#include "data/deck/DeckCharacters.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/VersusForms.h"
#include "db/models/user/UserCharacterModel.h"
#include "litesql/DataSource.h"

namespace {

DeckCharacter inForm(const DeckCharacter& whole, int childIndex) {
    if (!whole || childIndex < 0 || childIndex >= std::ssize(whole->childCharacters)) {
        return whole;
    }
    if (whole->hasVersusChildCharacters) {
        return VersusForms::createForm(*whole, childIndex);
    }
    // The kept record is shared, so the form number goes into a copy.
    const auto unit = std::make_shared<CharacterDataDetail>(*whole);
    unit->childIndex = childIndex;
    return unit;
}

bool isOwned(uint64_t userCharacterId) {
    return litesql::select<UserCharacterModel>(UserCharacterModel::ServerId == userCharacterId)
        .isExist();
}

}  // namespace

DeckCharacter DeckCharacters::get(uint64_t userCharacterId, int childIndex) {
    // A null result is kept too: whoever can't be built is tried once for each object. Id 0 is
    // never looked up.
    const auto [character, isNew] = m_characters.try_emplace(userCharacterId);
    if (isNew && userCharacterId) {
        character->second = CharacterDataFactory::createHoldCharacter(userCharacterId);
    }
    return inForm(character->second, childIndex);
}

CrewPlace DeckCharacters::seat(uint64_t userCharacterId, int childIndex) {
    const CrewPlace place{get(userCharacterId, childIndex), userCharacterId, childIndex};
    const bool isHis = place.member || (userCharacterId && !isGone(userCharacterId));
    return isHis ? place : CrewPlace();
}

CrewPlace DeckCharacters::renew(const CrewPlace& before, const std::vector<int>& evolvedChildIds) {
    const uint64_t id = before.getId();
    CrewPlace now{get(id, before.getForm()), id, before.getForm()};
    // A form of -1 becomes a huge number here and fails the size check below.
    const auto form = static_cast<size_t>(before.getForm());
    if (now.member && now.member->isVersusForm() && form < evolvedChildIds.size() &&
        evolvedChildIds[form] != now.member->characterId) {
        // With evolved ids {501, 502}, a member rebuilt in form 0 as 502 differs from 501 and goes
        // on in form 1.
        now.member = get(id, form == 0 ? 1 : 0);
    }
    return now.member || isOwned(id) ? now : CrewPlace();
}

bool DeckCharacters::isGone(uint64_t userCharacterId) {
    return UserCharacterModel::isClean() && !isOwned(userCharacterId);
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
