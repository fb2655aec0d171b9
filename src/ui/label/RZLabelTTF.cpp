#include "ui/label/RZLabelTTF.h"

#include <cmath>
#include <numbers>

#include "engine/Director.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Utf8.h"
#include "ui/layout/Layout.h"

using engine::Color3;
using engine::Point;
using engine::Rect;

namespace {

constexpr Point kShadowOffset{1, -1};
constexpr int kShadowTag = 1;
// How far beyond the window a cut off label is still drawn.
constexpr float kCutoffMargin = 10;

constexpr int kSizes[] = {7, 10, 12, 16, 13, 16, 18, 21, 11, 14, 17, 8, 15, 9, 21};

struct FontColor {
    Color3 color;
    bool hasShadow;
};

constexpr FontColor kColors[] = {
    {{255, 255, 255}, true}, {{255, 255, 255}, true}, {{0, 0, 0}, false},
    {{230, 0, 18}, true},    {{108, 255, 72}, true},  {{255, 221, 77}, true},
    {{243, 152, 0}, true},   {{193, 166, 114}, true}, {{209, 24, 225}, false},
    {{17, 129, 225}, false}, {{239, 174, 0}, false},  {{26, 173, 33}, false},
    {{216, 39, 28}, false},  {{188, 88, 12}, false},  {{35, 144, 228}, true},
    {{255, 126, 0}, true},   {{172, 172, 172}, true}, {{102, 102, 102}, true},
    {{243, 152, 0}, false},  {{255, 156, 0}, false},  {{255, 102, 0}, true},
    {{204, 153, 0}, true},   {{0, 82, 196}, true},    {{85, 0, 123}, true},
};

const FontColor& fontColor(FontCodes::FONT_COLOR color) {
    const bool isKnown = color >= 0 && color < FontCodes::FONT_COLOR_NONE;
    return kColors[isKnown ? color : FontCodes::FONT_COLOR_NORMAL];
}

}  // namespace

RZLabelTTF* RZLabelTTF::createRZFont(const std::string& text, float size, const Color3& color,
                                     bool hasShadow) {
    const auto label = engine::Ref<RZLabelTTF>::adopt(new RZLabelTTF());
    if (!label->initWithText(text, KorvelCommon::m_font_normal, size)) {
        return nullptr;
    }
    label->m_baseColor = color;
    label->setColor(color);
    if (hasShadow) {
        label->addShadow();
    }
    return autoreleased(label);
}

RZLabelTTF* RZLabelTTF::createWithColor(const std::string& text, FONT_PATTERN pattern,
                                        FONT_COLOR color, bool hasShadow) {
    return createRZFont(text, getFontSizeWithPattern(pattern), getColorFromPattern(color),
                        hasShadow && color != FONT_COLOR_BLACK);
}

RZLabelTTF* RZLabelTTF::createNormalFont(const std::string& text, FONT_PATTERN pattern,
                                         bool hasShadow) {
    return createWithColor(text, pattern, FONT_COLOR_NORMAL, hasShadow);
}

RZLabelTTF* RZLabelTTF::createWithLayout(const std::string& text, const rzlayout::Layout& layout) {
    const FONT_COLOR color = layout.getFontColor();
    RZLabelTTF* label = createNormalFont(text, layout.getFontPattern(), getShadowPattern(color));
    if (label) {
        label->setAdjust(layout.getRect(), layout.getAlignment());
        label->setColor(color);
    }
    return label;
}

RZLabelTTF* RZLabelTTF::createWithLayout(const std::string& text, const rzlayout::Layout& layout,
                                         const Point& origin) {
    RZLabelTTF* label = createWithLayout(text, layout);
    if (label) {
        label->setPosition(layout.getRelativeCoordinateCenterPoint(origin));
    }
    return label;
}

void RZLabelTTF::addShadow() {
    m_shadow = TextLabel::create(getString(), getFontName(), getFontSize(), {}, getAlignment());
    if (m_shadow) {
        m_shadow->setAnchorPoint({0, 0});
        m_shadow->setPosition(kShadowOffset);
        m_shadow->setColor(engine::kBlack);
        addChild(m_shadow, getZOrder() - 1, kShadowTag);
    }
}

int RZLabelTTF::getFontSizeWithPattern(FONT_PATTERN pattern) {
    if (pattern == FONT_PATTERN_12 &&
        RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_KOREAN) {
        return 13;
    }
    const bool isKnown = pattern >= 0 && pattern < FONT_PATTERN_NONE;
    return kSizes[isKnown ? pattern : FONT_PATTERN_NONE];
}

