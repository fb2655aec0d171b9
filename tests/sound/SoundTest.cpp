/*
 * Checks sound by what is heard and by which ports are used. The tests over the audio kit record
 * the mixer's output while stepped frames go by, then measure loudness, gaps and clicks at known
 * times. The tests over the framework's device run in real time and compare the order in which
 * ports begin and end. Files are put into the storage before they are played, and an engine
 * becomes active only when it is saved and the manager restarted. One test reads Vorbis files
 * directly, whole, doubled, cut and damaged.
 */
#include <gtest/gtest.h>

#include <thread>

#include "db/models/user/UserConfigModel.h"
#include "engine/Scheduler.h"
#include "framework/core/Clock.h"
#include "framework/platform/SoundDevice.h"
#include "kits/audio/Mixer.h"
#include "kits/audio/VorbisSource.h"
#include "sample/resources/SoundFile.h"
#include "sound/MovieMusic.h"
#include "sound/SoundFiles.h"
#include "sound/SoundManager.h"
#include "tests/kit/PlayerDatabase.h"

using kits::Mixer;
using lussetBase::SoundDevice;

namespace {

constexpr float kFrame = 1.0f / 60;

// What was mixed, by its time in seconds; left and right are the same here.
class Recording {
public:
    Recording() { Mixer::instance().record(&m_samples); }
    // The mixer writes into a member of this object, so it has to let go before the samples are
    // destroyed.
    ~Recording() { Mixer::instance().record(nullptr); }

    // Left and right lie next to each other, so two samples make one moment.
    float seconds() const { return static_cast<float>(m_samples.size()) / 2 / Mixer::kRate; }

    // The loudness of a tone whose highest samples would be this high.
    float peak(float from, float to) const {
        // Built from the mean square, which a single odd sample hardly moves. A tone with peaks of
        // 0.3 has a mean square of 0.045; doubled that is 0.09, and its root is 0.3 again. The
        // span must hold at least one sample, or there is nothing to divide by.
        double sum = 0;
        const size_t last = index(to);
        for (size_t i = index(from); i < last; ++i) {
            sum += double{m_samples[i]} * m_samples[i];
        }
        return static_cast<float>(std::sqrt(2 * sum / static_cast<double>(last - index(from))));
    }

    float quietest(float from, float to) const {
        float quietest = 10;
        // Looks at windows of 0.05 seconds, so a short gap shows that a mean over the whole span
        // would hide. A span shorter than one window gives back the starting 10.
        for (float time = from; time + 0.05f <= to; time += 0.05f) {
            quietest = std::min(quietest, peak(time, time + 0.05f));
        }
        return quietest;
    }

    // The largest step from one sample to the next.
    float steepest(float from, float to) const {
        float steepest = 0;
        // Starts one pair later and looks two samples back, so that left is compared with left and
        // right with right.
        for (size_t i = index(from) + 2; i < index(to); ++i) {
            steepest = std::max(steepest, std::abs(m_samples[i] - m_samples[i - 2]));
        }
        return steepest;
    }

private:
    size_t index(float time) const {
        // Cut to a whole moment before doubling, so the index is even and falls on a left sample.
        // Times past the end are held at the end of the recording.
        return std::min(static_cast<size_t>(time * Mixer::kRate) * 2, m_samples.size());
    }

    std::vector<float> m_samples;
};

// The most that a tone changes from one sample to the next.
float steepness(float frequency, float loudness) {
    // The slope of a sine where it crosses zero, spread over the samples of a second. For 440 Hz
    // at 0.2 it is about 552.9 a second, divided by the mixer's rate.
    return 2 * 3.1416f * frequency * loudness / Mixer::kRate;
}

class Sound : public testing::Test {
protected:
    Sound() {
        // The mixer is shared by all tests here, so a second of it is skipped at both ends to keep
        // one test's sound out of the next one's recording.
        Mixer::instance().skip(1);
        UserConfigModel::writeSettingValue("user_config_bgm_volume", 10);
        UserConfigModel::writeSettingValue("user_config_se_volume", 10);
    }
    ~Sound() override {
        SoundManager::stopAll();
        // Gives the stop some frames to take effect before the mixer moves on.
        seconds(0.1f);
        Mixer::instance().skip(1);
    }

