#pragma once

#include "engine/Object.h"

namespace engine {

class Node;

// Something that changes a node over time. Node::runAction() runs it; it can also be driven by
// hand: startWithTarget(), step(0), then step(dt).
class Action : public Object {
public:
    static constexpr int kNoTag = -1;

    int getTag() const { return m_tag; }
    void setTag(int tag) { m_tag = tag; }
    Node* getTarget() const { return m_target; }

    virtual void startWithTarget(Node* target) { m_target = target; }
    virtual void step(float dt) = 0;
    virtual bool isDone() const = 0;
    virtual void stop() { m_target = nullptr; }
    // A fresh one with the same settings, for another node; autoreleased.
    virtual Action* copy() const = 0;

private:
    friend class ActionManager;

    Node* m_target = nullptr;
    int m_tag = kNoTag;
    uint64_t m_firstPass = 0;
    bool m_isStopped = false;
};

// An action that takes a known time, which may be none. Own ones override update() and copy(), and
// startWithTarget() to note where they start from.
class IntervalAction : public Action {
public:
    float getDuration() const { return m_duration; }
    float getElapsed() const { return m_elapsed; }

    // t runs from 0 to 1; easing may lead it beyond.
    void update(float t) override = 0;

    void startWithTarget(Node* target) override;
    // The first step only starts the action: a hitch before it takes nothing away.
    void step(float dt) override;
    bool isDone() const override { return m_isDone; }
    IntervalAction* copy() const override = 0;

    // Times closer than this are the same, so that sums of frames reach their end.
    static constexpr float kTolerance = 1e-5f;

protected:
    bool initWithDuration(float duration);

private:
    float m_duration = 0;
    float m_elapsed = 0;
    bool m_hasStarted = false;
    bool m_isDone = false;
};

}  // namespace engine
