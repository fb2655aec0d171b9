/*
 * Opens a window with the errands of the friend groups, and tells whether there are such groups.
 * show() gathers pointers into ErrandBook's groups, puts the unfinished errands first and fills a
 * list with a banner, the share that is done and a button row for each errand. createWindow() then
 * frames that list with a scroll bar and an OK button, and the screen's popups take the result.
 * The pointers serve only while show() runs; what a tap needs later is copied.
 */
#include "ui/errand/FriendErrands.h"

#include <algorithm>

#include "data/errand/ErrandBook.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/ui/list/WNListView.h"
#include "text/common.h"
#include "ui/errand/ErrandDetailWindow.h"
#include "ui/errand/ErrandRow.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/tobble_errand.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZCommonButton.h"

using engine::Node;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr engine::Size kList{250, 316};

const std::vector<ErrandGroup>& groups() {
    return ErrandBook::getInstance().getGroups(MstErrandGroupModel::TYPE_FRIEND);
}

// How much of them is done, in percent.
Node* createRate(const std::vector<const Errand*>& errands) {
    constexpr int kAll = 100;
    const auto done = std::ranges::count_if(errands, &Errand::isFinished);
    // Needs at least one errand, as it divides by their number; show() returns earlier when there
    // are none. The division drops the fraction, so 100 comes only when all are done: 2 of 3 give
    // 66, and 199 of 200 give 99.
    const auto rate = static_cast<int>(done * kAll / std::ssize(errands));
    if (rate == kAll) {
        return safeCreateForCCSprite(
            rzlayout::tobble_errand::TOBBLE_ERRAND_ACHIEVEMENT_RATE_MAX.getFilename());
    }
    engine::Sprite* picture = safeCreateForCCSprite("friendmission_achievement_bg.png");
    constexpr engine::Point kShift{-20, 4};
    auto* const label = RZLabelAtlas::createWithLayout(
        std::to_string(rate), RZLabelAtlas::FONT_TYPE_NUMBER_DAILYMISSION_ACHIEVEMENT,
        rzlayout::tobble_errand::TOBBLE_ERRAND_FRIEND_ACHIEVEMENT_RATE_TEXT);
    label->setPosition(label->getPosition() + kShift);
    picture->addChild(label);
    return picture;
}

Node* createWindow(lussetApp::ui::WNListView* list, const std::function<void()>& close) {
    constexpr engine::Point kPlace{16, 40};
    constexpr float kButtonHeight = 22;
    engine::Sprite* const window = safeCreateForCCSprite("friendmission_bg.png");
    const engine::Size size = window->getContentSize();
    UtilityForKorvel::addChildAt(window, safeCreateForCCSprite("friendmission_title_mission.png"),
                                 {size.width / 2, size.height});
    Node* const ground = engine::ColorLayer::create({0, 0, 0, 255}, kList);
    ground->addChild(list);
    UtilityForList::addVerticalScrollBar(ground, list->getScrollView(), Node::kNoTag,
                                         {.rightInset = 2});
    UtilityForKorvel::addChildAt(window, ground, kPlace, {0, 0});
    RZCommonButton* const ok = RZCommonButton::createMediumButton(rzresource::common::OK_STR.get());
    ok->setCallback(close);
    ok->setPosition({size.width / 2, kButtonHeight});
    window->addChild(packageListButtons({ok}, ScreenPopups::BUTTON_PRIORITY));
    window->setPosition(UtilityForKorvel::getGameWindowCenter());
    return window;
}

}  // namespace

bool FriendErrands::areThere() {
    return !groups().empty();
}

void FriendErrands::show(RZNormalScene& screen) {
    std::vector<const Errand*> errands;
    std::string banner;
    for (const ErrandGroup& group : groups()) {
        // The first banner that isn't empty heads the whole list; those of later groups don't
        // replace it.
        banner = banner.empty() ? group.banner : banner;
        for (const Errand& errand : group.errands) {
            errands.push_back(&errand);
        }
    }
    if (errands.empty()) {
        return;
    }
    // Both parts keep the book's order: done A, open B, done C, open D becomes B, D, A, C.
    std::ranges::stable_partition(errands,
                                  [](const Errand* errand) { return !errand->isFinished; });

    auto* list = lussetApp::ui::WNListView::createVertical(kList);
    list->setSpaces({.row = 5});
    list->setTouchPriority(ScreenPopups::BUTTON_PRIORITY);
    if (!banner.empty()) {
        list->addItem(safeCreateForCCSprite(banner));
    }
    list->addItem(createRate(errands));
    for (const Errand* errand : errands) {
        // The callback is called after show() has returned and its pointers are gone, so it holds
        // its own copy of the errand.
        list->addItem(ErrandRow::asButton(
            ErrandRow::create(*errand, ErrandRow::List::Friend), ScreenPopups::BUTTON_PRIORITY,
            [&screen, copy = *errand] { ErrandDetailWindow::show(screen, copy); }));
    }
    // The OK button and the popup itself get the same closing function.
    const auto close = screen.popups().closing();
    screen.popups().show(createWindow(list, close), close);
}
