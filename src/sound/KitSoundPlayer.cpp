/*
 * Plays sounds through the Mixer without waiting for their files. A play call only notes a Sound
 * in m_sounds, whose Bank is filled in the background; the frame update gives it a voice once the
 * bytes are there, and removes it when it has ended. Volume, pause and stop are kept in the Sound
 * and passed to its voice if it has one, so they also work before it starts. Effects share their
 * banks through a small cache, while voices and music read theirs anew.
 */
#include "sound/KitSoundPlayer.h"

#include "engine/Scheduler.h"
#include "framework/core/Artillery.h"
#include "framework/core/Clock.h"
#include "framework/core/LTStorage.h"
#include "framework/core/Log.h"
#include "kits/audio/AudioOutput.h"
#include "kits/audio/VorbisSource.h"
#include "sound/MusicPlayer.h"

using kits::Mixer;
using lussetBase::LTStorage;

namespace {

constexpr size_t kMostEffectBanks = 12;
constexpr int kMostVoices = 2;

}  // namespace

// What the scheduler calls for the player.
class KitSoundPlayer::FrameUpdate : public engine::Object {
public:
    explicit FrameUpdate(KitSoundPlayer* player) : m_player(player) {}
    void update(float dt) override { m_player->update(dt); }

private:
    KitSoundPlayer* m_player;
};

class KitSoundPlayer::Music : public MusicPlayer {
public:
    explicit Music(KitSoundPlayer* player) : m_player(player) {}

protected:
    bool start(const std::string& name, float volume) override {
        std::shared_ptr<Bank> bank = readBank(name);
        // Music loops until it is ended. A missing file leaves -1, the id of a failed play, and
        // tells MusicPlayer that nothing started.
        m_id = bank ? m_player->add(Mixer::Music, std::move(bank), volume, true) : -1;
        return m_id >= 0;
    }
    void end() override { m_player->stop(m_id); }
    void changeVolume(float volume) override { m_player->setVolume(m_id, volume); }

private:
    KitSoundPlayer* m_player;
    int m_id = -1;
};

KitSoundPlayer::KitSoundPlayer()
    : m_frameUpdate(engine::Ref<FrameUpdate>::adopt(new FrameUpdate(this))),
      m_music(std::make_unique<Music>(this)) {
    engine::Scheduler::instance().scheduleUpdate(m_frameUpdate);
}

KitSoundPlayer::~KitSoundPlayer() {
    // FrameUpdate holds a plain pointer to this player, so it must not be called any more once the
    // members go.
    engine::Scheduler::instance().unscheduleUpdate(m_frameUpdate);
    releaseAll();
}

void KitSoundPlayer::update(float dt) {
    m_music->step();
    // This also starts sounds: hasEnded gives a voice to those whose bank has been read.
    std::erase_if(m_sounds, hasEnded);
    if (!kits::AudioOutput::isOpen()) {
        // With no output open nothing draws sound from the mixer, so its time is moved on by hand,
        // and sounds still come to an end.
        Mixer::instance().skip(dt);
    }
}

bool KitSoundPlayer::hasEnded(Sound& sound) {
    if (sound.voice) {
        return !sound.voice->isPlaying();
    }
    if (!kits::AudioOutput::isOpen()) {
        // Time isn't real then, and a sound must not come late by it.
        sound.bank->isRead.wait(false);
    }
    // A sound stopped while its file is being read never gets a voice and is dropped here. The
    // others wait for a later frame.
    if (!sound.bank->isRead || sound.isStopping) {
        return sound.isStopping;
    }
    // The bank lives as long as somebody decodes its bytes.
    auto source = kits::VorbisSource::create({sound.bank, &sound.bank->bytes});
    // A bank that is empty or can't be decoded ends its sound.
    if (!source) {
        return true;
    }
    sound.voice =
        Mixer::instance().play(std::move(source), sound.kind, sound.volume, sound.isLooping);
    // The pause may have been set while there was no voice yet.
    sound.voice->setPaused(sound.isPaused);
    return false;
}

int KitSoundPlayer::add(Mixer::Kind kind, std::shared_ptr<Bank> bank, float volume,
                        bool isLooping) {
    m_sounds.push_back({m_nextId, kind, std::move(bank), volume, isLooping});
    return m_nextId++;
}

int KitSoundPlayer::playEffect(const std::string& name, const EffectUse& use) {
    std::shared_ptr<Bank> bank = effectBank(name);
    if (!bank) {
        return -1;
    }
    for (const Sound& sound : m_sounds) {
        // The cache gives the same bank for the same name, so this finds the effect's earlier
        // sounds. stop only marks them and removes nothing, so the loop stays valid.
        if (sound.bank == bank) {
            stop(sound.id);
        }
    }
    return add(use.kind, std::move(bank), use.volume, use.isLooping);
}

int KitSoundPlayer::playVoice(const std::string& name, float volume) {
    const auto isVoice = [](const Sound& sound) {
        return sound.kind == Mixer::Voices && !sound.isStopping;
    };
    std::shared_ptr<Bank> bank;
    // Counted before reading, so a refused voice costs no file access. With two playing a third
    // gets -1; once one of them is stopped its place is free, even before the next update removes
    // it.
    if (std::count_if(m_sounds.begin(), m_sounds.end(), isVoice) < kMostVoices) {
        bank = readBank(name);
    }
    return bank ? add(Mixer::Voices, std::move(bank), volume, false) : -1;
}

