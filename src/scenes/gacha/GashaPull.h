#pragma once

#include <functional>

#include "data/gacha/Drawn.h"
#include "engine/Layer.h"

class RZSSPlayer;

// How splendid a draw is shown.
enum class GashaSplendour { Plain, Rare, TenRare };

// The first part of the show: the player pulls the cannon back, lets go, and the shot flies to the
// island.
class GashaPull : public engine::Layer {
public:
    static GashaPull* create(GashaSplendour splendour, const Drawn::Omens& omens,
                             std::function<void()> ended);
    bool init(GashaSplendour splendour, const Drawn::Omens& omens, std::function<void()> ended);
    using Layer::init;

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;

private:
    using Changes = std::vector<std::pair<std::string, std::string>>;
    RZSSPlayer* add(const std::string& file, int loop, int zOrder,
                    const std::vector<const char*>& parts = {});
    void addOmens(const std::vector<std::string>& files, bool isSea);
    void wait();
    void setPull(float pull);
    void breakOmen();
    void shoot();
    void playCutIn(size_t index);

    GashaSplendour m_splendour = GashaSplendour::Plain;
    Drawn::Omens m_omens;
    std::function<void()> m_ended;
    // How far the player has pulled. The cannon's animation follows it.
    float m_pull = 0;
    int m_framesSinceStart = 0;
    int m_omenFrames = 0;
    bool m_isTouched = false;
    bool m_isPulled = false;    // since the first touch
    bool m_isReleased = false;  // the shot follows
    bool m_isOmenBroken = false;
    bool m_isShot = false;
    int m_sound = -1;
    // Children; any may be missing.
    RZSSPlayer* m_ground = nullptr;
    RZSSPlayer* m_target = nullptr;
    RZSSPlayer* m_idle = nullptr;
    RZSSPlayer* m_hint = nullptr;
    RZSSPlayer* m_cannon = nullptr;
    RZSSPlayer* m_releaseHint = nullptr;
    RZSSPlayer* m_omen = nullptr;
    std::vector<RZSSPlayer*> m_sea;
    std::vector<RZSSPlayer*> m_sky;
};
