#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

class RZSSPlayer;

// A ship is raised: the film can be skipped, and tells when the screen may show what it brought.
class ShipRaiseFilm : public RZTouchStopLayer {
public:
    struct Events {
        // Once, also when there is no film.
        std::function<void()> reached;
        std::function<void()> tapped;
    };
    static ShipRaiseFilm* create(int shipId, Events events);
    bool init(int shipId, Events events);
    using RZTouchStopLayer::init;

    void update(float dt) override;
    void ccTouchEnded(engine::Touch*) override { m_events.tapped(); }
    void onEnter() override;

private:
    RZSSPlayer* play(const char* file);
    void playMain();
    void skip();
    void reach();

    int m_shipId = 0;
    Events m_events;
    bool m_isReached = false;
    int m_skipFrame = -1;
    // Children.
    RZSSPlayer* m_beginning = nullptr;
    RZSSPlayer* m_main = nullptr;
    engine::Node* m_skip = nullptr;
};
