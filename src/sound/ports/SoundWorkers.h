#pragma once

#include "framework/platform/WNScheduler.h"
#include "sound/ports/WNSoundPlayer.h"

namespace lussetApp::sound {

// Leads the gain of a port to a target; without a port that of the music that plays at its start.
class WNSoundFadeToWorker : public util::IWNScheduleWorker {
public:
    WNSoundFadeToWorker(WNPort* port, float target, float seconds, bool unbindAtEnd)
        : m_port(port), m_target(target), m_seconds(seconds), m_unbindsAtEnd(unbindAtEnd) {}

    void start(util::WNScheduler*) override;
    void update(util::WNScheduler* scheduler, float dt) override;
    // The gain stays where it is.
    bool requestCancel(util::WNScheduler*) override { return m_isCancelled = true; }
    void end(util::WNScheduler*) override;
    bool isDone(util::WNScheduler*) override { return m_isDone || m_isCancelled; }

private:
    WNPort* m_port;
    float m_start = 0;
    float m_target;
    float m_seconds;
    bool m_unbindsAtEnd;
    bool m_isDone = false;
    bool m_isCancelled = false;
};

// Plays a file once and waits for its end, or begins to play it for ever.
class WNSoundPlayWorker : public util::IWNScheduleWorker {
public:
    enum class Kind { Stream, Music };

    WNSoundPlayWorker(Kind kind, std::string file, float volume, bool isLooping, bool unbindAtEnd)
        : m_kind(kind),
          m_file(std::move(file)),
          m_volume(volume),
          m_isLooping(isLooping),
          m_unbindsAtEnd(unbindAtEnd) {}

    void start(util::WNScheduler*) override;
    void update(util::WNScheduler*, float) override {}
    bool requestCancel(util::WNScheduler*) override { return m_isCancelled = true; }
    void end(util::WNScheduler*) override;
    bool isDone(util::WNScheduler*) override;

private:
    Kind m_kind;
    std::string m_file;
    float m_volume;
    bool m_isLooping;
    bool m_unbindsAtEnd;
    bool m_isCancelled = false;
    WNPort* m_port = nullptr;
};

// Stops a port after a while.
class WNSoundPortStopWorker : public util::IWNScheduleWorker {
public:
    WNSoundPortStopWorker(WNPort& port, float seconds, bool unbinds)
        : m_port(port), m_wait(seconds), m_unbinds(unbinds) {}

    void start(util::WNScheduler*) override {}
    void update(util::WNScheduler*, float) override {}
    bool requestCancel(util::WNScheduler* scheduler) override {
        m_isCancelled = true;
        return m_wait.requestCancel(scheduler);
    }
    void end(util::WNScheduler*) override;
    bool isDone(util::WNScheduler* scheduler) override { return m_wait.isDone(scheduler); }

private:
    WNPort& m_port;
    util::WNWaitWorker m_wait;
    bool m_unbinds;
    bool m_isCancelled = false;
};

// Fades and sequences of music. A new fade ends the one before, a new sequence the old one.
class WNSoundMediator : public util::IWNScheduleEventListener, public WeakTarget {
public:
    static WNSoundMediator& instance();

    void fadeOutBGM(float target, float seconds, bool unbindAtEnd);
    // From silence; the piece repeats for ever.
    void fadeInBGM(const std::string& file, float target, float seconds);
    // The first once, then the next for ever.
    void sequentialPlayBGM(const std::string& first, float firstVolume, const std::string& next,
                           float nextVolume);

    void endedScheduler(util::WNScheduler* scheduler) override;

private:
    void replace(util::WNScheduler*& running, std::vector<util::WNScheduler::Worker> workers);

    util::WNScheduler* m_fade = nullptr;
    util::WNScheduler* m_sequence = nullptr;
};

}  // namespace lussetApp::sound
