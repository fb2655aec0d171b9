#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Node.h"

class LTSSBinaryLoader;

namespace engine {
class Sprite;
}

// Several animations that repeat side by side, by one frame with each frame of the screen. What
// they draw of one picture is drawn together. Their marks are not told.
class MultiSsdPlayer : public engine::Node {
public:
    // Each file at its point, or all at the origin. Null when one of them can't be loaded.
    static MultiSsdPlayer* create(const std::vector<std::string>& files,
                                  const std::vector<engine::Point>& points = {});

    using Node::init;
    bool init(const std::vector<std::string>& files, const std::vector<engine::Point>& points);

    void play() { scheduleUpdate(); }
    void stop() { unscheduleUpdate(); }
    float getStep() const { return m_step; }
    void setStep(float step) { m_step = step; }

    void update(float dt) override;

private:
    struct Animation {
        std::shared_ptr<const LTSSBinaryLoader> file;
        engine::Point point;
        std::vector<engine::Sprite*> sprites;  // by part, null without a picture

        void showFrame(float position) const;
    };

    std::vector<Animation> m_animations;
    float m_position = 0;
    float m_step = 1;
};
