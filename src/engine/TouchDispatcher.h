#pragma once

#include <memory>
#include <vector>

#include "engine/Touch.h"

namespace engine {

// What takes touches. One-by-one handlers are offered each finger and claim it by answering true;
// all-touches handlers get the sets of fingers that nobody swallowed.
class TouchHandler {
public:
    virtual ~TouchHandler();

    virtual bool ccTouchBegan(Touch* touch) { return false; }
    virtual void ccTouchMoved(Touch* touch) {}
    virtual void ccTouchEnded(Touch* touch) {}
    virtual void ccTouchCancelled(Touch* touch) {}

    virtual void ccTouchesBegan(const TouchSet& touches) {}
    virtual void ccTouchesMoved(const TouchSet& touches) {}
    virtual void ccTouchesEnded(const TouchSet& touches) {}
    virtual void ccTouchesCancelled(const TouchSet& touches) {}
};

// Hands touches out: first the one-by-one handlers, then the all-touches ones, each kind by
// ascending priority number, the most recently added first among equals. Neither drawing order nor
// visibility plays a part.
class TouchDispatcher {
public:
    enum class Phase { Began, Moved, Ended, Cancelled };

    static TouchDispatcher& instance();

    // A handler is not kept alive, but its end removes it. Adding it again moves it and drops
    // its claims.
    void addOneByOne(TouchHandler* handler, int priority, bool swallows);
    void addAllTouches(TouchHandler* handler, int priority);
    void remove(TouchHandler* handler);
    void removeAll();

    bool isEnabled() const { return m_isEnabled; }
    void setEnabled(bool isEnabled) { m_isEnabled = isEnabled; }

    void dispatch(Phase phase, const TouchSet& touches);

private:
    struct Entry;

    void add(std::shared_ptr<Entry> entry);
    void offer(Phase phase, Touch* touch, bool& isSwallowed);

    std::vector<std::shared_ptr<Entry>> m_oneByOne;
    std::vector<std::shared_ptr<Entry>> m_allTouches;
    bool m_isEnabled = true;
};

}  // namespace engine
