/*
 * Builds the nodes that show one step of a gacha: its pictures in turns, the same pictures in a
 * frame, and a band with the step's number. The framed version and the row both start from the
 * plain pictures and must cope with null, which means that no picture file was found. The row lays
 * these pictures over the band. Nothing is kept between calls.
 */
#include "scenes/gacha/StepPictures.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/bar.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Node;

Node* StepPictures::create(const GashaStep& step) {
    constexpr TurnPace kPace{0.25f, 2};
    std::vector<std::string> files;
    // The step's own picture comes before the gift's. Empty names and missing files drop out here,
    // so the animator gets only files that exist.
    for (const std::string& file : {step.picture, step.giftPicture}) {
        if (!file.empty() && UtilityForFile::isExistFile(file)) {
            files.push_back(file);
        }
    }
    return files.empty() ? nullptr : RZNodeAnimators::createWithFiles(files, kPace);
}

Node* StepPictures::createFramed(const GashaStep& step, bool isFestival) {
    Node* const pictures = create(step);
    if (!pictures) {
        return nullptr;
    }
    // The festival's frame wins over the gift's: a festival step with a gift still gets the
    // festival frame.
    Node* frame = UtilityForLayout::safeCreateForCCSprite(
        isFestival                 ? "gasha_outage_stepup_flame_confirm.png"
        : step.giftPicture.empty() ? "gasha_stepup_flame_confirm.png"
                                   : "gasha_stepup_flame_confirm_omake.png");
    UtilityForKorvel::addChildAt(frame, pictures,
                                 UtilityForKorvel::getNodeCenter(frame->getContentSize()));
    return frame;
}

RZSSPlayer* StepPictures::createBand(const GashaStep& step, bool isFestival) {
    RZSSTextureChangeData changes;
    const auto replace = [&changes](const char* part, const std::string& file) {
        const bool isThere = UtilityForFile::isExistFile(file);
        if (isThere) {
            changes.emplace_back(part, file);
        }
        return isThere;
    };
    // Picks the picture of the last digit. Step 12 gives 02 for the ones, then 12 / 10 = 1 gives
    // 01 for the tens. Step 7 leaves the tens part as the animation has it.
    const auto digit = [](int value) { return formatText("stepup_times_m_%02d.png", value % 10); };
    if (replace("selectable_gasha_stepup_times_m_ones_dummy.png", digit(step.number)) &&
        step.number >= 10) {
        replace("selectable_gasha_stepup_times_m_tens_dummy.png", digit(step.number / 10));
    }
    if (isFestival || !step.giftPicture.empty()) {
        replace("selectable_gasha_stepup_flame_right.png",
                isFestival ? "gasha_outage_stepup_flame_right.png"
                           : "gasha_stepup_flame_right_omake.png");
    }
    return RZSSPlayer::create("selectable_gasha_stepband_anim.ssd", 1, changes);
}

Node* StepPictures::createRow(const GashaStep& step, bool isFestival) {
    Node* row = Node::create();
    row->setContentSize(rzlayout::bar::SELECTABLE_GASHA_STEP_DETAIL_NODE.getRect().size());
    if (RZSSPlayer* band = createBand(step, isFestival)) {
        row->addChild(band);
    }
    if (Node* pictures = create(step)) {
        const engine::Point left =
            rzlayout::bar::SELECTABLE_GASHA_APPEAL_DESCRIPTION_LAYOUT.getPoint();
        // The width of the first picture moves the node right by half, so that the left edge of a
        // centred picture meets the layout's point.
        const float width = pictures->getChildren().front()->getContentSize().width;
        pictures->setPosition(left + engine::Point{width / 2, 0});
        row->addChild(pictures, 1);
    }
    return row;
}
