#pragma once

#include <functional>

#include "framework/core/AsyncResult.h"
#include "framework/core/FastDelegate.h"

class AttentionCommunicationLayer;
class RZHttpAgent;
class RZSceneBase;

// Base of the stretches of the boot between the login and the home screen.
class BootStep : public WeakTarget {
public:
    // "beginAgain" logs in anew; where the player's data are damaged it offers their repair first.
    BootStep(RZSceneBase& scene, const std::function<void(ASYNC_RESULT)>& beginAgain)
        : m_scene(scene), m_beginAgain(beginAgain) {}

protected:
    AttentionCommunicationLayer* overlay() const;

    // The boot can't go on without an answer to the request, so it comes again until there is one.
    using Done = std::function<void(RZHttpAgent&, ASYNC_RESULT)>;
    using Request = std::function<void(RZHttpAgent&, Done)>;
    void ask(const Request& request, const std::function<void()>& done);
    // For work that reads the player's data: a damaged page there must not end the game.
    void guard(const std::function<void()>& work);

    RZSceneBase& m_scene;
    const std::function<void(ASYNC_RESULT)>& m_beginAgain;
};
