/*
 * Builds a screen as a stack of parts at fixed depths and moves its two bars, the title and the
 * information bar. Both bars share replace(), which notes where a bar belongs, and slide(), which
 * takes it out to the left or brings it back. A bar's visibility tells whether it is open, and
 * isSliding holds back further slides and, for the title, its buttons and the back key.
 */
#include "ui/scene/RZNormalScene.h"

#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "ui/animation/UIAnimation.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/Shield.h"
#include "ui/widgets/FadeLayer.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using namespace UtilityForScene;

namespace {

// The gaps are used by the addLayer functions of the header: 400 lies between content and
// information bar, 600 between that and the title, 800 between title and fade.
enum Depth {
    DEPTH_BACKGROUND = 100,
    DEPTH_DIMMING = 200,
    DEPTH_BASE_LAYER = 300,
    DEPTH_INFORMATION = 500,
    DEPTH_TITLE = 700,
    // Also above buttons that come to the title while it lasts.
    DEPTH_FADE = 900,
};

constexpr float kDimming = 0.45f;

}  // namespace

bool RZNormalScene::init() {
    // Made before the base is initialised, because that already runs initScene(), whose steps may
    // put content on this layer.
    m_baseLayer = engine::make<engine::Layer>();
    if (!RZScene::init()) {
        return false;
    }
    addPart(m_baseLayer, DEPTH_BASE_LAYER);
    return true;
}

void RZNormalScene::initScene() {
    initStart();
    initLogic();
    initAppearance();
    initEnd();
}

void RZNormalScene::addPart(engine::Node* part, int zOrder) {
    addChild(part, zOrder);
}

void RZNormalScene::setCommonMenu(HEADER_TYPE headerType) {
    // The first header type stays; a later call with another type is ignored.
    if (!m_commonMenu) {
        m_commonMenu = RZCommonMenu::create(*this, headerType);
        addPart(m_commonMenu, RZCommonMenu::DEPTH);
    }
}

// ---- the buttons --------------------------------------------------------------------------------

void RZNormalScene::keyBackClickedForScene() {
    // The key alone asks m_isBackKeyEnabled; the title's own button is held back only by a slide.
    if (!m_isBackKeyEnabled || m_title.isSliding) {
        return;
    }
    BackKeyExecuteStatus::instance()->setIsDone(true);
    backButtonPressed();
}

void RZNormalScene::backButtonCallback() {
    if (!m_title.isSliding) {
        backButtonPressed();
    }
}

void RZNormalScene::decideButtonCallback() {
    if (!m_title.isSliding) {
        decideButtonPressed();
    }
}

// ---- the bars -----------------------------------------------------------------------------------

void RZNormalScene::replace(Bar& bar, engine::Node* node, int zOrder) {
    if (bar.node) {
        bar.node->removeFromParent();
    }
    // The node has to stand in its final place by now, since its position becomes the home that
    // slide() returns it to. This also clears isSliding for the new bar.
    bar = {node, node->getPosition()};
    addPart(node, zOrder);
}

void RZNormalScene::slide(Bar& bar, bool isClosing, std::function<void()> then) {
    // Closing needs a visible bar and opening a hidden one. In any other case the call is dropped
    // and then is never run, so nothing that must happen may depend on it.
    if (!bar.node || bar.isSliding || bar.node->isVisible() != isClosing) {
        return;
    }
    bar.isSliding = true;
    // It may still be on its way in.
    bar.node->stopAllActions();
    const float width = engine::Director::instance().getWindowSize().width;
    // An opening bar starts one window width left of its home: with home at x 100 and a width of
    // 640 it starts at -540. So both directions can use slidOut(), leftwards to close and
    // rightwards to open.
    bar.node->setPosition(isClosing ? bar.home : bar.home - engine::Point{width, 0});
    bar.node->setVisible(true);
    UIAnimation::slidOut(bar.node,
                         isClosing ? UIAnimation::kLocationLeft : UIAnimation::kLocationRight,
                         engine::Call::create([&bar, isClosing, then = std::move(then)] {
                             // The bar is settled before then is called, so then may slide the
                             // same bar again at once.
                             bar.isSliding = false;
                             bar.node->setVisible(!isClosing);
                             if (then) {
                                 then();
                             }
                         }));
}

