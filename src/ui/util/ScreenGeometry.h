#pragma once

#include "engine/Geometry.h"

// The picture is 320 x 480 points on every device, so nothing is ever shifted or scaled for wider
// or taller screens.
namespace UtilityForKorvel {

constexpr engine::Size getWinSize() {
    return {320, 480};
}
constexpr engine::Point getGameWindowCenter() {
    return {160, 240};
}
constexpr engine::Point getNodeCenter(const engine::Size& size) {
    return {size.width / 2, size.height / 2};
}
// Between y downwards from the top and y upwards from the bottom; both ways.
constexpr engine::Point convertToGL(const engine::Point& point) {
    return {point.x, getWinSize().height - point.y};
}

}  // namespace UtilityForKorvel
