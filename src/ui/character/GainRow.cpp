/*
 * Shows a name at the left and a number at the right of a row. While there is a loss, each period
 * of 4 seconds starts with 2 seconds of the loss in red, followed by 2 of the gain. The setters
 * store values and call write, which alone fills the labels; update moves the clock and calls
 * write only when the turn changes.
 */
#include "ui/character/GainRow.h"

#include <cmath>

#include "ui/label/RZLabelTTF.h"
#include "ui/util/NodeTree.h"
#include "ui/util/NumberText.h"

namespace {

constexpr float kPeriod = 4;

}  // namespace

GainRow* GainRow::create(const engine::Size& size, const Look& look) {
    return engine::make<GainRow>(size, look);
}

bool GainRow::init(const engine::Size& size, const Look& look) {
    if (!Node::init()) {
        return false;
    }
    m_look = look;
    setContentSize(size);
    const auto add = [&](float x, const engine::Point& anchor) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont("", look.pattern);
        UtilityForKorvel::addChildAt(this, label, {x, size.height / 2}, anchor);
        return label;
    };
    m_name = add(0, {0, 0.5f});
    m_value = add(size.width, {1, 0.5f});
    write();
    scheduleUpdate();
    return true;
}

void GainRow::show(int64_t gain, int64_t loss) {
    // Calling this again with the same numbers changes nothing, so the turns don't start over.
    if (gain != m_gain || loss != m_loss) {
        m_gain = gain;
        m_loss = loss;
        m_time = 0;
        write();
    }
}

void GainRow::showShort(int64_t value, bool isShort) {
    m_gain = value;
    m_isShort = isShort;
    write();
}

void GainRow::update(float dt) {
    // Keeps the time below the period without losing the remainder: 3.9 + 0.2 becomes 0.1.
    m_time = std::fmod(m_time + dt, kPeriod);
    if (const bool isLossShown = m_loss > 0 && m_time < kPeriod / 2; isLossShown != m_isLossShown) {
        write();
    }
}

void GainRow::write() {
    m_isLossShown = m_loss > 0 && m_time < kPeriod / 2;
    const auto color =
        m_isLossShown || m_isShort ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_NORMAL;
    m_name->setString(m_isLossShown ? m_look.lossName : m_look.name);
    m_value->setString(UtilityForKorvel::bigintToString10Digits(m_isLossShown ? m_loss : m_gain));
    // A value that is too small reddens the number only; the name turns red just for a loss.
    m_name->setColor(m_isLossShown ? color : FontCodes::FONT_COLOR_NORMAL);
    m_value->setColor(color);
}
