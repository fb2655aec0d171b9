#pragma once

#include <functional>

#include "engine/ColorLayer.h"

namespace engine {
class IntervalAction;
}

// Lies over a screen in one colour, uncovers it and covers it again. What comes as `then` is called
// when the fade is over.
class FadeLayer : public engine::ColorLayer {
public:
    // As large as the window, and opaque until it is told otherwise.
    static FadeLayer* create(const engine::Color4& color = {255, 255, 255, 255});

    // Of each fade from now on.
    void setFadeTime(float seconds) { m_fadeTime = seconds; }

    void start(std::function<void()> then = {}) { fadeTo(0, std::move(then)); }
    void end(std::function<void()> then = {}) { fadeTo(255, std::move(then)); }
    void fadeTo(uint8_t opacity, std::function<void()> then = {});
    // There and back, with the call in between.
    void startEnd(std::function<void()> between) { fadeThereAndBack(0, 255, std::move(between)); }
    void endStart(std::function<void()> between) { fadeThereAndBack(255, 0, std::move(between)); }

    // Whether no fade runs. The layer then hides.
    bool isStop();

private:
    void fadeThereAndBack(uint8_t there, uint8_t back, std::function<void()> between);
    void run(engine::IntervalAction* fade);

    float m_fadeTime = 0.5f;
};
