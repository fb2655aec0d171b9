#pragma once

#include <functional>
#include <vector>

#include "engine/Object.h"

// Work that takes longer than a frame, as reading a long list. It is done a little with each frame,
// and faster while somebody waits for its end.
class SlicedWork {
public:
    // Does the next part, which takes a millisecond or so. False when that was the last one. What
    // it throws ends the work until somebody asks for it again.
    using Part = std::function<bool()>;

    explicit SlicedWork(Part part);
    ~SlicedWork();

    // Begins, or begins anew.
    void start();
    // Also forgets that it was done.
    void stop();
    void pause(bool isPaused) { m_isPaused = isPaused; }

    bool isRunning() const { return m_ticker; }
    bool isDone() const { return m_isDone; }
    // Called once at the end; at once when it is done already.
    void wait(FastDelegate0 done);

private:
    struct Ticker;

    void tick();
    bool doNextPart();
    void endTicks();

    Part m_part;
    engine::Ref<engine::Object> m_ticker;  // while it runs
    std::vector<FastDelegate0> m_waiting;
    bool m_isPaused = false;
    bool m_isDone = false;
};
