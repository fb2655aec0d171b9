#include "ui/stamina/StaminaRecoveryPlan.h"

#include <cmath>

#include "data/user/UserDataManager.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "text/stamina_recovery_popup.h"

using namespace rzresource::stamina_recovery_popup;
using rizud::alt_json::ValueMediator;

namespace {

// Meat gives back a share of the maximum.
int staminaOf(const MstLimitBreakItemModel& item, int maximum) {
    const JsonTree options(item.optionsJson);
    return options ? static_cast<int>(std::ceil(
                         maximum * ValueMediator::asDouble(
                                       ServerObject(options).member("coefficient"), 0)))
                   : 0;
}

int64_t timeUntilFull(const Stamina& stamina) {
    if (stamina.isMax()) {
        return 0;
    }
    const int toNext = stamina.secondsToNextHeal();
    const int missing = stamina.maximum - stamina.current() - (toNext > 0 ? 1 : 0);
    return missing * stamina.interval + toNext;
}

}  // namespace

StaminaRecoveryPlan StaminaRecoveryPlan::forQuests(int needed) {
    const Stamina stamina = UserDataManager::getInstance().createUserData().getStamina();
    return {
        .title = STAMINA_RECOVERY_POPUP_TITLE,
        .question = CONFIRM_RECOVERY,
        .name = STAMINA_LABEL,
        .limitNotice = STAMINA_LIMIT,
        .shortageFormat = NOT_ENOUGH_STAMINA_LABEL,
        .recovered = STAMINA_RECOVERED,
        .current = [stamina] { return stamina.current(); },
        .needed = needed,
        .maximum = stamina.maximum,
        .limit = UserDataObject::STAMINA_LIMIT,
        .timeUntilFull = [stamina] { return ::timeUntilFull(stamina); },
        .portionOf =
            [maximum = stamina.maximum](const MstLimitBreakItemModel& item) {
                return StaminaRecoveryPopupItem::Portion{staminaOf(item, maximum)};
            },
        .eat = UserDataManager::executeUseUserStaminaRecoveryMeatItem,
    };
}

StaminaRecoveryPlan StaminaRecoveryPlan::forTrail(int current, int needed, int recoveredToday,
                                                  int recoverableToday) {
    constexpr int kLimit = 9;
    return {
        .title = TRAIL_STAMINA_RECOVERY_POPUP_TITLE,
        .question = TRAIL_CONFIRM_RECOVERY,
        .name = TRAIL_STAMINA_LABEL,
        .limitNotice = TRAIL_STAMINA_LIMIT,
        .shortageFormat = TRAIL_NOT_ENOUGH_STAMINA_LABEL,
        .recovered = TRAIL_STAMINA_RECOVERED,
        .current = [current] { return current; },
        .needed = needed,
        .maximum = kLimit,
        .limit = kLimit,
        .allowance = std::max(recoverableToday - recoveredToday, 0),
        .allowanceOfDay = recoverableToday,
        .portionOf =
            [](const MstLimitBreakItemModel& item) {
                return StaminaRecoveryPopupItem::Portion{
                    1, item.isStaminaRecoverMeatSmall() ? 2 : 1};
            },
        .eat = UserDataManager::executeUseTrailStaminaRecoveryMeatItem,
    };
}
