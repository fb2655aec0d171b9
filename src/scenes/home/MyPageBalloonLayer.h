#pragma once

#include <functional>

#include "engine/Node.h"

class RZSSPlayer;

// A balloon over the home's events button. It comes after a while, stays for a time and goes again,
// as long as it isn't paused; two of them take turns.
class MyPageBalloonLayer : public engine::Node {
public:
    struct Callbacks {
        std::function<void()> tapped;
        // It has gone; another one may come.
        std::function<void()> ended;
    };

    void showAndPlay();
    void pauseAndHide();

protected:
    // "size" is the balloon's, whose middle lies at the place.
    void setUp(Callbacks callbacks, const engine::Size& size, const engine::Point& middle,
               int priority);

    // Begins to come; calls opened() when it stands.
    virtual void open() = 0;
    // The balloon goes after that time; without one it has to call goAway() itself.
    void opened(float seconds = 0);
    void goAway();
    // Begins to go; calls closed() at the end.
    virtual void close() = 0;
    void closed(bool isRoundOver);
    // At once.
    virtual void hide() = 0;
    virtual bool isTappable() const { return true; }

private:
    void wait();
    void setTappable(bool isTappable);

    Callbacks m_callbacks;
    bool m_isOpen = false;
    bool m_isPlaying = false;
    RZSSPlayer* m_tapMark = nullptr;  // a child
};
