#include "ui/widgets/RZTouchStopLayer.h"

#include "engine/ColorLayer.h"
#include "ui/util/UtilityForScene.h"

namespace {

constexpr float kDimming = 0.6f;

}  // namespace

RZTouchStopLayer* RZTouchStopLayer::createTouchStopLayer(int priority) {
    auto* layer = engine::make<RZTouchStopLayer>();
    if (layer) {
        layer->setTouchPriority(priority);
    }
    return layer;
}

RZTouchStopLayer* RZTouchStopLayer::createBlackTouchStopLayer(int priority) {
    RZTouchStopLayer* layer = createTouchStopLayer(priority);
    if (layer) {
        layer->addBlackLayer();
    }
    return layer;
}

bool RZTouchStopLayer::init() {
    if (!Layer::init()) {
        return false;
    }
    setTouchEnabled(true);
    setTouchMode(engine::TouchMode::OneByOne);
    return true;
}

void RZTouchStopLayer::addBlackLayer() {
    if (m_background) {
        removeChild(m_background);
    }
    m_background = UtilityForScene::createBlackBackground(kDimming);
    addChild(m_background, 0);
}

void RZTouchStopLayer::setLayerBgDisp(bool isVisible) {
    if (m_background) {
        m_background->setVisible(isVisible);
    }
}

bool RZTouchStopLayer::ccTouchBegan(engine::Touch* touch) {
    return m_touchRect == engine::Rect() || !m_touchRect.contains(touch->getLocation());
}
