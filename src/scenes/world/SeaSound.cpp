/*
 * Plays a map's music, its surf and now and then a call. The first update after creation or after
 * silence starts the surf and draws a pause; later ones count that pause down.
 */
#include "scenes/world/SeaSound.h"

#include <cstdlib>
#include <utility>

#include "scenes/world/SeaFiles.h"
#include "sound/SoundManager.h"

void SeaSound::play() const {
    SoundManager::fadeOutAndPlayBGM(SeaFiles::name(SeaFiles::kMusic, m_mapId));
}

void SeaSound::update(int steps, bool isQuiet) {
    constexpr float kQuiet = 0.33F;
    constexpr int kLeastPause = 180;
    constexpr int kPause = 1024;
    constexpr int kCalls = 3;
    constexpr int kChances = 8;
    // From 180 to 1203 steps.
    const auto choosePause = [] { return kLeastPause + std::rand() % kPause; };
    if (!std::exchange(m_isHeard, true)) {
        m_surf = SoundManager::playLoopSE(SeaFiles::name(SeaFiles::kSurf, m_mapId));
        m_untilCall = choosePause();
    }
    m_untilCall -= steps;
    if (!isQuiet && m_untilCall <= 0) {
        m_untilCall = choosePause();
        // Of 8 equal chances, 0 to 2 play call 1 to 3; the other five let this turn pass in
        // silence.
        if (const int call = std::rand() % kChances; call < kCalls) {
            m_call = SoundManager::playSE(SeaFiles::name(SeaFiles::kCall, m_mapId, call + 1));
        }
    }
    for (const int sound : {m_surf, m_call}) {
        SoundManager::setVolumeSE(sound, isQuiet ? kQuiet : 1);
    }
}

void SeaSound::silence() {
    m_isHeard = false;
    for (int* const sound : {&m_surf, &m_call}) {
        SoundManager::stopSE(*sound);
        *sound = -1;
    }
}
