#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/Node.h"

class RZPopupWindow;
class RZSSPlayer;
struct FacilityData;
struct Popup;

// What the player is told of the facilities on his island.
namespace FacilityPopups {

using Action = std::function<void()>;
using Choice = std::function<void(int64_t facilityId)>;

// It works, once it is built; null when there is no picture.
RZSSPlayer* createFigure(const FacilityData& facility, int level);

struct Buttons {
    Action close;
    Action raise;
    Action take;
    Action levels;
};
struct Facility {
    RZPopupWindow* window;
    // Its buttons, as far as it has them.
    engine::Node* raise = nullptr;
    engine::Node* take = nullptr;
};
// A lesson's says no more of its stock than that there is something.
Facility createFacility(const FacilityData& facility, const Buttons& buttons,
                        bool isLesson = false);

Popup createLevels(const FacilityData& facility, const Action& closed);
constexpr int RAISE_YES = 1;  // the tag of its button
Popup createRaiseQuestion(const FacilityData& facility, bool isPossible, const Action& yes,
                          const Action& no, const Action& levels);
RZPopupWindow* createRisen(const FacilityData& facility, const Action& close);
// Of all that are built.
Popup createList(const Choice& levels, const Choice& raise);

}  // namespace FacilityPopups
