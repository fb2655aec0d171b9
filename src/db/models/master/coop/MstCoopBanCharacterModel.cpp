/*
 * Reads the list of banned characters and checks a deck's character against it. The caller fetches
 * the list once and passes it in for each place.
 */
#include "db/models/master/coop/MstCoopBanCharacterModel.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"

std::vector<int64_t> MstCoopBanCharacterModel::getBanCharacterIds() {
    return findRows<MstCoopBanCharacter>().all(&MstCoopBanCharacter::characterId);
}

bool MstCoopBanCharacterModel::isBannedCharacter(int characterId, int position,
                                                 const std::vector<int64_t>& bannedIds) {
    // One of a pair that fights for itself is banned with the pair.
    const bool isChild = findRows<MstCharacterModel>(MstCharacterModel::ServerId == characterId)
                             .first(&MstCharacterModel::versusSkillId, 0) != 0;
    // If 101 is half of 100, only 100 is looked for in the list. Without a parent the character's
    // own id is used.
    const int parent = isChild ? MstCharacterModel::getParentVersusCharacterId(characterId) : 0;
    return position != 1 && std::ranges::count(bannedIds, parent > 0 ? parent : characterId);
}
