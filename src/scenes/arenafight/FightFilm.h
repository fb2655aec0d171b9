#pragma once

#include <functional>

#include "scenes/arenafight/FightElement.h"
#include "ui/animation/RZSSPlayer.h"

namespace arenafight {

// An animation over the whole fight: its start, who enters, a skill's cut-in, its end. Those that
// the player must see come one after the other, and the fight waits for them. One that is missing
// has ended at once.
class FightFilm : public FightElement {
public:
    struct Look {
        std::string file;
        // Behind it, as long.
        std::string back = {};
        RZSSTextureChangeData changes = {};
        // What lies over it, in the middle of the screen.
        std::function<engine::Node*()> content = {};
        // Somebody's own animation, which the film waits for.
        std::string portrait = {};
        engine::Point place{160, 240};
        bool isHeldFor = true;
        // Comes together with the one before it.
        bool isBesideLast = false;
    };
    FightFilm(FightView& view, Look look);

    bool goesOnDuringSkills() const override { return true; }
    bool isHeldFor() const { return m_look.isHeldFor && !hasEnded(); }
    // Two quick ones end a portrait. Answers whether there was one.
    bool tap();

private:
    void begin();
    void move() override;
    void endPortrait();
    void jumpBehind(const char* tag);

    Look m_look;
    bool m_hasBegun = false;
    RZSSPlayer* m_player = nullptr;  // children of the node
    RZSSPlayer* m_back = nullptr;
    RZSSPlayer* m_portrait = nullptr;
    int m_ticksForSecondTap = 0;
};

}  // namespace arenafight
