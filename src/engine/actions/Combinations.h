#pragma once

#include <initializer_list>
#include <vector>

#include "engine/actions/Action.h"

namespace engine {

// One after another. Steps without duration take no frame, and time left over by one step goes into
// the next. What follows a step that removes the node, without taking time, still runs.
class Sequence : public IntervalAction {
public:
    static Sequence* create(std::initializer_list<IntervalAction*> steps);
    static Sequence* create(const std::vector<Ref<IntervalAction>>& steps);

    bool init(std::vector<Ref<IntervalAction>> steps);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    void stop() override;
    Sequence* copy() const override;

private:
    std::vector<Ref<IntervalAction>> m_steps;
    size_t m_current = 0;
    float m_currentStart = 0;
    bool m_isCurrentRunning = false;
};

// All at once; as long as the longest.
class Parallel : public IntervalAction {
public:
    static Parallel* create(std::initializer_list<IntervalAction*> actions);
    static Parallel* create(const std::vector<Ref<IntervalAction>>& actions);

    bool init(std::vector<Ref<IntervalAction>> actions);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    void stop() override;
    Parallel* copy() const override;

private:
    std::vector<Ref<IntervalAction>> m_actions;
    std::vector<bool> m_isRunning;
};

class Repeat : public IntervalAction {
public:
    static Repeat* create(IntervalAction* action, int times);

    bool init(IntervalAction* action, int times);
    void startWithTarget(Node* target) override;
    void update(float t) override;
    void stop() override;
    Repeat* copy() const override;

private:
    Ref<IntervalAction> m_action;
    int m_times = 0;
    int m_finished = 0;
    bool m_isRunning = false;
};

// Never ends by itself. However short the action is, at most one round ends in a frame.
class RepeatForever : public Action {
public:
    static RepeatForever* create(IntervalAction* action);

    bool init(IntervalAction* action);
    void startWithTarget(Node* target) override;
    void step(float dt) override;
    bool isDone() const override { return false; }
    void stop() override;
    RepeatForever* copy() const override;

private:
    Ref<IntervalAction> m_action;
};

}  // namespace engine
