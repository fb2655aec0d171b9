/*
 * Builds the ground under the party's chips and sets how bright it is. In each tick, listen first
 * works out whether an enemy's break-in or a timed light is on; the brightness then follows from
 * that and from whether the player is awaited. Chips can ask lightsUp and brightness to match the
 * panel. A ship without a skill is drawn here too, together with the sign of its bind.
 */
#include "battle/bars/PartyPanel.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"

namespace Quest {

using namespace rzlayout::quest_ui;

PartyPanel::PartyPanel(BattleRun& run) : BaseScreenElement(run) {
    place(engine::Node::create(), ScreenDepth::Rows);
    if (!run.battle->field.status.hasShipSkill) {
        addShip();
    }
    const auto add = [this](const rzlayout::Layout& layout, int depth) {
        engine::Sprite* const picture = UtilityForLayout::createSpriteFromRZLayout(layout);
        m_node->addChild(picture, depth);
        m_pictures.push_back(picture);
    };
    add(QUEST_FRAME_BG, 10);
    add(QUEST_TEAMSKILL_ICON, 11);
}

std::array<engine::Sprite*, 2> addBerth(engine::Node& panel, int depth, int shipId) {
    auto* const berth = engine::Node::create();
    berth->setPosition(QUEST_SHIPICON.getCenterPoint());
    panel.addChild(berth, depth);
    return {addPicture(*berth, "ship_common_empty.png", {}, 8),
            addPicture(*berth, UtilityForShip::getShipFilename(shipId, UtilityForShip::PICTURE_BOW),
                       {}, 9)};
}

void PartyPanel::addShip() {
    const auto [place, ship] = addBerth(*m_node, 9, m_run.battle->quest.allyDeck.shipId);
    m_pictures.insert(m_pictures.end(), {place, ship});
    // The ship's parent is the berth node made by addBerth, so the bind gets the berth and not the
    // whole panel.
    m_bind.emplace(*ship->getParent(), *ship);
}

bool PartyPanel::lightsUp(const Actor& ally) const {
    // A timed light reaches every ally who isn't blown away. A break-in leaves out those who are
    // held, hungry or turned into toys as well.
    return !ally.isBlownAway() &&
           (m_litTicks > 0 || (m_isBrokenInto && !ally.isHeld() && !ally.isHungry() &&
                               ally.uniqueAbnormalState.toyTurns <= 0));
}

void PartyPanel::listen() {
    constexpr int kTicks = 60;
    // A break-in counts for the first 60 ticks of its state, even if the state lasts longer.
    m_isBrokenInto = m_run.logic->state() == DirectorState::SkillBreaking &&
                     m_run.logic->ticksInState() < kTicks;
    m_litTicks = std::max(0, m_litTicks - 1);
}

void PartyPanel::tick() {
    constexpr int kDim = 128;
    constexpr int kStep = 24;
    listen();
    const bool isLit = m_run.logic->awaitsPlayer() || m_isBrokenInto || m_litTicks > 0;
    // Light comes back in steps but goes at once: from 128 it takes six ticks to reach 255, while
    // dimming is a single jump to 128.
    const int next = isLit ? std::min(255, m_brightness + kStep) : kDim;
    // The pictures are coloured again just when the value changes. The exchange comes first
    // because brightness() reads the new value.
    if (std::exchange(m_brightness, next) != next) {
        const uint8_t light = brightness();
        for (engine::Sprite* const picture : m_pictures) {
            picture->setColor({light, light, light});
        }
    }
    if (m_bind) {
        m_bind->update(m_run.battle->field.status);
    }
}

}  // namespace Quest
