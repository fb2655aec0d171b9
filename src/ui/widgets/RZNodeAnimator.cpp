#include "ui/widgets/RZNodeAnimator.h"

#include <algorithm>

#include "engine/Actions.h"
#include "ui/animation/RecursiveFade.h"
#include "ui/util/NodeTree.h"

using namespace engine;
using UtilityForKorvel::setAllOpacity;

// ---- two ----------------------------------------------------------------------------------------

RZNodeAnimator* RZNodeAnimator::createWithSprites(Node* primary, Node* secondary) {
    return make<RZNodeAnimator>(primary, secondary);
}

bool RZNodeAnimator::init(Node* primary, Node* secondary) {
    m_primary.node = primary;
    m_secondary.node = secondary;
    if (primary) {
        addChild(primary, 0);
    }
    if (secondary) {
        setAllOpacity(secondary, 0);
        addChild(secondary, 0);
    }
    return true;
}

void RZNodeAnimator::setWaitDuration(float seconds) {
    m_primary.wait = seconds;
    m_secondary.wait = seconds;
}

bool RZNodeAnimator::createAnimation() {
    if (m_animation || !m_primary.node || !m_secondary.node) {
        return false;
    }
    const auto change = [this](const Picture& from, const Picture& to) {
        return Sequence::create({Delay::create(from.wait),
                                 RecursiveFade::fadeOut(m_fade / 2, from.node),
                                 RecursiveFade::fadeIn(m_fade / 2, to.node)});
    };
    m_animation = RepeatForever::create(
        Sequence::create({change(m_primary, m_secondary), change(m_secondary, m_primary)}));
    return true;
}

void RZNodeAnimator::startAnimation() {
    if (createAnimation()) {
        runAction(m_animation);
    }
}

void RZNodeAnimator::startManualAnimation(float dt) {
    if (createAnimation()) {
        m_animation->startWithTarget(this);
        m_animation->step(0);
        m_animation->step(dt);
    }
}

void RZNodeAnimator::updateManualAnimation(float dt) {
    if (m_animation) {
        m_animation->step(dt);
    }
}

void RZNodeAnimator::stopAnimation() {
    if (m_animation) {
        stopAllActions();
        m_animation = nullptr;
    }
}

// ---- many ---------------------------------------------------------------------------------------

namespace {

constexpr float kWait = 1;
constexpr float kFade = 0.5f;

}  // namespace

RZNodeAnimators* RZNodeAnimators::createWithSprites(const std::vector<Node*>& nodes) {
    return make<RZNodeAnimators>(nodes);
}

bool RZNodeAnimators::init(const std::vector<Node*>& nodes) {
    m_nodes = nodes;
    for (Node* node : m_nodes) {
        addChild(node, 0);
        setAllOpacity(node, 0);
    }
    return true;
}

void RZNodeAnimators::startAnimation() {
    if (m_nodes.empty()) {
        return;
    }
    m_current = 0;
    m_phase = Phase::FadingIn;
    m_timer = 0;
    for (Node* node : m_nodes) {
        setAllOpacity(node, m_nodes.size() == 1 ? 255 : 0);
    }
    if (m_nodes.size() > 1) {
        scheduleUpdate();
    }
}

void RZNodeAnimators::update(float dt) {
    const auto show = [this] {
        setAllOpacity(m_nodes[m_current], static_cast<uint8_t>(m_timer / kFade * 255));
    };
    switch (m_phase) {
    case Phase::FadingIn:
        m_timer = std::min(m_timer + dt, kFade);
        show();
        if (m_timer >= kFade) {
            m_phase = Phase::Holding;
            m_timer = kWait;
        }
        break;
    case Phase::Holding:
        m_timer -= dt;
        if (m_timer <= 0) {
            m_phase = Phase::FadingOut;
            m_timer = kFade;
        }
        break;
    case Phase::FadingOut:
        m_timer = std::max(m_timer - dt, 0.0f);
        show();
        if (m_timer <= 0) {
            m_phase = Phase::FadingIn;
            m_current = (m_current + 1) % m_nodes.size();
        }
        break;
    }
}
