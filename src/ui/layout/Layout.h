#pragma once

#include "engine/Geometry.h"
#include "text/FontCodes.h"
#include "text/PerLanguage.h"

namespace rzlayout {

// Where an element stands on the 320 x 480 screen (origin bottom left), its image and how its text
// looks. Each screen has its table in a header of its own, made from ui/tables/layouts.tsv:
// ui/layout/mypage.h holds the records of rzlayout::mypage. A record without size is a point.
class Layout : public FontCodes {
public:
    struct Entry {
        int x = 0;
        int y = 0;
        int w = 0;
        int h = 0;
        const char* fileName = nullptr;
        FONT_PATTERN fontPattern = FONT_PATTERN_7;
        FONT_ALIGNMENT alignment = {};
        FONT_VERTICAL_ALIGNMENT verticalAlignment = {};
        FONT_COLOR fontColor = FONT_COLOR_NONE;
    };

    // The same in every language.
    constexpr Layout(int x, int y, int w, int h, const char* fileName, FONT_PATTERN fontPattern,
                     FONT_ALIGNMENT alignment, FONT_VERTICAL_ALIGNMENT verticalAlignment,
                     FONT_COLOR fontColor)
        : Layout({x, y, w, h, fileName, fontPattern, alignment, verticalAlignment, fontColor},
                 {x, y, w, h, fileName, fontPattern, alignment, verticalAlignment, fontColor}) {}
    // A table's record, which the other languages leave empty.
    static constexpr Layout japanese(int x, int y, int w, int h, const char* fileName,
                                     int fontPattern, int alignment, int verticalAlignment,
                                     int fontColor) {
        return Layout({x, y, w, h, fileName, FONT_PATTERN(fontPattern), FONT_ALIGNMENT(alignment),
                       FONT_VERTICAL_ALIGNMENT(verticalAlignment), FONT_COLOR(fontColor)},
                      Entry());
    }

    engine::Point getPoint() const;
    engine::Point getCenterPoint() const;
    engine::Point getLeftUpPoint() const;
    engine::Point getRightPoint() const;
    engine::Rect getRect() const;

    // In a parent of this size: the element keeps its distance from the upper edge.
    engine::Point getCenterPoint(engine::Size displaySize) const;
    engine::Rect getRectWithDisplaySize(engine::Size displaySize) const;

    // In a parent whose lower left corner lies at the origin.
    engine::Point getPointChangeOrigin(engine::Point origin) const;
    engine::Point getRelativeCoordinateCenterPoint(engine::Point origin) const;
    engine::Rect getRelativeCoordinateRect(engine::Point origin) const;

    // Empty where the element has no image.
    const char* getFilename() const {
        return m_entry.current().fileName ? m_entry.current().fileName : "";
    }
    FONT_PATTERN getFontPattern() const { return m_entry.current().fontPattern; }
    FONT_ALIGNMENT getAlignment() const { return m_entry.current().alignment; }
    FONT_VERTICAL_ALIGNMENT getVerticalAlignment() const {
        return m_entry.current().verticalAlignment;
    }
    FONT_COLOR getFontColor() const { return m_entry.current().fontColor; }

    // For a copy of a table's record.
    void setLayout(RZLanguage::LANGUAGE_TYPE language, int x, int y, int w, int h,
                   const char* fileName, FONT_PATTERN fontPattern, FONT_ALIGNMENT alignment,
                   FONT_VERTICAL_ALIGNMENT verticalAlignment, FONT_COLOR fontColor);
    void setLayoutRect(RZLanguage::LANGUAGE_TYPE language, int x, int y, int w, int h);
    void setLayoutFont(RZLanguage::LANGUAGE_TYPE language, FONT_PATTERN fontPattern);

private:
    constexpr Layout(const Entry& japanese, const Entry& others) : m_entry(japanese, others) {}

    PerLanguage<Entry> m_entry;
};

}  // namespace rzlayout
