#pragma once

#include <functional>

class RZNormalScene;

// What friends on the trail do for the crew: the sum of their boosts, and each of them with his
// friendship, his food and his events.
void showTrailBonuses(RZNormalScene& screen, const std::function<void()>& closed = {});
