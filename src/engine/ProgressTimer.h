#pragma once

#include "engine/Color.h"
#include "engine/Node.h"
#include "engine/gl/Quad.h"

namespace engine {

class Sprite;

// Shows a part of a sprite: a bar that grows, or a slice of the circle around its middle.
class ProgressTimer : public Node, public Tintable {
public:
    enum class Type { Bar, Radial };

    static ProgressTimer* create(Sprite* sprite);

    ProgressTimer();
    ~ProgressTimer() override;
    bool init(Sprite* sprite);
    using Node::init;

    Sprite* getSprite() const;
    void setSprite(Sprite* sprite);
    void setType(Type type);

    // 0 to 100.
    float getPercentage() const { return m_percentage; }
    void setPercentage(float percentage);
    // Where a bar grows from, as fractions: (0, 0) with the change rate (1, 0) is from the left.
    void setMidpoint(const Point& midpoint);
    void setBarChangeRate(const Point& rate);
    // The slice begins at the top and grows clockwise unless it is reversed.
    void setReversed(bool isReversed);

    Color3 getColor() const override;
    void setColor(const Color3& color) override;
    uint8_t getOpacity() const override;
    void setOpacity(uint8_t opacity) override;

    void draw() override;

private:
    void refreshBar();
    void refreshRadial();

    Ref<Sprite> m_sprite;
    Type m_type = Type::Bar;
    float m_percentage = 0;
    Point m_midpoint{0.5f, 0.5f};
    Point m_barChangeRate{1, 1};
    bool m_isReversed = false;
    bool m_isDirty = true;
    // The sprite as it was when the quads were made.
    Quad m_source;
    QuadBuffer m_quads;
};

}  // namespace engine
