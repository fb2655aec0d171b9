/*
 * Plays a sequence of still pictures on one child sprite, with a sound if the movie names one.
 * initWithFile reads the movie and shows frame 0; from then on update adds up the time, turns it
 * into a frame number and lets show swap the texture. The first update after creation or start
 * only begins the sound, so looping, volume and the musical setting must be set before it to count
 * in that choice. pause freezes the clock and the sound together, while stop ends both until start
 * rewinds.
 */
#include "ui/widgets/RZManaSprite.h"

#include "engine/Director.h"
#include "engine/Image.h"
#include "engine/Sprite.h"
#include "engine/Texture.h"
#include "sound/MovieMusic.h"
#include "sound/SoundManager.h"

RZManaSprite* RZManaSprite::create(const std::string& fileName) {
    return engine::makeBy<RZManaSprite>(&RZManaSprite::initWithFile, fileName);
}

RZManaSprite::~RZManaSprite() {
    stopSound();
}

bool RZManaSprite::initWithFile(const std::string& fileName) {
    std::optional<kits::PictureSequence> movie = kits::PictureSequence::read(fileName);
    if (!movie) {
        return false;
    }
    m_movie = std::move(*movie);
    m_picture = engine::Sprite::create();
    m_picture->setAnchorPoint({});
    m_picture->setScale(engine::Director::instance().getContentScaleFactor());
    addChild(m_picture);
    if (!show(0)) {
        return false;
    }
    setAnchorPoint({0.5f, 0.5f});
    // The sprite's own scale isn't part of its content size, so it is multiplied in here.
    setContentSize(m_picture->getContentSize() * m_picture->getScale());
    scheduleUpdate();
    return true;
}

// The frame must be a valid index into the pictures. False means that the picture could not be
// loaded, and the sprite then keeps its former texture.
bool RZManaSprite::show(int frame) {
    // Many a picture stays for some frames.
    const bool isShown = m_picture->getTexture() && m_movie.pictures[frame] == m_shown;
    m_frame = frame;
    m_shown = m_movie.pictures[frame];
    if (isShown) {
        return true;
    }
    // Kept by nobody else: all pictures of a movie would fill the memory.
    const engine::Image* image = engine::Image::createFromFile(m_movie.pictures[frame]);
    engine::Texture* texture = image ? engine::Texture::create(image) : nullptr;
    if (texture) {
        m_picture->initWithTexture(texture);
    }
    return texture;
}

void RZManaSprite::update(float dt) {
    if (m_isPaused || m_status == Status::Ended) {
        return;
    }
    if (m_status == Status::Ready) {
        m_status = Status::Playing;
        if (!m_movie.sound.empty()) {
            // Musical wins over looping: such a movie goes to playMovieMusic even when it loops.
            const auto play = m_isMusical   ? playMovieMusic
                              : m_isLooping ? SoundManager::playLoopSE
                                            : SoundManager::playSE;
            m_sound = play(m_movie.sound, m_volume);
        }
        // This update's dt isn't counted, so the clock starts at zero together with the sound.
        return;
    }
    m_time += dt;
    const int count = static_cast<int>(m_movie.pictures.size());
    const int frame = static_cast<int>(m_time * m_movie.rate);
    if (frame >= count && !m_isLooping) {
        m_status = Status::Ended;
    }
    // At a rate of 10, 0.5 seconds give frame 5. With 4 pictures a looping movie then shows 5 % 4
    // = 1, any other stays at 3 and has ended.
    const int due = m_isLooping ? frame % count : std::min(frame, count - 1);
    if (due != m_frame) {
        show(due);
    }
}

void RZManaSprite::pause(bool isPaused) {
    m_isPaused = isPaused;
    SoundManager::pauseSE(m_sound, isPaused);
}

void RZManaSprite::setAudioVolume(float volume) {
    m_volume = volume;
    SoundManager::setVolumeSE(m_sound, m_volume);
}

void RZManaSprite::stop() {
    m_status = Status::Ended;
    stopSound();
}

void RZManaSprite::start() {
    stopSound();
    m_status = Status::Ready;
    m_time = 0;
    show(0);
}

engine::Texture* RZManaSprite::getTexture() const {
    return m_picture->getTexture();
}

void RZManaSprite::stopSound() {
    // The handle is replaced by -1, the value for no sound, so a later call can't stop the same
    // number again.
    SoundManager::stopSE(std::exchange(m_sound, -1));
}

engine::Color3 RZManaSprite::getColor() const {
    return m_picture->getColor();
}

void RZManaSprite::setColor(const engine::Color3& color) {
    m_picture->setColor(color);
}

uint8_t RZManaSprite::getOpacity() const {
    return m_picture->getOpacity();
}

void RZManaSprite::setOpacity(uint8_t opacity) {
    m_picture->setOpacity(opacity);
}
