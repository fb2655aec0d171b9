/*
 * Builds two small pictures from a ship's help values: a gauge of its percentage, and a bubble
 * that announces a free modification or a full gauge. Both return null when there is nothing to
 * show, so the caller must test for it.
 */
#include "scenes/ship/ShipModHelp.h"

#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZNodeAnimator.h"

using UtilityForLayout::safeCreateForCCSprite;

engine::Node* ShipModHelp::createGauge(const ShipData& ship) {
    constexpr float kBarRise = 4.5f;
    if (ship.modHelpPhase <= 0) {
        return nullptr;
    }
    engine::Sprite* frame = safeCreateForCCSprite("dockyard_convert_btn_custom_gauge_frame.png");
    frame->setAnchorPoint({0, 0.5f});
    auto* bar = engine::ProgressTimer::create(
        safeCreateForCCSprite(formatText("dockyard_btn_custom_gauge_%d.png", ship.modHelpPhase)));
    bar->setMidpoint({0, 0});
    bar->setBarChangeRate({1, 0});
    bar->setAnchorPoint({0, 0.5f});
    // Measured from the frame's lower edge: in a frame 40 high the bar's middle lies at 20 + 4.5 =
    // 24.5.
    bar->setPosition({0, frame->getContentSize().height / 2 + kBarRise});
    bar->setPercentage(static_cast<float>(ship.modHelpPercentage));
    frame->addChild(bar);
    return frame;
}

engine::Node* ShipModHelp::createBubble(const ShipData& ship, bool isFree, bool showsHelp) {
    constexpr int kFull = 100;
    std::vector<std::string> pictures;
    if (isFree) {
        pictures.push_back("dockyard_convert_bubble_free.png");
    }
    // At 99 percent there is no help picture yet; at 100 in phase 2 it is
    // dockyard_dialog_bubble_2.png, placed after the free one if both apply.
    if (showsHelp && ship.modHelpPercentage >= kFull && ship.modHelpPhase > 0) {
        pictures.push_back(formatText("dockyard_dialog_bubble_%d.png", ship.modHelpPhase));
    }
    return pictures.empty() ? nullptr : RZNodeAnimators::createWithFiles(pictures);
}
