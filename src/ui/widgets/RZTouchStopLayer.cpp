#include "ui/widgets/RZTouchStopLayer.h"

#include <algorithm>
#include <vector>

#include "engine/ColorLayer.h"
#include "engine/GLView.h"
#include "net/http/CommunicationOverlay.h"
#include "ui/util/UtilityForScene.h"

namespace {

constexpr float kDimming = 0.6f;
// The parts of a popup have priority numbers that are at most so much less than its own.
constexpr int kParts = 20;

// The layers on the stage.
std::vector<const RZTouchStopLayer*> g_layers;

bool isVisibleIn(const engine::Node* screen, const engine::Node* node) {
    while (node && node != screen && node->isVisible()) {
        node = node->getParent();
    }
    return node == screen;
}

}  // namespace

RZTouchStopLayer::~RZTouchStopLayer() {
    std::erase(g_layers, this);
}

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

bool RZTouchStopLayer::isOver(const engine::Node* screen) {
    return std::ranges::any_of(g_layers, [screen](const RZTouchStopLayer* layer) {
        return layer != screen && layer->isTouchEnabled() && layer->m_touchRect == engine::Rect() &&
               isVisibleIn(screen, layer);
    });
}

void RZTouchStopLayer::registerWithTouchDispatcher() {
    // Fingers that are down act on nothing any more.
    engine::GLView::instance().dropTouches();
    engine::TouchDispatcher::instance().addBarrier(this, getTouchPriority(), kParts);
}

void RZTouchStopLayer::onEnter() {
    g_layers.push_back(this);
    Layer::onEnter();
}

void RZTouchStopLayer::onExit() {
    std::erase(g_layers, this);
    // A doubled tap on what has closed the layer isn't meant for what lay below it. A request's
    // overlay has nothing that closes it.
    if (!dynamic_cast<const CommunicationOverlay*>(this)) {
        engine::GLView::instance().dropSecondTap();
    }
    Layer::onExit();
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
    return isVisibleInTree() &&
           (m_touchRect == engine::Rect() || !m_touchRect.contains(touch->getLocation()));
}
