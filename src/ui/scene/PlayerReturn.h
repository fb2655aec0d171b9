#pragma once

#include "framework/core/ListenerList.h"

// The phone ends movies when the player leaves the game. Whoever plays one is told when he comes
// back.
class ReturnListener {
public:
    virtual void playerReturned() = 0;

protected:
    ~ReturnListener() = default;
};

// No listener has to leave the list: one that is gone isn't told.
inline ListenerList<ReturnListener>& returnListeners() {
    static ListenerList<ReturnListener> listeners;
    return listeners;
}
