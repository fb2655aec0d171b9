#pragma once

#include <cstdint>
#include <string>

#include "engine/Node.h"
#include "text/FontCodes.h"

class RZGradientWindow;

namespace Quest {

struct HelpText {
    FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_10;
    bool isCentred = false;
};

// What stands in a help window, from its top down. The window becomes as high as that.
class HelpColumn {
public:
    explicit HelpColumn(float width);

    float width() const { return m_width; }
    // Adds a centred row; null adds nothing. Answers its middle, in case something lies over it.
    engine::Point add(engine::Node* row);
    // A text with tags. One that fits in a line stands in the middle, others if they are told to.
    void addText(const std::string& text, const HelpText& look = {});
    void addSpace(float height) { m_height += height; }
    // Somewhere in the column, seen from its top left.
    void addAt(engine::Node* node, const engine::Point& place, int depth = 1);
    // The lower end of the rows, below 0.
    float bottom() const { return -m_height; }
    // Where the rows lie, for what is put on them.
    engine::Node& node() const { return *m_rows; }

    RZGradientWindow* createWindow() const;
    // The rows alone, for a page that scrolls.
    engine::Node* createPage() const;

private:
    float m_width;
    float m_height = 0;
    engine::Ref<engine::Node> m_rows;
};

// What is left of a whole, in two lines.
void addHealth(HelpColumn& column, int64_t left, int64_t whole);

}  // namespace Quest
