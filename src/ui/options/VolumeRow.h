#pragma once

#include "engine/Node.h"

class RZMenuItemSprite;
class RZSliderView;

// How loud the game's music, effects or voices are, and whether they are heard at all. What the
// player changes holds at once, and stays.
class VolumeRow : public engine::Node {
public:
    enum class Sound { Music, Effects, Voices };

    static VolumeRow* create(Sound sound, float width, int priority);
    bool init(Sound sound, float width, int priority);
    using Node::init;

private:
    void switchSound();
    void showSound(bool isOn);
    // Asks the slider again and again, since it tells nobody of a change.
    void follow(float dt);

    Sound m_sound = Sound::Music;
    bool m_isOn = true;
    int m_volume = 0;
    // Children; the first is the speaker's picture while the sound is on.
    engine::Node* m_lit = nullptr;
    RZSliderView* m_slider = nullptr;
};
