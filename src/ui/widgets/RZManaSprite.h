#pragma once

#include <string>

#include "engine/Color.h"
#include "engine/Node.h"
#include "kits/movie/PictureSequence.h"

namespace engine {
class Sprite;
class Texture;
}  // namespace engine

// Shows a movie, which plays by itself from its first frame on the screen on. A pixel of it is a
// point, and it sounds at the player's volume for effects.
class RZManaSprite : public engine::Node, public engine::Tintable {
public:
    enum class Status { Ready = 4, Playing = 5, Ended = 6 };

    // Null when the movie can't be played.
    static RZManaSprite* create(const std::string& fileName);
    ~RZManaSprite() override;

    // After its end the last picture stays.
    Status getStatus() const { return m_status; }
    int getFrameNum() const { return m_frame; }
    engine::Texture* getTexture() const;
    void setLoop(bool isLooping) { m_isLooping = isLooping; }
    bool isPaused() const { return m_isPaused; }
    void pause(bool isPaused);
    void stop();
    // From the beginning.
    void start();
    // A share of the player's own volume.
    void setAudioVolume(float volume);
    // It brings the music of its scene, so the player's settings for music hold.
    void setMusical(bool isMusical) { m_isMusical = isMusical; }

    engine::Color3 getColor() const override;
    void setColor(const engine::Color3& color) override;
    uint8_t getOpacity() const override;
    void setOpacity(uint8_t opacity) override;

    void update(float dt) override;

private:
    bool initWithFile(const std::string& fileName);
    bool show(int frame);
    void stopSound();

    kits::PictureSequence m_movie;
    engine::Ref<engine::Sprite> m_picture;
    Status m_status = Status::Ready;
    float m_time = 0;
    int m_frame = 0;
    std::string m_shown;
    int m_sound = -1;
    float m_volume = 1;
    bool m_isLooping = false;
    bool m_isPaused = false;
    bool m_isMusical = false;
};
