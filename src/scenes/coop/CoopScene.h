#pragma once

#include <functional>
#include <optional>

#include "framework/core/AsyncResult.h"
#include "ui/scene/RZNormalScene.h"

// Base of the event's screens: their frame, the ways between them, and what may keep the player
// from going on.
class CoopScene : public RZNormalScene {
public:
    void goToTop();

protected:
    // Adds background and footer. The event has a header of its own.
    void addFrame();

    // Asked before each step towards a quest. If the event is over, the player is told so and comes
    // to its top.
    bool isEventRunning();
    // After news, or after the event's end, the player is led to the event's top. False for other
    // failures, of which he was told already.
    bool hasLeftAfter(ASYNC_RESULT result);

    // Whether no crew has a fault. Otherwise the player is asked to mend it.
    bool areCrewsReady();
    // Opens the editor at that page, or without one at the crew in use.
    void editCrews(std::optional<size_t> page = {});
    void openErrands();

    // Makes the screen to which the editor leads back.
    virtual std::function<RZSceneBase*()> getWayBack() const;
};