void KitSoundPlayer::stop(int id) {
    for (Sound& sound : m_sounds) {
        if (sound.id == id) {
            sound.isStopping = true;
            if (sound.voice) {
                sound.voice->stop();
            }
        }
    }
}

void KitSoundPlayer::stopKind(Mixer::Kind kind) {
    for (const Sound& sound : m_sounds) {
        if (sound.kind == kind) {
            stop(sound.id);
        }
    }
}

void KitSoundPlayer::setVolume(int id, float volume) {
    for (Sound& sound : m_sounds) {
        if (sound.id == id) {
            sound.volume = volume;
            if (sound.voice) {
                sound.voice->setGain(volume);
            }
        }
    }
}

void KitSoundPlayer::setPaused(int id, bool isPaused) {
    for (Sound& sound : m_sounds) {
        if (sound.id == id) {
            sound.isPaused = isPaused;
            if (sound.voice) {
                sound.voice->setPaused(isPaused);
            }
        }
    }
}

void KitSoundPlayer::setVolumeOfKind(Mixer::Kind kind, float volume) {
    // Reaches only the sounds noted now; those added later bring their own volume.
    for (const Sound& sound : m_sounds) {
        if (sound.kind == kind) {
            setVolume(sound.id, volume);
        }
    }
}

void KitSoundPlayer::playMusic(const std::string& name, float volume) {
    m_music->play(name, volume);
}

void KitSoundPlayer::fadeToMusic(const std::string& name, float volume, float step,
                                 float threshold) {
    m_music->fadeTo(name, volume, step, threshold);
}

void KitSoundPlayer::stopMusic() {
    m_music->stop();
}

void KitSoundPlayer::setMusicVolume(float volume) {
    m_music->setVolume(volume);
}

void KitSoundPlayer::replayMusic() {
    m_music->replay();
}

void KitSoundPlayer::rememberMusic(const std::string& name) {
    m_music->remember(name);
}

void KitSoundPlayer::releaseAll() {
    m_music->stop();
    for (const Mixer::Kind kind : {Mixer::Music, Mixer::Effects, Mixer::Voices}) {
        // Must come before the clear, as stop finds the voices through m_sounds.
        stopKind(kind);
    }
    m_sounds.clear();
    m_effectBanks.clear();
}

std::shared_ptr<KitSoundPlayer::Bank> KitSoundPlayer::effectBank(const std::string& name) {
    const int64_t now = Clock::monotonicMicroseconds();
    if (const auto cached = m_effectBanks.find(name); cached != m_effectBanks.end()) {
        const std::shared_ptr<Bank> bank = cached->second.bank;
        // A bank still being read is shared, so quick repeats don't read the file twice. One that
        // was read but is empty has failed, and is read again.
        if (!bank->isRead || !bank->bytes.empty()) {
            cached->second.lastUse = now;
            return bank;
        }
        // The file may have been downloaded since.
        m_effectBanks.erase(cached);
    }
    // Makes room by dropping the bank whose last request is oldest, but none that a noted sound
    // uses. If all twelve are in use the effect isn't played.
    if (m_effectBanks.size() >= kMostEffectBanks) {
        auto oldest = m_effectBanks.end();
        for (auto entry = m_effectBanks.begin(); entry != m_effectBanks.end(); ++entry) {
            const bool isInUse =
                std::any_of(m_sounds.begin(), m_sounds.end(),
                            [&](const Sound& sound) { return sound.bank == entry->second.bank; });
            if (!isInUse &&
                (oldest == m_effectBanks.end() || entry->second.lastUse < oldest->second.lastUse)) {
                oldest = entry;
            }
        }
        if (oldest == m_effectBanks.end()) {
            logMessage(LogLevel::Info, "KitSoundPlayer", "too many effects for %s", name.c_str());
            return nullptr;
        }
        m_effectBanks.erase(oldest);
    }
    std::shared_ptr<Bank> bank = readBank(name);
    if (bank) {
        m_effectBanks[name] = {bank, now};
    }
    return bank;
}

std::shared_ptr<KitSoundPlayer::Bank> KitSoundPlayer::readBank(const std::string& name) {
    if (LTStorage::exists(name, lussetBase::STORAGE_TEST) < 0) {
        logMessage(LogLevel::Info, "KitSoundPlayer", "no %s", name.c_str());
        return nullptr;
    }
    auto bank = std::make_shared<Bank>();
    const auto read = [bank, name] {
        LTStorage::readToBuffer(name, lussetBase::STORAGE_READ, bank->bytes);
        // Set after the bytes are complete, as hasEnded decodes them as soon as it sees this. The
        // notice wakes it if it waits.
        bank->isRead = true;
        bank->isRead.notify_all();
    };
    // If the job isn't accepted, the file is read here on the caller's thread. Either way isRead
    // gets set, without which hasEnded could wait forever. The job holds the bank itself, so
    // dropping the sound or the cache entry meanwhile does no harm.
    if (lussetBase::Threading::Artillery::runImmediate(read) < 0) {
        read();
    }
    return bank;
}
