/*
 * Pairs the source and destination factors handed to glBlendFunc, so that two drawings can be
 * compared by how they mix.
 */
#pragma once

#include <cstdint>

namespace engine {

// OpenGL's blend factors, by their own numbers.
enum class BlendFactor : uint32_t {
    Zero = 0,
    One = 1,
    OneMinusSourceColor = 0x0301,
    SourceAlpha = 0x0302,
    OneMinusSourceAlpha = 0x0303,
    DestinationColor = 0x0306,
};

// How what is drawn mixes with what is there.
struct Blending {
    BlendFactor source = BlendFactor::SourceAlpha;
    BlendFactor destination = BlendFactor::OneMinusSourceAlpha;

    static const Blending kAlpha;
    static const Blending kPremultiplied;
    static const Blending kAdditive;

    friend bool operator==(const Blending&, const Blending&) = default;
};

// A channel of 200 at alpha 128 over 100 gives about 200 * 128/255 + 100 * 127/255 = 150.
inline constexpr Blending Blending::kAlpha{BlendFactor::SourceAlpha,
                                           BlendFactor::OneMinusSourceAlpha};
// The source counts in full because its colour already carries its alpha.
inline constexpr Blending Blending::kPremultiplied{BlendFactor::One,
                                                   BlendFactor::OneMinusSourceAlpha};
inline constexpr Blending Blending::kAdditive{BlendFactor::One, BlendFactor::One};

}  // namespace engine
