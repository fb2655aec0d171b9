/*
 * Builds longer actions out of shorter ones: in a row, side by side, a number of times, or without
 * end. Sequence, Parallel and Repeat are interval actions themselves, so they can be nested; their
 * update() turns the t of the whole into time and that time into a t for the child. A child gets
 * startWithTarget(), then updates, then stop(), and running flags make sure that stop() reaches
 * just the children still under way. Since a child may remove the node, Sequence, Repeat and
 * RepeatForever ask wasStopped() before they start something new.
 */
#include "engine/actions/Combinations.h"

#include <algorithm>
#include <cmath>

#include "engine/actions/ActionManager.h"

namespace engine {
namespace {

using Actions = std::vector<Ref<IntervalAction>>;

// The children are copied too, because each holds the state of its own run and could not serve two
// parents at once.
Actions copyAll(const Actions& actions) {
    Actions copies;
    for (const IntervalAction* action : actions) {
        copies.push_back(action->copy());
    }
    return copies;
}

}  // namespace

// ---- Sequence ----

Sequence* Sequence::create(std::initializer_list<IntervalAction*> steps) {
    return make<Sequence>(Actions(steps.begin(), steps.end()));
}

Sequence* Sequence::create(const Actions& steps) {
    return make<Sequence>(steps);
}

// Null steps are dropped, and an empty list gives a sequence of duration 0 whose update() does
// nothing.
bool Sequence::init(Actions steps) {
    m_steps = std::move(steps);
    std::erase(m_steps, nullptr);
    float duration = 0;
    for (const IntervalAction* step : m_steps) {
        duration += step->getDuration();
    }
    return initWithDuration(duration);
}

// Starts no step yet. Each one starts in update() when its turn comes, so that it reads the node
// as the step before left it.
void Sequence::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    m_current = 0;
    m_currentStart = 0;
    m_isCurrentRunning = false;
}

// With steps of 1 and 3 seconds, t = 0.5 is time 2: the first step gets update(1) and stop(),
// m_currentStart becomes 1, and the second step gets (2 - 1) / 3 = 0.33.
void Sequence::update(float t) {
    const float time = t * getDuration();
    while (m_current < m_steps.size()) {
        const Ref<IntervalAction> step = m_steps[m_current];
        const float duration = step->getDuration();
        const bool isLast = m_current + 1 == m_steps.size();
        if (!m_isCurrentRunning) {
            if (duration > 0 && ActionManager::instance().wasStopped()) {
                return;
            }
            m_isCurrentRunning = true;
            step->startWithTarget(getTarget());
        }
        // At exactly t = 1 every step is brought to its end, whatever rounding has done to the
        // time. A step without duration never gets into this branch, which would divide by zero.
        if (t != 1 && duration > 0 && (isLast || time + kTolerance < m_currentStart + duration)) {
            // An easing may lead the last step beyond its end and back.
            step->update((time - m_currentStart) / duration);
            return;
        }
        step->update(1);
        // The last step stays running, so that an easing can still lead it back; stop() ends it
        // later. One without duration goes on below instead, or it would run again with each
        // update.
        if (isLast && duration > 0) {
            return;
        }
        step->stop();
        m_isCurrentRunning = false;
        m_currentStart += duration;
        ++m_current;
    }
}

void Sequence::stop() {
    if (m_isCurrentRunning) {
        // Cleared before the call, so that a nested stop() does not stop the step twice.
        m_isCurrentRunning = false;
        m_steps[m_current]->stop();
    }
    IntervalAction::stop();
}

Sequence* Sequence::copy() const {
    return create(copyAll(m_steps));
}

// ---- Parallel ----

Parallel* Parallel::create(std::initializer_list<IntervalAction*> actions) {
    return make<Parallel>(Actions(actions.begin(), actions.end()));
}

Parallel* Parallel::create(const Actions& actions) {
    return make<Parallel>(actions);
}

bool Parallel::init(Actions actions) {
    m_actions = std::move(actions);
    std::erase(m_actions, nullptr);
    float duration = 0;
    for (const IntervalAction* action : m_actions) {
        duration = std::max(duration, action->getDuration());
    }
    return initWithDuration(duration);
}

