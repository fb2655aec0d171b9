#pragma once

#include <string>

// Plays the game's music, effects and voices, by the names of their files ("se_tap_ok.ogg"). What
// can't be played answers -1, which may be stopped like any other. Volumes are factors from 0 to 1.
class SoundManager {
public:
    // Effects lie a little below voices; music without a volume of its own plays at this one.
    static constexpr float STANDARD_VOLUME = 0.669f;

    static int playSE(const std::string& name, float volume = 1);
    static int playVOICE(const std::string& name, float volume = 1);
    static void stopAllVoice();
};
