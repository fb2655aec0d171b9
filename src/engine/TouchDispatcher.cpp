#include "engine/TouchDispatcher.h"

#include <algorithm>

#include "engine/Node.h"

namespace engine {

// A walk over the handlers goes on over a copy of the list, so an entry that is removed on the way
// has to say so.
struct TouchDispatcher::Entry {
    TouchHandler* handler;
    int priority;
    bool swallows = false;
    // Of a barrier: what lies in it, by how much it had to come forward itself, and how much
    // smaller the numbers may be before which it goes.
    const Node* barrier = nullptr;
    int shift = 0;
    int reach = 0;
    std::vector<int> claimed = {};
    bool isRemoved = false;
};

namespace {

using Phase = TouchDispatcher::Phase;

// Keeps a handler that is an engine object alive during its call.
Ref<Object> keep(TouchHandler* handler) {
    return dynamic_cast<Object*>(handler);
}

void tell(TouchHandler* handler, Phase phase, Touch* touch) {
    switch (phase) {
    case Phase::Began: break;
    case Phase::Moved: handler->ccTouchMoved(touch); break;
    case Phase::Ended: handler->ccTouchEnded(touch); break;
    case Phase::Cancelled: handler->ccTouchCancelled(touch); break;
    }
}

void tellAll(TouchHandler* handler, Phase phase, const TouchSet& touches) {
    switch (phase) {
    case Phase::Began: handler->ccTouchesBegan(touches); break;
    case Phase::Moved: handler->ccTouchesMoved(touches); break;
    case Phase::Ended: handler->ccTouchesEnded(touches); break;
    case Phase::Cancelled: handler->ccTouchesCancelled(touches); break;
    }
}

bool isLast(Phase phase) {
    return phase == Phase::Ended || phase == Phase::Cancelled;
}

// The barrier in which a handler lies, or the end.
template <class Entries>
auto barrierAround(const Entries& entries, const TouchHandler* handler) {
    const auto* const self = dynamic_cast<const Node*>(handler);
    for (const Node* node = self ? self->getParent() : nullptr; node; node = node->getParent()) {
        const auto barrier = std::ranges::find_if(
            entries, [=](const auto& entry) { return entry->barrier == node; });
        if (barrier != entries.end()) {
            return barrier;
        }
    }
    return entries.end();
}

// What lies in a barrier comes before it, whatever its own number. The parts of one that had to
// come forward keep their order.
template <class Entries>
int orderIn(const Entries& entries, typename Entries::const_iterator barrier, int priority) {
    if (barrier == entries.end() || priority <= (*barrier)->priority) {
        return priority;
    }
    return std::min(priority + (*barrier)->shift, (*barrier)->priority);
}

// What was laid over a barrier also covers what comes to it later, as if that had been there
// before: it stands behind all such covers.
template <class Entries>
auto behindCovers(const Entries& entries, typename Entries::const_iterator barrier, int order) {
    if (barrier == entries.end()) {
        return entries.begin();
    }
    const auto isCover = [=](const auto& other) {
        return other->barrier && order >= other->priority - other->reach;
    };
    return std::find_if(std::make_reverse_iterator(barrier), entries.rend(), isCover).base();
}

}  // namespace

TouchHandler::~TouchHandler() {
    TouchDispatcher::instance().remove(this);
}

TouchDispatcher& TouchDispatcher::instance() {
    static auto& dispatcher = *new TouchDispatcher();
    return dispatcher;
}

void TouchDispatcher::insert(Entries& entries, Entries::const_iterator first, Entry entry) {
    const auto place = std::find_if(first, entries.cend(), [&](const auto& other) {
        return other->priority >= entry.priority - entry.reach;
    });
    entries.insert(place, std::make_shared<Entry>(std::move(entry)));
}

void TouchDispatcher::addOneByOne(TouchHandler* handler, int priority, bool swallows) {
    remove(handler);
    const auto barrier = barrierAround(m_oneByOne, handler);
    const int order = orderIn(m_oneByOne, barrier, priority);
    insert(m_oneByOne, behindCovers(m_oneByOne, barrier, order), {handler, order, swallows});
}

void TouchDispatcher::addBarrier(TouchHandler* handler, int priority, int reach) {
    remove(handler);
    const int order = orderIn(m_oneByOne, barrierAround(m_oneByOne, handler), priority);
    insert(m_oneByOne, m_oneByOne.cbegin(),
           {handler, order, true, dynamic_cast<const Node*>(handler), order - priority, reach});
}

void TouchDispatcher::addAllTouches(TouchHandler* handler, int priority) {
    remove(handler);
    insert(m_allTouches, m_allTouches.cbegin(), {handler, priority});
}

void TouchDispatcher::remove(TouchHandler* handler) {
    for (Entries* entries : {&m_oneByOne, &m_allTouches}) {
        std::erase_if(*entries, [=](const auto& entry) {
            entry->isRemoved |= entry->handler == handler;
            return entry->isRemoved;
        });
    }
}

void TouchDispatcher::dispatch(Phase phase, const TouchSet& touches) {
    const Entries oneByOne = m_oneByOne;
    const Entries allTouches = m_allTouches;
    TouchSet left;
    for (Touch* touch : touches) {
        const auto known = std::find(m_swallowed.begin(), m_swallowed.end(), touch->getId());
        bool isSwallowed = known != m_swallowed.end();
        if (isLast(phase) && isSwallowed) {
            m_swallowed.erase(known);
        }
        if (phase == Phase::Began) {
            isSwallowed = !m_isEnabled || offer(phase, touch, oneByOne);
            if (isSwallowed) {
                m_swallowed.push_back(touch->getId());
            }
        } else {
            offer(phase, touch, oneByOne);
        }
        if (!isSwallowed) {
            left.push_back(touch);
        }
    }
    for (const auto& entry : allTouches) {
        if (!left.empty() && !entry->isRemoved) {
            const Ref<Object> kept = keep(entry->handler);
            tellAll(entry->handler, toldAs(phase), left);
        }
    }
}

TouchDispatcher::Phase TouchDispatcher::toldAs(Phase phase) const {
    return phase == Phase::Ended && !m_isEnabled ? Phase::Cancelled : phase;
}

bool TouchDispatcher::offer(Phase phase, Touch* touch, const Entries& entries) {
    const int id = touch->getId();
    for (const auto& entry : entries) {
        if (entry->isRemoved) {
            continue;
        }
        const Ref<Object> kept = keep(entry->handler);
        const auto claim = std::find(entry->claimed.begin(), entry->claimed.end(), id);
        const bool isClaimed = claim != entry->claimed.end();
        if (phase == Phase::Began) {
            if (!isClaimed && entry->handler->ccTouchBegan(touch)) {
                entry->claimed.push_back(id);
                if (entry->swallows) {
                    return true;
                }
            }
        } else if (isClaimed) {
            if (isLast(phase)) {
                entry->claimed.erase(claim);
            }
            tell(entry->handler, toldAs(phase), touch);
        }
    }
    return false;
}

}  // namespace engine
