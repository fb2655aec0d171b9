#pragma once

#include <functional>
#include <string>

#include "ui/widgets/RZTouchStopLayer.h"

class CrewPage;
class RZSSPlayer;

// Presents an opponent who can be fought from now on: the lock on his card breaks, then a tap ends
// it.
class UnlockedOpponentLayer : public RZTouchStopLayer {
public:
    static UnlockedOpponentLayer* create(CrewPage* card, const std::string& words,
                                         std::function<void()> done);
    bool init(CrewPage* card, const std::string& words, std::function<void()> done);
    using RZTouchStopLayer::init;

    void update(float dt) override;
    void ccTouchEnded(engine::Touch*) override { finish(); }
    void keyBackClicked() override;

private:
    void finish();

    std::function<void()> m_done;
    // Children.
    RZSSPlayer* m_lock = nullptr;
    engine::Node* m_message = nullptr;
    RZSSPlayer* m_prompt = nullptr;
};
