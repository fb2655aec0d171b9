/*
 * Builds one of four looks around a gauge and keeps it current while its owner passes in
 * percentages. update() drives what depends on time: the notice about a slow line, and the wait
 * before the end is shown. In looks without a sea, showDownloadComplete() calls back at once. With
 * one, it parks the callback in m_done until the sea has come to rest, and a
 * ResourceDownloadCompleteLayer then hands it on as its finished event.
 */
#include "ui/download/ResourceDownloadingLayer.h"

#include "data/ship/ShipDataManager.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "text/common.h"
#include "text/initialize.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/download/ResourceDownloadCompleteLayer.h"
#include "ui/download/TreasureSea.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/initialize.h"
#include "ui/popup/Popup.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForScene.h"
#include "ui/widgets/RZLoadingCharacterIntroductionLayer.h"
#include "ui/widgets/RZLoadingGuage.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using UtilityForKorvel::getGameWindowCenter;
using namespace rzresource::initialize;
namespace layout = rzlayout::initialize;

namespace {

constexpr int kTouchPriority = TouchPriority::POPUP - 1;  // before its introduction
// Prints no decimals, so 41.6 gives 42% and 99.6 already gives 100%, while the jewel is lit only
// from a true 100 on.
constexpr const char* kPercentage = "%0.0f%%";
constexpr float kCompletePercent = 100;
// Seconds until the player is told why a download takes long: the first time, and later ones.
constexpr float kFirstPatience = 60;
constexpr float kLaterPatience = 120;

// Siblings with a later value are drawn over earlier ones, so the notice covers the gauge and the
// completion layer covers both.
enum ZOrder { Z_BACKGROUND, Z_CONTENT, Z_GAUGE, Z_ATTENTION, Z_COMPLETE };

}  // namespace

ResourceDownloadingLayer* ResourceDownloadingLayer::create(Look look, int rewardCount) {
    return engine::make<ResourceDownloadingLayer>(look, rewardCount);
}

bool ResourceDownloadingLayer::init(Look look, int rewardCount) {
    if (!Layer::init()) {
        return false;
    }
    // The member has no initial value of its own, so it must be set before update() compares
    // against it.
    m_patience = kFirstPatience;
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(kTouchPriority);
    setTouchEnabled(true);
    switch (look) {
    case LOOK_INITIAL:
        addIntroduction();
        addAnimation(rzresource::common::LOADING_DOWNLOAD_2_ANIM,
                     layout::DOWNLOADING_SSD.getPoint());
        break;
    case LOOK_SELECT_LANGUAGE: {
        addIntroduction();
        RZLabelTTF* text =
            RZLabelTTF::createNormalFont(SWITCHING_LANGUAGE, RZLabelTTF::FONT_PATTERN_12);
        text->setPosition(layout::SWITCHING_WORD_POINT.getPoint());
        addChild(text, Z_CONTENT);
        break;
    }
    case LOOK_NORMAL: addPopup(); break;
    case LOOK_WITH_BONUS: addRewarded(rewardCount); break;
    }
    // Has to follow the switch: each look creates m_gauge there, and setProgressPercentage() uses
    // it unchecked.
    setProgressPercentage(0);
    scheduleUpdate();
    return true;
}

// ---- looks --------------------------------------------------------------------------------------

void ResourceDownloadingLayer::addGauge(const Point& place, const Point& label) {
    m_gauge = RZLoadingGuage::create(kPercentage);
    m_gauge->setProgressLabelPosition(label);
    m_gauge->setPosition(place);
    addChild(m_gauge, Z_GAUGE);
}

void ResourceDownloadingLayer::addAnimation(const std::string& file, const Point& place) {
    // m_word stays null if the animation can't be created, which is why showDownloadComplete()
    // checks it before stopping it.
    if ((m_word = RZSSPlayer::create(file, 0))) {
        m_word->setPosition(place);
        addChild(m_word, Z_GAUGE);
    }
}

void ResourceDownloadingLayer::addIntroduction() {
    engine::Sprite* background =
        UtilityForLayout::safeCreateForCCSprite(CHARACTER_INTRODUCTION_POP);
    background->setPosition(getGameWindowCenter());
    addChild(background, Z_BACKGROUND);
    m_introduction = RZLoadingCharacterIntroductionLayer::create();
    m_introduction->setPosition(getGameWindowCenter());
    addChild(m_introduction, Z_CONTENT);
    addGauge(layout::DOWNLOAD_GUAGE_FOR_TUTORIAL.getPoint(),
             layout::DOWNLOAD_LABEL_UNDER.getCenterPoint());
}

