#pragma once

#include <vector>

#include "ui/widgets/RZManaSprite.h"

// Plays one movie in several places at once, through sprites that the caller places.
class RZManaSpriteBatchNode : public engine::Node {
public:
    // Null when the movie can't be played.
    static RZManaSpriteBatchNode* create(const std::string& fileName);
    bool initWithFile(const std::string& fileName);

    engine::Sprite* addPlace();

    void update(float dt) override;

private:
    // Children; the movie itself isn't seen.
    RZManaSprite* m_movie = nullptr;
    std::vector<engine::Sprite*> m_places;
};
