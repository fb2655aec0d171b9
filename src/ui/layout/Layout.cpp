#include "ui/layout/Layout.h"

namespace rzlayout {

namespace {

constexpr int DESIGN_HEIGHT = 480;

engine::Point point(int x, int y) {
    return {float(x), float(y)};
}

}  // namespace

engine::Point Layout::getPoint() const {
    const Entry& entry = m_entry.current();
    return point(entry.x, entry.y);
}

engine::Point Layout::getCenterPoint() const {
    const Entry& entry = m_entry.current();
    return point(entry.x + entry.w / 2, entry.y + entry.h / 2);
}

engine::Point Layout::getLeftUpPoint() const {
    const Entry& entry = m_entry.current();
    return point(entry.x, entry.y + entry.h);
}

engine::Point Layout::getRightPoint() const {
    const Entry& entry = m_entry.current();
    return point(entry.x + entry.w, entry.y);
}

engine::Rect Layout::getRect() const {
    return getRelativeCoordinateRect({0, 0});
}

engine::Point Layout::getCenterPoint(engine::Size displaySize) const {
    return getRelativeCoordinateCenterPoint({0, DESIGN_HEIGHT - displaySize.height});
}

engine::Rect Layout::getRectWithDisplaySize(engine::Size displaySize) const {
    return getRelativeCoordinateRect({0, DESIGN_HEIGHT - displaySize.height});
}

engine::Point Layout::getPointChangeOrigin(engine::Point origin) const {
    return getPoint() - origin;
}

engine::Point Layout::getRelativeCoordinateCenterPoint(engine::Point origin) const {
    return getCenterPoint() - origin;
}

engine::Rect Layout::getRelativeCoordinateRect(engine::Point origin) const {
    const Entry& entry = m_entry.current();
    return {getPoint() - origin, {float(entry.w), float(entry.h)}};
}

void Layout::setLayout(RZLanguage::LANGUAGE_TYPE language, int x, int y, int w, int h,
                       const char* fileName, FONT_PATTERN fontPattern, FONT_ALIGNMENT alignment,
                       FONT_VERTICAL_ALIGNMENT verticalAlignment, FONT_COLOR fontColor) {
    m_entry[language] = {x,        y, w, h, fileName, fontPattern, alignment, verticalAlignment,
                         fontColor};
}

void Layout::setLayoutRect(RZLanguage::LANGUAGE_TYPE language, int x, int y, int w, int h) {
    Entry& entry = m_entry[language];
    entry.x = x;
    entry.y = y;
    entry.w = w;
    entry.h = h;
}

void Layout::setLayoutFont(RZLanguage::LANGUAGE_TYPE language, FONT_PATTERN fontPattern) {
    m_entry[language].fontPattern = fontPattern;
}

}  // namespace rzlayout
