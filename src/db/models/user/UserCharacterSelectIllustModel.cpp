/*
 * Remembers in the local database which illustration each owned character shows, with a row looked
 * up by the character's server id. Reading gives the stored id or -1. Both the first choice and
 * the step to the next illustration save through setUserCharacterSelectIllust, so the check for a
 * database and the note stand in one place.
 */
#include "db/models/user/UserCharacterSelectIllustModel.h"

#include <algorithm>

#include "db/models/PhoneNote.h"
#include "db/user/UserCharacterSelectIllust.h"
#include "litesql/DataSource.h"

using korveldb::KorvelDatabase;
using korveldb::UserCharacterSelectIllust;

static litesql::DataSource<UserCharacterSelectIllust> choiceOf(uint64_t serverId) {
    return litesql::select<UserCharacterSelectIllust>(
        UserCharacterSelectIllust::CharacterUniqueId == serverId);
}

int64_t UserCharacterSelectIllustModel::getUserCharacterSelectIllust(uint64_t serverId) {
    const auto choice = choiceOf(serverId).first();
    return choice ? static_cast<int64_t>(choice->selectIllustId) : -1;
}

void UserCharacterSelectIllustModel::setUserCharacterSelectIllust(uint64_t serverId,
                                                                  int64_t illustId) {
    // Without an open database the choice is dropped silently.
    if (KorvelDatabase::current) {
        auto choice = choiceOf(serverId).firstOrNew();
        // The row may be a new one, so its key is set as well as the choice.
        choice.characterUniqueId = serverId;
        choice.selectIllustId = illustId;
        keepNote([&choice] { choice.update(); });
    }
}

void UserCharacterSelectIllustModel::firstSaveSelectCharacterIllust(
    uint64_t serverId, const std::vector<int64_t>& illustIds) {
    if (!illustIds.empty() && !choiceOf(serverId).isExist()) {
        setUserCharacterSelectIllust(serverId, illustIds.front());
    }
}

UserCharacterSelectIllustModel::SelectIllustResult
UserCharacterSelectIllustModel::autoSelectNextCharacterIllust(
    uint64_t serverId, const std::vector<int64_t>& illustIds) {
    SelectIllustResult result;
    result.count = static_cast<int>(illustIds.size());
    // An empty list would make the remainder below divide by zero. In that case, or without a
    // database, the result keeps index 0 and illustId -1, and only count is filled in.
    if (!illustIds.empty() && KorvelDatabase::current) {
        // With ids {10, 20, 30} and 30 chosen, the index 2 becomes (2 + 1) % 3 = 0, so 10 is next.
        // A choice that is not in the list gives -1, which becomes 0 and also starts at the first.
        result.index = (getSelectIllustIndex(serverId, illustIds) + 1) % result.count;
        result.illustId = illustIds[result.index];
        setUserCharacterSelectIllust(serverId, result.illustId);
    }
    return result;
}

int UserCharacterSelectIllustModel::getSelectIllustIndex(uint64_t serverId,
                                                         const std::vector<int64_t>& illustIds) {
    const auto chosen = std::ranges::find(illustIds, getUserCharacterSelectIllust(serverId));
    return chosen == illustIds.end() ? -1 : static_cast<int>(chosen - illustIds.begin());
}
