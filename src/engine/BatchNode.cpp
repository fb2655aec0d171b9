/*
 * Ties each sprite to the batch it is a child of. An add checks the type, lets Node store the
 * child, then points the sprite at the batch; removals and the destructor take that pointer away.
 * Every change of the tie also marks the sprite's quad dirty, and a new texture does so for all
 * children.
 */
#include "engine/BatchNode.h"

#include "engine/Sprite.h"
#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "framework/core/Log.h"

namespace engine {

BatchNode* BatchNode::create(const std::string& fileName, int capacity) {
    return createWithTexture(TextureCache::instance().add(fileName), capacity);
}

BatchNode* BatchNode::createWithTexture(Texture* texture, int capacity) {
    return make<BatchNode>(texture, capacity);
}

BatchNode::~BatchNode() {
    // A sprite that is held elsewhere can outlive the batch and must not keep a pointer to it.
    for (Node* child : getChildren()) {
        setBatch(child, nullptr);
    }
}

bool BatchNode::init(Texture* texture, int capacity) {
    m_texture = texture;
    reserveChildren(capacity);
    return texture;
}

Texture* BatchNode::getTexture() const {
    return m_texture;
}

void BatchNode::setTexture(Texture* texture) {
    m_texture = texture;
    for (Node* child : getChildren()) {
        setBatch(child, this);
    }
}

bool BatchNode::isSprite(Node* child) {
    const bool isSprite = dynamic_cast<Sprite*>(child);
    if (!isSprite) {
        logMessage(LogLevel::Error, "BatchNode", "only sprites can be added");
    }
    return isSprite;
}

void BatchNode::setBatch(Node* child, BatchNode* batch) {
    // The unchecked cast relies on every child having passed isSprite in addChild.
    auto* sprite = static_cast<Sprite*>(child);
    sprite->m_batch = batch;
    sprite->m_isQuadDirty = true;
}

void BatchNode::addChild(Node* child) {
    if (isSprite(child)) {
        Node::addChild(child);
        setBatch(child, this);
    }
}

void BatchNode::addChild(Node* child, int zOrder) {
    if (isSprite(child)) {
        Node::addChild(child, zOrder);
        setBatch(child, this);
    }
}

void BatchNode::addChild(Node* child, int zOrder, int tag) {
    if (isSprite(child)) {
        Node::addChild(child, zOrder, tag);
        setBatch(child, this);
    }
}

void BatchNode::removeChild(Node* child, bool cleanup) {
    if (child && child->getParent() == this) {
        // Untied first, since the removal may drop the last reference to the child.
        setBatch(child, nullptr);
        Node::removeChild(child, cleanup);
    }
}

void BatchNode::removeAllChildren(bool cleanup) {
    for (Node* child : getChildren()) {
        setBatch(child, nullptr);
    }
    Node::removeAllChildren(cleanup);
}

}  // namespace engine
