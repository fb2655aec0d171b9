#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "battle/bars/Gauge.h"
#include "ui/animation/RZSSPlayer.h"

namespace engine {
class Sprite;
}

namespace Quest {

class Actor;

// A shield beside a bar: it comes up, stands, breaks, and may stand up again.
class ShieldSign {
public:
    struct Look {
        // The names of its animations begin with this; they show the picture for the placeholder.
        std::string animation;
        std::string placeholder;
        std::string picture;
        // Whether its strength is shown as a gauge, too.
        bool hasGauge = false;
        // What lies behind it where no bar does.
        std::string head = {};
        // Where the gauge begins, from the sign's middle, and the share of its picture that is
        // there when it is empty.
        engine::Point gaugePlace = {};
        float gaugeMargin = 0;
        // It was broken before anybody saw it.
        bool isBroken = false;
    };
    ShieldSign(engine::Node& parent, const engine::Point& place, const Look& look);
    ~ShieldSign();
    ShieldSign(const ShieldSign&) = delete;
    ShieldSign& operator=(const ShieldSign&) = delete;

    // Takes on another look; false if that needs another sign.
    bool changeTo(const Look& look);
    // False once it has faded.
    bool tick(bool exists, int64_t strength, int64_t whole);
    // Somebody has taken it away: it bursts, unless it fades already.
    void burst();
    // A new turn gives it back its strength.
    void restore();
    bool isBroken() const { return m_stage == Stage::Broken; }

private:
    enum class Stage { Rising, Standing, Broken, Restored, Bursting, Fading };
    void enter(Stage stage);
    void startAnew();
    void setOpacity(int opacity);
    bool isGoing() const { return m_stage == Stage::Bursting || m_stage == Stage::Fading; }

    Look m_look;
    engine::Ref<engine::Node> m_node;
    engine::Ref<RZSSPlayer> m_player;
    // What flies in front of the gauge; null without that.
    RZSSPlayer* m_front = nullptr;
    engine::Sprite* m_head = nullptr;
    std::vector<engine::ProgressTimer*> m_bars;
    std::optional<Gauge> m_gauge;
    Stage m_stage = Stage::Rising;
    int m_opacity = 255;
};

// How the barrier of an enemy looks, and the fortress that an ally is.
ShieldSign::Look lookOfBarrier(const Actor& enemy);
ShieldSign::Look lookOfFortress(const Actor& ally);

}  // namespace Quest
