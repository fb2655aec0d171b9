#pragma once

#include <map>

#include "arenafight/state/FightState.h"
#include "scenes/arenafight/FightElement.h"
#include "scenes/arenafight/FigureFiles.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/ShakeNode.h"

namespace engine {
class Sprite;
}

namespace arenafight {

// One who fights, as he is seen: where he stands, what he does, and his shadow.
class Figure : public FightElement {
public:
    Figure(FightView& view, FighterId id);
    ~Figure() override;

    FighterId id() const { return m_id; }
    const Fighter& fighter() const;
    bool goesOnDuringSkills() const override { return true; }

    // Where his bar floats, at his feet, and where he is struck.
    engine::Point barPlace() const;
    engine::Point place() const;
    engine::Point middle() const;
    // Who stands lower lies before the others.
    int depth() const;
    // He has come to where the fight says.
    bool hasArrived() const { return m_entry.ticks <= 0; }

    // Runs in from the side of his team.
    void enter(int order);
    // Flies off the field.
    void flyAway();
    bool isFlying() const { return m_flight >= 0; }
    void shake(int steps, int width);
    // Before everything else, while a skill concerns him.
    void setLifted(bool isLifted) { m_isLifted = isLifted; }
    bool isLifted() const { return m_isLifted; }
    void setDimmed(bool isDimmed) { m_isDimmed = isDimmed; }
    uint8_t opacity() const;

private:
    struct Entry {
        engine::Point start;
        engine::Point turn;
        int ticks = 0;
        int firstWait = 0;
        int secondWait = 0;
    };

    void move() override;
    Picture pictureNow() const;
    void show(Picture picture, bool looksLeft);
    RZSSPlayer* playerFor(Picture picture, bool looksLeft);
    void playOn();
    bool hold(Picture picture);
    void hearBlow(const Motion& blow) const;
    void moveEntry();
    void moveFlight();
    void moveShadow();

    FighterId m_id;
    engine::Ref<engine::Node> m_body;
    engine::Ref<engine::Sprite> m_shadow;
    std::map<std::pair<Picture, bool>, engine::Ref<RZSSPlayer>> m_players;
    RZSSPlayer* m_player = nullptr;  // one of them
    std::pair<Picture, bool> m_shown{};
    engine::Point m_barOffset;
    ShakeNode m_shake;
    Entry m_entry;
    engine::Point m_takeOff;
    int m_ticksSinceBlow = 0;
    int m_age = 0;  // of the motion that is shown
    int m_flight = -1;
    int m_fade = 0;
    float m_flightOpacity = 1;
    bool m_isLifted = false;
    bool m_isDimmed = false;
};

}  // namespace arenafight
