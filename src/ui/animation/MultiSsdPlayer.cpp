#include "ui/animation/MultiSsdPlayer.h"

#include <cmath>
#include <map>

#include "engine/Texture.h"
#include "framework/ui/animation/LTSSBinaryLoader.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "ui/animation/LTSSPlayer.h"

// Shows the frames that it is told.
class MultiSsdPlayer::Animation : public LTSSPlayer {
public:
    static Animation* create(const std::shared_ptr<LTSSBinaryLoader>& file) {
        const auto animation = engine::Ref<Animation>::adopt(new Animation());
        animation->initWithBatching(true);
        animation->showAnimation({file, file->getSSData()},
                                 loadAnimationTextures(file->getImageFiles()));
        return engine::autoreleased(animation);
    }

    void showFrame(float position) {
        const auto frames = static_cast<float>(getLTSSDataHandle()->frames.size());
        drawFrame(static_cast<int>(std::fmod(position, frames)));
    }

    void onEnter() override { Sprite::onEnter(); }
};

MultiSsdPlayer* MultiSsdPlayer::create(const std::vector<std::string>& files,
                                       const std::vector<engine::Point>& points) {
    return engine::make<MultiSsdPlayer>(files, points);
}

bool MultiSsdPlayer::init(const std::vector<std::string>& files,
                          const std::vector<engine::Point>& points) {
    // A map has hundreds of the same buoy.
    std::map<std::string, std::shared_ptr<LTSSBinaryLoader>> loaded;
    for (size_t i = 0; i < files.size(); ++i) {
        auto& file = loaded[files[i]];
        if (!file) {
            file = LTSSBinaryLoader::loadFromFile(files[i]);
        }
        if (!file) {
            return false;
        }
        Animation* animation = Animation::create(file);
        animation->setPosition(i < points.size() ? points[i] : engine::Point());
        addChild(animation);
        m_animations.push_back(animation);
    }
    return true;
}

void MultiSsdPlayer::update(float) {
    m_position += m_step;
    for (Animation* animation : m_animations) {
        animation->showFrame(m_position);
    }
}
