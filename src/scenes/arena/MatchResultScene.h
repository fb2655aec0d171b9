#pragma once

#include "ui/elements/ShakeNode.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/StepQueue.h"

// What the results of a fight and of a whole match have in common: one thing is shown after the
// other, and in the end a tap leads on.
class MatchResultScene : public RZNormalScene {
public:
    void update(float dt) override;
    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch*) override { m_isTapped = true; }

protected:
    void playMusic(bool isWon);
    engine::Sprite* addPrompt(const std::string& picture, float height);

    // ---- steps; they begin once all are there ----
    void begin();
    void waitFrames(int frames);
    void shake();
    // Earlier taps don't count.
    void awaitTap(std::function<void()> then);

    StepQueue m_steps;
    int m_frame = 0;

private:
    ShakeNode m_shake;
    bool m_isTapped = false;
};
