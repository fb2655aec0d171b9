#pragma once

// Turns the time of frames into ticks, so that a battle goes the same way at every frame rate.
class BattleClock {
public:
    explicit BattleClock(int ticksPerSecond) : m_tick(1.0 / ticksPerSecond) {}

    // After a pause the engine reports the whole absence as one frame; that counts as a second.
    void addFrame(float seconds);
    // Whether a tick is due; it is taken off then.
    bool takeTick();
    // Drops the ticks that are still due of this frame.
    void dropRest();

private:
    double m_tick;
    double m_time = 0;
};
