#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

class CCMask;
class RZSSPlayer;

// Presents the bosses of a new raid. A tap hurries it on. Its owner removes it at its end.
class RaidOpening : public RZTouchStopLayer {
public:
    struct Bosses {
        int64_t eventId = 0;
        // -1 for none.
        int64_t character = -1;
        int64_t superCharacter = -1;
    };
    static RaidOpening* create(const Bosses& bosses, std::function<void()> ended);
    bool init(const Bosses& bosses, std::function<void()> ended);
    using RZTouchStopLayer::init;

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch*) override { hurry(); }
    void keyBackClicked() override;

private:
    void begin(float) { present(false); }
    void present(bool isSuper);
    void showFigure(int64_t character);
    void presented(bool isSuper);
    void hurry();

    Bosses m_bosses;
    std::function<void()> m_ended;
    bool m_canHurry = false;
    // Children.
    RZSSPlayer* m_player = nullptr;
    RZSSPlayer* m_lines = nullptr;
    CCMask* m_figure = nullptr;
};
