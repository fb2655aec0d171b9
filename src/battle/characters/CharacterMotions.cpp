#include "battle/characters/CharacterMotions.h"

#include <array>

#include "battle/actors/Actor.h"
#include "framework/core/FileName.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {
namespace {

const char* nameOf(Motion motion) {
    switch (motion) {
    case Motion::Wait: return "wait";
    case Motion::Tired: return "tired";
    case Motion::Ready: return "ready";
    case Motion::Go: return "go";
    case Motion::Attack: return "attack";
    case Motion::Finish: return "finish";
    case Motion::Damage: return "damage";
    case Motion::Scroll: return "scroll_go";
    default: return nullptr;
    }
}

}  // namespace

void CharacterMotions::show(Motion motion, bool repeats) {
    RZSSPlayer* player = load(motion);
    m_isMissing = !player;
    if (!player) {
        return;
    }
    if (m_shown) {
        player->setOpacity(m_shown->getOpacity());
        m_shown->setVisible(false);
    }
    m_shown = player;
    player->setVisible(true);
    player->setLoop(repeats ? 0 : 1);
    player->stop();
    player->setRotation(0);
    followActor();
}

void CharacterMotions::next() {
    if (m_shown) {
        m_shown->next();
    }
}

bool CharacterMotions::isOver() const {
    return m_isMissing || m_shown->isEndOfAnimation();
}

void CharacterMotions::followActor() {
    if (m_shown) {
        const auto& place = m_actor.transform;
        m_shown->setPosition({place.currentX, place.currentY});
        m_shown->setScale(place.currentScale);
        m_shown->setReverse(place.reverse);
    }
}

void CharacterMotions::setOpacity(int opacity) {
    if (m_shown) {
        m_shown->setOpacity(static_cast<uint8_t>(opacity));
    }
}

void CharacterMotions::lean(float degrees) {
    if (m_shown) {
        m_shown->setRotation(degrees);
    }
}

RZSSPlayer* CharacterMotions::load(Motion motion) {
    const auto [known, isNew] = m_players.try_emplace(motion, nullptr);
    const char* name = nameOf(motion);
    if (!isNew || !name) {
        return known->second;
    }
    const std::string file =
        m_actor.parameter.motionSsdPrefix + "_" + m_actor.fileKey() + "_" + name + ".ssd";
    RZSSPlayer* player = isSafeFileName(file) ? RZSSPlayer::create(file, 1) : nullptr;
    if (player) {
        player->stop();
        player->setVisible(false);
        m_node->addChild(player);
        known->second = player;
    }
    return player;
}

}  // namespace Quest
