/*
 * Splits elapsed time among numbered sections so that each gets only the time not spent in
 * sections nested within it. start() and stop() keep a stack of open tags and first call charge(),
 * which books the time since the last switch on the innermost one.
 */
#include "framework/core/LTTagTimer.h"

#include <algorithm>

#include "framework/core/Clock.h"

namespace lussetBase::util {

LTTagTimer& LTTagTimer::globalInstance() {
    static LTTagTimer timer;
    return timer;
}

// With tag 0 started at 0 ms, tag 1 at 5, and stops at 8 and 10, tag 0 gets 5 + 2 and tag 1 gets
// 3.
void LTTagTimer::charge() {
    const int64_t now = Clock::monotonicMicroseconds();
    if (!m_tags.empty() && m_tags.back() < kTagCount) {
        m_periods[m_current][m_tags.back()] += static_cast<double>(now - m_resumedAt) / 1000;
    }
    m_resumedAt = now;
}

void LTTagTimer::start(uint32_t tag) {
    charge();
    m_tags.push_back(tag);
}

void LTTagTimer::stop() {
    charge();
    if (!m_tags.empty()) {
        m_tags.pop_back();
    }
}

void LTTagTimer::cleanup() {
    m_tags.clear();
    // The periods form a ring, so the oldest is overwritten.
    m_current = (m_current + 1) % m_periods.size();
    m_periods[m_current] = {};
}

double LTTagTimer::getLogAverage(uint32_t tag) const {
    double sum = 0;
    for (const auto& period : m_periods) {
        sum += tag < kTagCount ? period[tag] : 0;
    }
    return sum / static_cast<double>(m_periods.size());
}

double LTTagTimer::getLogMax(uint32_t tag) const {
    double longest = 0;
    for (const auto& period : m_periods) {
        longest = std::max(longest, tag < kTagCount ? period[tag] : 0);
    }
    return longest;
}

LTTagTimer::scope::scope(uint32_t tag, LTTagTimer* timer) : m_timer(timer) {
    if (m_timer) {
        m_timer->start(tag);
    }
}

LTTagTimer::scope::~scope() {
    if (m_timer) {
        m_timer->stop();
    }
}

}  // namespace lussetBase::util
