#pragma once

#include <cstdint>
#include <random>

namespace arenafight {

// The only chance in a fight. Whoever draws more or less often changes all that follows. The
// distributions of the standard library differ between platforms, so none is used.
class FightRandom {
public:
    explicit FightRandom(uint32_t seed) : m_engine(seed) {}

    int draw() { return static_cast<int>(m_engine() & 0x7FFFFFFF); }
    // From 0 on.
    int below(int count) { return draw() % count; }
    // A certain chance draws, too.
    bool happens(float chance) { return static_cast<float>(draw()) / 2147483648.0f <= chance; }
    bool happensPerMille(int chance) { return below(1000) < chance; }

private:
    std::mt19937 m_engine;
};

}  // namespace arenafight
