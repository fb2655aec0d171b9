#pragma once

#include <functional>
#include <optional>

#include "engine/Node.h"

class RZNormalScene;

// Tells what awaits the player in an area, and asks whether he sets off.
namespace AreaPanel {

constexpr int OK = 1;  // the tag of its button

// Nothing opens for an unknown area.
void show(RZNormalScene& screen, int areaId, const std::function<void()>& enter,
          const std::function<void()>& cancelled = {});

// Where in the window the gifts for clearing the whole area stand; nothing without any.
std::optional<engine::Point> findRewards(const engine::Node& panel);

}  // namespace AreaPanel
