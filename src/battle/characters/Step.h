#pragma once

namespace Quest {

// One thing that a character or a presentation does for some ticks. Its owner does one after the
// other.
class Step {
public:
    virtual ~Step() = default;
    virtual void start() {}
    // False: it is over, and the next one starts with the next tick.
    virtual bool tick() = 0;
};

}  // namespace Quest
