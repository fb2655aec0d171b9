#pragma once

#include <deque>
#include <functional>
#include <vector>

// What a screen shows in turn, frame by frame. Steps that have nothing to show take no time.
class StepQueue {
public:
    struct Step {
        std::function<void()> begin;
        // Asked every frame, with the tap of that frame. Without it the step is over at once.
        std::function<bool(bool isTapped)> isOver;
    };

    void add(Step step) { m_steps.push_back(std::move(step)); }
    // Puts steps before the rest.
    void insertNext(std::vector<Step> steps);
    void update(bool isTapped);
    bool isEmpty() const { return m_steps.empty() && !m_isRunning; }

private:
    std::deque<Step> m_steps;
    Step m_current;
    bool m_isRunning = false;
};
