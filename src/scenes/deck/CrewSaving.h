#pragma once

#include <functional>

#include "net/http/ServerCall.h"

class RZNormalScene;

// The save before the player leaves a screen where he may have changed his crews. When it fails he
// stays, but only once: the next time he goes without, or a crew that the server never takes would
// hold him there for good. It is saved some other time.
class CrewSaving {
public:
    using Request = std::function<void(RZHttpAgent&, AsyncCallback)>;

    void ask(RZNormalScene& screen, const Request& save, std::function<void()> go);

private:
    bool m_hasFailed = false;
};
