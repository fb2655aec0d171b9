/*
 * Plays a movie as a layer that ends by itself, or by a fade after the second tap. update() alone
 * moves it on once it is set up: it advances the fade, notices the end and stops the player.
 * m_faded is both flag and clock, and stays above 0 after a fade, which is how hasPlayed() tells a
 * movie that was left from one seen to its end.
 */
#include "battle/presentations/movie/SkillMovie.h"

#include <algorithm>

#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/widgets/RZManaSprite.h"

namespace Quest {

namespace {

// The container comes in parts, with a list of them.
std::string containerOf(const std::string& movie) {
    return movie.substr(0, movie.rfind('.')) + ".DAT";
}

bool isPacked(const std::string& movie) {
    return UtilityForFile::isExistFile(containerOf(movie) + ".idx");
}

}  // namespace

bool SkillMovie::isThere(const std::string& file) {
    return isPacked(file) || UtilityForFile::isExistFile(file);
}

SkillMovie* SkillMovie::create(const std::string& file) {
    return engine::makeBy<SkillMovie>(&SkillMovie::initWithFile, file);
}

bool SkillMovie::initWithFile(const std::string& file) {
    if (!initWithColor({0, 0, 0, 255})) {
        return false;
    }
    // The container has to be loaded before the movie inside it is created.
    if (isPacked(file) && m_resources.addMovie(containerOf(file))) {
        m_resources.loadNow();
    }
    m_movie = RZManaSprite::create(file);
    if (m_movie) {
        m_movie->setPosition(UtilityForKorvel::getGameWindowCenter());
        m_movie->setScale(0.5f);
        addChild(m_movie);
    }
    // Without a movie it has ended from the start, so update() returns early and may use m_movie
    // unchecked.
    m_hasEnded = !m_movie;
    setTouchEnabled(true);
    returnListeners().add(this);
    scheduleUpdate();
    return true;
}

int SkillMovie::frame() const {
    return m_movie ? m_movie->getFrameNum() : 0;
}

void SkillMovie::update(float dt) {
    constexpr float FADE_TIME = 0.25f;
    if (m_hasEnded) {
        return;
    }
    if (m_faded > 0) {
        m_faded += dt;
        // At 0.125 seconds left is 0.5: opacity 127 and half the volume.
        const float left = std::max(0.0f, 1 - m_faded / FADE_TIME);
        m_movie->setOpacity(static_cast<uint8_t>(left * 255));
        m_movie->setAudioVolume(left);
    }
    m_hasEnded = m_faded >= FADE_TIME || m_movie->getStatus() == RZManaSprite::Status::Ended;
    if (m_hasEnded) {
        m_movie->stop();
    }
}

void SkillMovie::playerReturned() {
    if (m_movie && !m_hasEnded) {
        m_movie->start();
    }
}

void SkillMovie::fade() {
    // Any value above 0 starts the fade. A second call keeps the time already reached.
    m_faded = std::max(m_faded, 0.001f);
}

void SkillMovie::tapped() {
    if (++m_taps > 1) {
        fade();
    }
}

void SkillMovie::ccTouchesEnded(const engine::TouchSet& touches) {
    // Each finger counts, so two lifted together end the movie. Once it fades, the rest are
    // ignored.
    for (size_t i = 0; i < touches.size() && !m_hasEnded && !isFading(); ++i) {
        tapped();
    }
}

}  // namespace Quest
