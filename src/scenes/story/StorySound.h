#pragma once

#include <string>

namespace engine {
class Node;
}
class RZSSPlayer;

// The voice and the music of a story, and the icon that tells of a voice. Fades go on with each
// frame.
class StorySound {
public:
    // Adds the icon to the layer, which outlives it.
    explicit StorySound(engine::Node& layer) : m_layer(layer) {}

    void playVoice(const std::string& file);
    void fadeVoice() { m_isVoiceFading = m_voice >= 0; }

    void playMusic(const std::string& file);
    void fadeMusic(int frames);
    void setMusicKept(bool isKept) { m_isMusicKept = isKept; }

    void update();
    // Ends everything but music that is to be kept.
    void end();

private:
    void showIcon();
    void hideIcon();

    engine::Node& m_layer;
    RZSSPlayer* m_icon = nullptr;  // a child of the layer
    int m_voice = -1;
    bool m_isVoiceFading = false;
    int m_voiceFade = 0;
    int m_musicFadeLength = 0;
    int m_musicFade = 0;
    bool m_isMusicKept = false;
};
