/*
 * Checks the players that share out the sound device's ports: which port a new effect may take,
 * how music moves and fades between ports, and when idle files are let go. The clock is held and
 * moved by hand, so ages, locks and fades can be told exactly. The player is a singleton, so the
 * fixture unbinds its ports and drops its buffers after each test. The device itself runs in real
 * time, and the one test that needs a sound to end by itself has to wait for it.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/Scheduler.h"
#include "framework/core/Clock.h"
#include "sample/resources/SoundFile.h"
#include "sound/DirectSoundPlayer.h"
#include "sound/ports/SoundWorkers.h"
#include "tests/kit/PlayerDatabase.h"

using lussetApp::sound::WNPort;
using lussetApp::sound::WNSoundMediator;
using lussetApp::sound::WNSoundPlayer;
using lussetBase::SoundDevice;

namespace {

// Over a silent driver. Sounds are long, so that none ends by itself before it was looked at.
class SoundPortsOfTheirOwn : public testing::Test {
protected:
    SoundPortsOfTheirOwn() {
        ::setenv("SDL_AUDIODRIVER", "dummy", 1);
        for (const char* name : {"a.ogg", "b.ogg", "c.ogg"}) {
            m_phone.storage().put("assets/" + std::string(name), makeTone(60, 440, 0.1f, 8000, 1));
        }
        // This one is meant to end by itself, for the test in which one piece of music follows
        // another.
        m_phone.storage().put("assets/short.ogg", makeTone(0.2f, 440, 0.1f));
        EXPECT_TRUE(SoundDevice::getDevice().initialize());
        // In microseconds. The port that began first is found by time, so no time may pass unless
        // a test says so.
        Clock::hold(1'700'000'000'000'000);
    }
    ~SoundPortsOfTheirOwn() override {
        // Ports and buffers go before the device is terminated, and the clock is released last.
        player.unbindAllPort();
        player.clearPreloadBufferCache();
        player.disablePlayBufferCache(true);
        SoundDevice::getDevice().terminate();
        Clock::release();
    }

    static void seconds(float time) {
        // The clock and the scheduler move together: 0.5 seconds are 500,000 microseconds and one
        // step of 0.5. Moving only one of them would leave fades or ages behind.
        Clock::advance(static_cast<int64_t>(time * 1'000'000));
        engine::Scheduler::instance().step(time);
    }

    PlayerDatabase m_phone;
    WNSoundPlayer& player = WNSoundPlayer::instance();
};

TEST_F(SoundPortsOfTheirOwn, TheSoundThatBeganFirstGivesWayUnlessItIsLocked) {
    std::vector<WNPort*> ports;
    for (int i = 0; i < 11; ++i) {
        // Ten milliseconds between the starts give the eleven ports a clear order of age.
        Clock::advance(10'000);
        ports.push_back(player.playBuffer("a.ogg", 1, false, false));
        ASSERT_TRUE(ports.back() && ports.back()->isPlaying());
    }
    EXPECT_TRUE(ports[0]->lockOnTime(500));
    // All eleven ports are taken and the oldest is locked for 500 ms, so the second oldest gives
    // way.
    EXPECT_EQ(player.playBuffer("b.ogg", 1, false, false), ports[1]);
    for (WNPort* port : ports) {
        port->lock();
    }
    // With each port locked there is none to give, and the player returns null.
    EXPECT_FALSE(player.playBuffer("b.ogg", 1, false, true));
    // 600 ms are past the timed lock of the first port. The lock() that came after it doesn't hold
    // that port any longer.
    Clock::advance(600'000);
    EXPECT_EQ(player.playBuffer("c.ogg", 1, false, false), ports[0]) << "its lock is over";
    ports[5]->unlock();
    EXPECT_EQ(player.playBuffer("a.ogg", 1, false, true),
              ports[0]->isLocked() ? nullptr : ports[5]);
    EXPECT_FALSE(player.playBuffer("missing.ogg", 1, false, false));
}

TEST_F(SoundPortsOfTheirOwn, MusicGoesFromPortToPort) {
    WNPort* first = player.playBGM("a.ogg", 0.5f, true);
    ASSERT_TRUE(first);
    Clock::advance(10'000);
    // The same music again keeps its port and only takes the new volume.
    EXPECT_EQ(player.playBGM("a.ogg", 0.7f, true), first);
    EXPECT_EQ(first->getGain(), 0.7f);
    Clock::advance(10'000);
    WNPort* second = player.playBGM("b.ogg", 1, true);
    ASSERT_TRUE(second);
    EXPECT_NE(second, first);
    EXPECT_FALSE(first->isPlaying());
    Clock::advance(10'000);
    // Going back to the earlier music finds it on the port it had.
    EXPECT_EQ(player.playBGM("a.ogg", 1, true), first);
    EXPECT_TRUE(first->isPlaying());
}

TEST_F(SoundPortsOfTheirOwn, MusicFadesAndFollowsItself) {
    WNPort* port = player.playBGM("a.ogg", 0.8f, true);
    ASSERT_TRUE(port);
    WNSoundMediator& mediator = WNSoundMediator::instance();
    mediator.fadeOutBGM(0, 2, true);
    seconds(1);
    // Half of two seconds from 0.8 down to 0 gives 0.4.
    EXPECT_NEAR(port->getGain(), 0.4f, 0.01f);
    // The new fade begins where the old one was.
    mediator.fadeOutBGM(0.8f, 1, false);
    seconds(0.5f);
    // From 0.4 up to 0.8 within one second, half of the way is 0.6. Had it begun at 0.8 or at 0,
    // this would show.
    EXPECT_NEAR(port->getGain(), 0.6f, 0.01f);
    mediator.fadeOutBGM(0, 1, true);
    seconds(1.1f);
    // The last argument was true this time, so the port is let go when the fade is over.
    EXPECT_FALSE(port->getBindMedia());

    mediator.sequentialPlayBGM("short.ogg", 1, "b.ogg", 0.5f);
    const auto playsNext = [this] {
        const WNPort& current = player.getPlayingBGMPort();
        return current.getBindMedia() && current.getBindMedia()->name == "b.ogg";
    };
    for (int i = 0; i < 1000 && !playsNext(); ++i) {
        // The short sound ends in the device's own time, which the held clock can't hurry. The
        // loop sleeps for real and steps the scheduler by the same 10 ms.
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        seconds(0.01f);
    }
    EXPECT_TRUE(playsNext());
}

TEST_F(SoundPortsOfTheirOwn, TheDirectPlayerLetsIdleFilesGo) {
    DirectSoundPlayer direct;
    SoundDevice& device = SoundDevice::getDevice();
    EXPECT_EQ(direct.playEffect("missing.ogg", {}), -1);
    const int id = direct.playEffect("a.ogg", {.isLooping = true});
    EXPECT_EQ(device.getPortStatus(0), SoundDevice::PortStatus::Playing);
    direct.stop(id);
    EXPECT_EQ(device.getPortStatus(0), SoundDevice::PortStatus::Ready);
    // A stopped file stays bound for a while: after 59 seconds it is still ready, after 61 the
    // port is free.
    seconds(59);
    EXPECT_EQ(device.getPortStatus(0), SoundDevice::PortStatus::Ready);
    seconds(2);
    EXPECT_EQ(device.getPortStatus(0), SoundDevice::PortStatus::Free);
}

}  // namespace
