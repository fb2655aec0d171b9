/*
 * Shows help texts over a screen, either one text in a window or a list of topics that leads to
 * such windows. A tapped topic hides the list and adds a HelpPopupLayer in front of it; when that
 * page closes, its callback brings the list back. The layers hand their touch priority down in
 * smaller numbers to what lies inside or in front of them. The free functions build topic buttons,
 * titles and scrolling grounds, and work for other popups too.
 */
#include "ui/popup/HelpTextPopups.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextTools.h"
#include "sound/SoundManager.h"
#include "ui/animation/UIAnimation.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using UtilityForKorvel::getGameWindowCenter;

namespace UtilityForHelp {

namespace {

// A blank keeps a row of text off the box's edge; pictures have their own room.
std::string indent(const std::string& body) {
    std::string text;
    std::vector<std::string> lines = UtilityForKorvel::SplitString(body, "\n");
    // An empty last piece is dropped, since the loop ends each row with its own line break and
    // would otherwise add a row with just a blank.
    if (!lines.empty() && lines.back().empty()) {
        lines.pop_back();
    }
    for (const std::string& line : lines) {
        // "Rules" becomes " Rules", while a row with an img tag anywhere in it stays as it is.
        text += (line.find("<img=") == std::string::npos ? " " : "") + line + '\n';
    }
    return text;
}

engine::Node* createBody(const std::string& body, const engine::Size& size, int priority) {
    constexpr float kMargin = 20;
    engine::ColorLayer* const box = engine::ColorLayer::create({0, 0, 0, 255});
    box->setContentSize(size);
    RZTextArea* text = RZTextArea::createTextAreaAutoResizeHeight(
        indent(body), size.width,
        {.pattern = FontCodes::FONT_PATTERN_11,
         .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER});
    // Makes the text 20 higher than its lines need; as it is centred vertically, this leaves some
    // room above the first line and below the last.
    text->setContentSize({size.width, text->getContentSize().height + kMargin});
    LTScrollView* view = UtilityForScroll::createScrollView(size, text);
    view->setTouchPriority(priority);
    view->setAnchorPoint({0, 0});
    box->addChild(view);
    UtilityForList::addVerticalScrollBar(box, view, -1, {.rightInset = 5});
    return box;
}

// Moves the function out before running it, so a second call finds it empty and does nothing, and
// the running function doesn't depend on the member, which it may cause to be destroyed.
void call(std::function<void()>& function) {
    if (const auto called = std::exchange(function, {})) {
        called();
    }
}

}  // namespace

// ---- one text -----------------------------------------------------------------------------------

HelpPopupLayer* HelpPopupLayer::create(const MstEventHelpModel& help, int priority,
                                       std::function<void()> closed, const Look& look) {
    return engine::make<HelpPopupLayer>(help, priority, std::move(closed), look);
}

HelpPopupLayer* HelpPopupLayer::create(int category, int priority, std::function<void()> closed,
                                       const Look& look) {
    const auto help = MstEventHelpModel::getOneHelpFromCategory(category);
    return help ? create(*help, priority, std::move(closed), look) : nullptr;
}

bool HelpPopupLayer::init(const MstEventHelpModel& help, int priority, std::function<void()> closed,
                          const Look& look) {
    constexpr int kSpace = 12;
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_closed = std::move(closed);
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();

    RZPopupWindow* popup = look.isDecorated ? RZPopupWindow::createDecorationPopup(look.size)
                                            : RZPopupWindow::createSmallPopup(look.size);
    // The popup's buttons and the scrolling text share a number one below that of the layer, which
    // holds touches back from the screen behind.
    popup->setMenuButtonPriority(priority - 1);
    popup->setPosition(getGameWindowCenter());
    popup->addHeight(kSpace);
    popup->addCloseButton({this, &HelpPopupLayer::closePopup});
    popup->addHeight(kSpace);
    // Takes the room for the frame, the button and the title off the window's size: the default
    // look of 288 by 400 leaves 258 by 290, or a height of 320 without the title.
    const engine::Size body{look.size.width - (look.isDecorated ? 30 : 6),
                            look.size.height - (look.hasTitle ? 110 : 80)};
    popup->addItem(createBody(help.body, body, priority - 1));
    if (look.hasTitle) {
        popup->addTitle(help.title);
    }
    addChild(popup, 1);
    UIAnimation::slidIn(popup);
    return true;
}

void HelpPopupLayer::closePopup() {
    // A second tap or the back key can arrive while the closing animation runs; the flag lets just
    // the first through, so the layer is removed and the callback run once.
    if (!m_isClosing) {
        m_isClosing = true;
        SoundManager::playTapSE();
        UIAnimation::closePopup(this, engine::Call::create([this] {
                                    // Removing the layer from its parent may drop the last other
                                    // reference to it, and m_closed is read after that, so this
                                    // reference keeps the layer alive to the end of the block.
                                    const engine::Ref<HelpPopupLayer> kept = this;
                                    removeFromParent();
                                    call(m_closed);
                                }));
    }
}

void HelpPopupLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    closePopup();
}

// ---- the list -----------------------------------------------------------------------------------

