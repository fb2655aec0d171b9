#pragma once

#include "scenes/home/MyPageBalloonLayer.h"

// Tells a new player of the free draws that he has, or when the next ones come.
class MyPageBeginnerFreeGashaBalloonLayer : public MyPageBalloonLayer {
public:
    // Null for players without such draws.
    static MyPageBeginnerFreeGashaBalloonLayer* create(Callbacks callbacks, int priority);
    bool init(Callbacks callbacks, int priority);
    using Node::init;

private:
    void open() override;
    void close() override;
    void hide() override;
    bool isTappable() const override { return m_hasDraws; }

    void addCountdown(bool isRunning);
    void showCountdown();

    bool m_hasDraws = false;
    // Children.
    RZSSPlayer* m_balloon = nullptr;
    engine::Node* m_countdown = nullptr;  // null while there are draws
    engine::Node* m_time = nullptr;       // in the countdown
};
