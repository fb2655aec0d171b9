#pragma once

// Who is touched first: the smaller number, and among equals whoever came last to the screen. So
// the buttons of a popup take the popup's own number, and a popup over it takes the same again.
namespace TouchPriority {

inline constexpr int LIST = -200;  // and all else that a screen shows
inline constexpr int TITLE = -300;
inline constexpr int FOOTER = -500;
inline constexpr int POPUP = -600;
inline constexpr int HEADER = -700;
// What covers the header, too.
inline constexpr int ABOVE_ALL = -800;

}  // namespace TouchPriority
