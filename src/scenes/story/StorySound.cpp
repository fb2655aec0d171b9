/*
 * Plays one voice and one piece of music at a time through SoundManager, and shows an icon while a
 * voice is on. Fades are only noted when asked for; update() carries them out and counts frames,
 * not seconds, so it has to be called once per frame.
 */
#include "scenes/story/StorySound.h"

#include <algorithm>

#include "engine/Actions.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/script_layer.h"
#include "ui/util/UtilityForLayout.h"

namespace {

constexpr int VOICE_FADE_FRAMES = 10;
constexpr int DEPTH_OF_ICON = 251;
constexpr float ICON_FADE_SECONDS = 0.5f;

}  // namespace

void StorySound::playVoice(const std::string& file) {
    if (m_voice >= 0) {
        SoundManager::stopVOICE(m_voice);
    }
    // A fade of the previous voice must not go on with the new one, so its count starts again,
    // too.
    m_isVoiceFading = false;
    m_voiceFade = 0;
    m_voice = SoundManager::playVOICE(file);
    m_voice >= 0 ? showIcon() : hideIcon();
}

void StorySound::showIcon() {
    if (!m_icon) {
        m_icon = UtilityForLayout::createSSPlayerFromRZLayout(rzlayout::script_layer::VOICE_ICON);
        if (!m_icon) {
            return;
        }
        m_icon->setOpacity(0);
        m_layer.addChild(m_icon, DEPTH_OF_ICON);
    }
    m_icon->setLoop(0);
    m_icon->head();
    m_icon->play();
    m_icon->runAction(engine::FadeTo::create(ICON_FADE_SECONDS, 255));
}

void StorySound::hideIcon() {
    if (m_icon) {
        m_icon->runAction(engine::FadeTo::create(ICON_FADE_SECONDS, 0));
    }
}

void StorySound::playMusic(const std::string& file) {
    m_musicFadeLength = 0;
    file.empty() ? SoundManager::stopBGM() : SoundManager::playBGM(file);
}

void StorySound::fadeMusic(int frames) {
    // At least 1, since a length of 0 means that no fade runs. With 4 frames the volume goes 0.75,
    // 0.5, 0.25, and the fourth update stops the music.
    m_musicFadeLength = std::max(frames, 1);
    m_musicFade = 0;
}

void StorySound::update() {
    if (m_isVoiceFading) {
        ++m_voiceFade;
        if (m_voiceFade <= VOICE_FADE_FRAMES) {
            SoundManager::setVolumeVOICE(m_voice, 1 - m_voiceFade / float{VOICE_FADE_FRAMES});
        } else {
            SoundManager::stopVOICE(m_voice);
            m_voice = -1;
            m_isVoiceFading = false;
            hideIcon();
        }
    }
    if (m_musicFadeLength > 0) {
        if (++m_musicFade < m_musicFadeLength) {
            SoundManager::setVolumeBGM(1 - static_cast<float>(m_musicFade) / m_musicFadeLength);
        } else {
            playMusic("");
        }
    }
}

void StorySound::end() {
    if (!m_isMusicKept) {
        SoundManager::stopBGM();
    }
    SoundManager::stopAllSeVoice();
    m_voice = -1;
    m_isVoiceFading = false;
    m_musicFadeLength = 0;
    m_icon = nullptr;
}