FontCodes::FONT_PATTERN RZLabelTTF::getFontPatternWithSize(int points) {
    // Two patterns have 13 points in Korean; the later one is meant for all languages.
    if (points == 13) {
        return FONT_PATTERN_13;
    }
    for (int pattern = 0; pattern < FONT_PATTERN_NONE; ++pattern) {
        if (getFontSizeWithPattern(FONT_PATTERN(pattern)) == points) {
            return FONT_PATTERN(pattern);
        }
    }
    return FONT_PATTERN_NONE;
}

Color3 RZLabelTTF::getColorFromPattern(FONT_COLOR color) {
    return fontColor(color).color;
}

bool RZLabelTTF::getShadowPattern(FONT_COLOR color) {
    return fontColor(color).hasShadow;
}

FontCodes::FONT_COLOR RZLabelTTF::getFontColorEnum(std::string_view name) {
    constexpr std::string_view kNames[] = {"black", "red", "green", "yellow", "orange"};
    const auto* found = std::find(std::begin(kNames), std::end(kNames), name);
    return found == std::end(kNames) ? FONT_COLOR_NORMAL
                                     : FONT_COLOR(FONT_COLOR_BLACK + (found - kNames));
}

Point RZLabelTTF::alignedCenter() const {
    const float half = getContentSize().width / 2;
    switch (m_alignment) {
    case FONT_ALIGNMENT_LEFT: return {m_adjustRect.minX() + half, m_adjustRect.midY()};
    case FONT_ALIGNMENT_RIGHT: return {m_adjustRect.maxX() - half, m_adjustRect.midY()};
    default: return m_adjustRect.center();
    }
}

void RZLabelTTF::setAdjust(const Rect& rect, FONT_ALIGNMENT alignment) {
    m_isAdjusted = true;
    m_adjustRect = rect;
    m_alignment = alignment;
    TextLabel::setPosition(alignedCenter());
}

void RZLabelTTF::resetAdjust() {
    m_isAdjusted = false;
    TextLabel::setPosition(m_adjustRect.center());
}

void RZLabelTTF::setPosition(const Point& position) {
    if (!m_isAdjusted) {
        TextLabel::setPosition(position);
        return;
    }
    const Point move = position - m_adjustRect.center();
    setAdjust({m_adjustRect.origin() + move, m_adjustRect.size()}, m_alignment);
}

void RZLabelTTF::scaleToFitWidth(float width) {
    const float textWidth = getContentSize().width;
    if (textWidth > 0 && textWidth >= width) {
        setScaleX(width / textWidth);
    }
}

void RZLabelTTF::setString(const std::string& text) {
    if (text == getString()) {
        return;
    }
    TextLabel::setString(text);
    if (m_shadow) {
        m_shadow->setString(text);
    }
    if (m_isAdjusted) {
        TextLabel::setPosition(alignedCenter());
    }
}

std::string RZLabelTTF::getStringLeft(int count) const {
    return utf8Prefix(getString(), std::max(count, 1));
}

void RZLabelTTF::setOpacity(uint8_t opacity) {
    TextLabel::setOpacity(opacity);
    if (m_shadow) {
        m_shadow->setOpacity(opacity);
    }
}

void RZLabelTTF::setTextureRect(const Rect& rect) {
    if (m_shadow) {
        m_shadow->setTextureRect(rect);
    }
    TextLabel::setTextureRect(rect);
}

void RZLabelTTF::setFontSizeContainingShadow(float size) {
    setFontSize(size);
    if (m_shadow) {
        m_shadow->setFontSize(size);
    }
    if (m_isAdjusted) {
        TextLabel::setPosition(alignedCenter());
    }
}

engine::Size RZLabelTTF::getSizeContainShadow() const {
    const engine::Size& size = getContentSize();
    return m_shadow ? engine::Size{size.width + 1, size.height + 1} : size;
}

void RZLabelTTF::setAnimationInfo(const Color3& color, float period) {
    m_pulseColor = color;
    m_pulsePeriod = period;
    m_pulseElapsed = 0;
}

void RZLabelTTF::updateAnimation(float dt) {
    if (m_pulsePeriod <= 0) {
        return;
    }
    m_pulseElapsed = std::fmod(m_pulseElapsed + dt, m_pulsePeriod);
    const float share = std::sin(std::numbers::pi_v<float> * m_pulseElapsed / m_pulsePeriod);
    const auto mix = [share](uint8_t from, uint8_t to) {
        return static_cast<uint8_t>(from + (to - from) * share);
    };
    setColor(Color3{mix(m_baseColor.r, m_pulseColor.r), mix(m_baseColor.g, m_pulseColor.g),
                    mix(m_baseColor.b, m_pulseColor.b)});
}

void RZLabelTTF::visit() {
    if (m_isCutOff && getParent()) {
        const float y = getParent()->convertToWorldSpace(getPosition()).y;
        const float margin = getContentSize().height + kCutoffMargin;
        if (y < -margin || y > engine::Director::instance().getWindowSize().height + margin) {
            return;
        }
    }
    TextLabel::visit();
}
