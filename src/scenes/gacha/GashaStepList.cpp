/*
 * Builds a popup with one row for each step of a gacha, marks the steps done and the one to come,
 * and scrolls to where the player stands. The popup is placed by the bar's layout, its opening
 * animation is started, and it is returned for the caller to put into a scene.
 */
#include "scenes/gacha/GashaStepList.h"

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/gacha/StepPictures.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/bar.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

namespace place = rzlayout::bar;

engine::Node* GashaStepList::create(const OfferedGasha& gasha) {
    const engine::Rect area = place::SELECTABLE_GASHA_STEP_DETAIL_POPUP.getRect();
    engine::Node* popup = engine::Node::create();
    popup->setPosition(area.origin());
    popup->setContentSize(area.size());
    popup->addChild(engine::ColorLayer::create(engine::Color4{0, 0, 0, 208}, area.size()));

    auto* list = lussetApp::ui::WNListView::createVertical(area.size());
    list->setSpaces({.row = 10, .top = 15, .bottom = 15});
    list->setTouchPriority(TouchPriority::LIST - 3);
    const auto mark = [](engine::Node* row, const char* file, const rzlayout::Layout& layout,
                         int zOrder) {
        engine::Sprite* picture = UtilityForLayout::safeCreateForCCSprite(file);
        // Anchored at the lower left corner, so that the layout's point is taken as the corner
        // within the row.
        picture->setAnchorPoint({0, 0});
        picture->setPosition(layout.getPoint());
        row->addChild(picture, zOrder);
    };
    unsigned current = 0;
    for (const GashaStep& step : gasha.steps) {
        engine::Node* row = StepPictures::createRow(step, gasha.isFestival());
        // With nextStep at 3 of 5, rows 1 and 2 are marked as done, row 3 gets the frame and rows
        // 4 and 5 stay bare. Here current ends at 2, the index of the framed row as long as the
        // steps are listed in rising order.
        if (step.number == gasha.nextStep) {
            mark(row, "gasha_stepup_frame.png", place::SELECTABLE_GASHA_STEP_DETAIL_LIGHTNING_FRAME,
                 2);
        } else if (step.number < gasha.nextStep) {
            mark(row, "gasha_stepup_bg_done.png", place::SELECTABLE_GASHA_STEP_DETAIL_DONE_FRAME,
                 1);
            ++current;
        }
        list->addItem(row);
    }
    popup->addChild(list);
    UtilityForList::addVerticalScrollBar(popup, list);
    // For that example row 1 is asked for, so the step done last stays in sight before the next
    // one. At 0 the unsigned subtraction would wrap round, and when all steps are done there is no
    // next one to lead to.
    if (current > 0 && current < gasha.steps.size()) {
        list->showItem(current - 1, false);
    }
    UtilityForKorvel::addChildAt(popup,
                                 UtilityForLayout::safeCreateForCCSprite(
                                     place::SELECTABLE_GASHA_STEP_DETAIL_BORDER.getFilename()),
                                 {}, {0, 0});
    UIAnimation::showPopup(popup);
    return popup;
}
