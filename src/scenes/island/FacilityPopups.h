#pragma once

#include <cstdint>
#include <functional>

#include "engine/Node.h"

class RZPopupWindow;
struct FacilityData;

// What the player is told of the facilities on his island. The popups' buttons only call the
// functions given here, which have to close the popup, too.
namespace FacilityPopups {

using Action = std::function<void()>;
using Choice = std::function<void(int64_t facilityId)>;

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
// In a lesson the popup says of the stock only that there is something.
Facility createFacility(const FacilityData& facility, const Buttons& buttons,
                        bool isLesson = false);

RZPopupWindow* createLevels(const FacilityData& facility, const Action& close);
constexpr int RAISE_YES = 1;  // the tag of its button
RZPopupWindow* createRaiseQuestion(const FacilityData& facility, bool isPossible, const Action& yes,
                                   const Action& no, const Action& levels);
RZPopupWindow* createRisen(const FacilityData& facility, const Action& close);
// The list of all facilities that are built.
RZPopupWindow* createList(const Choice& levels, const Choice& raise, const Action& close);

}  // namespace FacilityPopups
