/*
 * Shows one of two pictures in the same place, depending on whether the player is signed in. A
 * sign-in result comes in through the listener, changes the picture and, if the player is signed
 * in, reports the areas cleared so far.
 */
#include "app/boot/GameServiceIcon.h"

#include "db/models/Rows.h"
#include "db/user/UserAreaClearPlayService.h"
#include "engine/Sprite.h"
#include "framework/core/Log.h"
#include "litesql/Errors.h"
#include "ui/layout/playservice_achievements.h"
#include "ui/util/UtilityForLayout.h"

namespace PlayGameService = lussetBase::PlayGameService;

GameServiceIcon* GameServiceIcon::create() {
    return engine::make<GameServiceIcon>();
}

bool GameServiceIcon::init() {
    using namespace rzlayout::playservice_achievements;
    const engine::Rect place = GPLAY_ICON.getRect();
    setPosition(place.origin());
    setContentSize(place.size());
    m_signedIn = UtilityForLayout::createSpriteFromRZLayout(GPLAY_ICON, place.origin());
    m_signedOut = UtilityForLayout::createSpriteFromRZLayout(GPLAY_ICON_SIGN_OUT, place.origin());
    addChild(m_signedIn);
    addChild(m_signedOut);
    // Sets the first picture from the present state; later changes come through onSignInResult.
    setSignedIn(PlayGameService::IsSignedIn());
    PlayGameService::registerListener(this);
    return true;
}

void GameServiceIcon::setSignedIn(bool isSignedIn) {
    m_signedIn->setVisible(isSignedIn);
    m_signedOut->setVisible(!isSignedIn);
}

void GameServiceIcon::open() const {
    if (PlayGameService::IsSignedIn()) {
        PlayGameService::ShowAchievement();
    } else {
        PlayGameService::StartSignIn();
    }
}

void GameServiceIcon::onSignInResult(PlayGameService::LTPlayGameServiceResult result) {
    // The picture follows the result, while the unlocking below asks the service itself.
    setSignedIn(result == PlayGameService::SIGN_IN_SUCCESS);
    if (!PlayGameService::IsSignedIn()) {
        return;
    }
    // Areas that were cleared while nobody was signed in. A fault here must not end the title.
    try {
        // No row is marked as sent, so each result that finds the player signed in goes through
        // them all again. A fault leaves the remaining rows for the next time.
        for (const auto& area : findRows<korveldb::UserAreaClearPlayService>().all()) {
            PlayGameService::UnlockAchievement(area.unlockId->c_str());
        }
    } catch (const litesql::Except& fault) {
        logMessage(LogLevel::Error, "GameServiceIcon", "%s", fault.what());
    }
}
