#include "battle/bars/ShipChip.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/elements/Parts.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"

namespace Quest {
namespace {

constexpr int kDigits = 13;
constexpr float kSwipe = 50;
constexpr uint8_t kDim = 128;

engine::Point middle() {
    return rzlayout::quest_ui::QUEST_SHIPICON.getCenterPoint() + engine::Point{-1, 8};
}

int shipOf(const QuestData& quest, bool isPartners) {
    return (isPartners ? quest.multiBattleData.partnerDeck : quest.allyDeck).shipId;
}

}  // namespace

ShipChip::ShipChip(BattleRun& run, bool isPartners)
    : BaseScreenElement(run),
      m_isPartners(isPartners),
      m_ship(UtilityForLayout::safeCreateForCCSprite(UtilityForShip::getShipFilename(
          shipOf(run.battle->quest, isPartners), UtilityForShip::PICTURE_BOW))),
      m_hold(m_ship.get(),
             {[this] { return m_isPressed && mayBeUsed(); },
              [this] {
                  m_guide = addAnimation(*m_node, "special_attack_ship_swipe.ssd", 0, {-40, 1}, 35);
              },
              [this] {
                  if (m_guide) {
                      std::exchange(m_guide, nullptr)->removeFromParent();
                  }
              }},
             HeldPress::TICKS_ON_CHIP) {
    auto* node = engine::Node::create();
    node->setPosition(middle());
    place(node, ScreenDepth::ShipChip);
    engine::Sprite* frame = addPicture(*node, "quest_frame_ship_skill.png", {-24, -6}, 11);
    addPicture(*node, "ship_common_empty.png", {}, 12);
    node->addChild(m_ship, 13);
    addPicture(*node, "quest_gauge_bg_ship_skill.png", {2, -1}, 9);
    m_gauge = engine::ProgressTimer::create(
        UtilityForLayout::safeCreateForCCSprite("quest_gauge_ship_skill.png"));
    m_gauge->setType(engine::ProgressTimer::Type::Radial);
    m_gauge->setPosition({2, -1});
    node->addChild(m_gauge, 10);
    m_full = addPicture(*frame, "quest_skill_max.png", {44, 39}, 11);
    m_turnsFrame = addPicture(*frame, "quest_frame_count.png", {46, 32.5f}, 12);
    m_turnsFrame->setAnchorPoint({1, 0});
    m_turns = addNumber(*frame, kDigits, {52, 31.5f}, 12);
    if (m_turns) {
        m_turns->setAnchorPoint({0.5f, 0});
    }
    m_glow = addAnimation(*node, "ship_attack_gage_loop.ssd", 0, {-124.3f, 12.3f}, 13);
}

ShipChip::~ShipChip() = default;

const TeamStatus& ShipChip::party() const {
    return (m_isPartners ? m_run.battle->partner : m_run.battle->field).status;
}

bool ShipChip::isReady() const {
    return party().shipTurnsLeft <= 0;
}

bool ShipChip::mayBeUsed() const {
    return !m_isPartners && isReady() && m_run.logic->mayPlayerAct() &&
           m_run.battle->allStopped(Team::Allies) && !m_run.autoTap->isAutoPlay();
}

void ShipChip::tick() {
    const TeamStatus& party = this->party();
    const bool isBound = party.isInForce(StateKind::ShipBind);
    const int all = std::max(1, party.shipChargeTurns);
    m_gauge->setPercentage(100.0f *
                           static_cast<float>(all - std::clamp(party.shipTurnsLeft, 0, all)) /
                           static_cast<float>(all));
    m_full->setVisible(isReady() && !isBound);
    m_turnsFrame->setVisible(!isReady());
    if (m_turns) {
        m_turns->setVisible(!isReady());
        m_turns->setString(std::to_string(std::max(0, party.shipTurnsLeft)));
    }
    const uint8_t light = (m_isPartners || mayBeUsed()) && !isBound ? 255 : kDim;
    m_ship->setColor({light, light, light});
    for (RZSSPlayer* loop : {m_glow.get(), m_guide.get()}) {
        if (loop) {
            loop->setVisible(light == 255);
            loop->next();
        }
    }
    m_hold.tick();
}

bool ShipChip::message(const Message& message) {
    if (message.kind == Message::Kind::Began) {
        m_isPressed = m_hold.message(message);
    } else if (m_isPressed && message.kind != Message::Kind::BackKey) {
        m_hold.message(message);
        if (message.kind == Message::Kind::Ended && message.position.y > middle().y + kSwipe) {
            m_run.taps->shipSkill();
        }
        m_isPressed = message.kind == Message::Kind::Moved;
    }
    return false;
}

}  // namespace Quest
