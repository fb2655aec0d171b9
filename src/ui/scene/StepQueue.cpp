/*
 * Runs queued steps one after another, passing over finished ones until one has to wait.
 */
#include "ui/scene/StepQueue.h"

#include <iterator>

void StepQueue::insertNext(std::vector<Step> steps) {
    m_steps.insert(m_steps.begin(), std::make_move_iterator(steps.begin()),
                   std::make_move_iterator(steps.end()));
}

void StepQueue::update(bool isTapped) {
    while (m_isRunning || !m_steps.empty()) {
        if (!m_isRunning) {
            // Taken out of the queue first, so that begin may insert steps ahead of the rest.
            m_current = std::move(m_steps.front());
            m_steps.pop_front();
            m_isRunning = true;
            if (m_current.begin) {
                m_current.begin();
            }
        }
        if (m_current.isOver && !m_current.isOver(isTapped)) {
            return;
        }
        m_isRunning = false;
        // Steps that begin later in this frame don't get the tap.
        isTapped = false;
    }
}
