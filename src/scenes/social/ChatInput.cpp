/*
 * Runs the chat's input bar: a text box that grows, a button to post, and a picker of stamps that
 * takes turns with the keyboard. Texts, stamps and changes of height go out through m_events; the
 * bar sends nothing itself. After a text has gone out, the post button stays hidden until the
 * owner calls clear or the player types. m_stamps is null while the picker is closed, and the
 * buttons, the keyboard's handling and the toggle go by it.
 */
#include "scenes/social/ChatInput.h"

#include <algorithm>
#include <cmath>

#include "data/social/ChatStamps.h"
#include "engine/ColorLayer.h"
#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/Sprite.h"
#include "engine/TextLabel.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Utf8.h"
#include "framework/platform/KeyboardHeight.h"
#include "scenes/social/ChatLine.h"
#include "sound/SoundManager.h"
#include "text/alliance_top.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItem.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupEditBox.h"
#include "ui/widgets/StampPicker.h"

using engine::Node;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr float kStampsHeight = 165;
constexpr float kFontSize = 14;
constexpr float kBoxHeight = 30;

// Blank are the wide space and the characters from tab to space, so a text of line breaks and
// spaces cannot be posted, nor can an empty one. One other character is enough to make it a text.
bool isBlank(const std::string& text) {
    constexpr char32_t kWideSpace = 0x3000;
    for (Utf8Stepper stepper(text); stepper.next();) {
        const char32_t letter = stepper.character();
        if (letter != kWideSpace && (letter > ' ' || letter < '\t')) {
            return false;
        }
    }
    return true;
}

// Measured by laying out a label of fixed width and open height, so that long lines wrap and
// count.
float heightOf(const std::string& text) {
    constexpr float kRowWidth = 230;
    return engine::TextLabel::create(text, KorvelCommon::m_font_normal, kFontSize, {kRowWidth, 0})
        ->getContentSize()
        .height;
}

}  // namespace

ChatInput* ChatInput::create(Events events) {
    return engine::make<ChatInput>(std::move(events));
}

bool ChatInput::init(Events events) {
    if (!Layer::init()) {
        return false;
    }
    m_events = std::move(events);
    m_footer = Node::create();
    addChild(m_footer);
    const float middle = UtilityForKorvel::getGameWindowCenter().x;
    Sprite* low = safeCreateForCCSprite("chat_footer_stamp.png");
    low->setAnchorPoint({0.5f, 1});
    low->setPosition({middle, HEIGHT});
    m_footer->addChild(low);
    Sprite* band = safeCreateForCCSprite("chat_footer.png");
    band->setAnchorPoint({0.5f, 1});
    band->setPosition({middle, HEIGHT});
    m_footer->addChild(band, 1);
    // Kept because raise hides the band while the bar stands above the lower edge.
    m_band = band;
    m_box = RZPopupTextViewEditBox::create("chat_input_field.png");
    m_box->setPlaceHolder(rzresource::alliance_top::CHAT_PLACEHOLDER);
    m_box->setMaxLength(ChatLine::LONGEST);
    m_box->setFont(KorvelCommon::m_font_normal, kFontSize);
    m_box->setDelegate(this);
    m_box->setAnchorPoint({0, 0});
    m_box->setPosition({middle - 156, (HEIGHT - kBoxHeight) / 2});
    m_footer->addChild(m_box, 2);
    addButtons();
    return true;
}

void ChatInput::onEnter() {
    Layer::onEnter();
    m_box->updateEditBoxPosition();
    KeyboardHeight::observe(whileAlive(this, [this](float pixels) { keyboardMoved(pixels); }));
}

void ChatInput::onExit() {
    // Observing starts on entering and stops here, so the keyboard does not move a bar that is off
    // the screen.
    KeyboardHeight::stop();
    Layer::onExit();
}

void ChatInput::addButtons() {
    const float left = UtilityForKorvel::getGameWindowCenter().x - 160;
    const auto add = [left](const char* file, float x, std::function<void()> tap) {
        auto* button = RZMenuItemSprite::createWithFileName(file);
        button->setPosition({left + x, HEIGHT / 2});
        button->enableTapAnimation();
        button->setCallback(std::move(tap));
        return button;
    };
    // This button and the next share one place; refreshButtons shows one of them at a time.
    m_toStamps = add("chat_btn_stamp.png", 258, [this] { toggleStamps(); });
    m_toText = add("chat_btn_chat.png", 258, [this] {
        // Closing the stamps also ends editing, so editing has to start after it.
        toggleStamps();
        m_box->startEditing();
    });
    m_post = add("chat_btn_submit.png", 298, [this] { post(); });
    RZMenu* menu = RZMenu::create({m_toStamps, m_toText, m_post});
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    m_footer->addChild(menu, 2);
    refreshButtons();
}

void ChatInput::refreshButtons() {
    m_toStamps->setVisible(!m_stamps);
    m_toText->setVisible(m_stamps);
    m_post->setVisible(!m_isPosted && !isBlank(m_box->getText()));
}

// ---- a text -------------------------------------------------------------------------------------

// The keyboard takes the place of the stamps.
void ChatInput::editBoxEditingDidBegin(engine::EditBox*) {
    // Without this test raise(0) would drop a bar that is in its place already.
    if (m_stamps) {
        closeStamps();
    }
}

void ChatInput::editBoxTextChanged(engine::EditBox*, const std::string&) {
    m_isPosted = false;
    refreshButtons();
    fitBox();
}

void ChatInput::editBoxEditingDidEnd(engine::EditBox*) {
    refreshButtons();
}

