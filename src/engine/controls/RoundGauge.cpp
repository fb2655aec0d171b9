/*
 * Draws a value from 0 to 1 as a part of a circle and turns a thumb to its end. Both follow from
 * setValue(), which also sends ValueChanged.
 */
#include "engine/controls/RoundGauge.h"

#include <algorithm>

#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"

namespace engine {
namespace {

// Where the share begins, in degrees clockwise from the top, and which way it grows.
constexpr float kStart = 0;
constexpr bool kIsClockwise = true;

}  // namespace

RoundGauge* RoundGauge::create(const std::string& track, const std::string& progress,
                               const std::string& thumb) {
    return makeBy<RoundGauge>(&RoundGauge::initWithSprites, Sprite::create(track),
                              ProgressTimer::create(Sprite::create(progress)),
                              Sprite::create(thumb));
}

bool RoundGauge::initWithSprites(Sprite* track, ProgressTimer* progress, Sprite* thumb) {
    if (!track || !progress || !thumb || !Control::init()) {
        return false;
    }
    setTouchEnabled(false);
    m_progress = progress;
    m_thumb = thumb;
    setContentSize(track->getContentSize());
    progress->setType(ProgressTimer::Type::Radial);
    progress->setReversed(!kIsClockwise);
    progress->setRotation(kStart);
    // The track is added first so that the others are drawn over it. The shared centre lets the
    // thumb's picture turn about the middle of the track.
    for (Node* node : std::initializer_list<Node*>{track, progress, thumb}) {
        node->setPosition({getContentSize().width / 2, getContentSize().height / 2});
        addChild(node);
    }
    setValue(0);
    return true;
}

void RoundGauge::setValue(float value) {
    // A value of 0.25 draws 25 percent and turns the thumb by 90 degrees; 1.5 counts as 1.
    m_value = std::clamp(value, 0.0f, 1.0f);
    m_progress->setPercentage(m_value * 100);
    m_thumb->setRotation(kStart + 360 * m_value * (kIsClockwise ? 1 : -1));
    send(ControlEvent::ValueChanged);
}

}  // namespace engine
