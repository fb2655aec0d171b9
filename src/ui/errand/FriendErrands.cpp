#include "ui/errand/FriendErrands.h"

#include <algorithm>

#include "data/errand/ErrandBook.h"
#include "engine/Sprite.h"
#include "framework/ui/list/WNListView.h"
#include "text/common.h"
#include "ui/errand/ErrandDetailWindow.h"
#include "ui/errand/ErrandRow.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/tobble_errand.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

using engine::Node;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr engine::Size kList{290, 300};

const std::vector<ErrandGroup>& groups() {
    return ErrandBook::getInstance().getGroups(MstErrandGroupModel::TYPE_FRIEND);
}

// How much of them is done, in percent.
Node* createRate(const std::vector<const Errand*>& errands) {
    constexpr int kAll = 100;
    const auto done = std::ranges::count_if(errands, &Errand::isFinished);
    const auto rate = static_cast<int>(done * kAll / std::ssize(errands));
    if (rate == kAll) {
        return safeCreateForCCSprite(
            rzlayout::tobble_errand::TOBBLE_ERRAND_ACHIEVEMENT_RATE_MAX.getFilename());
    }
    engine::Sprite* picture = safeCreateForCCSprite("friendmission_achievement_bg.png");
    const engine::Size& size = picture->getContentSize();
    RZLabelTTF* label =
        RZLabelTTF::createNormalFont(std::to_string(rate) + "%", FontCodes::FONT_PATTERN_16_B);
    label->setPosition({size.width * 0.7f, size.height / 2});
    picture->addChild(label);
    return picture;
}

}  // namespace

bool FriendErrands::areThere() {
    return !groups().empty();
}

void FriendErrands::show(RZNormalScene& screen) {
    std::vector<const Errand*> errands;
    std::string banner;
    for (const ErrandGroup& group : groups()) {
        banner = banner.empty() ? group.banner : banner;
        for (const Errand& errand : group.errands) {
            errands.push_back(&errand);
        }
    }
    if (errands.empty()) {
        return;
    }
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
        list->addItem(ErrandRow::asButton(
            ErrandRow::create(*errand, ErrandRow::List::Friend), ScreenPopups::BUTTON_PRIORITY,
            [&screen, copy = *errand] { ErrandDetailWindow::show(screen, copy); }));
    }
    screen.popups().show(
        {.rows = {8, safeCreateForCCSprite("friendmission_title_mission.png"), 8, list, 8},
         .width = 310,
         .buttons = {Popup::ok()}});
}
