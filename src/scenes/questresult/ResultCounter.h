#pragma once

#include <cstdint>

// Counts a number up within a second; the sound of a gauge goes with it.
class ResultCounter {
public:
    ResultCounter() = default;
    ResultCounter(const ResultCounter&) = delete;
    ResultCounter& operator=(const ResultCounter&) = delete;
    ~ResultCounter() { stopSound(); }

    void begin(int64_t target);
    // On from where it stands.
    void goOnTo(int64_t target) { m_target = target; }
    void finish();
    // One frame; false when it had reached its target before.
    bool step();
    bool isDone() const { return m_shown >= m_target; }
    int64_t shown() const { return m_shown; }
    void stopSound();

private:
    int64_t m_shown = 0;
    int64_t m_target = 0;
    int m_sound = -1;
    bool m_isSounding = false;
};
