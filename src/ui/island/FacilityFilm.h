#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>

#include "ui/widgets/RZTouchStopLayer.h"

class RZNormalScene;
class RZSSPlayer;
struct FacilityData;

// A film of one of the island's facilities, over the whole screen. A missing one counts as ended.
class FacilityFilm : public RZTouchStopLayer {
public:
    // A daily one at work, until the player taps.
    static void showWork(RZNormalScene& screen, int64_t facilityId, std::function<void()> then);
    // One that rises: its old picture goes on the way.
    static void showRise(RZNormalScene& screen, const std::string& picture,
                         std::function<void()> then);

    // The facility's picture, at work once it is built; null when there is none.
    static RZSSPlayer* createFigure(const FacilityData& facility, int level);
    // Lets a picture of a facility begin at that mark, if it has it: before, it is still being
    // built.
    static void beginAt(RZSSPlayer& picture, std::initializer_list<const char*> marks);

    bool init(std::function<void()> then);
    using RZTouchStopLayer::init;

    bool ccTouchBegan(engine::Touch* touch) override;
    void keyBackClicked() override;

private:
    RZSSPlayer* add(const std::string& file, int loop);
    void end();

    std::function<void()> m_then;
    bool m_endsByTap = false;
};
