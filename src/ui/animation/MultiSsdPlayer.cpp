/*
 * Runs several animations from one shared position and draws them with sprites that are made once.
 * init builds one batch node per picture name, shared by the files that use it, and a sprite for
 * each part whose picture could be loaded. update then moves the position on, and showFrame hides
 * an animation's sprites before it places and shows those that the current frame draws.
 */
#include "ui/animation/MultiSsdPlayer.h"

#include <cmath>
#include <map>

#include "engine/BatchNode.h"
#include "framework/ui/animation/LTSSBinaryLoader.h"
#include "ui/animation/LTSSPlayer.h"

using engine::BatchNode;
using engine::Sprite;

MultiSsdPlayer* MultiSsdPlayer::create(const std::vector<std::string>& files,
                                       const std::vector<engine::Point>& points) {
    return engine::make<MultiSsdPlayer>(files, points);
}

bool MultiSsdPlayer::init(const std::vector<std::string>& files,
                          const std::vector<engine::Point>& points) {
    std::map<std::string, BatchNode*> batches;
    for (size_t i = 0; i < files.size(); ++i) {
        Animation animation{LTSSBinaryLoader::loadFromFile(files[i]),
                            i < points.size() ? points[i] : engine::Point(),
                            {}};
        if (!animation.file) {
            return false;
        }
        // Each part gets an entry, null where it has nothing to draw with, since showFrame finds a
        // sprite by the part's number.
        for (const LTSSPartData& part : animation.file->getSSData()->parts) {
            Sprite* sprite = nullptr;
            if (part.image != LTSSPartData::NO_IMAGE) {
                const std::string& picture = animation.file->getImageFiles()[part.image];
                const auto [batch, isNew] = batches.try_emplace(picture);
                // A picture that failed to load stays in the map as null, so later parts with it
                // get no sprite and it isn't tried again.
                if (isNew && (batch->second = BatchNode::create(picture))) {
                    addChild(batch->second);
                }
                if (batch->second) {
                    sprite = Sprite::createWithTexture(batch->second->getTexture());
                    batch->second->addChild(sprite);
                }
            }
            animation.sprites.push_back(sprite);
        }
        animation.showFrame(0);
        m_animations.push_back(std::move(animation));
    }
    return true;
}

void MultiSsdPlayer::update(float) {
    m_position += m_step;
    for (const Animation& animation : m_animations) {
        animation.showFrame(m_position);
    }
}

void MultiSsdPlayer::Animation::showFrame(float position) const {
    for (Sprite* sprite : sprites) {
        if (sprite) {
            sprite->setVisible(false);
        }
    }
    const auto& frames = file->getSSData()->frames;
    // The shared position isn't wrapped in update, since the lengths differ: at 130, an animation
    // of 60 frames shows frame 10 and one of 50 shows frame 30. Below zero the first frame stays.
    const float frame = std::fmod(std::max(position, 0.0f), static_cast<float>(frames.size()));
    for (const LTSSPartFrameData& part : frames[static_cast<size_t>(frame)].parts) {
        Sprite* sprite = sprites[part.part];
        if (sprite && part.isDrawn()) {
            LTSSPlayer::placePart(sprite, part, 255);
            sprite->setPosition(sprite->getPosition() + point);
            sprite->setVisible(true);
        }
    }
}
