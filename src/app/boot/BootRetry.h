#pragma once

#include <functional>

class AttentionCommunicationLayer;
namespace engine {
class Node;
}
struct Popup;

// Nobody can play before the boot is through, so a step of it that failed comes again: after a
// second, then after twice that, and from the third failure in a row on when the player wants it.
// The failures count from one boot scene to the next.
class BootRetry {
public:
    static void failed() { ++s_failures; }
    static void succeeded() { s_failures = 0; }
    // Begins the step at once if nothing has failed before.
    static void start(AttentionCommunicationLayer* overlay, std::function<void()> step);
    // The same on a screen that shows the question itself.
    static void start(engine::Node& screen, const std::function<void(const Popup&)>& show,
                      std::function<void()> step);

private:
    static inline int s_failures = 0;
};