    void start(SoundManager::RZSoundEngine engine) {
        // Saving alone changes nothing that plays; the restart takes up the saved engine. A failed
        // ASSERT_EQ here leaves only this function, and the test goes on.
        SoundManager::saveSoundEngine(engine);
        SoundManager::restart();
        ASSERT_EQ(SoundManager::activeEngine(), engine);
    }

    static void seconds(float time) {
        // Rounded to whole frames: 0.5 seconds are 30 steps, and 0.02 seconds are one.
        for (int i = 0; i < std::lround(time / kFrame); ++i) {
            engine::Scheduler::instance().step(kFrame);
        }
    }

    void put(const std::string& name, const std::string& sound) const {
        m_device.storage().put("assets/" + name, sound);
    }

    PlayerDatabase m_device;
};

TEST_F(Sound, AMinuteOfMusicVoicesAndEffects) {
    // Lengths, rates and channels differ on purpose of the mix: 48,000 and 22,050 a second and a
    // single channel must all come out at the right pitch and length. The files end in awb while
    // the calls below say ogg.
    put("calm.awb", makeTone(4, 220, 0.3f));
    put("wild.awb", makeTone(5, 330, 0.3f, 48'000));
    put("shout.awb", makeTone(1, 550, 0.2f, 22'050, 1));
    for (int i = 0; i < 10; ++i) {
        put("hit" + std::to_string(i) + ".awb",
            makeTone(0.5f, 400 + 20 * static_cast<float>(i), 0.1f));
    }
    start(SoundManager::ENGINE_KIT);
    const Recording recording;

    SoundManager::playBGM("calm.ogg");
    seconds(10);
    SoundManager::playVOICE("shout.ogg");
    SoundManager::playVOICE("shout.ogg");
    // Two voices are already speaking, and a third is refused.
    EXPECT_EQ(SoundManager::playVOICE("shout.ogg"), -1);
    seconds(10);
    SoundManager::fadeOutAndPlayBGM("wild.ogg");
    seconds(10);
    // Twenty effects at 0.2 seconds each take four seconds. One lasts 0.5 seconds, so up to three
    // overlap.
    for (int i = 0; i < 20; ++i) {
        EXPECT_GE(SoundManager::playSE("hit" + std::to_string(i % 10) + ".ogg"), 0);
        seconds(0.2f);
    }
    seconds(6);
    SoundManager::setMasterVolumeBGM(0.5f);
    seconds(20);

    // Music is scaled by the standard volume on its way to the mixer, while the voices below are
    // reckoned at their full 0.2 each.
    const float loudness = 0.3f * SoundManager::STANDARD_VOLUME;
    EXPECT_NEAR(recording.seconds(), 60, 0.1f);
    // Music plays on without a gap, over its repeats and through the fade.
    EXPECT_NEAR(recording.peak(1, 9), loudness, 0.005f);
    EXPECT_GT(recording.quietest(0.1f, 20), loudness * 0.95f);
    // The spans leave out 20 to 20.2 seconds, where the change of music makes its short dip. The
    // next line checks that the dip is really there.
    EXPECT_GT(recording.quietest(20.2f, 39), loudness * 0.95f);
    EXPECT_LT(recording.peak(20.05f, 20.06f), loudness * 0.3f);
    // Two voices and some effects are heard on top of it.
    EXPECT_GT(recording.peak(10.2f, 10.8f), loudness * 1.5f);
    EXPECT_GT(recording.peak(31, 33), loudness * 1.1f);
    // Half the volume is half as loud.
    EXPECT_NEAR(recording.peak(41, 59), loudness / 2, 0.005f);
    // Nothing clicks: no step is much larger than the tones make by themselves.
    EXPECT_LT(recording.steepest(0, 10), steepness(220, loudness) * 1.5f);
    // The two voices are in step, so their loudness of 0.2 each adds up to 0.4.
    EXPECT_LT(recording.steepest(10, 20), (steepness(220, loudness) + steepness(550, 0.4f)) * 1.5f);
    EXPECT_LT(recording.steepest(20, 30), steepness(330, loudness) * 1.5f);
    // 600 Hz lies just above the highest effect, which has 400 + 20 * 9 = 580. Three of them at
    // 0.1 are the largest overlap.
    EXPECT_LT(recording.steepest(30, 39),
              (steepness(330, loudness) + 3 * steepness(600, 0.1f)) * 1.5f);
}

TEST_F(Sound, SwitchesAndWhatIsMissing) {
    put("a.awb", makeTone(0.5f, 440, 0.2f));
    put("bad.awb", "no sound");
    start(SoundManager::ENGINE_KIT);
    EXPECT_EQ(SoundManager::playSE("missing.ogg"), -1);
    EXPECT_EQ(SoundManager::playSE(""), -1);

    const Recording recording;
    SoundManager::playBGM("a.ogg");
    // A file that can't be read still takes the place of the music before it, so what follows is
    // silence and not the earlier tone.
    SoundManager::playBGM("bad.ogg");
    SoundManager::stopSE(SoundManager::playLoopSE("bad.ogg"));
    seconds(0.5f);
    EXPECT_LT(recording.peak(0.1f, 0.5f), 0.001f);

    // Music that was asked for while it was off is there when it is on again.
    UserConfigModel::writeSetting("user_config_bgm", false);
    SoundManager::playBGM("a.ogg");
    // Replaying while music is switched off stays silent, yet what was asked for isn't forgotten
    // by it.
    SoundManager::replayBGM();
    seconds(0.5f);
    EXPECT_LT(recording.peak(0.5f, 1), 0.001f);
    UserConfigModel::writeSetting("user_config_bgm", true);
    SoundManager::replayBGM();
    seconds(0.5f);
    EXPECT_GT(recording.peak(1, 1.5f), 0.1f);

    UserConfigModel::writeSetting("user_config_se", false);
    EXPECT_EQ(SoundManager::playSE("a.ogg"), -1);
    EXPECT_EQ(SoundManager::playVOICE("a.ogg"), -1);
    // Music of a movie doesn't follow the switch for effects, which is off here.
    EXPECT_GE(playMovieMusic("a.ogg", 1), 0);
    // Voices were refused along with the effects as long as their own setting hadn't been written.
    // Now it is on and they speak, though effects are still off.
    UserConfigModel::writeSetting("user_config_voice", true);
    EXPECT_GE(SoundManager::playVOICE("a.ogg"), 0);
}

TEST_F(Sound, NothingPlaysAfterAllWasReleased) {
    put("a.awb", makeTone(0.5f, 440, 0.2f));
    put("b.awb", makeTone(0.5f, 440, 0.2f));
    start(SoundManager::ENGINE_KIT);
    const Recording recording;
    SoundManager::playBGM("a.ogg");
    SoundManager::playLoopSE("a.ogg");
    seconds(0.5f);
    SoundManager::fadeOutAndPlayBGM("b.ogg");
    // A single frame, so the release falls into the middle of the change from one music to the
    // other. Neither the old one nor the waiting one may be heard afterwards.
    seconds(0.02f);
    SoundManager::unbindAllWithBlock();
    seconds(0.5f);
    EXPECT_LT(recording.peak(0.65f, 1), 0.001f);
    // The same music starts anew.
    SoundManager::playBGM("a.ogg");
    seconds(0.5f);
    EXPECT_GT(recording.peak(1.1f, 1.5f), 0.1f);
}

TEST_F(Sound, VoicesMakeRoomForOthersAtOnce) {
    put("shout.awb", makeTone(2, 550, 0.2f));
    start(SoundManager::ENGINE_KIT);
    const Recording recording;
    SoundManager::playVOICE("shout.ogg");
    SoundManager::playVOICE("shout.ogg");
    seconds(0.5f);
    SoundManager::stopAllVoice();
    // No frame lies between the stop and this call, so both places must be free at once.
    EXPECT_GE(SoundManager::playVOICE("shout.ogg"), 0);
    seconds(0.5f);
    SoundManager::setVolumeAllVOICE(0.5f);
    // Turning all effects down to nothing must leave the voices alone.
    SoundManager::setVolumeAllSE(0);
    seconds(0.5f);
    EXPECT_NEAR(recording.peak(0.1f, 0.4f), 0.4f, 0.01f);
    EXPECT_NEAR(recording.peak(0.6f, 0.9f), 0.2f, 0.01f);
    // The three spans tell the story: two voices at 0.2 make 0.4, one alone makes 0.2, and half of
    // its volume 0.1.
    EXPECT_NEAR(recording.peak(1.1f, 1.4f), 0.1f, 0.01f);
}

TEST(VorbisSource, PlaysAsFarAsAFileIsSound) {
    const std::string whole = makeTone(10, 440, 0.2f);
    // Counts frames in portions of 64 until a read gives none. A source that couldn't be created
    // counts as 0.
    const auto frames = [](const std::string& file) {
        const auto source = kits::VorbisSource::create(std::make_shared<std::string>(file));
        size_t count = 0;
        float samples[2 * 64];
        for (size_t read = 1; source && read > 0; count += read) {
            read = source->read(samples, 64);
        }
        return count;
    };
    EXPECT_EQ(frames(whole), 441'000u);
    // A second stream behind the first isn't played: the count stays at ten seconds of 44,100
    // frames.
    EXPECT_EQ(frames(whole + whole), 441'000u);
    const size_t cut = frames(whole.substr(0, whole.size() * 2 / 3));
    EXPECT_TRUE(cut > 0 && cut < 441'000);
    // A page that contradicts the one before it.
    std::string mixed = whole;
    // The sixth byte of an Ogg page holds its flags, and the lowest bit says that the page
    // continues a packet. Flipped on the last page, it no longer agrees with the page before.
    mixed[whole.rfind("OggS") + 5] ^= 1;
    EXPECT_LT(frames(mixed), 441'000u);
    // 200 bytes end before there is any sound to decode.
    EXPECT_EQ(frames(whole.substr(0, 200)), 0u);
    EXPECT_EQ(frames(""), 0u);
}

// The framework's device, over a silent driver that takes as long as a real one.
class SoundOverDevice : public Sound {
protected:
    SoundOverDevice() {
        ::setenv("SDL_AUDIODRIVER", "dummy", 1);
        put("a.ogg", makeTone(0.4f, 440, 0.2f));
        put("b.ogg", makeTone(0.4f, 550, 0.2f));
        put("long.ogg", makeTone(3, 660, 0.2f));
        EXPECT_TRUE(SoundDevice::getDevice().initialize());
        SoundDevice::getDevice().setListener([this](SoundDevice::Event event, int port) {
            // The events may come from the device's own thread while the test reads them, so both
            // sides take the lock. Port 3 beginning and ending is written as +3-3.
            const std::lock_guard lock(m_mutex);
            m_events += (event == SoundDevice::Event::Began ? "+" : "-") + std::to_string(port);
        });
        start(SoundManager::ENGINE_DEVICE);
        // With the clock held, calls in a row count as made at the same moment until a test
        // advances it.
        Clock::hold(1'700'000'000'000'000);
    }
    ~SoundOverDevice() override {
        // The kit becomes active again before the device ends. The listener holds this object, so
        // it is taken away while the mutex and the events still exist.
        Clock::release();
        start(SoundManager::ENGINE_KIT);
        SoundDevice::getDevice().setListener({});
        SoundDevice::getDevice().terminate();
    }

    // Waits for the ports to begin and to end playing just so.
    void happens(const std::string& events) {
        // Up to ten seconds of real time. The whole text must match, so an event too many fails as
        // well as one too few. A match empties the text, and the next call starts afresh.
        for (int i = 0; i < 1000; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            const std::lock_guard lock(m_mutex);
            if (m_events == events) {
                m_events.clear();
                return;
            }
        }
        ADD_FAILURE() << m_events << " in place of " << events;
    }

    std::mutex m_mutex;
    std::string m_events;
};

TEST_F(SoundOverDevice, EffectsAndVoicesHaveTheirPorts) {
    EXPECT_GE(SoundManager::playSE("a.ogg"), 0);
    EXPECT_GE(SoundManager::playSE("a.ogg"), 0);
    // The second call came at the same moment for the same file, so it brings no sound of its own.
    happens("+0-0");
    // After 300 ms the same effect may be heard again.
    Clock::advance(300'000);
    SoundManager::playSE("a.ogg");
    SoundManager::playOverlapSE("b.ogg");
    SoundManager::playOverlapSE("b.ogg");
    // Overlapping effects aren't held back like that: the same file twice in one moment takes
    // ports 1 and 2.
    happens("+0+1+2-0-1-2");

    const int looping = SoundManager::playLoopSE("long.ogg");
    happens("+3");
    SoundManager::stopSE(looping);
    // Stopping twice must not end anything else; only one end is reported.
    SoundManager::stopSE(looping);
    happens("-3");

    for (int i = 0; i < 3; ++i) {
        SoundManager::playVOICE("long.ogg");
    }
    // Voices have ports 12 and 13 to themselves, and the third call finds no room.
    happens("+12+13");
    SoundManager::stopAllVoice();
    happens("-12-13");
    EXPECT_EQ(SoundManager::playSE("missing.ogg"), -1);
}

TEST_F(SoundOverDevice, EachEngineFindsItsOwnFilesByEitherName) {
    put("b.awb", makeTone(0.4f, 550, 0.2f));
    SoundManager::playSE("a.awb");
    // Only a.ogg is there. The device's engine finds it although the name given ends in awb.
    happens("+0-0");
    EXPECT_TRUE(SoundFiles::exists("a.awb"));
    start(SoundManager::ENGINE_KIT);
    EXPECT_TRUE(SoundFiles::exists("b.ogg"));
    // The kit looks for awb files: b.awb answers to the name b.ogg, but a exists only as ogg.
    EXPECT_FALSE(SoundFiles::exists("a.ogg"));
}

TEST_F(SoundOverDevice, MusicFadesOverAndIsReleased) {
    SoundManager::playBGM("long.ogg");
    SoundManager::playBGM("long.ogg", 0.3f);
    // Asking for the music that already plays, even at another volume, doesn't begin it again.
    happens("+14");
    SoundManager::fadeOutAndPlayBGM("a.ogg");
    happens("-14+14");
    SoundManager::fadeOutAndPlayBGM("long.ogg");
    SoundManager::unbindAllWithBlock();
    // Released during the fade, the old music ends and the next one never begins.
    happens("-14");
    SoundManager::playBGM("a.ogg");
    happens("+14");
}

TEST_F(SoundOverDevice, HasItsOwnLoudnessAndSilentMode) {
    SoundDevice& device = SoundDevice::getDevice();
    const auto sound = std::make_shared<std::string>(makeTone(0.1f, 440, 0.2f));
    ASSERT_TRUE(device.bind(20, sound, Mixer::Effects));
    const auto loudest = [&] {
        std::vector<float> samples;
        Mixer::instance().record(&samples);
        device.play(20);
        // Waits for the end of the sound before the recording stops, so the vector is full when
        // its largest sample is sought and is not written to after it is gone.
        happens("+20-20");
        Mixer::instance().record(nullptr);
        return *std::ranges::max_element(samples);
    };
    const float whole = loudest();
    // The gain isn't a plain factor: 0.9 gives about 0.707 of the loudness and 0.5 about 0.316.
    for (const auto& [gain, decibels] : {std::pair{0.9f, -3.01f}, {0.5f, -10.0f}}) {
        device.setGain(20, gain);
        EXPECT_NEAR(loudest() / whole, std::pow(10.0f, decibels / 20), 0.01f) << gain;
    }
    // At this end of the scale nothing is left to hear at all.
    device.setGain(20, 0.1f);
    EXPECT_EQ(loudest(), 0);

    // The audio kit's own sounds take no notice of the phone's switch.
    device.setGain(20, 1);
    device.setSilentMode(true);
    EXPECT_EQ(loudest(), 0);
    const auto voice = Mixer::instance().play(kits::VorbisSource::create(sound), Mixer::Effects, 1);
    // The device's port still runs but adds nothing in silent mode, so the loudness measured here
    // comes from the sound played through the mixer directly.
    EXPECT_NEAR(loudest() / whole, 1, 0.01f);
    device.setSilentMode(false);
    device.unbind(20);
}

TEST_F(SoundOverDevice, RefusesWhatItCannotPlay) {
    SoundDevice& device = SoundDevice::getDevice();
    const auto sound = std::make_shared<std::string>(makeTone(0.1f, 440, 0.2f));
    EXPECT_FALSE(device.bind(-1, sound, Mixer::Effects));
    // Ports are numbered from 0, so kPorts itself is the first number out of range.
    EXPECT_FALSE(device.bind(SoundDevice::kPorts, sound, Mixer::Effects));
    EXPECT_FALSE(device.bind(20, std::make_shared<std::string>("x"), Mixer::Effects));
    // The failed bind must leave the port empty, with nothing to play.
    EXPECT_FALSE(device.play(20));
    EXPECT_TRUE(device.bind(20, sound, Mixer::Effects));
    // A port that holds a sound takes no other until it is unbound, and the refusal leaves it
    // ready with the first.
    EXPECT_FALSE(device.bind(20, sound, Mixer::Effects));
    EXPECT_EQ(device.getPortStatus(20), SoundDevice::PortStatus::Ready);
    device.unbind(20);
    EXPECT_EQ(device.getPortStatus(20), SoundDevice::PortStatus::Free);
}

}  // namespace
