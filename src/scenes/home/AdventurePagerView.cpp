/*
 * Shows keys on a flat ring and tells taps from drags. The base list does the scrolling and, as
 * this view is also its listener, has each key scaled by its depth here. A tap on the front key
 * goes to m_pressed with its index; one beside it turns the ring by a step.
 */
#include "scenes/home/AdventurePagerView.h"

#include <algorithm>
#include <cmath>

#include "engine/Touch.h"
#include "sound/SoundManager.h"

namespace {

constexpr engine::Size kPagerSize{305, 94};
constexpr float kFrontScale = 1.15f;
constexpr float kSideScale = 0.95f;
// The keys at the sides stand 120 points away.
constexpr ArchShape kRing{.radius = 138.6f, .rateY = 0.04f, .isCircle = true};
// Half of the 120 points between neighbours, so the front key's zone ends midway to the next.
constexpr float kKeyReach = 60;
constexpr float kTapTolerance = 10;
constexpr float kShortFlick = 0.1f;

}  // namespace

AdventurePagerView* AdventurePagerView::create(std::function<void(size_t index)> pressed) {
    return engine::make<AdventurePagerView>(std::move(pressed));
}

bool AdventurePagerView::init(std::function<void(size_t index)> pressed) {
    if (!LTArchListView::init(kPagerSize, kRing)) {
        return false;
    }
    m_pressed = std::move(pressed);
    setAnchorPoint({0.5f, 0.5f});
    setSwipeRate(kShortFlick);
    registerEventHandler(this);
    return true;
}

void AdventurePagerView::reorderdZOrder(LTArchListView*, const std::vector<engine::Node*>& keys) {
    const float front = keys.back()->getPositionY();
    for (engine::Node* key : keys) {
        // A side key, a third of the circle away, lies 1.5 × 0.04 × 138.6, about 8.3 points, above
        // the front one: depth 1, scale 0.95.
        const float depth = (key->getPositionY() - front) / (1.5f * kRing.rateY * kRing.radius);
        key->setScale(std::lerp(kFrontScale, kSideScale, std::min(depth, 1.0f)));
    }
}

void AdventurePagerView::ccTouchEnded(engine::Touch* touch) {
    const engine::Point place = touch->getLocation();
    const engine::Point way = place - touch->getStartLocation();
    LTArchListView::ccTouchEnded(touch);
    if (std::abs(way.x) > kTapTolerance || std::abs(way.y) > kTapTolerance) {
        return;
    }
    const float x = convertToNodeSpace(place).x - kPagerSize.width / 2;
    const size_t count = getItems().size();
    if (std::abs(x) <= kKeyReach) {
        m_pressed(getIndex());
    } else {
        SoundManager::playTapSE();
        // Adding count - 1 steps back without going below zero: from index 0 of 3, (0 + 2) % 3 is
        // 2.
        setIndex((getIndex() + (x > 0 ? 1 : count - 1)) % count);
    }
}
