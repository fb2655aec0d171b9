/*
 * Picks ids of listed characters from the master data and has records made from them. Both lists
 * start from the same filter; the collection narrows it in the query and then row by row, by what
 * has to be parsed or looked up.
 */
#include "data/character/CharacterLogbook.h"

#include "data/character/CharacterDataFactory.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "framework/json/JsonText.h"

using masterdb::MstCharacter;

static litesql::Expr isListed() {
    return MstCharacter::Enable > 0 && MstCharacter::LogbookId >= 0;
}

// Other types of evolution don't count, so a character that has only such a one still passes as a
// last form.
static bool evolves(int characterId) {
    return MstEvolutionModel::checkEvolutionable(characterId, {}).hasMaterials &&
           MstEvolutionModel::checkEvolutionType(characterId) ==
               MstEvolutionModel::EVOLUTION_TYPE_NOMAL;
}

LiteCharacterList getCharacterLogbook() {
    return CharacterDataFactory::getAllFromMasterData(
        findRows<MstCharacter>(isListed()).all(&MstCharacter::serverId));
}

LiteCharacterList getCharacterCollection(int64_t now) {
    constexpr int kChoVantra = 1;
    constexpr int kSpecial = 999;
    std::vector<int> ids;
    for (const MstCharacter& row :
         findRows<MstCharacter>(isListed() && MstCharacter::PublishTimestamp <= now &&
                                MstCharacter::IsRarityPlus == false)
             .all()) {
        const std::vector<int64_t> categories =
            rizud::alt_json::readIds(row.characterCategoryIdsJson);
        // Being in the special category outweighs the wanted one. The evolution is looked up last,
        // only for rows that pass the rest.
        if (getCharacterDataType(row.groupId) == CHARACTER_DATA_NORMAL &&
            std::ranges::count(categories, kChoVantra) &&
            !std::ranges::count(categories, kSpecial) &&
            !evolves(row.serverId)) {
            ids.push_back(row.serverId);
        }
    }
    return CharacterDataFactory::getAllFromMasterData(ids);
}
