#pragma once

#include <string>
#include <vector>

#include "engine/ColorLayer.h"
#include "text/FontCodes.h"
#include "ui/richtext/LineBreakType.h"

namespace engine {
class NineSlice;
}
class RZTextArea;
struct TextAreaImageObject;

// The coloured box around a text in a popup. Further nodes can be stacked on the text.
class RZPopupBoxSprite : public engine::GradientLayer, public FontCodes {
public:
    enum BACKGROUND_COLOR {
        BEIGE,
        BROWN,
        // Clear, with a border.
        BORDER,
        BROWN_RED_TEXT,
        BROWN_WHITE_TEXT,
        CLEAR,
    };
    struct Style {
        FONT_PATTERN pattern = FONT_PATTERN_12;
        BACKGROUND_COLOR background = BEIGE;
        FONT_ALIGNMENT alignment = FONT_ALIGNMENT_LEFT;
        AUTO_LINE_BREAK_TYPE breakType = AUTO_LINE_BREAK_CHARACTERS;
        // Beside the text, on both sides together, and above and below it.
        float widthMargin = 16;
        float heightMargin = 16;
        // Players write no tags: their texts are shown as they are, in one colour.
        bool isPlain = false;
        FONT_COLOR plainColor = FONT_COLOR_BLACK;
    };

    // Null for an unknown background.
    static RZPopupBoxSprite* create(const std::string& text, const engine::Size& size,
                                    const Style& style);

    bool init(const std::string& text, const engine::Size& size, const Style& style);
    using GradientLayer::init;

    // What can be tapped in the text.
    const std::vector<TextAreaImageObject>& getImageObjects() const;
    // Shows another text, in black.
    void setString(const std::string& text);
    // Makes the box as high as its text needs.
    void resizeHeightForLabel();
    void alignCenter();
    void alignTopLeft();
    // On top of what is there; the box grows by the node's height.
    void addItem(engine::Node* node);

    void setContentSize(const engine::Size& size) override;

private:
    float m_heightMargin = 0;
    // Children.
    RZTextArea* m_textArea = nullptr;
    engine::NineSlice* m_border = nullptr;
};
