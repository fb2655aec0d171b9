/*
 * Hands each call as a command to one worker thread, which runs them in the order they were pushed
 * and alone touches the SoundPorts. Callers learn at once whether a file is there and get an id
 * for the sound, but not whether it has started. While music fades, the worker stops waiting in
 * time for each step. Only releaseAll and the destructor wait for the worker.
 */
#include "sound/DeviceSoundPlayer.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <mutex>

#include "framework/core/LTStorage.h"
#include "framework/core/Thread.h"
#include "sound/SoundPorts.h"

// Runs the queued commands one after another, and the steps of a fade between them.
class DeviceSoundPlayer::Worker : public lussetBase::Threading::Thread {
public:
    using Command = std::function<void(SoundPorts& ports)>;

    ~Worker() override {
        // The end is a command too, so all that was queued before still runs, and m_isEnding is
        // written by the thread that reads it. The join must come before the members go.
        push([this](SoundPorts&) { m_isEnding = true; });
        join();
    }

    void push(Command command) {
        {
            const std::lock_guard lock(m_mutex);
            m_commands.push_back(std::move(command));
        }
        m_wake.notify_one();
    }

protected:
    void run() override {
        // Made and destroyed on this thread, so no other one ever holds it.
        SoundPorts ports;
        while (!m_isEnding) {
            if (const Command command = waitForCommand(ports.music().isFading())) {
                command(ports);
            } else {
                ports.music().step();
            }
        }
    }

private:
    // An empty command when it is time for a step of the fade.
    Command waitForCommand(bool isFading) {
        std::unique_lock lock(m_mutex);
        const auto hasCommand = [this] { return !m_commands.empty(); };
        // Without a fade the thread sleeps until there is work. During one, a step that is due
        // goes before waiting commands, so a full queue can't hold up the fade.
        if (!isFading) {
            m_wake.wait(lock, hasCommand);
        } else if (!m_wake.wait_until(lock, m_nextFadeStep, hasCommand) ||
                   SteadyClock::now() >= m_nextFadeStep) {
            // About 59 steps a second. Counted from now, so late steps aren't made up for in a
            // burst. A time left from an earlier fade has passed, so a new fade steps at once.
            m_nextFadeStep = SteadyClock::now() + std::chrono::milliseconds(17);
            return {};
        }
        Command command = std::move(m_commands.front());
        m_commands.pop_front();
        return command;
    }

    using SteadyClock = std::chrono::steady_clock;

    std::mutex m_mutex;
    std::condition_variable m_wake;
    std::deque<Command> m_commands;

    // Only the thread uses these.
    SteadyClock::time_point m_nextFadeStep;
    bool m_isEnding = false;
};

static bool exists(const std::string& name) {
    return lussetBase::LTStorage::exists(name, lussetBase::STORAGE_TEST) >= 0;
}

DeviceSoundPlayer::DeviceSoundPlayer() : m_worker(std::make_unique<Worker>()) {
    m_worker->start();
}

DeviceSoundPlayer::~DeviceSoundPlayer() = default;

int DeviceSoundPlayer::playEffect(const std::string& name, const EffectUse& use) {
    if (!exists(name)) {
        return -1;
    }
    // The name and use are copied, as the caller's own may be gone when the command runs. The id
    // is fixed here, before the increment, so later calls can name the sound while it is still
    // queued.
    m_worker->push([=, id = m_nextId](SoundPorts& ports) { ports.playEffect(id, name, use); });
    return m_nextId++;
}

int DeviceSoundPlayer::playVoice(const std::string& name, float volume) {
    if (!exists(name)) {
        return -1;
    }
    m_worker->push([=, id = m_nextId](SoundPorts& ports) { ports.playVoice(id, name, volume); });
    return m_nextId++;
}

void DeviceSoundPlayer::stop(int id) {
    m_worker->push([=](SoundPorts& ports) { ports.stop(id); });
}

void DeviceSoundPlayer::setVolume(int id, float volume) {
    m_worker->push([=](SoundPorts& ports) { ports.setVolume(id, volume); });
}

void DeviceSoundPlayer::setPaused(int id, bool isPaused) {
    m_worker->push([=](SoundPorts& ports) { ports.setPaused(id, isPaused); });
}

void DeviceSoundPlayer::setVolumeOfKind(kits::Mixer::Kind kind, float volume) {
    m_worker->push([=](SoundPorts& ports) { ports.setVolumeOfKind(kind, volume); });
}

void DeviceSoundPlayer::stopKind(kits::Mixer::Kind kind) {
    m_worker->push([=](SoundPorts& ports) { ports.stopKind(kind); });
}

void DeviceSoundPlayer::playMusic(const std::string& name, float volume) {
    if (exists(name)) {
        m_worker->push([=](SoundPorts& ports) { ports.music().play(name, volume); });
    }
}

void DeviceSoundPlayer::fadeToMusic(const std::string& name, float volume, float step,
                                    float threshold) {
    if (exists(name)) {
        m_worker->push(
            [=](SoundPorts& ports) { ports.music().fadeTo(name, volume, step, threshold); });
    }
}

void DeviceSoundPlayer::stopMusic() {
    m_worker->push([](SoundPorts& ports) { ports.music().stop(); });
}

void DeviceSoundPlayer::setMusicVolume(float volume) {
    m_worker->push([=](SoundPorts& ports) { ports.music().setVolume(volume); });
}

void DeviceSoundPlayer::replayMusic() {
    m_worker->push([](SoundPorts& ports) { ports.music().replay(); });
}

void DeviceSoundPlayer::rememberMusic(const std::string& name) {
    m_worker->push([=](SoundPorts& ports) { ports.music().remember(name); });
}

void DeviceSoundPlayer::releaseAll() {
    std::promise<void> isDone;
    // The promise is held by reference, which works because this call doesn't return before it is
    // set. By then all earlier commands have run too.
    m_worker->push([&isDone](SoundPorts& ports) {
        ports.releaseAll();
        isDone.set_value();
    });
    isDone.get_future().wait();
}
