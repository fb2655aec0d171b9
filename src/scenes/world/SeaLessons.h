#pragma once

#include <functional>

class RZNormalScene;
class SeaCompass;

// What a player learns on the story's sea.
namespace SeaLessons {

// The way to the first island, for a new player. "choose" asks whether he enters it.
void teachCompass(RZNormalScene& screen, SeaCompass& compass, const std::function<void()>& choose);
// Whoever gets his first new ship learns where ships are changed.
void showNewShip(RZNormalScene& screen);

}  // namespace SeaLessons
