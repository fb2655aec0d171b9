#pragma once

#include <string>

// One piece of music at a time, and the way from one to the next.
class MusicPlayer {
public:
    virtual ~MusicPlayer() = default;

    // Music that plays already only takes the volume.
    void play(const std::string& name, float volume);
    void fadeTo(const std::string& name, float volume, float step, float threshold);
    // Ends a fade as well.
    void stop();
    void setVolume(float volume);
    void remember(const std::string& name) { m_requested = name; }
    void replay();

    bool isFading() const { return m_isFading; }
    // One step of the fade; called about every 17 ms.
    void step();

protected:
    // Starts a piece that repeats for ever; false when it isn't there.
    virtual bool start(const std::string& name, float volume) = 0;
    virtual void end() = 0;
    virtual void changeVolume(float volume) = 0;

private:
    bool request(const std::string& name, float volume);

    std::string m_requested;
    std::string m_current;  // empty while none plays
    bool m_isFading = false;
    float m_level = 0;
    float m_step = 0;
    float m_threshold = 0;
};
