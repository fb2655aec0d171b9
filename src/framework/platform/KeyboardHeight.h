#pragma once

#include <functional>

// How much of the screen the phone's keyboard covers, which its text dialog doesn't tell.
namespace KeyboardHeight {

// Called on the main thread, in pixels; 0 when the keyboard is down. One observer at a time.
void observe(std::function<void(float pixels)> changed);
void stop();

}  // namespace KeyboardHeight
