/*
 * Fills a popup with one scrolling list: the player's present grade, the highest he has had, then
 * a row for each grade with the condition for reaching it. The small builders above the popup code
 * make the list's items, and spacing is itself an item. The condition texts are collected while
 * the rows are built, because they are set in step and started only when all of them exist. A help
 * button opens pictures on the same screen.
 */
#include "scenes/arena/GradePopup.h"

#include "data/arena/ArenaPlayer.h"
#include "engine/Sprite.h"
#include "framework/ui/list/WNListView.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_top.h"
#include "ui/arena/GradeEmblem.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using engine::Node;
using engine::Sprite;

using namespace rzlayout::zurovez_eraro_top;

namespace {

constexpr engine::Size kList{244, 305};

// The list has no spacing of its own here, so an empty node as wide as the list and as high as the
// wanted distance is put between items.
Node* createGap(float height) {
    Node* const gap = engine::make<Node>();
    gap->setContentSize({kList.width, height});
    return gap;
}

Node* createPlate(const rzlayout::Layout& picture, int grade) {
    constexpr float kHeight = 18;
    Sprite* const plate = UtilityForLayout::safeCreateForCCSprite(picture.getFilename());
    // A grade for which no emblem can be made leaves the plate bare, and the list keeps its place
    // for it.
    if (Node* const emblem = GradeEmblem::create(grade)) {
        emblem->setPosition({picture.getRect().width / 2, kHeight});
        plate->addChild(emblem);
    }
    return plate;
}

// Adds the row's sliding text to texts as well as to the plate. The plate owns it as a child; the
// vector only lets the caller reach all texts once the rows are done.
Node* createRow(int grade, const std::string& condition, std::vector<RZSlideText*>& texts) {
    constexpr float kGap = 8;
    Sprite* const plate =
        UtilityForLayout::safeCreateForCCSprite(ZUROVEZERARO_TOP_GRADE_GROUPING.getFilename());
    if (Node* const emblem = GradeEmblem::create(grade)) {
        emblem->setAnchorPoint({0, 0.5f});
        emblem->setPosition({3, plate->getContentSize().height / 2});
        plate->addChild(emblem);
    }
    texts.push_back(
        RZSlideText::create(condition, ZUROVEZERARO_TOP_GRADE_GROUPING_CONDITION_TEXT_LAYOUT));
    plate->addChild(texts.back());
    plate->setAnchorPoint({0, 0});
    plate->setPosition({2, 0});
    // The row is 8 higher than its plate, which sits at the bottom, so the distance to the row
    // above is part of the item.
    Node* const row = createGap(plate->getContentSize().height + kGap);
    row->addChild(plate);
    return row;
}

}  // namespace

void showHelpOnGrades(RZNormalScene& screen, const std::function<void()>& closed) {
    showHelpPictures(screen, {"zurovezeraro_help_grade_01.png"}, closed);
}

void showGrades(RZNormalScene& screen) {
    constexpr float kGap = 10;
    constexpr float kBottom = 90;
    constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;
    const ArenaPlayer::Standing& player = ArenaPlayer::getInstance().get();
    auto* const list = lussetApp::ui::WNListView::createVertical(kList);
    list->setTouchPriority(kPriority);
    list->setPosition({UtilityForKorvel::getGameWindowCenter().x - kList.width / 2, kBottom});
    for (Node* const item :
         {createPlate(ZUROVEZERARO_TOP_GRADE_SUB1, player.grade), createGap(kGap),
          createPlate(ZUROVEZERARO_TOP_GRADE_SUB2, player.highestGrade), createGap(kGap),
          static_cast<Node*>(UtilityForLayout::safeCreateForCCSprite(
              ZUROVEZERARO_TOP_GRADE_SUB3.getFilename()))}) {
        list->addItem(item);
    }
    const std::vector<std::string> conditions = GradeEmblem::getConditions();
    std::vector<RZSlideText*> texts;
    // Runs from the highest grade down to 0, so the best is on top. Grade 0 has a row too.
    for (int grade = GradeEmblem::HIGHEST; grade >= 0; --grade) {
        const auto index = static_cast<size_t>(grade);
        // A grade beyond the end of the conditions gets an empty text instead of reading past the
        // vector: with 5 conditions, grade 5 is blank and grade 4 takes the last one.
        list->addItem(createRow(grade, index < conditions.size() ? conditions[index] : "", texts));
    }
    // The texts must be complete before they are synchronised, and synchronised before they start.
    RZSlideText::syncSequenceFrame(texts);
    for (RZSlideText* const each : texts) {
        each->startInnerScheduler();
    }

    const auto close = screen.popups().closing();
    const auto help = [&screen] {
        SoundManager::playTapSE();
        showHelpOnGrades(screen);
    };
    Node* const popup = engine::make<Node>();
    popup->addChild(UtilityForLayout::createSpriteFromRZLayout(ZUROVEZERARO_TOP_GRADE_POPUP));
    popup->addChild(list);
    constexpr float kWithinFrame = 23.5f;
    UtilityForList::addVerticalScrollBar(popup, list, Node::kNoTag, kWithinFrame);
    popup->addChild(UtilityForLayout::createCCMenuFromRZLayout(ZUROVEZERARO_TOP_GRADE_HELP, help,
                                                               Node::kNoTag, kPriority));
    popup->addChild(UtilityForLayout::createCCMenuFromRZLayout(ZUROVEZERARO_TOP_GRADE_BTN_CLOSE,
                                                               close, Node::kNoTag, kPriority));
    // The same close action serves the button and the popup itself.
    screen.popups().show(popup, close);
}
