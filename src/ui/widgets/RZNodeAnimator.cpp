/*
 * Two ways to let pictures take turns. RZNodeAnimator builds one endless action for two pictures,
 * which either runs by itself or is stepped by its owner. RZNodeAnimators takes any number of them
 * and goes through its phases in update, driven by one timer that counts down. Both change the
 * opacity of whole subtrees through helpers, so the pictures may have children of their own.
 */
#include "ui/widgets/RZNodeAnimator.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Sprite.h"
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
        // The first change fades this one in, so it has to start transparent.
        setAllOpacity(secondary, 0);
        addChild(secondary, 0);
    }
    return true;
}

void RZNodeAnimator::setWaitDuration(float seconds) {
    m_primary.wait = seconds;
    m_secondary.wait = seconds;
}

// True only when a new action was built. The start methods rely on this to ignore a start while
// one exists or when a picture is missing.
bool RZNodeAnimator::createAnimation() {
    if (m_animation || !m_primary.node || !m_secondary.node) {
        return false;
    }
    const auto change = [this](const Picture& from, const Picture& to) {
        // The waits and the fade are read now, so later setters don't touch a running animation.
        // With the defaults a change takes 1 + 0.5 + 0.5 seconds, and a full round 4.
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
        // The action isn't given to runAction, so it moves only by the steps made here and in
        // updateManualAnimation.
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
        // This also ends other actions that run on this node. The pictures keep the opacity they
        // have reached.
        stopAllActions();
        // Letting go of the action is what allows the next start to build one, with the durations
        // set by then.
        m_animation = nullptr;
    }
}

// ---- many ---------------------------------------------------------------------------------------

RZNodeAnimators* RZNodeAnimators::createWithSprites(const std::vector<Node*>& nodes,
                                                    const TurnPace& pace) {
    return make<RZNodeAnimators>(nodes, pace);
}

RZNodeAnimators* RZNodeAnimators::createWithFiles(const std::vector<std::string>& files,
                                                  const TurnPace& pace) {
    std::vector<Node*> pictures;
    for (const std::string& file : files) {
        if (Sprite* picture = Sprite::create(file)) {
            pictures.push_back(picture);
        }
    }
    RZNodeAnimators* animators = pictures.empty() ? nullptr : createWithSprites(pictures, pace);
    if (animators) {
        animators->startAnimation();
    }
    return animators;
}

bool RZNodeAnimators::init(const std::vector<Node*>& nodes, const TurnPace& pace) {
    m_nodes = nodes;
    m_pace = pace;
    for (Node* node : m_nodes) {
        addChild(node, 0);
        // Nothing is seen until startAnimation is called.
        node->setVisible(false);
    }
    return true;
}

void RZNodeAnimators::startAnimation() {
    m_phase = Phase::Waiting;
    m_timer = m_pace.wait;
    if (m_nodes.empty()) {
        return;
    }
    turnTo(0);
    // A single picture that shouldn't fade needs no updates: it is made opaque and stays.
    if (m_nodes.size() > 1 || m_pace.isSingleFading) {
        scheduleUpdate();
    } else {
        setAllOpacity(m_nodes[0], 255);
    }
}

// Waiting pictures aren't only transparent: a fade of the whole plate makes them opaque again.
void RZNodeAnimators::turnTo(size_t index) {
    m_current = index;
    for (size_t i = 0; i < m_nodes.size(); ++i) {
        setAllOpacity(m_nodes[i], 0);
        m_nodes[i]->setVisible(i == index);
    }
}

void RZNodeAnimators::update(float dt) {
    m_timer -= dt;
    const bool isOver = m_timer <= 0;
    if (m_phase == Phase::FadingIn || m_phase == Phase::FadingOut) {
        // With a fade of 0.5 and 0.125 seconds left, rest is 0.25: fading in gives an opacity of
        // 191, fading out 63. A timer below zero counts as zero, so each fade ends exactly at 255
        // or 0. The fade time must not be zero, since it divides.
        const float rest = std::max(m_timer, 0.0f) / m_pace.fade;
        const float share = m_phase == Phase::FadingIn ? 1 - rest : rest;
        setAllOpacity(m_nodes[m_current], static_cast<uint8_t>(share * 255));
    }
    if (!isOver) {
        return;
    }
    switch (m_phase) {
    case Phase::FadingIn:
        m_phase = Phase::Holding;
        m_timer = m_pace.hold;
        break;
    case Phase::Holding:
        m_phase = Phase::FadingOut;
        m_timer = m_pace.fade;
        break;
    // After the last of 3 pictures, (2 + 1) % 3 leads back to the first. Its fade begins in the
    // same update, as it does after the first wait.
    case Phase::FadingOut: turnTo((m_current + 1) % m_nodes.size()); [[fallthrough]];
    case Phase::Waiting:
        m_phase = Phase::FadingIn;
        m_timer = m_pace.fade;
        break;
    }
}
