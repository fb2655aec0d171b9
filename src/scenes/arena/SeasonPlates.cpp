/*
 * Builds a column with a plate for each stage shown, the last on top and stage 1 at the bottom,
 * with arrows where they meet. The current stage gets the active look and a text about its time;
 * the others get the inactive look under a mask. Stage and lock are read once, in create(), so a
 * new stage needs a new column, while the time text is kept up to date through LiveText.
 */
#include "scenes/arena/SeasonPlates.h"

#include "data/arena/ArenaSeason.h"
#include "data/user/Login.h"
#include "engine/Sprite.h"
#include "text/zurovez_eraro_top.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Sprite;

namespace layout = rzlayout::zurovez_eraro_top;
namespace text = rzresource::zurovez_eraro_top;

namespace {

constexpr float kOverlap = 6;

// The name is null for a plate that gets no separate name picture. The baseline is the height of
// the time text's lower edge above the plate's bottom.
struct Look {
    const rzlayout::Layout& active;
    const rzlayout::Layout& inactive;
    const rzlayout::Layout* name;
    float baseline;
};

// Stages count from 1, so stage 1 is the first row and 5 the last. Stage 0, which stands for no
// current stage, must not be passed.
const Look& lookOf(int stageNum) {
    using namespace rzlayout::zurovez_eraro_top;
    static const Look looks[]{
        {SEASON_INFO_PHASE_BASE_ACTIVE, SEASON_INFO_PHASE_BASE_INACTIVE,
         &SEASON_INFO_PHASE_QUALIFYING_1ST, 8},
        {SEASON_INFO_PHASE_BASE_ACTIVE, SEASON_INFO_PHASE_BASE_INACTIVE,
         &SEASON_INFO_PHASE_QUALIFYING_2ND, 8},
        {SEASON_INFO_PHASE_BASE_ACTIVE, SEASON_INFO_PHASE_BASE_INACTIVE,
         &SEASON_INFO_PHASE_QUALIFYING_3RD, 8},
        {SEASON_INFO_PHASE_FINAL_LOW_ACTIVE, SEASON_INFO_PHASE_FINAL_LOW_INACTIVE, nullptr, 9},
        {SEASON_INFO_PHASE_FINAL_HIGH_ACTIVE, SEASON_INFO_PHASE_FINAL_HIGH_INACTIVE, nullptr, 9},
    };
    return looks[stageNum - 1];
}

// The matches end before the stage does.
std::string timeText() {
    using State = ArenaSeason::State;
    const ArenaSeason& season = ArenaSeason::getInstance();
    const State state = season.getState();
    // Counting comes first, as its text needs no stage. After the next check the stage is sure to
    // exist, which the countdown relies on.
    if (state == State::Counting) {
        return text::RANKING_CALCULATIONG_LABEL;
    }
    const auto stage = season.getStage();
    if (!stage || state != State::Matches) {
        return text::RANKING_CALCULATED_LABEL;
    }
    return std::string(text::SEASON_INFO_REMAIN_TIME_DESCRIPTION) +
           UtilityForDateTime::countdownStr(Login::getServerTime(), stage->startAt->timeStamp(),
                                            stage->rivalMatchEndAt->timeStamp());
}

Sprite* createPlate(int stageNum, bool isActive) {
    constexpr float kNameUp = 1;
    constexpr float kDown = 4;
    const Look& look = lookOf(stageNum);
    Sprite* const plate = UtilityForLayout::safeCreateForCCSprite(
        (isActive ? look.active : look.inactive).getFilename());
    const engine::Point middle = engine::Rect({}, plate->getContentSize()).center();
    const auto add = [plate, &middle](const rzlayout::Layout& picture, float rise) {
        Sprite* const sprite = UtilityForLayout::safeCreateForCCSprite(picture.getFilename());
        sprite->setPosition(middle + engine::Point{0, rise});
        plate->addChild(sprite);
    };
    if (look.name) {
        add(*look.name, isActive ? kNameUp : -kDown);
    }
    if (isActive) {
        RZLabelTTF* const time = RZLabelTTF::createNormalFont(
            timeText(), layout::SEASON_INFO_REMAIN_TIME_DESCRIPTION.getFontPattern());
        time->setAnchorPoint({0.5f, 0});
        time->setPosition({middle.x, look.baseline});
        plate->addChild(time);
        // The function is handed over rather than a string, so the text can also change from the
        // countdown to another label.
        LiveText::keep(time, timeText);
    } else {
        add(layout::SEASON_INFO_PHASE_MASK_INACTIVE, -kDown);
    }
    return plate;
}

}  // namespace

Node* SeasonPlates::create(bool isLocked) {
    // With 0 no plate matches, so a locked arena shows all of them inactive.
    const int current = isLocked ? 0 : ArenaSeason::getInstance().getStageNum();
    // The exhibition and the final share the top place, and the exhibition has it only while it is
    // the current stage.
    const int last =
        current == ArenaSeason::EXHIBITION ? ArenaSeason::EXHIBITION : ArenaSeason::FINAL;
    Node* const plates = engine::make<Node>();
    float y = 0;
    for (const int stageNum : {last, 3, 2, 1}) {
        Sprite* const plate = createPlate(stageNum, stageNum == current);
        plate->setAnchorPoint({0.5f, 1});
        plate->setPosition({0, y});
        // The stage number is also the drawing order, so a plate covers the top of the one below
        // it.
        plates->addChild(plate, stageNum);
        if (stageNum != last) {
            Sprite* const arrow = UtilityForLayout::safeCreateForCCSprite(
                layout::SEASON_INFO_PHASE_UPPER_ARROW.getFilename());
            // This is the lower edge of the plate above, since this plate's top reaches 6 over it.
            arrow->setPosition({0, y - kOverlap});
            plates->addChild(arrow, ArenaSeason::FINAL + 1);
        }
        // The next top lies 6 above this plate's bottom. Plates 60 high have their tops at 0, -54,
        // -108 and -162.
        y += kOverlap - plate->getContentSize().height;
    }
    return plates;
}
