/*
 * Paints one text panel over the frame that the application has just drawn. Each call asks Java
 * for the line being typed and, only without one, for the toast, passing it the monotonic time.
 * The panel is kept between calls and built anew only when the text differs; no text drops it.
 */
#include "phone/Overlay.h"

#include "engine/ColorLayer.h"
#include "engine/JavaClass.h"
#include "engine/TextLabel.h"
#include "engine/gl/Renderer.h"
#include "framework/core/Clock.h"

namespace {

constexpr float kWidth = 280;
constexpr float kMargin = 10;
constexpr float kCentreX = 160;
constexpr float kMessageY = 60;
constexpr float kTypingY = 360;

const engine::JavaClass g_textDialog("jp/co/wenara/engine/TextDialog");
const engine::JavaClass g_toast("jp/co/wenara/phone/Toast");

engine::Node* makePanel(const std::string& text, float y) {
    engine::TextLabel* const label =
        engine::TextLabel::create(text, "sans", 12, {kWidth - 2 * kMargin, 0});
    // The panel grows with its text: a label 32 high gives a panel of 280 x 52, and its x becomes
    // 160 - 140 = 20.
    const engine::Size size{kWidth, label->getContentSize().height + 2 * kMargin};
    engine::ColorLayer* const panel = engine::ColorLayer::create({30, 30, 40, 230}, size);
    panel->setPosition({kCentreX - size.width / 2, y});
    label->setPosition({size.width / 2, size.height / 2});
    panel->addChild(label);
    return panel;
}

}  // namespace

void Overlay::draw() {
    const auto typed = g_textDialog.call<std::string>("shown");
    const auto text =
        typed ? typed : g_toast.call<std::string>("current", Clock::monotonicMicroseconds());
    if (text != m_text) {
        m_text = text;
        m_panel = text ? makePanel(*text, typed ? kTypingY : kMessageY) : nullptr;
    }
    if (m_panel) {
        m_panel->visit();
        engine::Renderer::instance().flush();
    }
}
