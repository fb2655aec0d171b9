/*
 * Describes three kinds of stamina as texts, bounds and functions, so that the popup can treat
 * them alike. Each plan takes its figures from the player's data when it is made, and fields that
 * are not named keep the defaults of the header: no clock, no allowance, and pieces that may
 * overshoot. The popup calls portionOf for each kind of meat to set up the sliders, and eat once
 * the choice is made.
 */
#include "ui/stamina/StaminaRecoveryPlan.h"

#include <cmath>

#include "data/rungame/RunPlay.h"
#include "data/trail/TrailTop.h"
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
    // The share is rounded up: a coefficient of 0.5 with a maximum of 125 gives 63. Without
    // readable options a piece gives 0, and the popup then allows no use of it.
    const JsonTree options(item.optionsJson);
    return options ? static_cast<int>(
                         std::ceil(maximum * ValueMediator::asDouble(
                                                 ServerObject(options).member("coefficient"), 0)))
                   : 0;
}

int64_t timeUntilFull(const Stamina& stamina) {
    if (stamina.isMax()) {
        return 0;
    }
    const int toNext = stamina.secondsToNextHeal();
    // The point that is already on its way is paid for by toNext, so it is left out here. With 10
    // missing, an interval of 180 and 40 seconds to the next, that is 9 * 180 + 40 = 1660.
    const int missing = stamina.maximum - stamina.current() - (toNext > 0 ? 1 : 0);
    return missing * stamina.interval + toNext;
}

}  // namespace

StaminaRecoveryPlan StaminaRecoveryPlan::forQuests(int needed) {
    // The functions below hold their own copy of this, so they don't follow a later change of the
    // player's data.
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

StaminaRecoveryPlan StaminaRecoveryPlan::forTrail() {
    const TrailTop& trail = TrailTop::getInstance();
    const auto event = trail.findEvent();
    // Without an event the day gives nothing, so the allowance is 0 and no meat can be chosen.
    // With 5 a day and 3 recovered, 2 are left; more recovered than allowed also counts as 0.
    const int ofDay = event ? event->maxDailyRecoveryStaminaByItem.value() : 0;
    return {
        .title = TRAIL_STAMINA_RECOVERY_POPUP_TITLE,
        .question = TRAIL_CONFIRM_RECOVERY,
        .name = TRAIL_STAMINA_LABEL,
        .limitNotice = TRAIL_STAMINA_LIMIT,
        .shortageFormat = TRAIL_NOT_ENOUGH_STAMINA_LABEL,
        .recovered = TRAIL_STAMINA_RECOVERED,
        .current = [stamina = trail.stamina] { return stamina; },
        .maximum = TrailTop::MOST_STAMINA,
        .limit = TrailTop::MOST_STAMINA,
        .allowance = std::max(ofDay - trail.recoveredToday, 0),
        .allowanceOfDay = ofDay,
        .isExact = true,
        .portionOf =
            [](const MstLimitBreakItemModel& item) {
                // One point costs two small pieces or one of another kind, so 5 small ones make 2
                // steps.
                return StaminaRecoveryPopupItem::Portion{1,
                                                         item.isStaminaRecoverMeatSmall() ? 2 : 1};
            },
        .eat = TrailTop::executeUseTrailStaminaRecoveryMeatItem,
    };
}

StaminaRecoveryPlan StaminaRecoveryPlan::forRun() {
    // The shortage text can stay empty, because needed is 0 and the title is then used.
    return {
        .title = RUNGAME_STAMINA_RECOVERY_TITLE,
        .question = RUNGAME_STAMINA_RECOVERY_TEXT,
        .name = RUNGAME_STAMINA_TEXT,
        .limitNotice = RUNGAME_STAMINA_ALERT_TEXT,
        .recovered = RUNGAME_STAMINA_RESULT_TEXT,
        .current = [rights = RunPlay::getInstance().rights] { return rights; },
        .limit = RunPlay::MOST_RIGHTS,
        .isExact = true,
        .hasWideDigits = true,
        .portionOf =
            [](const MstLimitBreakItemModel& item) {
                // Here a step is always one piece, and the kinds differ in what they give. As the
                // plan is exact, a piece worth 2 can't be chosen when only 1 is missing.
                return StaminaRecoveryPopupItem::Portion{item.isStaminaRecoverMeatSmall() ? 1 : 2};
            },
        .eat =
            [](RZHttpAgent& agent, const UserItems::Meal& meal, AsyncCallback done) {
                RunPlay::getInstance().recover(agent, meal, std::move(done));
            },
    };
}
