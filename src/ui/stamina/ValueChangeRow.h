#pragma once

#include <string>

#include "engine/ColorLayer.h"
#include "text/FontCodes.h"

namespace rzlayout {
class Layout;
}
class RZLabelTTF;

// A row of a popup that says what a value is and what it will be: "Stamina 10 -> 60".
class ValueChangeRow : public engine::ColorLayer, public FontCodes {
public:
    // Of these layouts only the places across and the looks count.
    struct Look {
        const rzlayout::Layout& name;
        const rzlayout::Layout& before;
        const rzlayout::Layout& arrow;
        const rzlayout::Layout& after;
        bool hasWideDigits = false;
    };
    // As the popups that recover stamina have it; a long name has smaller letters.
    static Look staminaLook(bool hasWideDigits = false, bool isNameLong = false);
    static ValueChangeRow* create(const std::string& name, const Look& look);

    bool init(const std::string& name, const Look& look);
    using ColorLayer::init;

    void show(int64_t before, int64_t after, FONT_COLOR afterColor = FONT_COLOR_NORMAL);

private:
    bool m_hasWideDigits = false;
    // Children.
    RZLabelTTF* m_before = nullptr;
    RZLabelTTF* m_after = nullptr;
};
