/*
 * Looks up facilities in the master data and turns the text of their type into a number. Nothing
 * is kept between calls: each lookup is a new query.
 */
#pragma once

#include <string_view>

#include "db/master/MstFacility.h"
#include "db/models/Rows.h"
#include "db/models/TextCode.h"

// What stands on the mining island and produces rewards.
class MstFacilityModel : public masterdb9::MstFacility {
public:
    using MstFacility::MstFacility;

    // The id of one facility, not a type, although FACILITY_TYPE_USER_STAMINA has the same number.
    static constexpr int FACILITY_ID_STAMINA_RECOVER_MEAT = 4;

    enum FACILITY_TYPE {
        FACILITY_TYPE_UNKNOWN = 0,
        FACILITY_TYPE_ITEM = 1,
        FACILITY_TYPE_DAILY = 2,
        FACILITY_TYPE_PLUS_CANDY = 3,
        FACILITY_TYPE_USER_STAMINA = 4,
    };

    // The names stand in the order of the enum from FACILITY_TYPE_ITEM on, because their position
    // gives the number: "Facility::PlusCandy" is at index 2, so it becomes 1 + 2 = 3. A new type
    // has to go into both lists at the same place.
    static FACILITY_TYPE getFacilityType(std::string_view text) {
        static constexpr const char* names[] = {"Facility::Normal::Item", "Facility::Daily",
                                                "Facility::PlusCandy", "Facility::UserStamina"};
        return codeOf(text, names, FACILITY_TYPE_ITEM, FACILITY_TYPE_UNKNOWN);
    }

    static std::vector<MstFacilityModel> getAllFacilityModels() {
        return findRows<MstFacilityModel>().all();
    }
    // In the order of their priority.
    static std::vector<int64_t> getAllFacilityIds() {
        return findRows<MstFacility>().orderBy(Priority).all(&MstFacility::serverId);
    }
    static std::optional<MstFacilityModel> getFacilityModel(int64_t facilityId) {
        return findRows<MstFacilityModel>(ServerId == facilityId).first();
    }
    // An unknown facility gives false too, so the answer doesn't tell whether the row exists.
    static bool containsCharacter(int64_t facilityId) {
        return findRows<MstFacility>(ServerId == facilityId)
            .first(&MstFacility::characterReward, false);
    }
};
