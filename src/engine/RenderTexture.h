#pragma once

#include <memory>
#include <string>

#include "engine/Color.h"
#include "engine/Node.h"

namespace engine {

class Image;
class Sprite;

// A picture that nodes can be drawn into. As a node it shows that picture.
class RenderTexture : public Node {
public:
    // In points. A picture above what the graphics processor takes is made coarser instead.
    static RenderTexture* create(float width, float height);

    RenderTexture();
    ~RenderTexture() override;
    bool init(float width, float height);
    using Node::init;

    // What is visited between begin() and end() is drawn into the picture.
    void begin();
    void beginWithClear(const Color4& color);
    void end();

    Sprite* getSprite() const { return m_sprite; }
    // Flipped, its rows run from the top, as in other pictures; without, from the bottom.
    Image* createImage(bool isFlipped = true) const;
    // Below the writable path.
    bool saveToFile(const std::string& name) const;

private:
    struct Saved;

    Sprite* m_sprite = nullptr;
    Size m_size;
    std::unique_ptr<Saved> m_saved;
};

}  // namespace engine
