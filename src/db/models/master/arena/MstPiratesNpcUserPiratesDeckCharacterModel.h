#pragma once

#include <cstdint>
#include <vector>

#include "db/master/MstPiratesNpcUserCharacter.h"
#include "db/master/MstPiratesNpcUserPiratesDeckCharacter.h"

// The places in the decks of made-up players.
class MstPiratesNpcUserPiratesDeckCharacterModel
    : public masterdb10::MstPiratesNpcUserPiratesDeckCharacter {
public:
    using MstPiratesNpcUserPiratesDeckCharacter::MstPiratesNpcUserPiratesDeckCharacter;

    struct NpcPiratesDeckCharacter;

    // Places whose character is missing are left out.
    static std::vector<NpcPiratesDeckCharacter> loadEnemyDeckCharacters(int64_t deckId);
};

struct MstPiratesNpcUserPiratesDeckCharacterModel::NpcPiratesDeckCharacter {
    MstPiratesNpcUserPiratesDeckCharacterModel deckCharacter;
    masterdb10::MstPiratesNpcUserCharacter character;
};
