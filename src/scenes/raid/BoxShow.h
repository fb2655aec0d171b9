#pragma once

#include <functional>

#include "scenes/raid/BoxRequests.h"
#include "ui/widgets/RZTouchStopLayer.h"

// What a draw out of a box brings: chests fall, and open one after the other. Many are counted in a
// list. A part that can't be played has ended.
class BoxShow : public RZTouchStopLayer {
public:
    static BoxShow* create(const BoxRequests::Draw& draw, std::function<void()> opened);
    bool init(const BoxRequests::Draw& draw, std::function<void()> opened);
    using RZTouchStopLayer::init;

    // From now on a tap ends it.
    void letClose(std::function<void()> close);

    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch*) override { tapped(); }
    void keyBackClicked() override;

private:
    void fall(float);
    void fallen();
    void addPanel(float more);
    void open();
    void openMany();
    engine::Node* createPrize(const BoxState::Content& content, float wait);
    void opened();
    void ended(void (BoxShow::*next)());
    void tapped();

    BoxRequests::Draw m_draw;
    std::function<void()> m_opened;
    std::function<void()> m_close;
    int m_running = 0;  // animations
};
