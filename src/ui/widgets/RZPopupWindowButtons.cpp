/*
 * Makes the popup's buttons and lays them out singly, in a row or in grids. They are placed in
 * window coordinates at the current height, which then grows past them, but they become children
 * of a menu instead of the window itself. Single buttons and rows get one menu per button, while a
 * grid shares one menu. The touch priority is read when a menu is made, so setMenuButtonPriority()
 * must come before the buttons it is for.
 */
#include <algorithm>

#include "text/common.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::MenuItem;

namespace {

constexpr int kButtonsInRow = 3;
constexpr int kRowGap = 9;

float spacingOf(size_t count) {
    return count == 2 ? 5 : 3;
}

// Cuts into rows of at most so many.
template <class T>
std::vector<RZPopupWindow::Items> rowsOf(const std::vector<T*>& items, int columns) {
    // Seven items in three columns give rows of 3, 3 and 1. No items give no rows, so each row has
    // a first item to measure. A column count below 1 counts as 1, which keeps the modulo from
    // dividing by zero.
    std::vector<RZPopupWindow::Items> rows;
    for (size_t i = 0; i < items.size(); ++i) {
        if (i % std::max(columns, 1) == 0) {
            rows.emplace_back();
        }
        rows.back().push_back(items[i]);
    }
    return rows;
}

}  // namespace

RZCommonButton* RZPopupWindow::createButton(const std::string& label, const TapAction& action,
                                            int tag, RZCommonButton::BUTTON_COLOR_TYPE colorType,
                                            RZCommonButton::BUTTON_SIZE_TYPE sizeType) {
    return createButton({.label = label, .tag = tag, .colorType = colorType, .sizeType = sizeType},
                        action);
}

RZCommonButton* RZPopupWindow::createButton(const ButtonInfo& info, const TapAction& action) {
    RZCommonButton* button =
        RZCommonButton::createButton(info.label, info.colorType, info.sizeType, info.fontColor);
    button->setCallback(action);
    // A negative tag leaves the button's tag as it is.
    if (info.tag >= 0) {
        button->setTag(info.tag);
    }
    if (info.fontPattern != FONT_PATTERN_NONE) {
        button->setFontSize(
            static_cast<float>(RZLabelTTF::getFontSizeWithPattern(info.fontPattern)));
    }
    if (!info.imageFile.empty()) {
        button->setTextLabelSprite(UtilityForLayout::safeCreateForCCSprite(info.imageFile));
    }
    if (!info.isEnabled) {
        button->setEnabled(false);
    }
    return button;
}

void RZPopupWindow::addMenu(const std::vector<MenuItem*>& items, int tag) {
    RZMenu* menu = RZMenu::create(items);
    // At the origin the menu's coordinates are the window's, for which the buttons' positions were
    // worked out.
    menu->setPosition({0, 0});
    menu->setTouchPriority(m_buttonPriority);
    menu->setTag(tag);
    addChild(menu, 0);
}

// ---- single buttons ----

void RZPopupWindow::addButton(RZCommonButton* button) {
    setItemPositionTo(button, FONT_ALIGNMENT_CENTER);
    grow(button->getContentSize().height);
    addMenu({button});
}

void RZPopupWindow::addButton(const std::string& label, const TapAction& action, int tag,
                              RZCommonButton::BUTTON_SIZE_TYPE sizeType) {
    addButton(createButton(label, action, tag, RZCommonButton::BUTTON_BROWN, sizeType));
}

void RZPopupWindow::addCloseButton(const TapAction& action, int tag) {
    addButton(rzresource::common::CLOSE, action, tag);
}

void RZPopupWindow::addYesButton(const TapAction& action, int tag) {
    addButton(rzresource::common::OK_STR, action, tag);
}

// ---- a row ----

void RZPopupWindow::addButtonRow(const Buttons& buttons, float spacing) {
    if (buttons.empty()) {
        return;
    }
    // A centred row is laid out by its real width, so the column count has no effect here.
    setItemsPositionTo(Items(buttons.begin(), buttons.end()), spacing, 0, ITEM_ALIGN_CENTER,
                       kButtonsInRow, {0, 0});
    grow(buttons[0]->getContentSize().height);
    for (RZCommonButton* button : buttons) {
        addMenu({button});
    }
}

