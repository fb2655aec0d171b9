#pragma once

namespace kits {

// Plays what the mixer mixes. Where there is no sound card, sounds pass in silence.
class AudioOutput {
public:
    static bool open();
    static bool isOpen();
    static void close();
    // While the application is in the background.
    static void setPaused(bool isPaused);
};

}  // namespace kits
