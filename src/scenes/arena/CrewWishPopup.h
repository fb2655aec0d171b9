#pragma once

#include <functional>

#include "data/arena/AutomaticCrews.h"

class RZNormalScene;
namespace engine {
class MenuItem;
}

// For whom a crew shall make itself up: an attribute or a type, and by what.
namespace CrewWishPopup {

// Two of its buttons, for a lesson. They go with the popup.
struct Buttons {
    engine::MenuItem* power = nullptr;     // the attribute
    engine::MenuItem* powerful = nullptr;  // by how strong they are
};
Buttons show(RZNormalScene& screen, std::function<void(const AutomaticCrews::Wish&)> chosen);

}  // namespace CrewWishPopup
