/*
 * Shows a window with scrolling pictures and buttons to close it, to search and to form an
 * alliance. The buttons and the back key lead through close, which first blocks further input by
 * m_isActive, then plays the closing animation, runs the chosen action and last removes the layer.
 * Forming is disabled below the needed level and while an alliance event runs.
 */
#include "scenes/home/AllianceIntroductionPopupLayer.h"

#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/user/UserDataManager.h"
#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/home/AllianceCreation.h"
#include "sound/SoundManager.h"
#include "text/mypage.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/mypage.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::mypage;
using engine::Sprite;

namespace {

constexpr int kLevelToForm = 150;
constexpr int kPictures = 4;
constexpr engine::Size kViewSize{276, 270};
constexpr engine::Point kViewPlace{20, 100};

void coverWith(RZMenuItemSprite* button, const char* picture) {
    Sprite* cover = UtilityForLayout::safeCreateForCCSprite(picture);
    cover->setPosition(UtilityForKorvel::getNodeCenter(button->getContentSize()));
    button->addChild(cover, 1);
}

}  // namespace

AllianceIntroductionPopupLayer* AllianceIntroductionPopupLayer::create(Callbacks callbacks,
                                                                       int priority) {
    return engine::make<AllianceIntroductionPopupLayer>(std::move(callbacks), priority);
}

bool AllianceIntroductionPopupLayer::init(Callbacks callbacks, int priority) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_callbacks = std::move(callbacks);
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();
    m_window = UtilityForLayout::safeCreateForCCSprite("home_pirates_alliance_window_bg.png");
    m_window->setPosition(UtilityForKorvel::getGameWindowCenter() - engine::Point{0, 16});
    addChild(m_window, 1);
    addButtons();
    LTScrollView* view = UtilityForScroll::createScrollView(kViewSize, createPictures());
    // The view's touches must come before those of the layer, which would otherwise stop them.
    view->setTouchPriority(priority - 1);
    view->setAnchorPoint({0, 0});
    view->setPosition(kViewPlace);
    m_window->addChild(view);
    UtilityForList::addVerticalScrollBar(m_window, view);
    m_window->addChild(UtilityForLayout::createSpriteFromRZLayout(ALLIANCE_INTRODUCTION_TITLE), 1);
    return true;
}

// ---- the buttons --------------------------------------------------------------------------------

void AllianceIntroductionPopupLayer::addButtons() {
    const auto add = [this](const rzlayout::Layout& layout, std::function<void()> action) {
        RZMenuItemSprite* item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout);
        item->enableTapAnimation();
        // The check drops a second tap while the window is closing, so only the first action runs.
        item->setCallback([this, action = std::move(action)] {
            if (m_isActive) {
                SoundManager::playTapSE();
                close(action);
            }
        });
        m_window->addChild(UtilityForLayout::packageCommonButton(item, getTouchPriority() - 1), 1);
        return item;
    };
    // With an empty action, close just takes the window away.
    add(ALLIANCE_INTRODUCTION_CLOSE_BUTTON, {});
    add(ALLIANCE_INTRODUCTION_SEARCH_BUTTON, [this] { m_callbacks.search(); });
    RZMenuItemSprite* forming = add(ALLIANCE_INTRODUCTION_CREATE_BUTTON, [this] { form(); });
    // The level goes first: a player of rank 149 sees the lock even during an event, while one of
    // 150 or more is held back only by a running event.
    if (UserDataManager::getInstance().createUserData().getRank() < kLevelToForm) {
        lockForming(forming);
    } else if (isAllianceEventRunning()) {
        forming->setEnabled(false);
        coverWith(forming, "home_pirates_alliance_window_btn_deactive.png");
    }
}

void AllianceIntroductionPopupLayer::lockForming(RZMenuItemSprite* button) {
    button->setEnabled(false);
    coverWith(button, "home_pirates_alliance_window_btn_lock.png");
    RZLabelTTF* level = RZLabelTTF::createNormalFont(
        formatText(rzresource::mypage::REQUIRED_ALLIANCE_CREATE_LEVEL_FORMAT.get(), kLevelToForm),
        FontCodes::FONT_PATTERN_10);
    // Hung from the middle of its top edge, the text starts 2 points under the button and stays
    // centred on it at any width.
    level->setAnchorPoint({0.5f, 1});
    const engine::Rect place = ALLIANCE_INTRODUCTION_CREATE_BUTTON.getRect();
    level->setPosition({place.x + place.width / 2, place.y - 2});
    m_window->addChild(level, 1);
}

// The first picture is the highest.
engine::Node* AllianceIntroductionPopupLayer::createPictures() {
    engine::Size size;
    // The size is still empty here; the real one is known only after the loop and is set then.
    engine::ColorLayer* strip = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    // The strip grows from the bottom up, so the last picture goes in first. If each were 100
    // high, picture 4 would stand at 0, 3 at 100, 2 at 200 and 1 at 300, and the strip would be
    // 400 high. Its width is that of picture 1, the last one measured.
    for (int i = kPictures; i > 0; --i) {
        Sprite* picture = UtilityForLayout::safeCreateForCCSprite(
            formatText("home_pirates_alliance_help_%02d.png", i));
        picture->setAnchorPoint({0, 0});
        picture->setPosition({0, size.height});
        strip->addChild(picture);
        size = {picture->getContentSize().width, size.height + picture->getContentSize().height};
    }
    strip->setContentSize(size);
    return strip;
}

// ---- the end ------------------------------------------------------------------------------------

void AllianceIntroductionPopupLayer::close(std::function<void()> then) {
    // Cleared before the animation starts, as taps and the back key can still reach this layer
    // until it is removed.
    m_isActive = false;
    UIAnimation::closePopup(m_window, engine::Call::create([this, then = std::move(then)] {
                                // The action runs while the layer is still in the tree: form needs
                                // getParent, and the callbacks live in this object. The removal
                                // must stay last.
                                if (then) {
                                    then();
                                }
                                removeFromParent();
                            }));
}

void AllianceIntroductionPopupLayer::form() {
    // The new popup becomes a sibling with the same z order and touch priority, so it stays when
    // this window is removed right afterwards.
    getParent()->addChild(createAllianceCreationPopup(m_callbacks.formed, getTouchPriority()),
                          getZOrder());
}

void AllianceIntroductionPopupLayer::keyBackClicked() {
    // Marked as used even during the closing, so that the key doesn't go on to what lies behind.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_isActive) {
        SoundManager::playTapSE();
        close({});
    }
}
