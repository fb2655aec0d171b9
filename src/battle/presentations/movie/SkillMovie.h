#pragma once

#include <string>

#include "engine/ColorLayer.h"
#include "resources/HeldResources.h"
#include "ui/scene/PlayerReturn.h"

class RZManaSprite;

namespace Quest {

// The movie of a skill, over the whole screen. It takes all touches; the second one ends it, after
// a short fade.
class SkillMovie : public engine::ColorLayer, public ReturnListener {
public:
    // A movie that can't be played has ended at once.
    static SkillMovie* create(const std::string& file);
    bool initWithFile(const std::string& file);
    // Whether it lies there, open or in a container of its own.
    static bool isThere(const std::string& file);

    bool hasEnded() const { return m_hasEnded; }
    // Whether it was seen to its last picture.
    bool hasPlayed() const { return m_hasEnded && m_movie && m_faded == 0; }
    bool isShown() const { return m_movie; }
    // When the player comes back to the game, the movie begins anew.
    void playerReturned() override;

    void update(float dt) override;
    void ccTouchesEnded(const engine::TouchSet& touches) override;

protected:
    int frame() const;
    bool isFading() const { return m_faded > 0; }
    void fade();
    // A tap anywhere, before it fades.
    virtual void tapped();

private:
    // The movie's own container, which is large, is there only as long as it plays.
    HeldResources m_resources;
    // A child.
    RZManaSprite* m_movie = nullptr;
    int m_taps = 0;
    float m_faded = 0;
    bool m_hasEnded = false;
};

}  // namespace Quest
