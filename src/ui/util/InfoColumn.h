#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"
#include "text/FontCodes.h"

// Lays headings, texts and icons one below the other, for what is told in a scrolling popup.
class InfoColumn : public FontCodes {
public:
    explicit InfoColumn(float width, FONT_ALIGNMENT lines = FONT_ALIGNMENT_LEFT);

    // In the middle.
    void addNode(engine::Node* node, float gap = 8);
    void addPicture(const std::string& file, float gap = 8);
    // In the middle of a plate.
    void addHeading(const std::string& text);
    // A line, which slides where it is too long.
    void addText(const std::string& text, FONT_PATTERN pattern = FONT_PATTERN_12,
                 FONT_COLOR color = FONT_COLOR_NORMAL);
    // Such a line beside a sign.
    void addRow(engine::Node* sign, const std::string& text);
    // Four in a row, as many rows as it takes.
    void addIcons(const std::vector<engine::Node*>& icons);
    void addGap(float height) { m_height += height; }
    // Behind all that is there so far.
    void addBlackGround();

    // The column, as high as all that is in it.
    engine::Node* build();

private:
    void place(engine::Node* node, float x, float fromTop, const engine::Point& anchor);

    const float m_width;
    const FONT_ALIGNMENT m_lines;
    float m_height = 0;
    // With their distance from the top as y.
    std::vector<engine::Ref<engine::Node>> m_nodes;
};
