/*
 * Builds popups from the bottom up: first the buttons, then the body, then the title, and at last
 * finish() fits the height to what was added. Short bodies go through addBody() as one label for
 * each line, while long rich texts go through setPopupText(), which puts them into a scroll view.
 * createWithOptions() stands apart, as it keeps the size it is given and hangs the popup into a
 * touch-stop layer. No state is kept here; what is built belongs to the node tree that the caller
 * puts it into.
 */
#include "ui/popup/UtilityForPopup.h"

#include "engine/ColorLayer.h"
#include "framework/core/TextTools.h"
#include "text/common.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZScrollText.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZTouchStopLayer.h"

namespace UtilityForPopup {

namespace {

constexpr int MARGIN = RZPopupWindow::MARGIN;

// Rows are added from the lowest.
template <class AddLine>
void addBody(RZPopupWindow* popup, const Lines& lines, const AddLine& addLine) {
    // This margin lies below the body and the one after the loop above it, so a body without lines
    // still takes up both.
    popup->addHeight(MARGIN);
    // Callers give lines from the top but the stack grows upwards, so they are walked backwards:
    // of "A" and "B", B is added first and A ends up above it.
    for (auto line = lines.rbegin(); line != lines.rend(); ++line) {
        addLine(*line);
    }
    popup->addHeight(MARGIN);
}

void addLabels(RZPopupWindow* popup, const Lines& lines) {
    addBody(popup, lines, [popup](const std::string& line) { popup->addLabel(line); });
}

// Has to come last in a builder, as the height is fitted to the rows that are there by then.
RZPopupWindow* finish(RZPopupWindow* popup) {
    popup->resizeHeight();
    return popup;
}

// Just the first line feed is looked at, and it must have text before it. "ab\ncd" finds it at 2
// and gives true; "abc" has none and "\nab" has it at 0, so both give false.
bool breaksItself(const std::string& text) {
    const size_t feed = text.find('\n');
    return feed != std::string::npos && feed > 0;
}

}  // namespace

RZPopupWindow* createLabelOnlyPopup(const Lines& lines, FontCodes::FONT_COLOR color,
                                    FontCodes::FONT_PATTERN pattern) {
    // The height starts at 0 and is set by finish() once the labels are in.
    RZPopupWindow* popup = RZPopupWindow::createDecorationPopup({RZPopupWindow::DEFAULT_WIDTH, 0});
    addBody(popup, lines, [=](const std::string& line) { popup->addLabel(line, color, pattern); });
    return finish(popup);
}

RZPopupWindow* createColorLabelOnlyPopup(const Lines& lines, FontCodes::FONT_PATTERN pattern) {
    RZPopupWindow* popup = RZPopupWindow::createDecorationPopup({RZPopupWindow::DEFAULT_WIDTH, 0});
    addBody(popup, lines, [=](const std::string& line) { popup->addColorLabel(line, pattern); });
    return finish(popup);
}

RZPopupWindow* createLabelOnlyOKPopup(const std::string& title, const Lines& lines,
                                      const TapAction& okAction, int priority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    // The button goes in before the text because the first row added is the lowest. Adding it
    // later would put it above the lines.
    popup->addYesButton(okAction);
    addLabels(popup, lines);
    popup->addTitle(title);
    return finish(popup);
}

RZPopupWindow* createNoTitleLabelOnlyOKPopup(const std::string& text, const TapAction& okAction,
                                             int priority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesButton(okAction);
    // The text is cut into lines first, since addBody() makes one label of each entry.
    addLabels(popup, UtilityForKorvel::SplitString(text, "\n"));
    return finish(popup);
}

RZPopupWindow* createLabelOnlyConfirmPopup(const std::string& title, const Lines& lines,
                                           const TapAction& yesAction, const TapAction& noAction,
                                           int priority, bool hasAutomaticBreaks) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesNoButton(yesAction, noAction);
    // Each line is judged by itself, so one body can mix text areas and labels. The captures by
    // reference hold because addBody() calls this before it returns.
    addBody(popup, lines, [&](const std::string& line) {
        if (hasAutomaticBreaks && breaksItself(line)) {
            popup->addTextArea(line);
        } else {
            popup->addLabel(line);
        }
    });
    // The title is tested apart from the lines: a title without a line feed stays a plain title
    // even with automatic breaks.
    if (hasAutomaticBreaks && breaksItself(title)) {
        popup->addTextAreaTitle(title);
    } else {
        popup->addTitle(title);
    }
    return finish(popup);
}

RZPopupWindow* createTitleOnlyConfirmPopup(const std::string& title, const TapAction& yesAction,
                                           const TapAction& noAction, int priority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesNoButton(yesAction, noAction);
    // There is no body and so no margins from addBody(); the title follows the buttons directly.
    popup->addTitle(title);
    return finish(popup);
}

RZPopupWindow* createNoTitleLabelOnlyConfirmPopup(const std::string& text,
                                                  const TapAction& yesAction,
                                                  const TapAction& noAction, int priority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesNoButton(yesAction, noAction);
    addLabels(popup, UtilityForKorvel::SplitString(text, "\n"));
    return finish(popup);
}

RZPopupWindow* createColorLabelOnlyConfirmPopup(const std::string& title, const Lines& lines,
                                                const TapAction& yesAction,
                                                const TapAction& noAction, int priority,
                                                FontCodes::FONT_PATTERN pattern) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesNoButton(yesAction, noAction);
    // Differs from the plain confirm popup in that the lines are colour labels of the given
    // pattern; the title is still an ordinary one.
    addBody(popup, lines, [=](const std::string& line) { popup->addColorLabel(line, pattern); });
    popup->addTitle(title);
    return finish(popup);
}

