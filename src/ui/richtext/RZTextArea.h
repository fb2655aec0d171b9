#pragma once

#include <string>
#include <vector>

#include "engine/Sprite.h"
#include "text/FontCodes.h"
#include "ui/richtext/LineBreakType.h"
#include "ui/richtext/TextAreaImageObject.h"

namespace rzlayout {
class Layout;
}

// A text of several rows in a box, with the tags of rich texts. Its position is the box's centre.
class RZTextArea : public engine::Sprite, public FontCodes {
public:
    struct Style {
        FONT_PATTERN pattern = FONT_PATTERN_12;
        FONT_COLOR color = FONT_COLOR_NORMAL;
        FONT_ALIGNMENT alignment = FONT_ALIGNMENT_LEFT;
        FONT_VERTICAL_ALIGNMENT verticalAlignment = FONT_VERTICAL_ALIGNMENT_TOP;
        // Between the rows, 2 points more than are seen.
        float lineSpace = 0;
        AUTO_LINE_BREAK_TYPE breakType = AUTO_LINE_BREAK_CHARACTERS;
        bool hasShadow = true;
        // Players write no tags: their texts are shown as they are.
        bool isPlain = false;
    };

    static RZTextArea* createTextArea(const std::string& text, const engine::Size& size,
                                      const Style& style);
    // In the place and look of the layout; for a parent that lies elsewhere, with its origin.
    static RZTextArea* createTextArea(const std::string& text, const rzlayout::Layout& layout,
                                      const engine::Point& origin = {},
                                      AUTO_LINE_BREAK_TYPE breakType = AUTO_LINE_BREAK_CHARACTERS);
    // As high as the text.
    static RZTextArea* createTextAreaAutoResizeHeight(const std::string& text, float width,
                                                      const Style& style);

    void setString(const std::string& text);
    void setString(const std::string& text, FONT_COLOR color);
    void setStringAndAutoResizeHeight(const std::string& text, FONT_COLOR color, float width);
    const std::string& getString() const { return m_text; }

    // The pieces that can be tapped, in the order of the text.
    const std::vector<TextAreaImageObject>& getImageObjects() const { return m_imageObjects; }
    // The one at a place on the screen, or null.
    const TextAreaImageObject* findImageObject(const engine::Point& inWorld) const;

    void setContentSize(const engine::Size& size) override;
    // Fades the text too.
    void setOpacity(uint8_t opacity) override;

private:
    void rebuild();
    void placeText();

    Style m_style;
    std::string m_text;
    // A child.
    engine::Node* m_textNode = nullptr;
    std::vector<TextAreaImageObject> m_imageObjects;
};
