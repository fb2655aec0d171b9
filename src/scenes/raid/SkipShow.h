#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

class VinclaBattlePopupAnimation;

// The one blow that a skipped quest takes. Goes by itself, and then calls.
class SkipShow : public RZTouchStopLayer {
public:
    static SkipShow* create(int64_t bossCharacterId, std::function<void()> ended);
    bool init(int64_t bossCharacterId, std::function<void()> ended);
    using RZTouchStopLayer::init;

    void update(float dt) override;
    void keyBackClicked() override;

private:
    std::function<void()> m_ended;
    VinclaBattlePopupAnimation* m_blow = nullptr;  // a child
};
