#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "text/FontCodes.h"
#include "ui/richtext/LineBreakType.h"
#include "ui/richtext/TextAreaImageObject.h"

class RichTextRows;
struct RichTextTag;

// Turns a rich text into a node with all its rows: texts in several colours, icons, pictures, and
// pieces that can be tapped. One parser reads one text.
class RZTextParser : public FontCodes {
public:
    struct Style {
        // Below 0 for no limit.
        int maxWidth = -1;
        FONT_COLOR baseColor = FONT_COLOR_BLACK;
        FONT_PATTERN fontType = FONT_PATTERN_10;
        FONT_ALIGNMENT textAlignment = FONT_ALIGNMENT_LEFT;
        FONT_ALIGNMENT imageAlignment = FONT_ALIGNMENT_CENTER;
        bool hasShadow = true;
        // Between the rows; may be negative.
        float lineSpace = 0;
        // Players write no tags: their texts are shown as they are.
        bool isPlain = false;
    };

    explicit RZTextParser(const Style& style) : m_style(style) {}

    void parse(std::string_view text, AUTO_LINE_BREAK_TYPE breakType = AUTO_LINE_BREAK_CHARACTERS);

    // As wide as the limit, if there is one, and as high as the text.
    engine::Node* getParsedNode() const { return m_node; }
    int getWidth() const { return m_width; }
    int getHeight() const { return m_height; }
    const std::vector<TextAreaImageObject>& getImageObjects() const { return m_imageObjects; }

    // The rule that texts of the current language follow.
    static AUTO_LINE_BREAK_TYPE getCurrentLanguageAutoLineBreakType();
    // While this is set, what stands between <hidden> and </hidden> is left out.
    static void setHidesSections(bool hides) { s_hidesSections = hides; }
    // Breaks a long identifier into lines.
    static void deviceIDnewLine(std::string& text);

private:
    void read(std::string_view text, RichTextRows& rows);
    void readTag(const RichTextTag& tag, RichTextRows& rows);
    void addIcon(const RichTextTag& tag, RichTextRows& rows) const;
    void addCharacters(const RichTextTag& tag, RichTextRows& rows);
    // A text of its own above the tag's button.
    void addComment(const RichTextTag& tag, RichTextRows& rows);
    // A picture that can be tapped, if the tag has one.
    void addImageObject(const RichTextTag& tag, RichTextRows& rows);

    static bool s_hidesSections;

    Style m_style;
    engine::Ref<engine::Node> m_node;
    int m_width = 0;
    int m_height = 0;
    std::vector<TextAreaImageObject> m_imageObjects;
};
