/*
 * Plays one movie with a black backing and holds the story up until it has ended. play() first
 * stops a movie that still runs. The end is noticed only in update(), which asks for the movie's
 * status and calls stop() to remove both nodes and let go of the hold.
 */
#include "scenes/story/StoryMovie.h"

#include <algorithm>

#include "engine/ColorLayer.h"
#include "ui/widgets/RZManaSprite.h"

namespace {

constexpr engine::Size MOVIE_SIZE{320, 480};
constexpr int DEPTH = 252;

}  // namespace

void StoryMovie::play(const std::string& file, const engine::Size& size, float scale,
                      StoryHold hold) {
    stop();
    m_movie = RZManaSprite::create(file);
    if (!m_movie) {
        return;
    }
    const float longer = std::max(size.width, size.height);
    // 640 by 960 is shown at 480 / 960 = 0.5 whatever the scale; if a side is 0, the scale counts.
    const bool isTooLarge = size.width > 0 && size.height > 0 && longer > MOVIE_SIZE.height;
    m_movie->setScale(isTooLarge ? MOVIE_SIZE.height / longer : scale);
    m_movie->setPosition({MOVIE_SIZE.width / 2, MOVIE_SIZE.height / 2});
    m_movie->setMusical(true);
    m_layer.addChild(m_movie, DEPTH);
    m_backing = engine::ColorLayer::create({0, 0, 0, 255}, MOVIE_SIZE);
    m_layer.addChild(m_backing);
    m_untilEnd = std::move(hold);
}

void StoryMovie::stop() {
    if (m_movie) {
        m_movie->removeFromParent();
        m_backing->removeFromParent();
    }
    m_movie = nullptr;
    m_backing = nullptr;
    m_untilEnd = nullptr;
}

void StoryMovie::update() {
    if (m_movie && m_movie->getStatus() == RZManaSprite::Status::Ended) {
        stop();
    }
}
