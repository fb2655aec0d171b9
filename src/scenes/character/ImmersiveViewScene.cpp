#include "scenes/character/ImmersiveViewScene.h"

#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/After.h"
#include "ui/animation/UIAnimation.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZManaSprite.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using UtilityForKorvel::addChildAt;

void ImmersiveViewScene::initAppearance() {
    constexpr float kOnItsSide = 90;
    // A movie file that doesn't exist leaves the middle empty; the rest of the screen, with its
    // way back, is still built.
    RZManaSprite* movie =
        UtilityForFile::isExistFile(m_movieFile) ? RZManaSprite::create(m_movieFile) : nullptr;
    if (movie) {
        movie->setLoop(true);
        movie->setScale(0.5f);
        addChildAt(getBaseLayer(), movie, UtilityForKorvel::getGameWindowCenter());
    }
    if (!m_copyrightFile.empty()) {
        engine::Sprite* copyright = UtilityForLayout::safeCreateForCCSprite(m_copyrightFile);
        copyright->setRotation(kOnItsSide);
        addChildAt(getBaseLayer(), copyright, {5, 5}, {1, 0});
    }
    m_button = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite("characterdetail_btn_change_vertical.png"));
    m_button->setRotation(kOnItsSide);
    m_button->setPosition({300, 440});
    // Hidden means only opacity 0: the item stays in its menu, so the flag decides whether a tap
    // on it counts.
    m_button->setCallback([this] {
        if (m_isButtonShown) {
            backButtonPressed();
        }
    });
    UtilityForKorvel::setAllOpacity(m_button, 0);
    RZMenu* menu = RZMenu::createWithItem(m_button);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    getBaseLayer()->addChild(menu);
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    m_isBackKeyEnabled = true;
}

void ImmersiveViewScene::showButton() {
    constexpr float kFade = 0.5f;
    if (m_isButtonShown) {
        return;
    }
    m_isButtonShown = true;
    UIAnimation::fadeInAll(m_button, nullptr, kFade);
    // Runs 0.5 + 1.5 = 2 seconds after the tap. Further taps in that time return early above, so
    // they neither prolong the display nor start a second timer.
    after(this, kFade + 1.5f, [this] {
        m_isButtonShown = false;
        UIAnimation::fadeOutAll(m_button, nullptr, kFade);
    });
}

void ImmersiveViewScene::backButtonPressed() {
    SoundManager::playTapSE();
    leave();
}

void ImmersiveViewScene::leave() {
    popScene();
}
