#pragma once

#include <string>

#include "engine/Font.h"
#include "engine/Sprite.h"

namespace engine {

// A text in one of the registered faces. It is a sprite: what holds for a picture holds for it. The
// size is there at once, the picture when it is first drawn.
class TextLabel : public Sprite {
public:
    // Dimensions of 0 follow the text; a width alone wraps it.
    static TextLabel* create(const std::string& text, const std::string& face, float size,
                             const Size& dimensions = {},
                             TextAlignment alignment = TextAlignment::Center,
                             VerticalTextAlignment vertical = VerticalTextAlignment::Top);

    virtual bool initWithText(const std::string& text, const std::string& face, float size,
                              const Size& dimensions = {},
                              TextAlignment alignment = TextAlignment::Center,
                              VerticalTextAlignment vertical = VerticalTextAlignment::Top);

    const std::string& getString() const { return m_text; }
    virtual void setString(const std::string& text);
    const std::string& getFontName() const { return m_face; }
    void setFontName(const std::string& face);
    float getFontSize() const { return m_fontSize; }
    void setFontSize(float size);
    const Size& getDimensions() const { return m_dimensions; }
    void setDimensions(const Size& dimensions);
    TextAlignment getAlignment() const { return m_alignment; }
    void setAlignment(TextAlignment alignment);
    VerticalTextAlignment getVerticalAlignment() const { return m_vertical; }
    void setVerticalAlignment(VerticalTextAlignment alignment);

    void draw() override;

private:
    TextStyle getStyle() const;
    void textChanged();

    std::string m_text;
    std::string m_face;
    float m_fontSize = 12;
    Size m_dimensions;
    TextAlignment m_alignment = TextAlignment::Center;
    VerticalTextAlignment m_vertical = VerticalTextAlignment::Top;
    bool m_isPictureStale = false;
};

}  // namespace engine
