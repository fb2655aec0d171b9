/*
 * Shows a ship's skill on a chip of its own, with a gauge that fills as the turns run down, and
 * takes the swipe that uses it. tick() reads the party's status afresh each time, lets the bind
 * play, and chooses between the usual and the bound set of pictures. message() follows one finger,
 * passes it to the held press that shows the guide, and asks for the skill when the finger is
 * lifted far enough from the chip's middle. The partner's chip shows the same things, but
 * mayBeUsed() is false for it.
 */
#include "battle/bars/ShipChip.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/bars/PartyPanel.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/run/BattleRun.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"

namespace Quest {
namespace {

// Measured from the chip's middle, not from where the finger came down.
constexpr float kShipSwipe = 50;
// The percentages of the circle at which the gauge is empty and full.
constexpr float kEmptyShip = 27;
constexpr float kWholeShip = 81;
// Where it lights up.
constexpr engine::Point kShipGlow{-124.3f, 12.3f};

// The chip's node, the effects of flash() and the swipe in message() share this point, so they
// move together.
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
             {[this] { return m_finger && mayBeUsed(); },
              [this] {
                  m_guide = addAnimation(*m_node, "special_attack_ship_swipe.ssd", 0, {-40, 1}, 35);
              },
              [this] {
                  if (m_guide) {
                      // The guide is forgotten as it is removed, so that tick() doesn't move one
                      // that is gone.
                      std::exchange(m_guide, nullptr)->removeFromParent();
                  }
              },
              false, true},
             HeldPress::TICKS_ON_CHIP) {
    auto* node = engine::Node::create();
    node->setPosition(middle());
    place(node, ScreenDepth::ShipChip);
    engine::Sprite* frame = addPicture(*node, "quest_frame_ship_skill.png", {-24, -6}, 11);
    engine::Sprite* berth = addPicture(*node, "ship_common_empty.png", {}, 12);
    // The ship lies at 13 because ShipBind puts its shutter, aura and number at 14 to 16 on this
    // same node, and they have to cover it.
    node->addChild(m_ship, 13);
    m_ground = addPicture(*node, "quest_gauge_bg_ship_skill.png", {2, -1}, 9);
    m_boundGround = addPicture(*node, "quest_gauge_bg_ship_skill_bind.png", {2, -1}, 9);
    // Both gauges lie at the same spot and get the same percentage; tick() shows one of them.
    for (const auto& [gauge, file] : {std::pair{&m_gauge, "quest_gauge_ship_skill.png"},
                                      {&m_boundGauge, "quest_gauge_ship_skill_bind.png"}}) {
        *gauge = engine::ProgressTimer::create(UtilityForLayout::safeCreateForCCSprite(file));
        (*gauge)->setType(engine::ProgressTimer::Type::Radial);
        (*gauge)->setPosition({2, -1});
        node->addChild(*gauge, 10);
    }
    m_full = addPicture(*frame, "quest_skill_max.png", {44, 39}, 11);
    m_boundFull = addPicture(*frame, "quest_skill_max_bind.png", {44, 39}, 11);
    // The parts that dim() gives the full light. The turns and their frame are left out, since a
    // bind darkens them further.
    m_parts = {frame,
               berth,
               m_ship.get(),
               m_ground.get(),
               m_boundGround.get(),
               m_gauge.get(),
               m_boundGauge.get(),
               m_full.get(),
               m_boundFull.get()};
    m_turnsFrame = addPicture(*frame, "quest_frame_count.png", {46, 32.5f}, 12);
    m_turnsFrame->setAnchorPoint({1, 0});
    m_turns = addNumber(*frame, RZLabelAtlas::FONT_TYPE_NUMBER_16, {52, 31.5f}, 12);
    if (m_turns) {
        m_turns->setAnchorPoint({0.5f, 0});
    }
    m_bind.emplace(*node, *m_ship);
    m_glow = addAnimation(*node, "ship_attack_gage_loop.ssd", 0, kShipGlow, 13);
}

ShipChip::~ShipChip() = default;

const TeamStatus& ShipChip::party() const {
    return (m_isPartners ? m_run.battle->partner : m_run.battle->field).status;
}

// The turns may also be below zero, which counts as ready; tick() writes no number under 0.
bool ShipChip::isReady() const {
    return party().shipTurnsLeft <= 0;
}

// A bind isn't looked at here; tick() checks it separately before anything glows.
bool ShipChip::mayBeUsed() const {
    return !m_isPartners && isReady() && m_run.logic->mayPlayerAct() &&
           m_run.battle->allStopped(Team::Allies) && !m_run.autoTap->isAutoPlay();
}

// Shines when the ship can be used now, or a skill has brought that nearer.
void ShipChip::flash(const TeamStatus& party) {
    const int turns = party.shipTurnsLeft;
    // The number is kept even when nothing shines, so each drop is noticed once. From 3 to 0 the
    // gauge shines unless bound, and in the player's turn the skill's effect comes as well; from 3
    // to 2 at another time nothing happens.
    const int before = std::exchange(m_shownTurns, turns);
    if (turns >= before) {
        return;
    }
    // Asking for a number above 0 before keeps a fall from 0 to below from shining again.
    if (turns <= 0 && before > 0 && !party.isInForce(StateKind::ShipBind)) {
        m_run.elements->add<Effect>("ship_attack_gage_shine.ssd", middle() + kShipGlow,
                                    ScreenDepth::Chips + 6);
    }
    if (m_run.logic->mainState() == DirectorState::PlayerTurn) {
        m_run.elements->add<Effect>("state_icon_267_skill.ssd", middle(), ScreenDepth::Chips + 6);
    }
}

void ShipChip::tick() {
    const TeamStatus& party = this->party();
    const bool isBound = party.isInForce(StateKind::ShipBind);
    m_bind->update(party);
    flash(party);
    // At least 1, as the share is divided by it.
    const int all = std::max(1, party.shipChargeTurns);
    const float share =
        static_cast<float>(all - std::clamp(party.shipTurnsLeft, 0, all)) / static_cast<float>(all);
    for (engine::ProgressTimer* const gauge : {m_gauge.get(), m_boundGauge.get()}) {
        // With 4 of 10 turns left the share is 0.6, and the gauge stands at 27 + 54 * 0.6 = 59.4
        // percent.
        gauge->setPercentage(kEmptyShip + (kWholeShip - kEmptyShip) * share);
        gauge->setVisible((gauge == m_boundGauge.get()) == isBound);
    }
    m_ground->setVisible(!isBound);
    m_boundGround->setVisible(isBound);
    m_full->setVisible(isReady() && !isBound);
    m_boundFull->setVisible(isReady() && isBound);
    m_turnsFrame->setVisible(!isReady());
    if (m_turns) {
        m_turns->setVisible(!isReady());
        m_turns->setString(std::to_string(std::max(0, party.shipTurnsLeft)));
    }
    dim(isBound);
    // The partner's ship glows whenever it is ready, ours only while the player could really use
    // it.
    const bool glows = (m_isPartners ? isReady() : mayBeUsed()) && !isBound;
    // The guide was drawn for twice the speed.
    for (RZSSPlayer* loop : {m_glow.get(), m_guide.get(), m_guide.get()}) {
        if (loop) {
            loop->setVisible(glows);
            loop->next();
        }
    }
    m_hold.tick();
}

// As bright as the row of chips.
void ShipChip::dim(bool isBound) {
    // Without a panel to follow, as for the partner's chip, the light is full.
    const auto* const panel = m_isPartners ? nullptr : m_run.elements->find<PartyPanel>();
    const uint8_t light = panel ? panel->brightness() : 255;
    for (engine::Tintable* const part : m_parts) {
        part->setColor({light, light, light});
    }
    // Under a bind the turns get half the light: 255 becomes 127.
    const uint8_t ofTurns = isBound ? light / 2 : light;
    m_turnsFrame->setColor({ofTurns, ofTurns, ofTurns});
    if (m_turns) {
        m_turns->setColor({ofTurns, ofTurns, ofTurns});
    }
}

bool ShipChip::message(const Message& message) {
    constexpr float kPressed = 0.95f;
    const bool isAutomatic = m_run.autoTap->isAutoPlay();
    if (message.kind == Message::Kind::Began) {
        // A finger is followed only if the held press takes it, and not during automatic play.
        if (!isAutomatic && m_hold.message(message)) {
            m_finger = message.finger;
            m_ship->setScale(kPressed);
        }
    } else if (message.kind != Message::Kind::BackKey && m_finger == message.finger) {
        // This comes before the finger is forgotten, because the held press asks for m_finger in
        // its condition.
        m_hold.message(message);
        // Anything but a movement ends the press, even if automatic play has begun meanwhile, so
        // the ship doesn't stay small.
        if (message.kind != Message::Kind::Moved) {
            m_finger.reset();
            m_ship->setScale(1);
        }
        // With the middle at a height of 100, letting go at 151 asks for the skill and at 150
        // doesn't. A press that ends in another way asks for nothing.
        if (message.kind == Message::Kind::Ended && !isAutomatic &&
            message.position.y > middle().y + kShipSwipe) {
            m_run.taps->shipSkill();
        }
    }
    return false;
}

}  // namespace Quest