MultipleHelpPopupLayer* MultipleHelpPopupLayer::create(int category, const std::string& title,
                                                       int priority, std::function<void()> closed,
                                                       const HelpPopupLayer::Look& pageLook) {
    auto helps = MstEventHelpModel::getAllHelpFromCategory(category);
    return helps.empty() ? nullptr
                         : engine::make<MultipleHelpPopupLayer>(std::move(helps), title, priority,
                                                                std::move(closed), pageLook);
}

bool MultipleHelpPopupLayer::init(std::vector<MstEventHelpModel> helps, const std::string& title,
                                  int priority, std::function<void()> closed,
                                  const HelpPopupLayer::Look& pageLook) {
    constexpr engine::Size kSize{305, 430};
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_helps = std::move(helps);
    m_closed = std::move(closed);
    m_pageLook = pageLook;
    setTouchPriority(priority);
    setKeyEnabled(true);
    addBlackLayer();

    m_list = RZPopupWindow::createMessagePopup(priority - 1, kSize);
    m_list->addYesButton({this, &MultipleHelpPopupLayer::closePopup});
    m_list->addHeight(RZPopupWindow::MARGIN);
    // The buttons hold an index into m_helps, so the entries mustn't be reordered or shortened
    // while the layer lives.
    for (size_t i = 0; i < m_helps.size(); ++i) {
        addTopic(*m_list, m_helps[i].title, [this, i] { open(i); });
    }
    addListTitle(*m_list, title);
    m_list->resizeHeight();
    addChild(m_list, 1);
    UIAnimation::scaleIn(m_list);
    return true;
}

// A text that is too wide moves.
static void addToMiddle(engine::Node& picture, const std::string& title, float raise,
                        FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_12) {
    constexpr float kWidest = 250;
    constexpr int kTextHeight = 20;
    constexpr float kSide = 5;
    const engine::Size& size = picture.getContentSize();
    // Leaves 5 free at both sides of the picture, up to a text width of 250: on a picture 200 wide
    // the text gets 190, on one 300 wide it gets 250.
    RZSlideText* text = RZSlideText::create(
        title, {.width = static_cast<int>(std::min(size.width - 2 * kSide, kWidest)),
                .height = kTextHeight,
                .pattern = pattern});
    const engine::Size& taken = text->getContentSize();
    text->setPosition({(size.width - taken.width) / 2, (size.height - taken.height) / 2 + raise});
    text->startInnerScheduler();
    picture.addChild(text, 1);
}

void addTopic(RZPopupWindow& list, const std::string& title, const TapAction& open,
              FontCodes::FONT_PATTERN pattern) {
    RZMenuItemSprite* button = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite("common_wide_btn_help.png"));
    addToMiddle(*button, title, 0, pattern);
    button->enableTapAnimation();
    button->setCallback(open);
    list.addHeight(5);
    // Reserves the row by hand: the button takes its position from the height reached so far, and
    // the height added after it must match the button, or the next row would overlap it.
    list.setItemPositionTo(button, FontCodes::FONT_ALIGNMENT_CENTER);
    list.addHeight(static_cast<int>(button->getContentSize().height));
    list.addChild(UtilityForLayout::packageCommonButton(button, list.getMenuButtonPriority()));
}

engine::Node* createListTitle(const std::string& title) {
    engine::Sprite* band = UtilityForLayout::safeCreateForCCSprite("common_quest_help_title.png");
    addToMiddle(*band, title, 2);
    return band;
}

void addListTitle(RZPopupWindow& list, const std::string& title) {
    list.addHeight(RZPopupWindow::MARGIN);
    list.addItem(createListTitle(title));
}

LTScrollView* addOnGround(RZPopupWindow& popup, engine::Node* body, const engine::Size& size) {
    auto* const ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    LTScrollView* const view = popup.buildScrollView(body, size.height);
    const engine::Size seen = view->getContentSize();
    // Centres the view across the ground and sets it against the top edge: a view of 260 by 180 on
    // a ground of 280 by 200 stands at 10, 20.
    view->setPosition({(size.width - seen.width) / 2, size.height - seen.height});
    ground->addChild(view);
    UtilityForList::addVerticalScrollBar(ground, view, 0, {.rightInset = 0});
    popup.addItem(ground);
    return view;
}

void MultipleHelpPopupLayer::open(size_t index) {
    if (m_page) {
        return;
    }
    SoundManager::playTapSE();
    UIAnimation::closePopup(m_list);
    // With a layer priority of 100, the list's buttons have 99, the page 90 and the page's
    // controls 89.
    m_page = HelpPopupLayer::create(
        m_helps[index], getTouchPriority() - 10,
        [this] {
            // The page has already left this layer when this runs, so the pointer must be cleared;
            // that is also what lets another topic open.
            m_page = nullptr;
            UIAnimation::showPopup(m_list);
        },
        m_pageLook);
    addChild(m_page, 2);
}

void MultipleHelpPopupLayer::closePopup() {
    SoundManager::playTapSE();
    removeFromParent();
    call(m_closed);
}

void MultipleHelpPopupLayer::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    closePopup();
}

}  // namespace UtilityForHelp
