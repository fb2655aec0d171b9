#pragma once

#include <string>

#include "engine/Color.h"
#include "engine/Node.h"
#include "engine/gl/Blending.h"
#include "engine/gl/Quad.h"

namespace engine {

class BatchNode;
class Program;
class Texture;

// Shows a texture or a rectangle of it. Without a texture the rectangle is filled with the colour;
// an empty one draws nothing.
class Sprite : public Node, public Tintable {
public:
    static Sprite* create();
    // Null when the picture can't be loaded.
    static Sprite* create(const std::string& fileName);
    static Sprite* create(const std::string& fileName, const Rect& textureRect);
    static Sprite* createWithTexture(Texture* texture);
    static Sprite* createWithTexture(Texture* texture, const Rect& textureRect);

    Sprite();
    ~Sprite() override;
    bool init() override;
    virtual bool initWithFile(const std::string& fileName);
    virtual bool initWithTexture(Texture* texture);
    virtual bool initWithTexture(Texture* texture, const Rect& textureRect);

    Texture* getTexture() const { return m_texture; }
    // The rectangle and the size stay as they are.
    virtual void setTexture(Texture* texture);
    // In points from the picture's top left, y down. The content takes its size.
    const Rect& getTextureRect() const { return m_textureRect; }
    virtual void setTextureRect(const Rect& rect);

    bool isFlipX() const { return m_isFlipX; }
    void setFlipX(bool isFlipped);
    bool isFlipY() const { return m_isFlipY; }
    void setFlipY(bool isFlipped);

    Color3 getColor() const override { return m_color; }
    void setColor(const Color3& color) override;
    uint8_t getOpacity() const override { return m_opacity; }
    void setOpacity(uint8_t opacity) override;

    const Blending& getBlending() const { return m_blending; }
    void setBlending(const Blending& blending) { m_blending = blending; }
    // Null stands for the standard one.
    Program* getProgram() const { return m_program; }
    void setProgram(Program* program);
    // Drawn from here; valid until the next change of the sprite.
    const Quad& getQuad();
    void setQuad(const Quad& quad);

    void draw() override;

protected:
    // Whether anything of it lies in the window; asked while it is drawn.
    bool isSeen();

private:
    friend class BatchNode;
    void refreshQuad();

    Ref<Texture> m_texture;
    Ref<Program> m_program;
    BatchNode* m_batch = nullptr;
    Rect m_textureRect;
    Color3 m_color;
    uint8_t m_opacity = 255;
    Blending m_blending = Blending::kPremultiplied;
    bool m_isFlipX = false;
    bool m_isFlipY = false;
    bool m_isQuadDirty = true;
    QuadBuffer m_quad{1};
};

}  // namespace engine
