#pragma once

#include <memory>
#include <string>

#include "engine/Layer.h"
#include "ui/util/TouchPriority.h"

class StoryPlay;

// The layer that a story plays in. A tap turns the page, a finger that stays down turns one after
// the other.
class ScriptLayer : public engine::Layer {
public:
    static constexpr int TOUCH_PRIORITY = TouchPriority::ABOVE_ALL;

    static ScriptLayer* create();

    ScriptLayer();
    ~ScriptLayer() override;
    bool init() override;

    void start(std::string script);
    // Whether the story has ended.
    bool checkEnd() const;
    bool isPlayingMovie() const;

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override { m_isTouched = false; }

protected:
    void forgetTouches() override { m_isTouched = false; }

private:
    std::unique_ptr<StoryPlay> m_play;
    bool m_isTouched = false;
    bool m_hasTurnedPages = false;  // so that the touch is no tap at its end
    float m_touchSeconds = 0;
};
