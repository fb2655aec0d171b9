#pragma once

#include <functional>

class RZNormalScene;

// Tells what awaits the player in an area, and asks whether he sets off.
namespace AreaPanel {

// Nothing opens for an unknown area.
void show(RZNormalScene& screen, int areaId, const std::function<void()>& enter,
          const std::function<void()>& cancelled = {});

}  // namespace AreaPanel
