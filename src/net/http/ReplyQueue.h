#pragma once

#include <functional>

// Brings what transfers have to tell to the main thread, in order. When much comes at once, each
// frame takes only as much of it as leaves the picture steady.
namespace ReplyQueue {

// From any thread.
void post(std::function<void()> work);

}  // namespace ReplyQueue
