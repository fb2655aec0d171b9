#pragma once

#include <string>

#include "engine/Color.h"
#include "engine/Node.h"
#include "engine/gl/Quad.h"

namespace engine {

class Texture;

// A picture in nine pieces: its corners keep their size, the edges and the centre stretch.
class NineSlice : public Node, public Tintable {
public:
    // Rectangles in points from the top left, y down. Without a source rectangle it is the whole
    // picture, without a centre its middle third. A missing picture leaves it empty.
    static NineSlice* create(const std::string& fileName, const Rect& source = {},
                             const Rect& center = {});

    NineSlice();
    ~NineSlice() override;
    virtual bool init(const std::string& fileName, const Rect& source, const Rect& center);
    using Node::init;

    // The size without stretching.
    const Size& getOriginalSize() const { return m_originalSize; }
    const Rect& getCenter() const { return m_center; }
    void setCenter(const Rect& center);
    void setContentSize(const Size& size) override;

    Color3 getColor() const override { return m_color; }
    void setColor(const Color3& color) override;
    uint8_t getOpacity() const override { return m_opacity; }
    void setOpacity(uint8_t opacity) override;

    void draw() override;

private:
    void refreshQuads();

    Ref<Texture> m_texture;
    Rect m_source;
    Rect m_center;
    Size m_originalSize;
    Color3 m_color;
    uint8_t m_opacity = 255;
    bool m_isDirty = true;
    QuadBuffer m_quads{9};
};

}  // namespace engine
