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

// Hands touches out: first to the one-by-one handlers, then to the all-touches ones, each kind by
// ascending priority number, the most recently added first among equals. Neither drawing order nor
// visibility plays a part.
class TouchDispatcher {
public:
    enum class Phase { Began, Moved, Ended, Cancelled };

    static TouchDispatcher& instance();

    // A handler is not kept alive, but its end removes it. Adding it again drops what it claimed.
    void addOneByOne(TouchHandler* handler, int priority, bool swallows);
    // It also goes before handlers that are there already with a number up to "reach" smaller.
    void addBarrier(TouchHandler* handler, int priority, int reach);
    void addAllTouches(TouchHandler* handler, int priority);
    void remove(TouchHandler* handler);

    // While disabled, no new touch reaches anybody, and the release of one under way cancels it.
    void setEnabled(bool isEnabled) { m_isEnabled = isEnabled; }

    void dispatch(Phase phase, const TouchSet& touches);

private:
    struct Entry;
    using Entries = std::vector<std::shared_ptr<Entry>>;

    static void insert(Entries& entries, Entries::const_iterator first, Entry entry);
    // Whether somebody swallowed it.
    bool offer(Phase phase, Touch* touch, const Entries& entries);
    // What a handler is told; a call before may have disabled the touches.
    Phase toldAs(Phase phase) const;

    Entries m_oneByOne;
    Entries m_allTouches;
    // Fingers that the all-touches handlers never hear of.
    std::vector<int> m_swallowed;
    bool m_isEnabled = true;
};

}  // namespace engine
