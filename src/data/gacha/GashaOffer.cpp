/*
 * Chooses one offer for a list of gachas by testing the possible ones in a fixed order and
 * returning at the first that holds. The comeback and tutee tests look through the whole list. The
 * free draw and the discount need a cleared tutorial and are looked up for the front gacha alone,
 * through GashaOffers.
 */
#include "data/gacha/GashaOffer.h"

#include <algorithm>

#include "data/gacha/OfferedGasha.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserUniqueGashaDataManager.h"

GashaOffer findGashaOffer(const std::vector<MstGashaModel>& gashas, int64_t now) {
    using Unique = UserUniqueGashaDataManager;
    const auto hasOwnOffer = [&](const char* type) {
        return std::ranges::any_of(gashas, [&](const MstGashaModel& gasha) {
            return Unique::getInstance().getUserUniqueGashaTypeWithinPeriod(gasha.uniqueId, now) ==
                   type;
        });
    };
    if (hasOwnOffer(Unique::GASHA_TYPE_COMEBACK)) {
        return GashaOffer::Comeback;
    }
    if (hasOwnOffer(Unique::GASHA_TYPE_TUTEE)) {
        return GashaOffer::Tutee;
    }
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // The test for emptiness has to come before front() below, which is undefined on an empty
    // vector.
    if (gashas.empty() || !user.isTutorialCleared()) {
        return GashaOffer::None;
    }
    // The remaining offers are told only of the first gacha.
    const auto first = GashaOffers::find(gashas.front().uniqueId, now);
    // A free ten-draw doesn't count as a free draw here; such a gacha goes on to the discount
    // test.
    if (first && first->freeSchedule && !first->freeSchedule->isFree10Gasha()) {
        return GashaOffer::FreeDraw;
    }
    return GashaOffers::hasDiscount(gashas.front().uniqueId, now) ? GashaOffer::Discount
                                                                  : GashaOffer::None;
}

bool hasFestivalGasha(const std::vector<MstGashaModel>& gashas) {
    return std::ranges::any_of(gashas, [](const MstGashaModel& gasha) {
        return gasha.isZandor() && !gasha.isBeginnerFreeGasha() &&
               (!gasha.isTutorialGasha() || TutorialProgress::isInTutorial());
    });
}
