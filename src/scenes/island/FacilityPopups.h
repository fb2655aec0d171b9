#pragma once

#include <cstdint>
#include <functional>

#include "engine/Node.h"

class RZPopupWindow;
struct FacilityData;

// What the player is told of the facilities on his island. Their buttons do no more than they are
// told to, so that closes the popup, too.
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
// A lesson's says no more of its stock than that there is something.
Facility createFacility(const FacilityData& facility, const Buttons& buttons,
                        bool isLesson = false);

RZPopupWindow* createLevels(const FacilityData& facility, const Action& close);
constexpr int RAISE_YES = 1;  // the tag of its button
RZPopupWindow* createRaiseQuestion(const FacilityData& facility, bool isPossible, const Action& yes,
                                   const Action& no, const Action& levels);
RZPopupWindow* createRisen(const FacilityData& facility, const Action& close);
// Of all that are built.
RZPopupWindow* createList(const Choice& levels, const Choice& raise, const Action& close);

}  // namespace FacilityPopups
