/*
 * Loads the bonuses for grand-party wins, either those of an event or those with given ids.
 */
#pragma once

#include "db/master/MstZurovezEraroGpWinBonus.h"
#include "db/models/Rows.h"

// What wins in a grand party give.
class MstZurovezEraroGpWinBonusModel : public masterdb10::MstZurovezEraroGpWinBonus {
public:
    using MstZurovezEraroGpWinBonus::MstZurovezEraroGpWinBonus;

    static std::vector<MstZurovezEraroGpWinBonusModel> getGpWinBonuses(int eventId) {
        return findRows<MstZurovezEraroGpWinBonusModel>(ZurovezEraroGpId == eventId).all();
    }
    // Here the ids are those of the bonuses themselves, unlike the event id that the overload
    // above takes.
    static std::vector<MstZurovezEraroGpWinBonusModel> getGpWinBonuses(
        const std::vector<int64_t>& bonusIds) {
        return findRows<MstZurovezEraroGpWinBonusModel>(ServerId.in(bonusIds)).all();
    }
};
