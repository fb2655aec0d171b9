#pragma once

#include <string>

#include "engine/TextLabel.h"
#include "text/FontCodes.h"

namespace rzlayout {
class Layout;
}

// The text of every screen: the face of the current language in the sizes and colours of the font
// codes, usually with a black shadow. Once aligned in a rectangle it stays so when its text or
// position changes. Records of the text tables can be given where a text is asked for.
class RZLabelTTF : public engine::TextLabel, public FontCodes {
public:
    // White unless a colour is given. Black labels never have a shadow.
    static RZLabelTTF* createNormalFont(const std::string& text, FONT_PATTERN pattern,
                                        bool hasShadow = true);
    static RZLabelTTF* createWithColor(const std::string& text, FONT_PATTERN pattern,
                                       FONT_COLOR color, bool hasShadow = true);
    // In the place and look of the layout; for a parent that lies elsewhere, with its origin.
    static RZLabelTTF* createWithLayout(const std::string& text, const rzlayout::Layout& layout);
    static RZLabelTTF* createWithLayout(const std::string& text, const rzlayout::Layout& layout,
                                        const engine::Point& origin);
    // For sizes and colours without a code.
    static RZLabelTTF* createRZFont(const std::string& text, float size,
                                    const engine::Color3& color, bool hasShadow);

    // ---- font codes ----
    static int getFontSizeWithPattern(FONT_PATTERN pattern);
    // FONT_PATTERN_NONE when no pattern has the size.
    static FONT_PATTERN getFontPatternWithSize(int points);
    static engine::Color3 getColorFromPattern(FONT_COLOR color);
    // Whether labels of that colour usually have a shadow.
    static bool getShadowPattern(FONT_COLOR color);
    // The colours that texts can name: "black", "red", "green", "yellow" and "orange".
    static FONT_COLOR getFontColorEnum(std::string_view name);

    // ---- place ----
    // Aligns the label in the rectangle, from now on. A new position then moves the rectangle's
    // centre there.
    void setAdjust(const engine::Rect& rect, FONT_ALIGNMENT alignment);
    void resetAdjust();
    void setPosition(const engine::Point& position) override;
    // Squeezes a wider text.
    void scaleToFitWidth(float width);
    // Leaves the label out while it is far above or below the window.
    void setCutoff(bool isCutOff) { m_isCutOff = isCutOff; }

    // ---- look ----
    void setString(const std::string& text) override;
    // The first characters, at least one.
    std::string getStringLeft(int count) const;
    using TextLabel::setColor;
    void setColor(FONT_COLOR color) { setColor(getColorFromPattern(color)); }
    void setOpacity(uint8_t opacity) override;
    void setTextureRect(const engine::Rect& rect) override;
    void setFontSizeContainingShadow(float size);
    engine::Size getSizeContainShadow() const;

    // A pulse from the first colour to this one and back, driven by updateAnimation().
    void setAnimationInfo(const engine::Color3& color, float period);
    void updateAnimation(float dt);

    void visit() override;

private:
    void addShadow();
    // Where the label's centre lies when it is aligned in the rectangle.
    engine::Point alignedCenter() const;

    engine::Color3 m_baseColor;
    engine::Color3 m_pulseColor;
    float m_pulseElapsed = 0;
    float m_pulsePeriod = 0;
    bool m_isCutOff = false;
    bool m_isAdjusted = false;
    engine::Rect m_adjustRect;
    FONT_ALIGNMENT m_alignment = FONT_ALIGNMENT_CENTER;
    // A child.
    engine::TextLabel* m_shadow = nullptr;
};
