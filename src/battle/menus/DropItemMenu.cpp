/*
 * Builds the popup that lists the items, money and experience gathered so far, all within the
 * constructor and from the battle's progress. Two helpers make the rows, one for up to five item
 * pictures and one for a caption with its number, both as wide as kDropsWidth. The constructor
 * stacks them from the bottom up, has the popup work out its height and slides it in. Going back
 * opens a new pause menu.
 */
#include "battle/menus/DropItemMenu.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/menus/BattlePopups.h"
#include "battle/menus/PauseMenu.h"
#include "engine/Sprite.h"
#include "text/quest.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

using namespace rzresource::quest;

constexpr float kDropsWidth = 275;
constexpr size_t kInRow = 5;

// The row gets the height of its tallest picture. One that can't be created is skipped but leaves
// its gap, because the index sets the position.
engine::Node* createItemRow(std::span<const GatheredItem> items) {
    auto* row = engine::Node::create();
    float height = 0;
    for (size_t i = 0; i < items.size(); ++i) {
        if (engine::Sprite* picture = engine::Sprite::create(pictureOf(items[i]))) {
            const engine::Size& size = picture->getContentSize();
            picture->setAnchorPoint({0, 0});
            // Steps by the picture's own width, so the pictures have to be equally wide to line
            // up: at a width of 50 the third starts at x = 100.
            picture->setPosition({size.width * static_cast<float>(i), 0});
            row->addChild(picture);
            height = std::max(height, size.height);
        }
    }
    row->setContentSize({kDropsWidth, height});
    return row;
}

engine::Node* createNumberRow(const std::string& text, int value) {
    const auto label = [](const std::string& shown) {
        return RZLabelTTF::createNormalFont(shown, FontCodes::FONT_PATTERN_16);
    };
    auto* row = engine::Node::create();
    RZLabelTTF* name = label(text);
    RZLabelTTF* number = label(std::to_string(value));
    const float height = name->getContentSize().height;
    name->setAnchorPoint({0, 0.5f});
    name->setPosition({0, height / 2});
    // Anchored at its right edge, so a longer number grows to the left and stays flush with the
    // end of the row.
    number->setAnchorPoint({1, 0.5f});
    number->setPosition({kDropsWidth, height / 2});
    row->addChild(name);
    row->addChild(number);
    row->setContentSize({kDropsWidth, height});
    return row;
}

}  // namespace

DropItemMenu::DropItemMenu(BattleRun& run) : BattleMenu(run, OBTAINED_TRESURE) {
    const Progress& progress = run.battle->progress;
    const std::span<const GatheredItem> items = progress.items;
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, {303, 0});
    popup->addButton(BACK, [this] { goBack(); });
    popup->addHeight(RZPopupWindow::MARGIN);
    // From the bottom up, so the last row comes first.
    for (size_t row = (items.size() + kInRow - 1) / kInRow; row > 0; --row) {
        // The row count is rounded up: 12 items give (12 + 4) / 5 = 3 rows. The third starts at 10
        // and takes min(5, 2) = 2 items. Without items the loop doesn't run.
        const size_t first = (row - 1) * kInRow;
        popup->addItem(createItemRow(items.subspan(first, std::min(kInRow, items.size() - first))));
    }
    if (items.empty()) {
        popup->addLabel(NONE, FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_16);
    }
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addItem(createNumberRow(OBTAINED_MONEY, progress.money));
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->addItem(createNumberRow(OBTAINED_EXP, progress.experience));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    slideIn(popup);
}

void DropItemMenu::goBack() {
    openNext<PauseMenu>();
}

}  // namespace Quest
