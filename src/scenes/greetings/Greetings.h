#pragma once

#include <functional>

#include "ui/scene/WaysOut.h"
#include "ui/widgets/RZTouchStopLayer.h"

struct Popup;
class RZNormalScene;
class RZSceneBase;

// Where the player arrives; a greeting may belong to several.
enum GreetingPlace : unsigned {
    GREET_HOME = 1,
    GREET_MAP = 2,  // of the world
    GREET_AFTER_TUTORIAL = 4,
};

// What there is to tell the player when he arrives: one thing after the other, each asked for when
// its turn comes. What is in the queue stands in the table of Greetings.cpp. A button that leads
// away ends it; the rest is due at the next arrival.
class Greetings : public RZTouchStopLayer {
public:
    // Called once a visit, when the screen has faded in. "done" follows after the last greeting.
    static void start(RZNormalScene& screen, GreetingPlace place, std::function<void()> done);

    bool init(RZNormalScene& screen, GreetingPlace place, std::function<void()> done);
    using RZTouchStopLayer::init;

    // ---- for the greetings ----
    RZNormalScene& getScreen() const { return *m_screen; }
    GreetingPlace getPlace() const { return m_place; }
    // Keeps a greeting going after its function has returned, until the result is called.
    std::function<void()> hold();
    // For the buttons that close a greeting's popup: with the sound of a tap, and what they do
    // besides.
    std::function<void()> closing(std::function<void()> then = {});
    void show(const Popup& popup);

    // Leaves the screen for good; the queue goes on when there is no way there.
    bool leave(WayOut way);
    // Opens a screen over this one; the queue goes on when the player comes back from it.
    void sendTo(RZSceneBase* next);

    void update(float dt) override;
    void onEnter() override;
    void keyBackClicked() override;

private:
    RZNormalScene* m_screen = nullptr;
    GreetingPlace m_place = GREET_HOME;
    std::function<void()> m_done;
    size_t m_next = 0;
    int m_holds = 0;
    std::function<void()> m_answer;  // ends the hold of the popup that is open
    std::function<void()> m_return;  // ends the hold for a screen that lies over this one
};
