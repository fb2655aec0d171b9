#include "data/gacha/GashaOffer.h"

#include <algorithm>

#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserUniqueGashaDataManager.h"
#include "db/models/master/shop/MstFreeGashaScheduleModel.h"
#include "db/models/master/shop/MstGashaDiscountScheduleModel.h"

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
    if (gashas.empty() || !user.isTutorialCleared()) {
        return GashaOffer::None;
    }
    // For the rest the first gacha counts.
    const int64_t gashaId = gashas.front().uniqueId;
    const auto free = MstFreeGashaScheduleModel::createAvailableFreeGashaSchedule(now, gashaId);
    if (free && !free->isFree10Gasha() && user.getFreeGachaRemainCount(free->uniqueId) > 0) {
        return GashaOffer::FreeDraw;
    }
    const auto discount =
        MstGashaDiscountScheduleModel::createAvailableDiscountSchedule(now, gashaId);
    return discount && user.getDiscountGashaRemainCount(discount->uniqueId) > 0
               ? GashaOffer::Discount
               : GashaOffer::None;
}

bool hasFestivalGasha(const std::vector<MstGashaModel>& gashas) {
    return std::ranges::any_of(gashas, [](const MstGashaModel& gasha) {
        return gasha.isZandor() && !gasha.isBeginnerFreeGasha() &&
               (!gasha.isTutorialGasha() || TutorialProgress::isInTutorial());
    });
}