// Stacks the scrolling body and then the title on what the popup already holds, so the buttons
// must be in before the call. It doesn't fit the popup's height; the caller has to do that
// afterwards, as createDetailPopup() does with finish().
void setPopupText(RZPopupWindow* popup, const std::string& title, const std::string& body,
                  float maxBodyHeight) {
    constexpr float kBoxWidth = 250;
    // The text starts 8 from the left and is 230 wide, so it ends at 238 and leaves 12 free in the
    // box of 250.
    constexpr float kTextWidth = 230;
    constexpr engine::Point kTextOrigin{8, 10};
    constexpr int kTitleHeight = 18;
    constexpr int kScrollBarTag = 999;

    // The text area finds its own height from the body and the width, and the content below is
    // measured by it. The breaks follow the current language.
    RZTextArea* text = RZTextArea::createTextAreaAutoResizeHeight(
        body, kTextWidth,
        {.breakType = RZTextParser::getCurrentLanguageAutoLineBreakType(),
         .isPlain = popup->isPlainText()});
    text->setAnchorPoint({0, 0});
    text->setPosition(kTextOrigin);
    engine::Node* content = engine::Node::create();
    // The origin's 10 is kept below the text and above it: a text 100 high makes a content 120
    // high.
    content->setContentSize({kBoxWidth, text->getContentSize().height + 2 * kTextOrigin.y});
    content->addChild(text);

    popup->addHeight(12);
    // The view is built before the box because the box copies its size, but it joins the popup
    // after it.
    LTScrollView* view = popup->buildScrollView(content, maxBodyHeight);
    // The box stays while its text moves.
    auto* box = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, view->getContentSize());
    // The box is placed like an item but added as a mere child, so that it lies where the view
    // goes next without being a row of its own.
    popup->setItemPositionTo(box, FontCodes::FONT_ALIGNMENT_CENTER);
    popup->addChild(box);
    popup->addItem(view);
    UtilityForList::addVerticalScrollBar(popup, view, kScrollBarTag, {.rightInset = 30});
    popup->addHeight(MARGIN);
    // An empty title adds neither a row nor the margin above it.
    if (!title.empty()) {
        RZScrollText* line = RZScrollText::create(title, {.width = static_cast<int>(kBoxWidth),
                                                          .height = kTitleHeight,
                                                          .pattern = FontCodes::FONT_PATTERN_16_B,
                                                          .isPlain = popup->isPlainText()});
        line->startInnerScheduler();
        popup->addItem(line);
        popup->addHeight(MARGIN);
    }
}

RZPopupWindow* createDetailPopup(const std::string& title, const std::string& body,
                                 const TapAction& okAction, int priority) {
    constexpr float kMaxBodyHeight = 246;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    // The tag lets the OK button be told from the popup's other nodes.
    popup->addYesButton(okAction, DETAIL_OK_TAG);
    setPopupText(popup, title, body, kMaxBodyHeight);
    return finish(popup);
}

RZPopupWindow* createAskPopup(const std::string& title, const std::string& body,
                              const TapAction& yesAction, const TapAction& noAction, int priority,
                              float height) {
    // What the popup needs for everything but the body. A height of 400 leaves the body 278 before
    // it scrolls, so "height" must be well above 122.
    constexpr float kHeightBesideBody = 122;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesNoButton(yesAction, noAction);
    setPopupText(popup, title, body, height - kHeightBesideBody);
    return finish(popup);
}

RZPopupWindow* createInvalidCharacterDataPopup(const TapAction& okAction, int priority) {
    constexpr float kSideMargins = 10;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesButton(okAction);
    popup->addHeight(MARGIN);
    // A text area is used in place of labels, 10 narrower than the popup, and its height follows
    // the warning in the current language.
    popup->addItem(RZTextArea::createTextAreaAutoResizeHeight(
        rzresource::common::INVALID_CHARACTER_WARNING, RZPopupWindow::DEFAULT_WIDTH - kSideMargins,
        {.pattern = FontCodes::FONT_PATTERN_14, .alignment = FontCodes::FONT_ALIGNMENT_CENTER}));
    popup->addHeight(MARGIN);
    return finish(popup);
}

RZPopupWindow* createWithOptions(const Options& options) {
    RZPopupWindow* popup = RZPopupWindow::createDecorationPopup(options.size);
    // The smaller number is asked first. With a priority of 0 the buttons get -2 and the layer -1,
    // so a tap reaches the buttons before the layer stops it.
    popup->setMenuButtonPriority(options.priority - 2);
    popup->setPosition(options.position);
    popup->setTag(options.tag);
    RZTouchStopLayer* layer = options.touchStopLayer;
    // The black flag counts only when the caller brings no layer; a given layer keeps its look but
    // gets the new touch priority below.
    if (!layer) {
        layer = options.useBlackTouchStopLayer ? RZTouchStopLayer::createBlackTouchStopLayer()
                                               : RZTouchStopLayer::createTouchStopLayer();
    }
    layer->setTouchPriority(options.priority - 1);
    // The result is the popup and not the layer, so a caller that let the layer be made here
    // reaches it as the popup's parent.
    layer->addChild(popup);
    return popup;
}

}  // namespace UtilityForPopup