void ResourceDownloadingLayer::addPopup() {
    using namespace rzresource::common;
    constexpr int kBelowGauge = 24;
    constexpr int kGauge = 19;
    constexpr float kCharacterX = 50;
    const float seaHeight = layout::DOWNLOAD_SSB.getRect().height;
    RZPopupWindow* popup = RZPopupWindow::createDecorationPopup({RZPopupWindow::DEFAULT_WIDTH, 0});
    // The popup starts with no height of its own and grows by what it must hold: for a sea 150
    // high that is 24 + 19 + 150 = 193.
    popup->addHeight(kBelowGauge + kGauge + static_cast<int>(seaHeight));
    popup->resizeHeight();
    popup->setPosition(getGameWindowCenter());
    addChild(popup, Z_BACKGROUND);
    const engine::Size& size = popup->getContentSize();
    const auto add = [popup](const std::string& file, const Point& anchor, const Point& place) {
        if (RZSSPlayer* player = RZSSPlayer::create(file, 0)) {
            player->setAnchorPoint(anchor);
            player->setPosition(place);
            popup->addChild(player);
        }
    };
    // The sea is centred above the gauge's strip: at a height of 150 its middle lies at 75 + 43 =
    // 118 from the popup's bottom.
    add(ShipDataManager::hasSolwynShip() ? LOADING_DOWNLOAD_SOLWYN_ANIM : LOADING_DOWNLOAD_ANIM,
        {0.5f, 0.5f}, {size.width / 2, seaHeight / 2 + kBelowGauge + kGauge});
    // Anchored at its lower left corner, so the character stands on the popup's top edge.
    add(LOADING_DOWNLOAD_CHARACTER_ANIM, {0, 0}, {kCharacterX, size.height});
    // The gauge is a child of the layer, not of the popup, so its place is reckoned from the
    // popup's middle. At a popup height of 200 the offset is 24 + 9.5 - 100 = -66.5, which is 33.5
    // above the bottom edge. Dividing by 2.0f keeps the half that integer division of 19 would
    // drop.
    addGauge(popup->getPosition() + Point{0, kBelowGauge + kGauge / 2.0f - size.height / 2},
             layout::DOWNLOAD_LABEL.getCenterPoint());
    UIAnimation::showPopup(popup);
}

void ResourceDownloadingLayer::addRewarded(int rewardCount) {
    constexpr float kIntroductionBelow = 35;
    constexpr float kIntroductionBelowSmall = 31;
    for (const rzlayout::Layout* background :
         {&layout::CHARACTER_INTORODUCTION_MINI_BG, &layout::DOWNLOAD_GUAGE_WITH_BONUS_BG}) {
        addChild(UtilityForLayout::createSpriteFromRZLayout(*background), Z_BACKGROUND);
    }
    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    m_introduction = RZLoadingCharacterIntroductionLayer::create();
    if (!isJapanese) {
        m_introduction->setBonusPositionCharactor();
    }
    m_introduction->setPosition(
        layout::CHARACTER_INTORODUCTION_MINI_BG.getCenterPoint() -
        Point{0, isJapanese ? kIntroductionBelow : kIntroductionBelowSmall});
    addChild(m_introduction, Z_CONTENT);
    m_sea = TreasureSea::create(rewardCount > 0);
    addChild(m_sea, Z_CONTENT);
    addGauge(layout::DOWNLOAD_GUAGE_WITH_BONUS.getCenterPoint(),
             layout::DOWNLOAD_LABEL_UNDER.getCenterPoint());
    // Without a reward m_jewel stays null and the gauge gets no goal, so reaching 100 lights
    // nothing. The gauge must exist by now, as it takes the jewel.
    if (rewardCount > 0) {
        m_jewel = UtilityForLayout::safeCreateForCCSprite(LOADING_ICON_STONE);
        m_gauge->setGoal(m_jewel);
    }
    addAnimation(rzresource::common::LOADING_DOWNLOAD_2_ANIM,
                 layout::DOWNLOADING_WORD_ANIM_WITH_BONUS.getPoint());
}

// ---- progress -----------------------------------------------------------------------------------

void ResourceDownloadingLayer::setProgressPercentage(float percent) {
    m_gauge->setProgressPercentage(percent);
    if (m_sea) {
        m_sea->setProgressPercentage(percent);
    }
    if (m_jewel && percent >= kCompletePercent) {
        // The exchange clears m_jewel before the effect starts, so further calls with 100 don't
        // light it again.
        lightJewel(std::exchange(m_jewel, nullptr));
    }
}

