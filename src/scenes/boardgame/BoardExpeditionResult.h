#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

class RZNormalScene;

// What a voyage that ran by itself has brought, over the screen; then its gifts.
class BoardExpeditionResult : public RZTouchStopLayer {
public:
    static void open(RZNormalScene& screen, const std::function<void()>& done);
    bool init(RZNormalScene& screen, std::function<void()> done);
    using RZTouchStopLayer::init;

    void ccTouchEnded(engine::Touch* touch) override;
    void keyBackClicked() override;

private:
    void addPoints();
    void addWords();
    void goOn();

    RZNormalScene* m_screen = nullptr;
    std::function<void()> m_done;
    bool m_isTappable = false;
};
