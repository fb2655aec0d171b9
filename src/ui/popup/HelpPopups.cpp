/*
 * Builds help popups whose body scrolls: a strip of pictures, or one text from the master data.
 * Both kinds share a frame: beginHelp makes the window, sets its button priority and adds the
 * button, then comes the scrolling body, and finishHelp fits the height and centres the window.
 * getPagerHelpItems stands apart and gathers the names of picture files that exist.
 */
#include "ui/popup/HelpPopups.h"

#include "db/models/master/event/MstEventHelpModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::ColorLayer;
using engine::Sprite;

namespace UtilityForPopup {
namespace {

constexpr engine::Size kSize{RZPopupWindow::DEFAULT_WIDTH, 300};
constexpr int kGap = 8;
constexpr engine::Color4 kBlack{0, 0, 0, 255};

// The priority has to be set this early because addHelpPictures reads it back from the popup for
// its scroll view.
RZPopupWindow* beginHelp(const TapAction& close, int priority, bool isDecorated) {
    RZPopupWindow* popup = isDecorated ? RZPopupWindow::createDecorationPopup(kSize)
                                       : RZPopupWindow::createNormalPopup(kSize);
    popup->setMenuButtonPriority(priority);
    popup->addHeight(kGap);
    popup->addYesButton(close);
    popup->addHeight(kGap);
    return popup;
}

RZPopupWindow* finishHelp(RZPopupWindow* popup) {
    popup->addHeight(kGap);
    popup->resizeHeight();
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    return popup;
}

}  // namespace

void addHelpPictures(RZPopupWindow* popup, const std::vector<std::string>& imageFiles, int height) {
    constexpr float kWidth = 260;
    ColorLayer* strip = ColorLayer::create(kBlack);
    engine::Size size;
    // Positions count from the bottom, so the last file is laid first at height 0 and the first
    // file ends up on top. With heights of 100 and 150, the second picture stands at 0, the first
    // at 150, and the strip becomes 250 high. A picture that can't be created takes no room.
    for (auto file = imageFiles.rbegin(); file != imageFiles.rend(); ++file) {
        if (Sprite* picture = Sprite::create(*file)) {
            picture->setAnchorPoint({0, 0});
            picture->setPosition({0, size.height});
            strip->addChild(picture);
            size = {std::max(size.width, picture->getContentSize().width),
                    size.height + picture->getContentSize().height};
        }
    }
    strip->setContentSize(size);
    LTScrollView* view =
        UtilityForScroll::createScrollView({kWidth, static_cast<float>(height)}, strip);
    view->setTouchPriority(popup->getMenuButtonPriority());
    UtilityForList::addVerticalScrollBar(view, view, 0, {.rightInset = 6});
    popup->addItem(view, FontCodes::FONT_ALIGNMENT_LEFT);
}

RZPopupWindow* createVirticalScrollHelpPopup(const std::vector<std::string>& imageFiles,
                                             const TapAction& close, int priority, int height) {
    RZPopupWindow* const popup = beginHelp(close, priority, true);
    addHelpPictures(popup, imageFiles, height);
    return finishHelp(popup);
}

RZPopupWindow* createVerticalScrollHelpPopupFromMasterData(int category, int contentId,
                                                           const TapAction& close, int priority,
                                                           int height, bool isDecorated) {
    constexpr float kTextWidth = 250;
    constexpr float kMargin = 2.5f;
    const auto help = MstEventHelpModel::getOneHelpFromFilterCondition(category, contentId);
    // Without a matching help entry the popup still opens, with an empty text.
    RZTextArea* text = RZTextArea::createTextAreaAutoResizeHeight(
        help ? help->body.value() : std::string(), kTextWidth,
        {.pattern = FontCodes::FONT_PATTERN_11,
         .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()});
    // Leaves 2.5 beside the text on both sides, so the black box is 255 wide.
    const engine::Size size{kTextWidth + 2 * kMargin, static_cast<float>(height)};
    LTScrollView* view = UtilityForScroll::createScrollView(size, text);
    view->setTouchPriority(priority);
    view->setAnchorPoint({0, 0});
    view->setPosition({kMargin, 0});
    ColorLayer* box = ColorLayer::create(kBlack, size);
    box->addChild(view);
    UtilityForList::addVerticalScrollBar(box, view, 0, {.rightInset = 0});
    RZPopupWindow* const popup = beginHelp(close, priority, isDecorated);
    popup->addItem(box, FontCodes::FONT_ALIGNMENT_LEFT);
    return finishHelp(popup);
}

std::vector<std::string> getPagerHelpItems(const std::string& prefix, int count, int digits) {
    std::vector<std::string> files;
    for (int page = 1; page <= count; ++page) {
        std::string number = std::to_string(page);
        // Pads with zeros to the wanted digits: page 7 with two digits gives "07", page 100 stays
        // as it is. The cast to int matters, because an unsigned difference would wrap round
        // instead of going below 0.
        number.insert(0, std::max(digits - static_cast<int>(number.size()), 0), '0');
        const std::string file = prefix + number + ".png";
        // A gap doesn't end the search: with page 2 absent, pages 1 and 3 are still returned.
        if (UtilityForFile::isExistFile(file)) {
            files.push_back(file);
        }
    }
    return files;
}

}  // namespace UtilityForPopup
