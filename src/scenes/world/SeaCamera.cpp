/*
 * Keeps one projection and one view matrix, and uses the same pair to draw the sea and to work out
 * where a point of it appears on the screen. The view is the one left by the last follow(), so
 * that has to run before look() when the ship has moved.
 */
#include "scenes/world/SeaCamera.h"

#include <algorithm>
#include <numbers>

#include "engine/gl/MatrixStack.h"
#include "ui/util/ScreenGeometry.h"

using engine::Matrix;
using engine::Point;

SeaCamera::SeaCamera()
    : m_projection(Matrix::perspective(
          120, UtilityForKorvel::getWinSize().width / UtilityForKorvel::getWinSize().height, 1,
          2000)) {
    follow({}, 0);
}

void SeaCamera::follow(const Point& ship, float bob) {
    constexpr float kBehind = 255;
    constexpr float kAbove = 250;
    constexpr float kAhead = 245;
    // The bob goes into eye and target alike, so the view rises without tilting.
    m_view = Matrix::lookAt({ship.x, ship.y - kBehind, bob + kAbove},
                            {ship.x, ship.y + kAhead, bob}, {0, 0, 1});
}

SeaCamera::Sight SeaCamera::look(const Point& point) const {
    const auto seen = m_projection.apply(m_view.apply(std::array{point.x, point.y, 0.0F, 1.0F}));
    const float depth = seen[3];
    // The division below needs a positive depth; zero or less would give no place or a mirrored
    // one.
    if (depth <= 0) {
        return {};
    }
    const Point middle = UtilityForKorvel::getGameWindowCenter();
    return {{(seen[0] / depth + 1) * middle.x, (seen[1] / depth + 1) * middle.y}, true};
}

uint8_t SeaCamera::getOpacity(float height, bool isSolid) {
    // The share climbs from 0 at -260 to 1 at 10 and falls from 1 at 240 to 0 at 274. At 257 it is
    // 17 / 34, which gives 127, while a solid thing is already full there.
    const float share = height < 10 ? (height + 260) / 270 : height > 240 ? (274 - height) / 34 : 1;
    const int opacity = static_cast<int>(std::max(share, 0.0F) * 255) * (isSolid ? 8 : 1);
    return static_cast<uint8_t>(std::min(opacity, 255));
}

Matrix SeaCamera::getStand(float scale) {
    constexpr float kSize = 2.55F;
    constexpr float kLean = std::numbers::pi_v<float> / 3;
    return Matrix::rotationX(kLean) * Matrix::scaling(kSize * scale, kSize * scale, kSize * scale);
}

void SeaCamera::updateProjection() {
    engine::MatrixStack::projection().load(m_projection);
    engine::MatrixStack::modelView().load(m_view);
}
