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
    explicit BootStep(RZSceneBase& scene) : m_scene(scene) {}

protected:
    AttentionCommunicationLayer* overlay() const;

    // The boot can't go on without an answer to the request, so it comes again until there is one.
    using Done = std::function<void(RZHttpAgent&, ASYNC_RESULT)>;
    using Request = std::function<void(RZHttpAgent&, Done)>;
    void ask(const Request& request, const std::function<void()>& done);

    RZSceneBase& m_scene;
};
