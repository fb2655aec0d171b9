#pragma once

#include "data/trail/TrailWalk.h"
#include "ui/animation/RZSSPlayer.h"

class RZNormalScene;
class TrailCards;
class TrailMapLayer;

// Tells what a grid has brought: what flies to the crew's icons, friendship, effects and gifts.
class TrailGainsShow {
public:
    struct Places {
        engine::Node& content;
        TrailMapLayer& field;
        TrailCards* cards;  // from which things fly; null once they are closed
        int grid;           // where the crew stands
    };

    TrailGainsShow(RZNormalScene& screen, const TrailWalk::Gains& gains, const Places& places,
                   std::function<void()> done)
        : m_screen(screen), m_gains(gains), m_places(places), m_done(std::move(done)) {}

    void play();

private:
    void tellFriendship();
    void tellEffects(std::vector<TrailEffect> effects);
    void playAtCrew(const char* file, const char* label, const RZSSTextureChangeData& changes = {});

    RZNormalScene& m_screen;
    const TrailWalk::Gains& m_gains;
    const Places m_places;
    const std::function<void()> m_done;
};
