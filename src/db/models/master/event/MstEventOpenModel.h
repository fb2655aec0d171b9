/*
 * Tells the id, the points and the seconds for opening an old event again. Each getter runs its
 * own query through rowOf and falls back to 0 when the category has no row, so a cost of 0 can
 * also mean that the category is unknown.
 */
#pragma once

#include "db/master/MstEventOpen.h"
#include "db/models/Rows.h"

// What it costs to open an old event again, by its category ("ClashHard").
class MstEventOpenModel : public masterdb9::MstEventOpen {
public:
    using MstEventOpen::MstEventOpen;

    static std::vector<MstEventOpenModel> getModels() {
        return findRows<MstEventOpenModel>().all();
    }
    // 0 for an unknown category.
    static int64_t getEventOpenId(const std::string& category) {
        return rowOf(category).first(&MstEventOpen::serverId, 0);
    }
    static int getRequiredPoint(const std::string& category) {
        return rowOf(category).first(&MstEventOpen::requiredPoint, 0);
    }
    static int64_t getReleaseSecond(const std::string& category) {
        return rowOf(category).first(&MstEventOpen::releaseSecond, 0);
    }

private:
    static Rows<MstEventOpen> rowOf(const std::string& category) {
        return findRows<MstEventOpen>(Category == category);
    }
};
