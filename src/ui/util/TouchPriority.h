#pragma once

// Who is touched first: the smaller number, and among equals whoever came last to the screen. The
// parts of a popup take its own number, or a few less; one that opens over it takes POPUP again.
namespace TouchPriority {

inline constexpr int LIST = -200;  // and all else that a screen shows
inline constexpr int TITLE = -300;
inline constexpr int FOOTER = -500;
inline constexpr int POPUP = -600;
inline constexpr int HEADER = -700;
// What covers the header, too.
inline constexpr int ABOVE_ALL = -800;

}  // namespace TouchPriority
