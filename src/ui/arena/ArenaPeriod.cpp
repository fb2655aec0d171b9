/*
 * Tells whether a season, a grand party or an event is still on, and turns the player away from a
 * screen that has outlasted its own. checkArenaPeriod() asks isRunning() first; after false a
 * notice is up that will leave the screen, so the caller should go no further.
 */
#include "ui/arena/ArenaPeriod.h"

#include "data/arena/ArenaSeason.h"
#include "data/arena/RumbleEvent.h"
#include "data/user/Login.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "text/zurovez_eraro_top.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"

bool isRunning(ArenaPeriod period) {
    const int64_t now = Login::getServerTime();
    switch (period) {
    case ArenaPeriod::GrandParty: return MstZurovezEraroGpModel::isAnyHeld(now);
    case ArenaPeriod::Event:
        return RumbleEvent::getInstance().getState() == RumbleEvent::State::Open;
    default: return ArenaSeason::getInstance().isOpen();
    }
}

bool checkArenaPeriod(RZNormalScene& screen, ArenaPeriod period) {
    if (isRunning(period)) {
        return true;
    }
    if (period == ArenaPeriod::Season) {
        // The callback holds the screen by reference, so the screen has to live until the notice
        // is closed.
        screen.popups().showNotice(rzresource::zurovez_eraro_top::OUT_OF_PERIOD_DESC,
                                   [&screen] { WaysOut::leave(screen, WayOut::Arena); });
    } else {
        screen.popups().showNotice(rzresource::zurovez_eraro_top::GP_EVENT_FINISH_POPUP_BODY,
                                   [&screen] { screen.goHome(); });
    }
    return false;
}
