/*
 * Draws a progress bar with an optional text. The bar and the goal are children of the base
 * picture, while the label hangs on the gauge itself, so scaling the base leaves the text alone.
 */
#include "ui/widgets/RZLoadingGuage.h"

#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr float kLabelHeight = 20;

// An empty format means a gauge without text; otherwise the format receives the percentage as a
// float.
std::string progressText(const std::string& format, float percent) {
    return format.empty() ? "" : formatText(format, percent);
}

}  // namespace

RZLoadingGuage* RZLoadingGuage::create(const std::string& format) {
    return engine::make<RZLoadingGuage>(format);
}

bool RZLoadingGuage::init(const std::string& format) {
    m_format = format;
    m_base = UtilityForLayout::safeCreateForCCSprite("loading_gauge_base.png");
    addChild(m_base);
    m_bar =
        engine::ProgressTimer::create(UtilityForLayout::safeCreateForCCSprite("loading_gauge.png"));
    // The midpoint at the left and a change rate in x only make the bar grow from left to right.
    m_bar->setMidpoint({0, 0});
    m_bar->setBarChangeRate({1, 0});
    m_bar->setPosition(UtilityForKorvel::getNodeCenter(m_base->getContentSize()));
    m_base->addChild(m_bar);

    m_label =
        RZLabelTTF::createNormalFont(progressText(m_format, 0), RZLabelTTF::FONT_PATTERN_16_B);
    // Centred once, for the text at 0 percent; later texts don't move the label.
    m_label->setPosition(
        {(m_bar->getContentSize().width - m_label->getContentSize().width) / 2, kLabelHeight});
    addChild(m_label);
    return true;
}

void RZLoadingGuage::setProgressPercentage(float percent) {
    m_bar->setPercentage(percent);
    m_label->setString(progressText(m_format, percent));
}

void RZLoadingGuage::setProgressLabelPosition(const engine::Point& position) {
    m_label->setPosition(position);
}

void RZLoadingGuage::setGoal(engine::Node* goal) {
    const engine::Size& size = m_bar->getContentSize();
    // The bar's far upper corner, where it ends at 100 percent.
    goal->setPosition({size.width, size.height});
    m_base->addChild(goal, 1);
}

void RZLoadingGuage::setBarScale(float scale) {
    m_base->setScale(scale);
}