void RZPopupWindow::addTwoButton(const std::string& label1, const TapAction& action1,
                                 const std::string& label2, const TapAction& action2, int tag1,
                                 int tag2, RZCommonButton::BUTTON_COLOR_TYPE colorType1,
                                 RZCommonButton::BUTTON_COLOR_TYPE colorType2) {
    addTwoButtons({createButton(label1, action1, tag1, colorType1),
                   createButton(label2, action2, tag2, colorType2)});
}

void RZPopupWindow::addYesNoButton(const TapAction& yesAction, const TapAction& noAction,
                                   int yesTag, int noTag) {
    addTwoButton(rzresource::common::YES_STR, yesAction, rzresource::common::NO_STR, noAction,
                 yesTag, noTag);
}

// ---- grids ----

void RZPopupWindow::addButtonGrid(const Buttons& buttons, const TapAction& action) {
    const std::vector<Items> rows = rowsOf(buttons, kButtonsInRow);
    for (const Items& row : rows) {
        setItemsPositionTo(row, spacingOf(row.size()), 0, ITEM_ALIGN_CENTER, kButtonsInRow, {0, 0});
        grow(row[0]->getContentSize().height);
        // The last row is known by its address, so the loop must take rows by reference. It gets
        // no gap: five buttons 30 high add 30 + 9 + 30 = 69.
        addHeight(&row == &rows.back() ? 0 : kRowGap);
    }
    // This replaces any callback the buttons came with.
    for (RZCommonButton* button : buttons) {
        button->setCallback(action);
    }
    addMenu({buttons.begin(), buttons.end()});
}

void RZPopupWindow::addButtonGrid(const std::vector<ButtonInfo>& infos, const TapAction& action) {
    Buttons buttons;
    for (const ButtonInfo& info : infos) {
        buttons.push_back(createButton(info, action));
    }
    addButtonGrid(buttons, action);
}

void RZPopupWindow::addButtonsFromTopLeft(const std::vector<ButtonInfo>& infos,
                                          const TapAction& action, int columns, int rowGap,
                                          int menuTag) {
    // From the left edge of a grid of five to where the pictures of such a grid begin.
    constexpr float kOffsetX = 70;
    constexpr int kGridColumns = 5;
    std::vector<MenuItem*> buttons;
    for (const ButtonInfo& info : infos) {
        buttons.push_back(createButton(info, action));
    }
    const std::vector<Items> rows = rowsOf(buttons, columns);
    // Rows stand on one another from the bottom, so going from the last to the first puts the
    // first on top. That one comes last here and gets no gap.
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
        // The left edge comes from a grid of five, whatever the columns. Three columns of buttons
        // 60 wide have spacing 3 and a grid of 63 * 5 - 3 = 312, so in a window 288 wide they
        // begin at (288 - 312) / 2 + 70 = 58. Each row measures its own first button, so unequal
        // widths would shift the columns.
        setItemsPositionTo(*row, spacingOf(columns), kOffsetX, ITEM_ALIGN_LEFT, kGridColumns,
                           {0, 0});
        grow((*row)[0]->getContentSize().height);
        addHeight(row + 1 == rows.rend() ? 0 : rowGap);
    }
    addMenu(buttons, menuTag);
}

void RZPopupWindow::addButtonsFromTopLeft(const std::vector<MenuItem*>& items, float spacingBase,
                                          int columns, int menuTag, const engine::Point& anchor) {
    const std::vector<Items> rows = rowsOf(items, columns);
    for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
        // A base of 11 gives a spacing of 5. The grid has the rows' own column count, so a full
        // row of equal items is centred and a short one begins at the same left edge.
        setItemsPositionTo(*row, std::trunc(spacingBase / 2), 0, ITEM_ALIGN_LEFT, columns, anchor);
        grow((*row)[0]->getContentSize().height);
        addHeight(row + 1 == rows.rend() ? 0 : kRowGap);
    }
    addMenu(items, menuTag);
}

// Buttons are looked up inside the menus, as they aren't children of the window. The first menu
// with such a child decides: a second button with the same tag isn't found, and a child that is no
// RZCommonButton gives null.
RZCommonButton* RZPopupWindow::getButtonByTag(int tag) const {
    for (engine::Node* child : getChildren()) {
        const auto* menu = dynamic_cast<RZMenu*>(child);
        engine::Node* button = menu ? menu->getChildByTag(tag) : nullptr;
        if (button) {
            return dynamic_cast<RZCommonButton*>(button);
        }
    }
    return nullptr;
}
