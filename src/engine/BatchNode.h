#pragma once

#include <string>

#include "engine/Node.h"
#include "engine/gl/Blending.h"

namespace engine {

class Texture;

// Sprites that share one texture and one blending, whatever they were given themselves; they are
// drawn in one call.
class BatchNode : public Node {
public:
    static constexpr int kDefaultCapacity = 29;

    static BatchNode* create(const std::string& fileName, int capacity = kDefaultCapacity);
    static BatchNode* createWithTexture(Texture* texture, int capacity = kDefaultCapacity);

    ~BatchNode() override;
    bool init(Texture* texture, int capacity);

    Texture* getTexture() const;
    void setTexture(Texture* texture);
    const Blending& getBlending() const { return m_blending; }
    void setBlending(const Blending& blending) { m_blending = blending; }

    // Only sprites are taken.
    void addChild(Node* child) override;
    void addChild(Node* child, int zOrder) override;
    void addChild(Node* child, int zOrder, int tag) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildren(bool cleanup = true) override;

private:
    using Node::init;
    static bool isSprite(Node* child);
    static void setBatch(Node* child, BatchNode* batch);

    Ref<Texture> m_texture;
    Blending m_blending = Blending::kPremultiplied;
};

}  // namespace engine
