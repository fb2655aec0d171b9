#pragma once

#include <array>
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "kits/audio/SampleSource.h"

namespace kits {

// A sound while it plays. Every call may come from any thread.
class Voice {
public:
    // Changes take a few milliseconds, so that they make no click.
    void setGain(float gain) { m_gain = gain; }
    void setLoop(bool isLooping) { m_isLooping = isLooping; }
    // It goes on from the same place.
    void setPaused(bool isPaused) { m_isPaused = isPaused; }
    void stop() { m_isStopping = true; }
    // True until the last sample has been mixed, or until stop().
    bool isPlaying() const { return !m_isStopping && !m_hasEnded; }

private:
    friend class Mixer;
    struct Frame {
        float left = 0;
        float right = 0;
    };

    Voice(std::unique_ptr<SampleSource> source, int kind, float gain, bool isLooping,
          bool obeysMute);
    void mix(float* samples, size_t frames, float kindGain);
    bool refill();
    Frame nextFrame();

    std::unique_ptr<SampleSource> m_source;
    const int m_kind;
    const bool m_obeysMute;
    std::atomic<float> m_gain;
    std::atomic<bool> m_isLooping;
    std::atomic<bool> m_isPaused = false;
    std::atomic<bool> m_isStopping = false;
    std::atomic<bool> m_hasEnded = false;
    std::function<void()> m_onEnd;

    // Only the mixing thread uses these.
    float m_currentGain = -1;
    double m_step = 1;      // frames of the source for each mixed one
    double m_fraction = 0;  // between the second and the third of the last four frames
    std::array<Frame, 4> m_last;
    std::array<float, 1024> m_block;
    size_t m_blockSize = 0;
    size_t m_blockPosition = 0;
    int m_silentFrames = 0;  // after the source's end
};

// Adds all voices up to what the speakers play: stereo at 48 kHz.
class Mixer {
public:
    static constexpr int kRate = 48'000;
    // Each kind has a volume of its own on top of its voices'.
    enum Kind { Music, Effects, Voices, kKinds };

    static Mixer& instance();

    // The end of the sound is told on the mixing thread, also after a stop.
    std::shared_ptr<Voice> play(std::unique_ptr<SampleSource> source, Kind kind, float gain,
                                bool isLooping = false, std::function<void()> onEnd = {},
                                bool obeysMute = false);
    void setKindGain(Kind kind, float gain) { m_kindGains[kind] = gain; }
    // The voices that obey it go on, unheard.
    void setMuted(bool isMuted) { m_isMuted = isMuted; }

    // Two floats for each frame. One thread at a time mixes.
    void mix(float* samples, size_t frames);
    // Lets time pass without speakers.
    void skip(float seconds);
    // From now on all that is mixed is appended there, for tests; null ends that.
    void record(std::vector<float>* samples);

private:
    std::mutex m_mutex;  // guards the next two
    std::vector<std::shared_ptr<Voice>> m_new;
    std::vector<float>* m_record = nullptr;
    std::vector<std::shared_ptr<Voice>> m_voices;
    std::array<std::atomic<float>, kKinds> m_kindGains{1.0f, 1.0f, 1.0f};
    std::atomic<bool> m_isMuted = false;
};

}  // namespace kits