void ChatInput::post() {
    if (const std::string text = m_box->getText(); !isBlank(text)) {
        // Set before the event, so that a clear called from within it has the last word. It also
        // hides the button against a second tap.
        m_isPosted = true;
        refreshButtons();
        m_events.text(text);
    }
}

void ChatInput::clear(const std::string& text) {
    m_isPosted = false;
    // Only the text that was sent is removed. If "hi" was sent and the box holds "hi all" by now,
    // the player's words stay.
    if (m_box->getText() == text) {
        m_box->setText("");
        fitBox();
    }
    refreshButtons();
}

// Divides the text's height by that of one row, which is measured once and kept. With a row of 17,
// a text 50 high gives 2.94, rounded to 3; an empty text has 0 rows.
int ChatInput::countRows(const std::string& text) {
    static const float row = heightOf("あ");
    return text.empty() ? 0 : static_cast<int>(std::lround(heightOf(text) / row));
}

// ---- stamps -------------------------------------------------------------------------------------

void ChatInput::toggleStamps() {
    SoundManager::playTapSE();
    if (m_stamps) {
        closeAll();
        return;
    }
    // The keyboard has to go before the picker comes. Once m_stamps is set, keyboardMoved ignores
    // what it reports, so its leaving does not lower the bar.
    m_box->termEditing();
    const engine::Size size{298, kStampsHeight - 1};
    constexpr float kBelowBox = 22;  // which hangs over the list's upper edge
    m_stamps = StampPicker::create(
        size, ChatStamps::ofAlliance().ids(), [this](int stamp) { pick(stamp); }, kBelowBox);
    m_stamps->setPosition({UtilityForKorvel::getGameWindowCenter().x - size.width / 2, 0});
    addChild(m_stamps, 3);
    raise(kStampsHeight);
    refreshButtons();
}

// The first tap shows it large, the second sends it.
void ChatInput::pick(int stamp) {
    constexpr engine::Size kSize{298, 117};
    constexpr int kDarkness = 127;
    // m_picked is not reset by sending, so further taps send the stamp again until the preview is
    // closed or another stamp is picked.
    if (stamp == m_picked) {
        m_events.stamp(stamp);
        return;
    }
    if (m_preview) {
        m_preview->removeFromParent();
    }
    m_picked = stamp;
    engine::ColorLayer* plate = engine::ColorLayer::create({0, 0, 0, kDarkness});
    plate->setContentSize(kSize);
    plate->setPosition(
        {UtilityForKorvel::getGameWindowCenter().x - kSize.width / 2, kStampsHeight + HEIGHT});
    Sprite* picture = safeCreateForCCSprite(ChatStamps::fileOf(stamp));
    picture->setPosition({kSize.width / 2, kSize.height / 2});
    plate->addChild(picture);
    // A tap on the large picture sends the stamp too.
    RZMenuItem* area = RZMenuItem::create([this, stamp] { m_events.stamp(stamp); });
    area->setContentSize(picture->getContentSize());
    area->setPosition(picture->getPosition());
    auto* close = RZMenuItemSprite::createWithFileName("chat_btn_close.png");
    close->setPosition({kSize.width - close->getContentSize().width / 2,
                        kSize.height - close->getContentSize().height / 2});
    close->setCallback([this] {
        // Forgetting the pick makes the next tap on the same stamp show it again instead of
        // sending it.
        m_picked = 0;
        std::exchange(m_preview, nullptr)->removeFromParent();
    });
    RZMenu* menu = RZMenu::create({area, close});
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    plate->addChild(menu, 1);
    addChild(plate, 4);
    m_preview = plate;
}

void ChatInput::closeAll() {
    m_box->termEditing();
    closeStamps();
}

void ChatInput::closeStamps() {
    m_picked = 0;
    // Both pointers are emptied here, before refreshButtons looks at m_stamps to choose the
    // button.
    for (Node** part : {&m_stamps, &m_preview}) {
        if (Node* open = std::exchange(*part, nullptr)) {
            open->removeFromParent();
        }
    }
    raise(0);
    refreshButtons();
}

// ---- its height ---------------------------------------------------------------------------------

void ChatInput::raise(float height) {
    m_height = height;
    m_footer->setPosition({0, height});
    m_band->setVisible(height <= 0);
    fitBox();
}

void ChatInput::fitBox() {
    constexpr float kMargin = 6;
    // An empty box counts as 0 rather than as one row. A text 50 high makes the box 56 and reports
    // 26 extra; one of 17 needs 23, so the box stays at 30 and the extra is 0.
    const float text = m_box->getText().empty() ? 0 : m_box->getTextContentSize().height + kMargin;
    const float height = std::max(kBoxHeight, text);
    m_box->setContentSize({m_box->getContentSize().width, height});
    m_box->updateEditBoxPosition();
    m_events.raised(m_height, height - kBoxHeight);
}

void ChatInput::keyboardMoved(float pixels) {
    constexpr float kUp = 100;
    constexpr float kDialog = 40;
    engine::Director& director = engine::Director::instance();
    if (m_stamps) {
        return;
    }
    // A height of 100 or less, after scaling, counts as no keyboard, and the bar goes back to the
    // lower edge.
    if (pixels / director.getContentScaleFactor() <= kUp) {
        raise(0);
        return;
    }
    const engine::Rect& view = engine::GLView::instance().getViewport();
    const float scale = view.height / UtilityForKorvel::getWinSize().height;
    // Turns screen pixels into the game's units, less the part below the view. With a view 960
    // high starting at 100 and a window of 480 the scale is 2, so 700 pixels give 600 / 2 - 40 =
    // 260. The bar never goes below 0.
    raise(std::max(0.0f, (pixels - view.y) / scale - kDialog));
}