void RZNormalScene::setSceneTitle(engine::Node* title, bool slidesIn) {
    replace(m_title, title, DEPTH_TITLE);
    // Comes after replace(), which must read the home position before the animation moves the
    // title.
    if (slidesIn) {
        UIAnimation::slidIn(title, UIAnimation::kLocationLeft);
    }
}

void RZNormalScene::setSceneTitle(const std::string& text, bool slidesIn, const TitleLook& look) {
    setSceneTitle(createTitleSprite(text, false, look), slidesIn);
}

void RZNormalScene::setSceneTitleWithBackButton(const std::string& text, bool slidesIn,
                                                const TitleLook& look) {
    setSceneTitle(
        createTitleAndBackButtonMenu(text, {this, &RZNormalScene::backButtonCallback}, look),
        slidesIn);
}

void RZNormalScene::setSceneLongTitleWithBackButton(const std::string& text, bool slidesIn) {
    constexpr size_t kMaxBytes = 32;
    // Counts bytes, not characters: 32 bytes still get normal letters, 33 get the small ones.
    setSceneTitleWithBackButton(text, slidesIn,
                                {rzlayout::common::TITLE_LONG_LABEL,
                                 text.size() > kMaxBytes ? title::MINI : title::NORMAL});
}

void RZNormalScene::setSceneTitleWithDecideButton(const std::string& text, bool slidesIn) {
    setSceneTitle(
        createTitleAndDecideButtonMenu(text, {this, &RZNormalScene::decideButtonCallback}),
        slidesIn);
}

void RZNormalScene::closeSceneTitle(std::function<void()> then) {
    slide(m_title, true, std::move(then));
}

void RZNormalScene::openSceneTitle(std::function<void()> then) {
    slide(m_title, false, std::move(then));
}

void RZNormalScene::openSlideinSceneTitle(std::function<void()> then) {
    // slide() opens only a hidden bar, so the title is hidden first. Without the check for a
    // running slide it would vanish midway while the opening was refused.
    if (m_title.node && !m_title.isSliding) {
        m_title.node->setVisible(false);
        openSceneTitle(std::move(then));
    }
}

void RZNormalScene::setInformationBarText(const std::string& text) {
    replace(m_information, createBottomInformationSprite(text), DEPTH_INFORMATION);
}

void RZNormalScene::setInformationVisible(bool isVisible) {
    // This visibility is also what slide() goes by: after hiding the bar here,
    // openSceneInformation() works and closeSceneInformation() does nothing.
    if (m_information.node) {
        m_information.node->setVisible(isVisible);
    }
}

void RZNormalScene::closeSceneInformation(std::function<void()> then) {
    slide(m_information, true, std::move(then));
}

void RZNormalScene::openSceneInformation(std::function<void()> then) {
    slide(m_information, false, std::move(then));
}

// ---- the background -----------------------------------------------------------------------------

engine::Sprite* RZNormalScene::setBackground(const std::string& fileName) {
    // Unlike a bar, a background doesn't replace the one before: a second call adds another at the
    // same depth.
    engine::Sprite* background = createBackGroundSprite(fileName);
    addPart(background, DEPTH_BACKGROUND);
    return background;
}

RZNormalScene::DimBackground RZNormalScene::setDimBackground() {
    const DimBackground parts{setBackground(), createBlackBackground(kDimming)};
    addPart(parts.dimming, DEPTH_DIMMING);
    return parts;
}

FadeLayer* RZNormalScene::startFade(int zOrder) {
    FadeLayer* fade = FadeLayer::create({0, 0, 0, 255});
    // A positive zOrder is a depth within the base layer, not one of the values of Depth.
    if (zOrder > 0) {
        m_baseLayer->addChild(fade, zOrder);
    } else {
        addPart(fade, DEPTH_FADE);
    }
    fade->start();
    return fade;
}

void RZNormalScene::endFade(std::function<void()> then) {
    // Starts clear, where startFade() starts opaque. What follows is passed through shieldUntil()
    // before the fade gets it.
    FadeLayer* fade = FadeLayer::create({0, 0, 0, 0});
    addPart(fade, DEPTH_FADE);
    fade->end(shieldUntil(*this, std::move(then)));
}
