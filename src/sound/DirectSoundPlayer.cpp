/*
 * Passes each call straight to the SoundPorts after checking that the file is there; a missing
 * effect or voice gives -1 and missing music is ignored. Steps, called by the engine's scheduler,
 * moves fades on and releases idle effects.
 */
#include "sound/DirectSoundPlayer.h"

#include "engine/Scheduler.h"
#include "framework/core/LTStorage.h"

class DirectSoundPlayer::Steps : public engine::Object {
public:
    explicit Steps(SoundPorts& ports) : m_ports(ports) {}

    void update(float dt) override {
        m_ports.music().step();
        m_ports.releaseIdleEffects(kIdle);
    }

private:
    // One minute.
    static constexpr int64_t kIdle = 60'000;  // milliseconds

    SoundPorts& m_ports;
};

static bool isThere(const std::string& name) {
    return lussetBase::LTStorage::exists(name, lussetBase::STORAGE_TEST) >= 0;
}

DirectSoundPlayer::DirectSoundPlayer() : m_steps(engine::Ref<Steps>::adopt(new Steps(m_ports))) {
    engine::Scheduler::instance().scheduleUpdate(m_steps);
}

DirectSoundPlayer::~DirectSoundPlayer() {
    // Steps refers to m_ports and may be called as long as it is scheduled, so it must be taken
    // out before the ports go.
    engine::Scheduler::instance().unscheduleUpdate(m_steps);
}

int DirectSoundPlayer::playEffect(const std::string& name, const EffectUse& use) {
    if (!isThere(name)) {
        return -1;
    }
    m_ports.playEffect(m_nextId, name, use);
    return m_nextId++;
}

int DirectSoundPlayer::playVoice(const std::string& name, float volume) {
    if (!isThere(name)) {
        return -1;
    }
    m_ports.playVoice(m_nextId, name, volume);
    return m_nextId++;
}

void DirectSoundPlayer::playMusic(const std::string& name, float volume) {
    if (isThere(name)) {
        m_ports.music().play(name, volume);
    }
}

void DirectSoundPlayer::fadeToMusic(const std::string& name, float volume, float step,
                                    float threshold) {
    if (isThere(name)) {
        m_ports.music().fadeTo(name, volume, step, threshold);
    }
}
