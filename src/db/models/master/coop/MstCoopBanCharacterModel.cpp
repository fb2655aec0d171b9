#include "db/models/master/coop/MstCoopBanCharacterModel.h"

#include <algorithm>

#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"

std::vector<int64_t> MstCoopBanCharacterModel::getBanCharacterIds() {
    return findRows<MstCoopBanCharacter>().all(&MstCoopBanCharacter::characterId);
}

bool MstCoopBanCharacterModel::isBannedCharacter(int characterId, int position,
                                                 const std::vector<int64_t>& bannedIds) {
    const int parent = MstCharacterModel::getParentVersusCharacterId(characterId);
    return position != 1 && std::ranges::count(bannedIds, parent > 0 ? parent : characterId);
}
