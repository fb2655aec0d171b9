/*
 * Gives the raid's screens their shared frame, touch lock and transitions. initAppearance() sets
 * up background, menu and music, covers the screen and lets begin() run a tick later; the derived
 * screen calls rest() when it is ready. m_isResting goes with the cover: cover() clears it, rest()
 * sets it, and press() tests it at each tap.
 */
#include "scenes/raid/RaidScreen.h"

#include "scenes/map/MapTransition.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZTouchStopLayer.h"

void RaidScreen::initAppearance() {
    m_background = setBackground(rzlayout::vinclabattle_areaselect::BG.getFilename());
    setCommonMenu(HEADER_VINCLA);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);
    getCommonMenu()->setDayChangeChecked(true);
    playMusic();
    cover(true);
    // Puts begin() off to the next tick, when the set-up is done and the cover stands.
    scheduleOnce(&RaidScreen::beginLater, 0);
}

void RaidScreen::playMusic() {
    SoundManager::fadeOutAndPlayBGM("bgm_VinclaKessenEventTop.ogg");
}

void RaidScreen::cover(bool isLoading) {
    constexpr int kDepth = 10;
    m_isResting = false;
    if (!m_cover) {
        m_cover = RZTouchStopLayer::createTouchStopLayer(TouchPriority::POPUP + 1);
        getBaseLayer()->addChild(m_cover, kDepth);
    }
    // An existing cover is reused, so a sign from an earlier call goes first; otherwise signs
    // would pile up.
    m_cover->removeAllChildren();
    if (!isLoading) {
        return;
    }
    if (auto* sign = RZSSPlayer::create(rzresource::common::LOADING_WORLD_ANIM.get(), 0)) {
        sign->setPosition(UtilityForKorvel::getGameWindowCenter());
        m_cover->addChild(sign);
    }
}

void RaidScreen::rest() {
    if (m_cover) {
        m_cover->removeFromParent();
        // Cleared so that the next cover() makes a new layer instead of using the removed one.
        m_cover = nullptr;
    }
    HeaderMenu& header = getCommonMenu()->getHeader();
    header.setEnableStaminaHealButton(hasPlusButton());
    m_isResting = true;
}

void RaidScreen::uncover(const std::function<void()>& then) {
    // If the animation can't be played, the continuation runs directly; without that the screen
    // would stay covered. hide() does the same.
    if (!MapTransition::play(*this, "vinclabattle_transition_in_anim.ssd", then,
                             UtilityForKorvel::getGameWindowCenter())) {
        then();
    }
}

// Covers first, so no second tap gets in during the animation. The new scene is created only after
// it, and if the change fails, rest() makes this screen usable again.
void RaidScreen::leave(const std::function<RZSceneBase*()>& create) {
    cover();
    hide([this, create] {
        if (!replaceScene(create())) {
            rest();
        }
    });
}

void RaidScreen::hide(const std::function<void()>& then) {
    if (!MapTransition::play(*this, "vinclabattle_transition_out_anim.ssd", then,
                             UtilityForKorvel::getGameWindowCenter())) {
        then();
    }
}

std::function<void()> RaidScreen::press(const std::function<void()>& action) {
    // The test is made when the button is tapped, not when the action is wrapped; an ignored tap
    // makes no sound.
    return [this, action] {
        if (m_isResting && !isBusy()) {
            SoundManager::playTapSE();
            action();
        }
    };
}

void RaidScreen::keyBackClickedForScene() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        getCommonMenu()->getFooter().getOverlays().open(FOOTER_OVERLAY_ADVENTURE);
    }
}