void ResourceDownloadingLayer::lightJewel(Node* jewel) {
    // Holds nothing but the jewel's pointer, so it can be copied into the callback below and used
    // after lightJewel() has returned. Returns null when the animation can't be created.
    const auto add = [jewel](const std::string& file, int loops) {
        constexpr Point kMiddle{10, 10};
        RZSSPlayer* const light = RZSSPlayer::create(file, loops);
        if (light) {
            light->setPosition(kMiddle);
            jewel->addChild(light);
        }
        return light;
    };
    // The flash plays once and then makes room for the decoration, which is added even if there
    // was no flash.
    playToEnd(add(LOADING_ICON_STONE_GET_EFFECT, 1), [add](Node* flash) {
        if (flash) {
            flash->removeFromParent();
        }
        add(LOADING_ICON_STONE_DECO, 0);
    });
}

void ResourceDownloadingLayer::firstFileArrived() {
    // Only keeps a new notice from coming up. One already shown stays, and its clock runs on,
    // because update() also counts while m_attention is set.
    m_isSlowTimed = false;
}

void ResourceDownloadingLayer::setVisible(bool isVisible) {
    Layer::setVisible(isVisible);
    setTouchEnabled(isVisible);
    if (!isVisible) {
        // This also sets the waiting time back, so after the layer is shown again the wait starts
        // from zero, now with the longer patience.
        hideSlowlyAttention();
    }
}

void ResourceDownloadingLayer::update(float dt) {
    // m_done doubles as the sign that the end is due; showComplete() empties it, so this branch is
    // taken once per completion.
    if (m_done && !(m_sea && m_sea->isMoving())) {
        showComplete();
    }
    // One clock serves two purposes: without a notice it measures the wait, with one it measures
    // how long the notice has been up. At a patience of 60 the notice comes in the first frame
    // past 60 seconds, the clock returns to 0, and taps count from 2 seconds on.
    if (m_attention || (m_isSlowTimed && isVisible())) {
        m_waitingTime += dt;
        if (!m_attention && m_waitingTime > m_patience) {
            showSlowlyAttention();
        }
    }
}

// ---- a slow line --------------------------------------------------------------------------------

void ResourceDownloadingLayer::showSlowlyAttention() {
    const Popup attention{.title = POPUP_TITLE_ATTENTION_WITH_RICE_MARK,
                          .isWarning = true,
                          .rows = {COMMUNICATION_SLOWLY_ATTENTION},
                          .width = 300};
    // One below the layer's own priority, in the same order that puts the layer before its
    // introduction.
    RZPopupWindow* const popup = attention.create(kTouchPriority - 1);
    m_attention = UtilityForScene::createBlackBackground(0.6f);
    m_attention->addChild(popup);
    addChild(m_attention, Z_ATTENTION);
    UIAnimation::showPopup(popup);
    m_waitingTime = 0;
}

void ResourceDownloadingLayer::hideSlowlyAttention() {
    m_waitingTime = 0;
    // Set even if no notice was up, so hiding the layer once is enough to lengthen the patience
    // from 60 to 120 seconds.
    m_patience = kLaterPatience;
    if (m_attention) {
        m_attention->removeFromParent();
        m_attention = nullptr;
    }
}

bool ResourceDownloadingLayer::ccTouchBegan(engine::Touch*) {
    // The notice can't be tapped away before there was time to read it.
    constexpr float kLeastSeconds = 2;
    // A touch that closes nothing isn't claimed.
    if (!m_attention || m_waitingTime < kLeastSeconds) {
        return false;
    }
    hideSlowlyAttention();
    return true;
}

// ---- the end ------------------------------------------------------------------------------------

void ResourceDownloadingLayer::showDownloadComplete(int bonusCount, std::function<void()> done) {
    hideSlowlyAttention();
    // Without this the notice could still come up while the sea settles or the reward is being
    // shown.
    m_isSlowTimed = false;
    if (m_word) {
        m_word->stop();
    }
    if (!m_sea) {
        // The callback may remove this layer, so no member is touched after it.
        done();
        return;
    }
    m_bonusCount = bonusCount;
    m_done = std::move(done);
    // Needs no check: addRewarded(), which creates the sea, creates the introduction too.
    m_introduction->stop();
}

void ResourceDownloadingLayer::showComplete() {
    constexpr float kDelay = 1;
    // The capture empties m_done right here, not when the second is over. Otherwise update() would
    // come back each frame of that second and add another completion layer.
    after(this, kDelay, [this, done = std::exchange(m_done, {})] {
        addChild(
            ResourceDownloadCompleteLayer::create(
                m_bonusCount, {.buttonPressed = [this] { m_sea->clearStock(); }, .finished = done}),
            Z_COMPLETE);
    });
}
