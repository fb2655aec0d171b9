#pragma once

#include <array>
#include <cstdint>
#include <vector>

namespace lussetBase::util {

// Milliseconds spent in four numbered sections of the code, over the last ten periods. Sections may
// nest; higher numbers mark a section without measuring it. Main thread only.
class LTTagTimer {
public:
    static constexpr uint32_t kTagCount = 4;

    static LTTagTimer& globalInstance();

    void start(uint32_t tag);
    void stop();
    // Ends the period.
    void cleanup();

    // Of the current period.
    double getLog(uint32_t tag) const { return tag < kTagCount ? m_periods[m_current][tag] : 0; }
    double getLogAverage(uint32_t tag) const;
    double getLogMax(uint32_t tag) const;

    // Measures a section while in scope; without a timer it does nothing.
    class scope {
    public:
        scope(uint32_t tag, LTTagTimer* timer);
        ~scope();
        scope(const scope&) = delete;
        scope& operator=(const scope&) = delete;

    private:
        LTTagTimer* m_timer;
    };

private:
    void charge();

    std::array<std::array<double, kTagCount>, 10> m_periods{};
    size_t m_current = 0;
    std::vector<uint32_t> m_tags;
    int64_t m_resumedAt = 0;
};

}  // namespace lussetBase::util
