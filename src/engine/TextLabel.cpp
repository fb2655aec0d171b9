/*
 * Keeps a text with its style and shows it as a sprite. A change goes through textChanged, which
 * measures at once, so that the size can be asked for right away, but only marks the picture as
 * stale. The picture is fetched in draw, once the label has some area and lies in the window.
 */
#include "engine/TextLabel.h"

#include "engine/Director.h"
#include "engine/TextTexture.h"

namespace engine {

TextLabel* TextLabel::create(const std::string& text, const std::string& face, float size,
                             const Size& dimensions, TextAlignment alignment,
                             VerticalTextAlignment vertical) {
    return makeBy<TextLabel>(&TextLabel::initWithText, text, face, size, dimensions, alignment,
                             vertical);
}

bool TextLabel::initWithText(const std::string& text, const std::string& face, float size,
                             const Size& dimensions, TextAlignment alignment,
                             VerticalTextAlignment vertical) {
    if (!Sprite::init()) {
        return false;
    }
    m_text = text;
    m_face = face;
    m_fontSize = size;
    m_dimensions = dimensions;
    m_alignment = alignment;
    m_vertical = vertical;
    // Reads the fields above, so they must be set first.
    textChanged();
    return true;
}

void TextLabel::setString(const std::string& text) {
    if (m_text != text) {
        m_text = text;
        textChanged();
    }
}

void TextLabel::setFontName(const std::string& face) {
    if (m_face != face) {
        m_face = face;
        textChanged();
    }
}

void TextLabel::setFontSize(float size) {
    if (m_fontSize != size) {
        m_fontSize = size;
        textChanged();
    }
}

void TextLabel::setDimensions(const Size& dimensions) {
    if (m_dimensions != dimensions) {
        m_dimensions = dimensions;
        textChanged();
    }
}

void TextLabel::setAlignment(TextAlignment alignment) {
    m_alignment = alignment;
    textChanged();
}

void TextLabel::setVerticalAlignment(VerticalTextAlignment alignment) {
    m_vertical = alignment;
    textChanged();
}

// Texts are measured and drawn in pixels: at a scale of 2, a size of 12 points becomes 24.
TextStyle TextLabel::getStyle() const {
    const float scale = Director::instance().getContentScaleFactor();
    return {
        m_face,      m_fontSize * scale, m_dimensions.width * scale, m_dimensions.height * scale,
        m_alignment, m_vertical};
}

void TextLabel::textChanged() {
    m_isPictureStale = true;
    const TextMeasure measure = measureText(m_text, getStyle());
    const float scale = Director::instance().getContentScaleFactor();
    // A given dimension wins; otherwise the measured pixels go back to points, such as 100 pixels
    // at scale 2 to 50. The old texture stays until the next drawing.
    Sprite::setTextureRect(
        {0, 0, m_dimensions.width > 0 ? m_dimensions.width : measure.width / scale,
         m_dimensions.height > 0 ? m_dimensions.height : measure.height / scale});
}

void TextLabel::draw() {
    // A text that is cut to nothing needs its picture only when it gets more room again.
    if (getTextureRect().width <= 0 || getTextureRect().height <= 0 || !isSeen()) {
        return;
    }
    if (m_isPictureStale) {
        // Cleared whatever comes back, so a text without a texture is not tried again every frame.
        m_isPictureStale = false;
        setTexture(textTexture(m_text, getStyle()));
    }
    // Without a texture Sprite::draw would fill the rectangle with the colour.
    if (getTexture()) {
        Sprite::draw();
    }
}

}  // namespace engine
