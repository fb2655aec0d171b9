/*
 * Mixes voices into interleaved stereo floats. New voices wait behind the mutex until the next
 * pass takes them over, so the main list is touched only while mixing. In a pass each voice
 * resamples its source through a sliding window of four frames and adds itself to the sum. Then
 * loud sums are bent, and ended voices are reported and dropped.
 */
#include "kits/audio/Mixer.h"

#include <algorithm>
#include <cmath>

namespace kits {

namespace {

// How far a gain comes towards its new value with each sample: most of the way in 5 ms.
constexpr float kGlide = 1.0f / (0.005f * Mixer::kRate);
constexpr float kInaudible = 0.0001f;
// Louder sums are bent instead of cut off, which would crackle.
constexpr float kLoud = 0.8f;

// A sum of 1.0 lies one whole step above the limit and becomes 0.8 + 0.2 * 1/2 = 0.9; larger ones
// come ever closer to 1.
float bend(float sample) {
    const float size = std::abs(sample);
    if (size <= kLoud) {
        return sample;
    }
    const float above = (size - kLoud) / (1 - kLoud);
    return std::copysign(kLoud + (1 - kLoud) * above / (1 + above), sample);
}

// A smooth curve through four samples, between the second and the third.
float between(float a, float b, float c, float d, float t) {
    // The curve gives b at t = 0 and c at t = 1, and takes its slopes from the neighbours, so
    // successive stretches join without a kink.
    const float slope = (c - a) / 2;
    const float bow = a - 2.5f * b + 2 * c - d / 2;
    const float twist = (d - a) / 2 + 1.5f * (b - c);
    return ((twist * t + bow) * t + slope) * t + b;
}

}  // namespace

Voice::Voice(std::unique_ptr<SampleSource> source, int kind, float gain, bool isLooping,
             bool obeysMute)
    : m_source(std::move(source)),
      m_kind(kind),
      m_obeysMute(obeysMute),
      m_gain(gain),
      m_isLooping(isLooping),
      m_step(static_cast<double>(m_source->getRate()) / Mixer::kRate) {}

bool Voice::refill() {
    const size_t frames = m_block.size() / 2;
    size_t read = m_source->read(m_block.data(), frames);
    // The source is rewound once only: if it is still empty then, the voice ends instead of trying
    // forever.
    if (read == 0 && m_isLooping) {
        m_source->rewind();
        read = m_source->read(m_block.data(), frames);
    }
    m_blockPosition = 0;
    m_blockSize = read * 2;
    return read > 0;
}

Voice::Frame Voice::nextFrame() {
    // After the first silent frame the source is not asked again, so switching looping on that
    // late does not revive the voice.
    if (m_blockPosition == m_blockSize && (m_silentFrames > 0 || !refill())) {
        ++m_silentFrames;
        return {};
    }
    const float* frame = &m_block[m_blockPosition];
    m_blockPosition += 2;
    return {frame[0], frame[1]};
}

void Voice::mix(float* samples, size_t frames, float kindGain) {
    const float target = m_isStopping || m_isPaused ? 0 : m_gain * kindGain;
    // A paused voice is mixed until it has faded out. After that its source and window stand
    // still, which lets it resume in place. Stopping overrides this, so that a paused voice can
    // end.
    if (m_isPaused && !m_isStopping && m_currentGain < kInaudible) {
        return;
    }
    // A negative gain marks the first pass, which starts at the full target without a fade.
    if (m_currentGain < 0) {
        m_currentGain = target;
        // The curve needs the frame after the next one.
        std::generate(m_last.begin() + 1, m_last.end(), [this] { return nextFrame(); });
    }
    for (size_t i = 0; i < frames; ++i) {
        const auto& [a, b, c, d] = m_last;
        const auto t = static_cast<float>(m_fraction);
        // At 240 samples in 5 ms, each one covers 1/240 of the distance that is left.
        m_currentGain += (target - m_currentGain) * kGlide;
        samples[i * 2] += m_currentGain * between(a.left, b.left, c.left, d.left, t);
        samples[i * 2 + 1] += m_currentGain * between(a.right, b.right, c.right, d.right, t);
        // A source at 24 kHz has a step of 0.5 and moves the window with every second sample; one
        // at 96 kHz moves it twice for each.
        for (m_fraction += m_step; m_fraction >= 1; --m_fraction) {
            std::shift_left(m_last.begin(), m_last.end(), 1);
            m_last.back() = nextFrame();
        }
    }
    // Four silent frames fill the whole window, so the last real one has been played out.
    if (m_silentFrames >= static_cast<int>(m_last.size()) ||
        (m_isStopping && m_currentGain < kInaudible)) {
        m_hasEnded = true;
    }
}

Mixer& Mixer::instance() {
    // The audio thread may outlive the end of main().
    static auto& mixer = *new Mixer();
    return mixer;
}

std::shared_ptr<Voice> Mixer::play(std::unique_ptr<SampleSource> source, Kind kind, float gain,
                                   bool isLooping, std::function<void()> onEnd, bool obeysMute) {
    const std::shared_ptr<Voice> voice(
        new Voice(std::move(source), kind, gain, isLooping, obeysMute));
    // Set before the voice is queued, because the mixing thread may take it at once.
    voice->m_onEnd = std::move(onEnd);
    const std::lock_guard lock(m_mutex);
    m_new.push_back(voice);
    return voice;
}

void Mixer::mix(float* samples, size_t frames) {
    {
        const std::lock_guard lock(m_mutex);
        m_voices.insert(m_voices.end(), m_new.begin(), m_new.end());
        m_new.clear();
    }
    std::fill_n(samples, frames * 2, 0.0f);
    for (const auto& voice : m_voices) {
        const bool isMuted = m_isMuted && voice->m_obeysMute;
        // A muted voice gets a gain of 0 but still reads its source, so it keeps time and ends as
        // usual.
        voice->mix(samples, frames, isMuted ? 0 : m_kindGains[voice->m_kind].load());
    }
    std::transform(samples, samples + frames * 2, samples, bend);

    const auto ended = std::stable_partition(m_voices.begin(), m_voices.end(),
                                             [](const auto& voice) { return !voice->m_hasEnded; });
    // The mutex is free here, so a callback may call play(); the new voice goes to the waiting
    // list and leaves this one unchanged.
    for (auto voice = ended; voice != m_voices.end(); ++voice) {
        if ((*voice)->m_onEnd) {
            (*voice)->m_onEnd();
        }
    }
    m_voices.erase(ended, m_voices.end());

    const std::lock_guard lock(m_mutex);
    if (m_record) {
        m_record->insert(m_record->end(), samples, samples + frames * 2);
    }
}

void Mixer::skip(float seconds) {
    std::vector<float> samples(static_cast<size_t>(std::lround(seconds * kRate)) * 2);
    mix(samples.data(), samples.size() / 2);
}

void Mixer::record(std::vector<float>* samples) {
    const std::lock_guard lock(m_mutex);
    m_record = samples;
}

}  // namespace kits
