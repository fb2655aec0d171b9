#include "db/models/user/UserConditionModel.h"

#include "framework/core/KorvelCommon.h"
#include "framework/json/JsonText.h"

namespace {

constexpr const char* kMergedVersion = "merge_character_status_key";

const StoredValue<std::string> kPlayedSkills("disable_movie_skill_ids_key", "", Store::Alternate,
                                             Write::Later);
const StoredValue<std::string> kPlayedActionSkills("disable_movie_action_skill_movie_ids_key", "",
                                                   Store::Alternate, Write::Later);

std::string trailKey(int questId) {
    return "trail_map_before_defeat_level_key_with_id_" + std::to_string(questId);
}

std::string facilityKey(uint64_t facilityId) {
    return "facility_id_new_mark_key_" + std::to_string(static_cast<int32_t>(facilityId));
}

std::vector<int> readList(const StoredValue<std::string>& value) {
    const auto ids = rizud::alt_json::readIds(value());
    return {ids.begin(), ids.end()};
}

}  // namespace

void UserConditionModel::updateDonGameData(int donCount, int jewelQuantity) {
    writeStore(Store::Alternate,
               {{"don_game_don_count_key", toStored(donCount)},
                {"don_game_jewl_quantity_key", toStored(jewelQuantity)}},
               Write::Now);
}

bool UserConditionModel::isMergeCharacterComplete() {
    return StoredValue<std::string>(kMergedVersion)() == KorvelCommon::m_application_version;
}

void UserConditionModel::updateMergeCharacterStatus() {
    // The next version starts at the first page again.
    writeStore(Store::Alternate,
               {{kMergedVersion, KorvelCommon::m_application_version},
                {"merge_skill_book_page_context_key", toStored(1)}},
               Write::Now);
}

int UserConditionModel::getTrailMapBeforeDefeatLevel(int questId) {
    return StoredValue<int>(trailKey(questId).c_str(), -1, Store::Main)();
}

void UserConditionModel::setTrailMapBeforeDefeatLevel(int level, int questId) {
    writeStore(Store::Main, {{trailKey(questId), toStored(level)}}, Write::Later);
}

std::vector<int> UserConditionModel::getDisableMovieSkillIds() {
    return readList(kPlayedSkills);
}

void UserConditionModel::updateDisableMovieSkillIds(const std::vector<int>& ids) {
    kPlayedSkills.set(rizud::alt_json::writeIds(ids));
}

std::vector<int> UserConditionModel::getDisableMovieActionSkillMovieIds() {
    return readList(kPlayedActionSkills);
}

void UserConditionModel::updateDisableMovieActionSkillMovieIds(const std::vector<int>& ids) {
    kPlayedActionSkills.set(rizud::alt_json::writeIds(ids));
}

bool UserConditionModel::isFacilityIdNewMark(uint64_t facilityId) {
    return StoredValue<bool>(facilityKey(facilityId).c_str())();
}

void UserConditionModel::setFacilityIdNewMark(uint64_t facilityId) {
    writeStore(Store::Alternate, {{facilityKey(facilityId), toStored(true)}}, Write::Later);
}

void UserConditionModel::deleteFacilityIdNewMark(uint64_t facilityId) {
    writeStore(Store::Alternate, {{facilityKey(facilityId), ""}}, Write::Later);
}
