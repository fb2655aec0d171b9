#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "ui/richtext/RZTextParser.h"

// Breaks a text into rows and stacks them, with pictures between them.
class RichTextRows : public FontCodes {
public:
    RichTextRows(const RZTextParser::Style& style, AUTO_LINE_BREAK_TYPE breakType);

    // For the characters that follow; an unknown one is the base colour.
    void setColor(FONT_COLOR color) { m_color = color > 0 ? color : m_style.baseColor; }
    FONT_COLOR getColor() const { return m_color; }
    void setBreakType(AUTO_LINE_BREAK_TYPE breakType) { m_breakType = breakType; }
    AUTO_LINE_BREAK_TYPE getBreakType() const { return m_breakType; }

    void addCharacter(std::string_view character);
    // A picture as high as the font, in the row.
    void addIcon(engine::Node* icon);
    // At a line feed; an empty row keeps its height.
    void breakLine();
    // Closes the row if there is anything in it.
    void endRow();
    // A row that is no text, below the closed ones.
    void addRow(engine::Node* node, FONT_ALIGNMENT alignment);

    // All rows in one node, once the last is closed.
    engine::Node* build(int& width, int& height) const;

private:
    // One colour, or an icon.
    struct Piece {
        std::string text;
        FONT_COLOR color = {};
        engine::Ref<engine::Node> icon;
    };
    struct Line {
        std::vector<Piece> pieces;
        float width = 0;  // measured, when the breaks go by it
        int units = 0;    // half characters, when they go by those

        bool isEmpty() const { return pieces.empty(); }
    };
    struct Row {
        engine::Ref<engine::Node> node;
        FONT_ALIGNMENT alignment;
    };

    bool isMeasured() const { return m_breakType >= AUTO_LINE_BREAK_WORDS; }
    float measure(std::string_view text);
    static void append(Line& line, std::string_view text, FONT_COLOR color);
    void put(std::string_view character, FONT_COLOR color);
    void putIcon(engine::Node* icon);
    void breakBefore(std::string_view character);
    void placeWord();
    void finishLine();

    const RZTextParser::Style& m_style;
    AUTO_LINE_BREAK_TYPE m_breakType;
    float m_fontSize;
    int m_mostUnits;
    std::unordered_map<std::string, float> m_widths;

    FONT_COLOR m_color;
    Line m_line;
    // The word that is being read, when only whole words move to the next row.
    Line m_word;
    std::vector<Row> m_rows;
};
