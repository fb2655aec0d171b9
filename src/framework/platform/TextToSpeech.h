#pragma once

#include <string>

// The phone's voice. Without one it stays silent.
class TextToSpeech {
public:
    static TextToSpeech& getInstance();

    bool isReady() const { return m_isReady; }
    void say(const std::string& text);
    // Lets the voice go; the next text asks for it again.
    void end();

private:
    TextToSpeech() = default;
    bool m_isReady = false;
};
