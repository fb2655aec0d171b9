#pragma once

#include <functional>

#include "data/arena/AutomaticCrews.h"

class RZNormalScene;

// For whom a crew shall make itself up: an attribute or a type, and by what.
namespace CrewWishPopup {

void show(RZNormalScene& screen, std::function<void(const AutomaticCrews::Wish&)> chosen);

}  // namespace CrewWishPopup
