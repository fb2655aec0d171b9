/*
 * Sets four labels side by side on one black row: the name, the old value, an arrow and the new
 * value. init() leaves both values empty, so show() must follow before the row tells anything; it
 * may be called again whenever the numbers change.
 */
#include "ui/stamina/ValueChangeRow.h"

#include "framework/core/TextTools.h"
#include "text/stamina_recovery_popup.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/stamina_recovery_popup.h"

ValueChangeRow::Look ValueChangeRow::staminaLook(bool hasWideDigits, bool isNameLong) {
    using namespace rzlayout::stamina_recovery_popup;
    return {isNameLong ? TRAIL_STAMINA_RECOVERY_POPUP_LABEL : STAMINA_RECOVERY_POPUP_LABLE,
            STAMINA_RECOVERY_POPUP_BASE_VALUE_LABEL, STAMINA_RECOVERY_POPUP_ARROW,
            STAMINA_RECOVERY_POPUP_VALUE_LABEL, hasWideDigits};
}

ValueChangeRow* ValueChangeRow::create(const std::string& name, const Look& look) {
    return engine::make<ValueChangeRow>(name, look);
}

bool ValueChangeRow::init(const std::string& name, const Look& look) {
    constexpr float kWidth = 266;
    constexpr float kMargin = 8;
    if (!initWithColor({0, 0, 0, 255})) {
        return false;
    }
    m_hasWideDigits = look.hasWideDigits;
    const float height = look.name.getRect().height + kMargin;
    setContentSize({kWidth, height});
    const auto add = [&](const std::string& text, const rzlayout::Layout& place) {
        // The origin's y lies half a row under the layout's centre, which brings each label to the
        // middle of the row: a centre of 200 and a height of 28 give 186, and 200 - 186 is 14.
        const engine::Point origin{0, place.getCenterPoint().y - height / 2};
        RZLabelTTF* label = RZLabelTTF::createWithLayout(text, place, origin);
        addChild(label);
        return label;
    };
    add(name, look.name);
    m_before = add("", look.before);
    add(rzresource::stamina_recovery_popup::STAMINA_RECOVERY_POPUP_ALLOW, look.arrow);
    m_after = add("", look.after);
    return true;
}

void ValueChangeRow::show(int64_t before, int64_t after, FONT_COLOR afterColor) {
    // Wide digits are made from an int, so such values must fit one.
    const auto write = [this](int64_t value) {
        return m_hasWideDigits ? UtilityForKorvel::integerToZenkakuString(static_cast<int>(value))
                               : std::to_string(value);
    };
    m_before->setString(write(before));
    m_after->setString(write(after));
    m_after->setColor(afterColor);
}
