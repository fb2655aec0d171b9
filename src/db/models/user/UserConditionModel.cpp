/*
 * Holds the parts of the player's remembered state that take more than one plain stored value.
 * Numbers that belong together go out in a single writeStore call, and lists of skill ids are kept
 * as JSON text under one key each. The merge of characters counts as done only while the stored
 * version equals that of the running application.
 */
#include "db/models/user/UserConditionModel.h"

#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonText.h"

namespace {

constexpr const char* kMergedVersion = "merge_character_status_key";

const StoredValue<std::string> kPlayedSkills("disable_movie_skill_ids_key", "", Store::Alternate,
                                             Write::Later);
const StoredValue<std::string> kPlayedActionSkills("disable_movie_action_skill_movie_ids_key", "",
                                                   Store::Alternate, Write::Later);

// The ids come back as ints, so a stored id has to fit into that range.
std::vector<int> readList(const StoredValue<std::string>& value) {
    const auto ids = rizud::alt_json::readIds(value());
    return {ids.begin(), ids.end()};
}

}  // namespace

// The keys are the ones that getDonGameCount and getDonGameJewlQuantity read in the header; a
// change to one has to be made in both places.
void UserConditionModel::updateDonGameData(int donCount, int jewelQuantity) {
    writeStore(Store::Alternate,
               {{"don_game_don_count_key", toStored(donCount)},
                {"don_game_jewl_quantity_key", toStored(jewelQuantity)}},
               Write::Now);
}

// After an update of the application the stored version no longer matches, so this turns false
// again without any reset.
bool UserConditionModel::isMergeCharacterComplete() {
    return StoredValue<std::string>(kMergedVersion)() == KorvelCommon::m_application_version;
}

// Called when the merge is through: storing the running version is what makes
// isMergeCharacterComplete true.
void UserConditionModel::updateMergeCharacterStatus() {
    // The next version starts at the first page again.
    writeStore(Store::Alternate,
               {{kMergedVersion, KorvelCommon::m_application_version},
                {"merge_skill_book_page_context_key", toStored(1)}},
               Write::Now);
}

std::vector<int> UserConditionModel::getDisableMovieSkillIds() {
    return readList(kPlayedSkills);
}

// Replaces the whole list, so a caller that adds one id has to pass the earlier ones too.
void UserConditionModel::updateDisableMovieSkillIds(const std::vector<int>& ids) {
    kPlayedSkills.set(rizud::alt_json::writeIds(ids));
}

std::vector<int> UserConditionModel::getDisableMovieActionSkillMovieIds() {
    return readList(kPlayedActionSkills);
}

void UserConditionModel::updateDisableMovieActionSkillMovieIds(const std::vector<int>& ids) {
    kPlayedActionSkills.set(rizud::alt_json::writeIds(ids));
}
