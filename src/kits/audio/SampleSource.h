#pragma once

#include <cstddef>

namespace kits {

// Where a voice's samples come from: stereo, two floats from -1 to 1 for each frame.
class SampleSource {
public:
    virtual ~SampleSource() = default;

    virtual int getRate() const = 0;
    // Fewer frames than asked for, or none, only at the end.
    virtual size_t read(float* samples, size_t frames) = 0;
    virtual void rewind() = 0;
};

}  // namespace kits