void Parallel::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    m_isRunning.assign(m_actions.size(), true);
    for (IntervalAction* action : m_actions) {
        action->startWithTarget(target);
    }
}

// The longest actions get t as it is, even beyond 1, and run until stop(). Shorter ones get it
// stretched: in a whole of 4 seconds, an action of 1 second gets 0.5 at t = 0.125 and ends at t =
// 0.25. Those without duration run and end in the first update.
void Parallel::update(float t) {
    for (size_t i = 0; i < m_actions.size(); ++i) {
        if (!m_isRunning[i]) {
            continue;
        }
        const Ref<IntervalAction> action = m_actions[i];
        const float duration = action->getDuration();
        if (duration > 0 && duration == getDuration()) {
            action->update(t);
        } else if (duration > 0 && t * getDuration() + kTolerance < duration) {
            action->update(t * getDuration() / duration);
        } else {
            m_isRunning[i] = false;
            action->update(1);
            action->stop();
        }
    }
}

void Parallel::stop() {
    // Before the first start m_isRunning is empty, so no child is stopped that was never started.
    for (size_t i = 0; i < m_isRunning.size(); ++i) {
        if (m_isRunning[i]) {
            m_isRunning[i] = false;
            m_actions[i]->stop();
        }
    }
    IntervalAction::stop();
}

Parallel* Parallel::copy() const {
    return create(copyAll(m_actions));
}

// ---- Repeat ----

Repeat* Repeat::create(IntervalAction* action, int times) {
    return make<Repeat>(action, times);
}

bool Repeat::init(IntervalAction* action, int times) {
    m_action = action;
    m_times = std::max(times, 0);
    return action && initWithDuration(action->getDuration() * m_times);
}

void Repeat::startWithTarget(Node* target) {
    IntervalAction::startWithTarget(target);
    m_finished = 0;
    m_isRunning = false;
}

// An action of 2 seconds run three times lasts 6. At t = 0.5 the time is 3, so the first round is
// ended and the second gets (3 - 2) / 2 = 0.5. An action without duration goes through its rounds
// in a single call.
void Repeat::update(float t) {
    const float round = m_action->getDuration();
    const float time = t * getDuration();
    while (m_finished < m_times) {
        const float start = round * m_finished;
        if (!m_isRunning) {
            if (ActionManager::instance().wasStopped()) {
                return;
            }
            m_isRunning = true;
            m_action->startWithTarget(getTarget());
        }
        if (t != 1 && time + kTolerance < start + round) {
            m_action->update((time - start) / round);
            return;
        }
        m_action->update(1);
        m_action->stop();
        m_isRunning = false;
        ++m_finished;
    }
}

void Repeat::stop() {
    if (m_isRunning) {
        m_isRunning = false;
        m_action->stop();
    }
    IntervalAction::stop();
}

Repeat* Repeat::copy() const {
    return create(m_action->copy(), m_times);
}

// ---- RepeatForever ----

RepeatForever* RepeatForever::create(IntervalAction* action) {
    return make<RepeatForever>(action);
}

bool RepeatForever::init(IntervalAction* action) {
    m_action = action;
    return action;
}

void RepeatForever::startWithTarget(Node* target) {
    Action::startWithTarget(target);
    m_action->startWithTarget(target);
}

void RepeatForever::step(float dt) {
    m_action->step(dt);
    if (!m_action->isDone() || ActionManager::instance().wasStopped()) {
        return;
    }
    const float duration = m_action->getDuration();
    const float leftOver = std::max(m_action->getElapsed() - duration, 0.0f);
    m_action->stop();
    m_action->startWithTarget(getTarget());
    // Very short actions wait for the next frame; with a duration of 0, fmod would give NaN.
    if (duration > IntervalAction::kTolerance) {
        m_action->step(0);
        m_action->step(std::fmod(leftOver, duration));
    }
}

void RepeatForever::stop() {
    m_action->stop();
    Action::stop();
}

RepeatForever* RepeatForever::copy() const {
    return create(m_action->copy());
}

}  // namespace engine
