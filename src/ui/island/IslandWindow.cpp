/*
 * Builds the windows of the island's popups and the pieces put on them. create() gives a picture
 * window of fixed size; the other create functions return loose nodes that have no place yet, and
 * the add functions put these or a button on a window. Title and view are measured from the
 * window's top edge, while the rest takes its place from the layout data. Nothing is kept between
 * calls.
 */
#include "ui/island/IslandWindow.h"

#include "data/island/MiningIslandDataManager.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "text/mining_island.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/island/FacilityFilm.h"
#include "ui/layout/mining_island.h"
#include "ui/layout/mining_island_popup.h"
#include "ui/popup/PictureWindow.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

using engine::Node;
using engine::Size;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using namespace rzlayout::mining_island_popup;

RZPopupWindow* IslandWindow::create(Kind kind) {
    // Indexed by the value of Kind, so the rows must stand in the order of the enum: Small is 0
    // and 259 high, Highest is 4 and 420 high. A new kind needs a row at the same position.
    static const struct {
        const char* picture;
        Size size;
    } kinds[] = {{"UI_MiningIsland_dialog_window_s.png", {292, 259}},
                 {"UI_MiningIsland_dialog_window_m.png", {292, 318}},
                 {"UI_MiningIsland_dialog_window_l1.png", {292, 370}},
                 {"UI_MiningIsland_dialog_window_l2.png", {292, 412}},
                 {"UI_MiningIsland_dialog_window_s2.png", {292, 420}}};
    const auto& [picture, size] = kinds[static_cast<int>(kind)];
    return createPictureWindow(picture, size, ScreenPopups::BUTTON_PRIORITY);
}

Node* IslandWindow::createPlate(const Size& size) {
    // Of the 35 by 35 picture the inner 25 by 25, starting at 5, is the part to stretch, which
    // leaves a rim of 5 on each side.
    engine::NineSlice* const plate = engine::NineSlice::create(
        "UI_MiningIsland_dialog_bg_inner.png", {0, 0, 35, 35}, {5, 5, 25, 25});
    plate->setContentSize(size);
    return plate;
}

Node* IslandWindow::createTitle(const std::string& words, FontCodes::FONT_COLOR color) {
    Sprite* const band = safeCreateForCCSprite("UI_MiningIsland_dialog_title_sub.png");
    const Size size = band->getContentSize();
    addText(*band, words, {size.width / 2, size.height / 2}, {0.5F, 0.5F},
            FontCodes::FONT_PATTERN_12, color);
    return band;
}

Node* IslandWindow::createView(const FacilityData& facility, int level,
                               const std::string& description, FontCodes::FONT_COLOR color) {
    constexpr Size kWords{240, 50};
    constexpr float kPicture = 108;
    constexpr float kFoot = 38;
    constexpr float kMargin = 15;
    Sprite* const frame = safeCreateForCCSprite("UI_MiningIsland_dialog_frame.png");
    const float middle = frame->getContentSize().width / 2;
    // Without a picture the lock is left out too, and only the words are shown in the frame.
    if (Node* const picture = FacilityFilm::createFigure(facility, level)) {
        addChildAt(frame, picture, {middle, kPicture});
        if (!facility.isBuilt()) {
            addPicture(*frame, rzlayout::mining_island::FACILITY_ICON_LOCK.getFilename(),
                       {middle, kPicture});
        }
    }
    Node* const plate = createPlate(kWords);
    addChildAt(frame, plate, {middle, kFoot});
    // Wraps at 240 - 15 = 225, which leaves 7.5 on either side of the centred text.
    addChildAt(plate,
               RZTextArea::createTextAreaAutoResizeHeight(
                   description, kWords.width - kMargin,
                   {.color = color, .alignment = FontCodes::FONT_ALIGNMENT_CENTER}),
               {kWords.width / 2, kWords.height / 2});
    return frame;
}

void IslandWindow::addTitle(RZPopupWindow& window, const std::string& words,
                            FontCodes::FONT_COLOR color) {
    const Size size = window.getContentSize();
    // Counted from the top, so that it fits each kind: y is 232 in a Small window and 393 in a
    // Highest one.
    addChildAt(&window, createTitle(words, color), {size.width / 2, size.height - 27});
}

void IslandWindow::addView(RZPopupWindow& window, Node* view) {
    const Size size = window.getContentSize();
    // Likewise from the top, 103 below the title's point.
    addChildAt(&window, view, {size.width / 2, size.height - 130});
}

void IslandWindow::addPlate(RZPopupWindow& window, const rzlayout::Layout& place) {
    addChildAt(&window, createPlate(place.getRect().size()), place.getPoint());
}

RZCommonButton* IslandWindow::addButton(RZPopupWindow& window, RZCommonButton* button,
                                        const rzlayout::Layout& place) {
    button->setPosition(place.getPoint());
    // Packaged with this window's own menu priority, so the button belongs to the window it was
    // packaged for.
    window.addChild(UtilityForLayout::packageCommonButton(button, window.getMenuButtonPriority()));
    return button;
}

RZCommonButton* IslandWindow::addPictureButton(RZPopupWindow& window,
                                               const rzlayout::Layout& picture,
                                               const rzlayout::Layout& place,
                                               const Action& action) {
    RZCommonButton* const button =
        RZCommonButton::createImageButton(picture.getFilename(), RZCommonButton::BUTTON_MEDIUM);
    button->setCallback(action);
    return addButton(window, button, place);
}

void IslandWindow::addCloseButton(RZPopupWindow& window, const Action& close) {
    addButton(window, RZPopupWindow::createButton(rzresource::mining_island::CLOSE, close),
              CLOSE_BTN);
}
