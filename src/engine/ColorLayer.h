#pragma once

#include "engine/Color.h"
#include "engine/Layer.h"
#include "engine/gl/Blending.h"
#include "engine/gl/Quad.h"

namespace engine {

// A layer filled with one colour; transparent black unless it is told otherwise.
class ColorLayer : public Layer, public Tintable {
public:
    static ColorLayer* create();
    static ColorLayer* create(const Color4& color);
    static ColorLayer* create(const Color4& color, const Size& size);

    bool init() override;
    virtual bool initWithColor(const Color4& color);
    virtual bool initWithColor(const Color4& color, const Size& size);

    Color3 getColor() const override { return m_color; }
    void setColor(const Color3& color) override;
    uint8_t getOpacity() const override { return m_opacity; }
    void setOpacity(uint8_t opacity) override;
    const Blending& getBlending() const { return m_blending; }
    void setBlending(const Blending& blending) { m_blending = blending; }

    void setContentSize(const Size& size) override;
    void draw() override;

protected:
    // Top left, bottom left, top right, bottom right.
    virtual void fillColors(Color4 (&corners)[4]) const;
    void quadChanged() { m_isQuadDirty = true; }

private:
    Color3 m_color = kBlack;
    uint8_t m_opacity = 0;
    Blending m_blending = Blending::kAlpha;
    QuadBuffer m_quad{1};
    bool m_isQuadDirty = true;
};

// A layer that goes from a start colour to an end colour along a direction; (0, 1) has the start
// at the bottom.
class GradientLayer : public ColorLayer {
public:
    static GradientLayer* create(const Color4& start, const Color4& end,
                                 const Point& direction = {0, -1});

    bool init() override;
    bool initWithColors(const Color4& start, const Color4& end, const Point& direction = {0, -1});

    // The start colour.
    void setColor(const Color3& color) override;
    const Color4& getStartColor() const { return m_start; }
    void setStartColor(const Color4& color);
    const Color4& getEndColor() const { return m_end; }
    void setEndColor(const Color4& color);
    const Point& getDirection() const { return m_direction; }
    void setDirection(const Point& direction);

protected:
    void fillColors(Color4 (&corners)[4]) const override;

private:
    Color4 m_start{0, 0, 0, 255};
    Color4 m_end{0, 0, 0, 255};
    Point m_direction{0, -1};
};

}  // namespace engine
