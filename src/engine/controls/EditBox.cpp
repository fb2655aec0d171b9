/*
 * Shows an editable text in one label and a placeholder in another, and leaves the typing to the
 * phone's dialog. A finished tap reaches touchDownAction(), which opens the dialog with
 * m_settings; the typed text comes back to takeResult(), which shows it and tells the delegate.
 * The setters for text, fonts and colours write both to m_settings and to a label, so that box and
 * dialog agree. They use the labels unchecked, so initWithSizeAndBackgroundSprite() has to run
 * first.
 */
#include "engine/controls/EditBox.h"

#include <algorithm>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/NineSlice.h"
#include "engine/TextLabel.h"
#include "framework/core/LTFontLoader.h"
#include "framework/core/Utf8.h"

namespace engine {
namespace {

// The text's distance from the box's edges, in points.
constexpr float kLeftMargin = 4;
constexpr float kFontMargin = 12;

// Puts red in the highest of three bytes and blue in the lowest: {166, 166, 166} becomes 0xA6A6A6.
int toRgb(const Color3& color) {
    return color.r << 16 | color.g << 8 | color.b;
}

}  // namespace

EditBox* EditBox::create(const Size& size, NineSlice* normal, NineSlice* pressed,
                         NineSlice* disabled, int alignment) {
    // The Ref owns the new box, so a failed init releases it on the early return.
    const auto box = Ref<EditBox>::adopt(new EditBox());
    if (!box->initWithSizeAndBackgroundSprite(size, normal, alignment)) {
        return nullptr;
    }
    if (pressed) {
        box->setBackground(State::Highlighted, pressed);
    }
    if (disabled) {
        box->setBackground(State::Disabled, disabled);
    }
    return autoreleased(box);
}

bool EditBox::initWithSizeAndBackgroundSprite(const Size& size, NineSlice* background,
                                              int alignment) {
    if (!initWithBackground(background)) {
        return false;
    }
    // The first font size follows from the height: a box 40 points high gets 28.
    const float fontSize = size.height - kFontMargin;
    const auto horizontal = static_cast<TextAlignment>(std::clamp(alignment, 0, 2));
    // m_label gets the box's width but no height, because fitText() compares the height its text
    // takes with the height of the box.
    m_label = TextLabel::create("", "", fontSize, {size.width, 0}, horizontal,
                                VerticalTextAlignment::Center);
    m_placeholder =
        TextLabel::create("", "", fontSize, size, horizontal, VerticalTextAlignment::Center);
    for (TextLabel* label : {m_label, m_placeholder}) {
        label->setAnchorPoint({0, 0.5f});
        addChild(label);
    }
    m_placeholder->setVisible(false);
    setPlaceholderFontColor({166, 166, 166});
    m_settings.alignment = alignment;
    setFont("", fontSize);
    setZoomOnTouchDown(false);
    // This comes after the labels are made, so that setContentSize() finds them and can place
    // them.
    setPreferredSize(size);
    // The dialog opens when the finger is lifted inside the box, despite the callback's name.
    addCallback(ControlEvent::TouchUpInside, {this, &EditBox::touchDownAction});
    return true;
}

void EditBox::setText(const std::string& text) {
    m_settings.text = text;
    showText();
}

void EditBox::showText() {
    const std::string& text = m_settings.text;
    const bool isMasked = m_settings.inputFlag == static_cast<int>(InputFlag::Password);
    m_placeholder->setVisible(text.empty());
    m_label->setVisible(!text.empty());
    // The stars are for display only: m_settings keeps the real text for getText() and the dialog.
    // Counting characters instead of bytes gives one star for a letter that takes two bytes in
    // UTF-8.
    m_label->setString(isMasked ? std::string(utf8Length(text), '*') : text);
    fitText();
}

// A text that is too long gets smaller, unless its box grows with it.
void EditBox::fitText() {
    constexpr float kSmallest = 8;
    if (m_settings.inputMode == static_cast<int>(InputMode::Any)) {
        return;
    }
    // Each fit starts again from the size given to setFont(), so a shorter text regains its full
    // size. From 28 the loop tries 27, 26 and so on, and stops at 8 even if the text is still too
    // high.
    float size = m_fontSize;
    m_label->setFontSize(size);
    while (size > kSmallest && m_label->getContentSize().height > getContentSize().height) {
        m_label->setFontSize(--size);
    }
}

void EditBox::setPlaceHolder(const std::string& text) {
    m_settings.title = text;
    m_placeholder->setString(text);
    m_placeholder->setVisible(m_settings.text.empty());
}

void EditBox::setFont(const std::string& name, float size) {
    const std::string file = lussetBase::LTFontLoader::getImp()->getTypeface(name);
    // The dialog gets the typeface that the loader finds, or the plain name if it finds none; its
    // size is in pixels, so 28 points at a scale of 2 become 56.
    m_settings.font = file.empty() ? name : file;
    m_settings.fontSize = size * GLView::instance().getScale();
    m_label->setFontName(name);
    if (size > 0) {
        m_label->setFontSize(size);
        m_fontSize = size;
    }
    // The placeholder follows the text's font, so a font of its own must be set after this call.
    setPlaceholderFont(name, size);
}

void EditBox::setPlaceholderFont(const std::string& name, float size) {
    m_placeholder->setFontName(name);
    if (size > 0) {
        m_placeholder->setFontSize(size);
    }
}

void EditBox::setFontColor(const Color3& color) {
    m_settings.textColor = toRgb(color);
    m_label->setColor(color);
}

void EditBox::setPlaceholderFontColor(const Color3& color) {
    m_settings.placeholderColor = toRgb(color);
    m_placeholder->setColor(color);
}

void EditBox::setInputFlag(InputFlag flag) {
    m_settings.inputFlag = static_cast<int>(flag);
    showText();
}

// Turns points counted from the bottom into pixels counted from the top. With scale 2, design
// height 480, a top bar of 20, no side bar and a centred anchor, the rectangle (100, 200, 120, 40)
// becomes 240 by 80 pixels at x = 200 - 120 = 80 and y = 280 * 2 + 20 - 40 = 540. The anchor is
// read now, so changing it later doesn't move the dialog.
void EditBox::setEditDialogRect(const Rect& rect) {
    const GLView& view = GLView::instance();
    const float scale = view.getScale();
    const Rect& viewport = view.getViewport();
    const float topBar = view.getFrameSize().height - viewport.maxY();
    const Point anchor = getAnchorPoint();
    m_settings.width = static_cast<int>(rect.width * scale);
    m_settings.height = static_cast<int>(rect.height * scale);
    m_settings.x = static_cast<int>(rect.x * scale + viewport.x - anchor.x * m_settings.width);
    m_settings.y = static_cast<int>((view.getDesignSize().height - rect.y) * scale + topBar -
                                    (1 - anchor.y) * m_settings.height);
}

void EditBox::setEditDialogFontColor(const Color3& color) {
    m_settings.dialogTextColor = toRgb(color);
}

void EditBox::setEditDialogFontBackgroundColor(const Color3& color) {
    m_settings.dialogColor = toRgb(color);
}

// Plays a touch at the box's centre through the button's own handlers, so a box that refuses
// touches doesn't open the dialog.
void EditBox::startEditing() {
    const Size& size = getContentSize();
    const Point center = convertToWorldSpace({size.width / 2, size.height / 2});
    const Ref<Touch> touch =
        Ref<Touch>::adopt(new Touch(0, Director::instance().convertToGL(center)));
    if (ccTouchBegan(touch)) {
        ccTouchEnded(touch);
    }
}

void EditBox::touchDownAction(Control*) {
    m_isEditing = true;
    if (m_delegate) {
        m_delegate->editBoxEditingDidBegin(this);
    }
    // Goes to each registered InputDelegate, this box included, which passes it on to m_delegate.
    // The info is empty, so listeners can't take the keyboard's place from it.
    InputDispatcher::instance().keyboardWillShow({});
    TextDialog::open(m_settings, {this, &EditBox::takeResult});
}

void EditBox::takeResult(const std::string& text) {
    // A delegate may remove the box from its parent during these calls; this reference keeps it
    // alive until the last one. m_delegate is tested before each call because the one before may
    // have cleared it.
    const Ref<EditBox> kept = this;
    m_isEditing = false;
    setText(text);
    if (m_delegate) {
        m_delegate->editBoxTextChanged(this, m_settings.text);
    }
    if (m_delegate) {
        m_delegate->editBoxEditingDidEnd(this);
    }
    if (m_delegate) {
        m_delegate->editBoxReturn(this);
    }
}

// Only asks the dialog to close; m_isEditing stays set until takeResult() has the text.
void EditBox::termEditing() {
    if (m_isEditing) {
        TextDialog::close();
    }
}

Size EditBox::getTextContentSize() const {
    return m_label->getContentSize();
}

bool EditBox::isLabelVisible() const {
    return m_label->isVisible();
}

void EditBox::setLabelVisible(bool isVisible) {
    m_label->setVisible(isVisible);
}

bool EditBox::isPlaceHolderLabelVisible() const {
    return m_placeholder->isVisible();
}

void EditBox::setPlaceHolderLabelVisible(bool isVisible) {
    m_placeholder->setVisible(isVisible);
}

void EditBox::setContentSize(const Size& size) {
    ControlButton::setContentSize(size);
    for (TextLabel* label : {m_label, m_placeholder}) {
        // A size set before the labels exist finds null here. Later, a box 40 high puts both at
        // (4, 20), the middle of their left edges.
        if (label) {
            label->setPosition({kLeftMargin, size.height / 2});
        }
    }
}

void EditBox::onExit() {
    termEditing();
    ControlButton::onExit();
}

// Each box is registered as an InputDelegate, so its delegate hears of the keyboard even when
// another box is being edited.
void EditBox::keyboardWillShow(const KeyboardInfo& info) {
    if (m_delegate) {
        m_delegate->keyboardWillShow(info);
    }
}

void EditBox::keyboardDidShow(const KeyboardInfo& info) {
    if (m_delegate) {
        m_delegate->keyboardDidShow(info);
    }
}

void EditBox::keyboardWillHide(const KeyboardInfo& info) {
    if (m_delegate) {
        m_delegate->keyboardWillHide(info);
    }
}

void EditBox::keyboardDidHide(const KeyboardInfo& info) {
    if (m_delegate) {
        m_delegate->keyboardDidHide(info);
    }
}

}  // namespace engine
