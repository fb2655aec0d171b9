/*
 * One hidden RZManaSprite plays the movie, and the sprites from addPlace borrow its texture. Each
 * update hands the current texture to every place, so they all show the same picture and it is
 * loaded only once.
 */
#include "ui/widgets/RZManaSpriteBatchNode.h"

#include "engine/Director.h"
#include "engine/Sprite.h"

RZManaSpriteBatchNode* RZManaSpriteBatchNode::create(const std::string& fileName) {
    return engine::makeBy<RZManaSpriteBatchNode>(&RZManaSpriteBatchNode::initWithFile, fileName);
}

bool RZManaSpriteBatchNode::initWithFile(const std::string& fileName) {
    m_movie = RZManaSprite::create(fileName);
    if (!m_movie) {
        return false;
    }
    m_movie->setVisible(false);
    addChild(m_movie);
    scheduleUpdate();
    return true;
}

engine::Sprite* RZManaSpriteBatchNode::addPlace() {
    // Given the current texture at once, a new place needn't wait for the next update.
    engine::Sprite* place = engine::Sprite::createWithTexture(m_movie->getTexture());
    place->setScale(engine::Director::instance().getContentScaleFactor());
    addChild(place);
    m_places.push_back(place);
    return place;
}

void RZManaSpriteBatchNode::update(float) {
    for (engine::Sprite* place : m_places) {
        place->setTexture(m_movie->getTexture());
    }
}
