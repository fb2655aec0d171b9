/*
 * Fades, plays and stops sound ports as workers that a WNScheduler runs. WNSoundMediator builds
 * the lists of workers for music and keeps one running scheduler for fades and one for sequences;
 * a new request cancels the one before it. Workers that were cancelled leave their port alone when
 * they end, so it stays as it is for whatever comes next.
 */
#include "sound/ports/SoundWorkers.h"

using lussetApp::util::WNScheduler;

namespace lussetApp::sound {

void WNSoundFadeToWorker::start(WNScheduler*) {
    // Without a port of its own the worker takes the music port at the moment it starts, not when
    // it was created.
    if (!m_port) {
        m_port = &WNSoundPlayer::instance().getPlayingBGMPort();
    }
    m_start = m_port->getGain();
}

void WNSoundFadeToWorker::update(WNScheduler* scheduler, float) {
    const float passed = static_cast<float>(scheduler->getWorkTime()) / 1000;
    // From a gain of 0.8 to 0.2 in 2 seconds, after 500 of work time the part is 0.25 and the gain
    // 0.65. A length of 0 goes straight to the target instead of dividing by it.
    const float part = m_seconds > 0 ? std::min(passed / m_seconds, 1.f) : 1;
    m_port->setGain(m_start + (m_target - m_start) * part);
    m_isDone = part == 1 || m_start == m_target;
}

void WNSoundFadeToWorker::end(WNScheduler*) {
    if (m_unbindsAtEnd && !m_isCancelled) {
        m_port->unbind();
    }
}

void WNSoundPlayWorker::start(WNScheduler*) {
    WNSoundPlayer& player = WNSoundPlayer::instance();
    m_port = m_kind == Kind::Music ? player.playBGM(m_file, m_volume, m_isLooping)
                                   : player.playStream(m_file, m_volume, m_isLooping);
}

bool WNSoundPlayWorker::isDone(WNScheduler*) {
    // A looping piece counts as done once started, since it would never end by itself. So does one
    // that got no port, which lets a sequence go on to its next piece.
    return m_isCancelled || !m_port || m_isLooping || !m_port->isPlaying();
}

void WNSoundPlayWorker::end(WNScheduler*) {
    if (m_port && m_unbindsAtEnd && !m_isCancelled) {
        m_port->unbind();
    }
}

void WNSoundPortStopWorker::end(WNScheduler*) {
    if (m_isCancelled) {
        return;
    }
    m_port.stop();
    if (m_unbinds) {
        m_port.unbind();
    }
}

WNSoundMediator& WNSoundMediator::instance() {
    // The mediator is never deleted, so it stays valid for schedulers that report their end while
    // the program shuts down.
    static auto& mediator = *new WNSoundMediator;
    return mediator;
}

void WNSoundMediator::replace(WNScheduler*& running, std::vector<WNScheduler::Worker> workers) {
    if (running) {
        running->cancel();
    }
    running = WNScheduler::start(std::move(workers), this);
}

void WNSoundMediator::fadeOutBGM(float target, float seconds, bool unbindAtEnd) {
    std::vector<WNScheduler::Worker> workers;
    workers.push_back(std::make_unique<WNSoundFadeToWorker>(nullptr, target, seconds, unbindAtEnd));
    replace(m_fade, std::move(workers));
}

void WNSoundMediator::fadeInBGM(const std::string& file, float target, float seconds) {
    if (m_fade) {
        // An old fade must not go on changing the gain once the new piece has started at 0.
        m_fade->cancel();
    }
    WNSoundPlayer::instance().playBGM(file, 0, true);
    // The same worker fades upwards here, as it starts from the port's present gain and the target
    // lies above it.
    fadeOutBGM(target, seconds, false);
}

void WNSoundMediator::sequentialPlayBGM(const std::string& first, float firstVolume,
                                        const std::string& next, float nextVolume) {
    using Kind = WNSoundPlayWorker::Kind;
    std::vector<WNScheduler::Worker> workers;
    // The first piece plays once and unbinds its port; the second repeats and keeps its own.
    workers.push_back(
        std::make_unique<WNSoundPlayWorker>(Kind::Music, first, firstVolume, false, true));
    workers.push_back(
        std::make_unique<WNSoundPlayWorker>(Kind::Music, next, nextVolume, true, false));
    replace(m_sequence, std::move(workers));
}

void WNSoundMediator::endedScheduler(WNScheduler* scheduler) {
    for (WNScheduler** running : {&m_fade, &m_sequence}) {
        // The comparison keeps the late end of a replaced scheduler from clearing the pointer to
        // its successor.
        if (*running == scheduler) {
            *running = nullptr;
        }
    }
}

}  // namespace lussetApp::sound
