/*
 * Shows one row with a speaker button, a name and a slider for music, effects or voices. The
 * button flips the stored on/off option, while the slider's steps from 0 to 10 are kept apart from
 * it, so a muted sound keeps its volume. A timer compares the slider with m_volume, and a
 * difference goes to the sound manager and into the user's settings. m_isOn and m_volume hold what
 * was last shown and saved.
 */
#include "ui/options/VolumeRow.h"

#include <cmath>

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterVoices.h"
#include "data/trail/TrailAdventurer.h"
#include "db/models/user/PlayerOptions.h"
#include "db/models/user/UserConfigModel.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/option.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZSliderView.h"

namespace {

// Steps of the slider. The stored settings count in these steps too, so another number here would
// change what saved values mean.
constexpr int kFullVolume = 10;
constexpr float kHeight = 34;
constexpr engine::Point kSpeaker{14, kHeight / 2};
constexpr float kNameLeft = 30;
constexpr int kNameWidth = 70;

// In this function, volumeOf and nameOf the default branch stands for Voices.
const PlayerOption& switchOf(VolumeRow::Sound sound) {
    switch (sound) {
    case VolumeRow::Sound::Music: return PlayerOptions::isMusicOn;
    case VolumeRow::Sound::Effects: return PlayerOptions::areEffectsOn;
    default: return PlayerOptions::areVoicesOn;
    }
}

float volumeOf(VolumeRow::Sound sound) {
    switch (sound) {
    case VolumeRow::Sound::Music: return SoundManager::getUserConfigVolumeBGM();
    case VolumeRow::Sound::Effects: return SoundManager::getUserConfigVolumeSE();
    default: return SoundManager::getUserConfigVolumeVOICE();
    }
}

void saveVolume(VolumeRow::Sound sound, int volume) {
    // The sound manager takes a factor and the settings take the step: step 7 becomes 0.7 for the
    // one and stays 7 for the other. Without the cast, the integer division would give 0 for every
    // step below 10.
    const float factor = static_cast<float>(volume) / kFullVolume;
    switch (sound) {
    case VolumeRow::Sound::Music:
        SoundManager::setMasterVolumeBGM(factor);
        UserConfigModel::writeSettingValue("user_config_bgm_volume", volume);
        break;
    case VolumeRow::Sound::Effects:
        SoundManager::setMasterVolumeSE(factor);
        UserConfigModel::writeSettingValue("user_config_se_volume", volume);
        break;
    case VolumeRow::Sound::Voices:
        SoundManager::setMasterVolumeVOICE(factor);
        UserConfigModel::writeSettingValue("user_config_voice_volume", volume);
        break;
    }
}

std::string nameOf(VolumeRow::Sound sound) {
    switch (sound) {
    case VolumeRow::Sound::Music: return rzresource::option::MUSIC;
    case VolumeRow::Sound::Effects: return rzresource::option::SOUND_EFFECT;
    default: return rzresource::option::VOICE;
    }
}

// The player's own character lets him hear how loud that is.
void speak() {
    // Ends the sample before, so that moving the slider through several steps doesn't pile up
    // voices.
    SoundManager::stopAllVoice();
    const auto character =
        CharacterDataFactory::createCharacterDataFromMasterData(getOwnAdventurer());
    // Without character data the name stays empty, and nothing is played.
    const std::string voice = character ? CharacterVoices(*character).getInformationVoice() : "";
    if (!voice.empty()) {
        SoundManager::playVOICE(voice);
    }
}

}  // namespace

VolumeRow* VolumeRow::create(Sound sound, float width, int priority) {
    return engine::make<VolumeRow>(sound, width, priority);
}

bool VolumeRow::init(Sound sound, float width, int priority) {
    m_sound = sound;
    // Rounded, since a factor can lie a hair beside its step: 6.9999 becomes 7, where a plain cast
    // would give 6. The slider starts from this same number, so the first call of follow finds no
    // change to save.
    m_volume = static_cast<int>(std::lround(volumeOf(sound) * kFullVolume));
    setContentSize({width, kHeight});

    auto* speaker = RZMenuItemSprite::createWithFileName("common_btn_mute.png");
    m_lit = engine::Sprite::create("common_btn_mute_act.png");
    m_slider = RZSliderView::create(
        {.value = m_volume,
         .maximum = kFullVolume,
         .digits = 1,
         .isLabelVisible = false,
         .images = {"common_gauge_bar_line_bg.png", "common_gauge_bar_line_act.png",
                    "common_gauge_bar_tab.png"}});
    if (!speaker || !m_lit || !m_slider) {
        return false;
    }
    speaker->setPosition(kSpeaker);
    speaker->setCallback([this] { switchSound(); });
    RZMenu* menu = RZMenu::createWithItem(speaker);
    menu->setPosition({0, 0});
    menu->setTouchPriority(priority);
    addChild(menu);
    // Lies at the same place as the button but above it, and covers the mute picture while it is
    // visible.
    m_lit->setPosition(kSpeaker);
    addChild(m_lit, 1);

    RZSlideText* name = RZSlideText::create(
        nameOf(sound), {.width = kNameWidth, .height = 24, .pattern = FontCodes::FONT_PATTERN_14});
    name->setAnchorPoint({0, 0.5f});
    name->setPosition({kNameLeft, kHeight / 2});
    name->startInnerScheduler();
    addChild(name);

    m_slider->setAnchorPoint({1, 0});
    // The slider's hidden number stands above the bar.
    const float bar = m_slider->getSlider()->getContentSize().height;
    m_slider->setPosition({width, (kHeight - bar) / 2});
    m_slider->setTouchPriority(priority);
    addChild(m_slider);
    // Needs m_lit and m_slider, so it comes after both are made. It only shows the stored option
    // and doesn't write it.
    showSound(switchOf(sound)());
    schedule(&VolumeRow::follow, 0.1f);
    return true;
}

void VolumeRow::showSound(bool isOn) {
    m_isOn = isOn;
    m_lit->setVisible(isOn);
    m_slider->setForceIncreaseEnabled(isOn);
}

void VolumeRow::switchSound() {
    // Flips m_isOn first; the lines below work with the new value.
    showSound(!m_isOn);
    switchOf(m_sound).set(m_isOn);
    // Music and voices may be sounding at this moment and are stopped at once. For effects,
    // writing the option is all that happens.
    if (m_sound == Sound::Music) {
        m_isOn ? SoundManager::replayBGM() : SoundManager::stopBGM();
    } else if (m_sound == Sound::Voices && !m_isOn) {
        SoundManager::stopAllVoice();
    }
    SoundManager::playTapSE();
}

void VolumeRow::follow(float) {
    // Looks ten times a second, so only the step found at a tick counts: a pull from 3 to 8
    // between two ticks saves 8 and none of the steps between.
    const int volume = m_slider->getSettingQuantity();
    if (volume == m_volume) {
        return;
    }
    // Remembered before saving, so that each change is handled once.
    m_volume = volume;
    saveVolume(m_sound, volume);
    if (m_sound == Sound::Voices) {
        speak();
    }
}
