/*
 * Builds the windows shown while the game is busy, one factory for each kind of wait. The
 * factories start from the same empty window of no height, stack their content from the bottom up
 * and then call resizeHeight(). Those that show progress keep their gauge in m_gauge, which
 * setProgressPercentage() feeds later.
 */
#include "ui/popup/RZLoadingPopup.h"

#include "data/ship/ShipDataManager.h"
#include "framework/core/TextFormat.h"
#include "text/common.h"
#include "text/download_setting_v2.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/initialize.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZLoadingGuage.h"

using namespace rzresource::common;

namespace {

constexpr int kBelowGauge = 24;

}  // namespace

// The window starts with height 0, so each factory must call resizeHeight() once its content is
// in. The line break rule follows the current language and is set before any text is added.
RZLoadingPopup* RZLoadingPopup::createEmpty() {
    auto* popup = engine::make<RZLoadingPopup>(kBottomColor, kTopColor, engine::Point{0, 1},
                                               engine::Size{DEFAULT_WIDTH, 0});
    popup->setFrameLineSize(4, 4);
    popup->setDecoration();
    popup->setLineBreakType(RZTextParser::getCurrentLanguageAutoLineBreakType());
    return popup;
}

// The format is the gauge's label text: "%0.0f%%" turns 42 into "42%". The gap is added before the
// gauge and so lies below it. A second call would leave the first gauge in the window without
// further progress.
void RZLoadingPopup::addGauge(const std::string& format, const rzlayout::Layout& label) {
    m_gauge = RZLoadingGuage::create(format);
    m_gauge->setProgressLabelPosition(label.getCenterPoint());
    addHeight(kBelowGauge);
    addItem(m_gauge);
}

void RZLoadingPopup::setProgressPercentage(float percent) {
    if (m_gauge) {
        m_gauge->setProgressPercentage(percent);
    }
}

RZLoadingPopup* RZLoadingPopup::createForConnect() {
    constexpr int kAnimationHeight = 150;
    constexpr float kAnimationFromTop = 83;
    RZLoadingPopup* popup = createEmpty();
    // Reserves the room for the animation, which is added as a plain child and adds no height
    // itself.
    popup->addHeight(MARGIN + kAnimationHeight);
    // Must come before the player is placed, since its position is measured down from the finished
    // height.
    popup->resizeHeight();
    const auto& file =
        ShipDataManager::hasSolwynShip() ? LOADING_CONNECTING_SOLWYN_ANIM : LOADING_CONNECTING_ANIM;
    // If the animation cannot be created, the popup appears without it.
    if (RZSSPlayer* player = RZSSPlayer::create(file.get(), 0)) {
        const engine::Size& size = popup->getContentSize();
        player->setPosition({size.width / 2, size.height - kAnimationFromTop});
        popup->addChild(player);
    }
    return popup;
}

RZLoadingPopup* RZLoadingPopup::createForQuestDownload(const std::string& titleFormat,
                                                       const std::string& message,
                                                       int64_t byteCount) {
    RZLoadingPopup* popup = createEmpty();
    popup->addGauge("%0.0f%%", rzlayout::initialize::DOWNLOAD_LABEL);
    popup->addHeight(2 * MARGIN);
    popup->addScrollText(message);
    popup->addTitle(
        formatText(titleFormat, UtilityForKorvel::convertFileSizeStringWithUnit(byteCount)));
    popup->addNaviCharacter();
    popup->resizeHeight();
    return popup;
}

RZLoadingPopup* RZLoadingPopup::createForDonGameDownload() {
    RZLoadingPopup* popup = createEmpty();
    popup->addHeight(MARGIN);
    popup->addLabel(INITIAL_DOWNLOAD_MESSAGE_1, FONT_COLOR_NORMAL, FONT_PATTERN_10);
    popup->addLabel(INITIAL_DOWNLOAD_MESSAGE_2, FONT_COLOR_NORMAL, FONT_PATTERN_10);
    popup->addGauge(LOADING, rzlayout::initialize::INITIAL_DOWNLOAD_LABEL);
    popup->addHeight(40);
    popup->resizeHeight();
    return popup;
}

// Extends the popup of createForDonGameDownload(), which is already sized. The character's lower
// left corner is put at the full height, so it stands on the window's top edge and does not
// enlarge the window.
RZLoadingPopup* RZLoadingPopup::createForAllDownload() {
    constexpr float kCharacterX = 50;
    RZLoadingPopup* popup = createForDonGameDownload();
    if (RZSSPlayer* player = RZSSPlayer::create(LOADING_DOWNLOAD_CHARACTER_ANIM.get(), 0)) {
        player->setAnchorPoint({0, 0});
        player->setPosition({kCharacterX, popup->getContentSize().height});
        popup->addChild(player);
    }
    return popup;
}

RZLoadingPopup* RZLoadingPopup::createForClearResource() {
    RZLoadingPopup* popup = createEmpty();
    popup->addGauge(rzresource::download_setting_v2::NOW_REDUCTION,
                    rzlayout::initialize::INITIAL_DOWNLOAD_LABEL);
    popup->addHeight(2 * MARGIN);
    popup->addNaviCharacter();
    popup->resizeHeight();
    return popup;
}

// Here the animation is an item of the stack, so the title image comes above it. There is no
// gauge, and progress values have no effect.
RZLoadingPopup* RZLoadingPopup::createForAutoVoyageStart() {
    RZLoadingPopup* popup = createEmpty();
    popup->addHeight(2 * MARGIN);
    popup->addItem(UtilityForLayout::safeCreateForSSPlayer(AUTO_VOYAGE_START_EFFECT));
    popup->addHeight(120);
    popup->addItem(UtilityForLayout::safeCreateForCCSprite("mapbattle_info_title_08.png"));
    popup->resizeHeight();
    return popup;
}
