#include "scenes/arenafight/EffectPlates.h"

#include <algorithm>

#include "scenes/arenafight/CharacterChip.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/Figure.h"
#include "scenes/arenafight/RaiseLook.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/Curves.h"

namespace arenafight {

void showPlate(FightView& view, const FightEvent& raise) {
    constexpr int kLastRaise = 12;
    const FightState& fight = view.fight();
    const size_t all = fight.field.own.size() + fight.field.other.size();
    if (raise.by != NOBODY && raise.value > 0 && raise.value <= kLastRaise &&
        raise.targets.size() < all) {
        view.add<EffectPlate>(raise);
    }
}

EffectPlate::EffectPlate(FightView& view, const FightEvent& raise)
    : FightElement(view),
      m_id(raise.by),
      m_targets(raise.targets),
      m_picture(raisePicture(raise.value, raise.detail)),
      m_level(raiseLevel(raise.value, raise.detail)) {}

// Several of one fighter stand one over the other, and come one after the other.
void EffectPlate::begin() {
    constexpr float kStep = 24;
    constexpr float kAbove = 30;
    m_hasBegun = true;
    float height = kAbove;
    for (const EffectPlate* const plate : m_view.all<EffectPlate>()) {
        height += plate != this && plate->id() == m_id && plate->m_hasBegun ? kStep : 0;
    }
    placeOnField(engine::Node::create(), depth::BALLOON);
    if (const Figure* const figure = m_view.figure(m_id)) {
        m_node->setPosition(figure->barPlace() + engine::Point{0, height});
    }
    RZSSTextureChangeData changes;
    changes.emplace_back("zurovez_eraro_status_icon_dummy.png", m_picture);
    if (m_view.fight()[m_id].team == Team::Other) {
        changes.emplace_back("zurovez_eraro_battle_status_plate_s.png",
                             "zurovez_eraro_battle_status_plate_s_enemy.png");
    }
    m_player = addAnimation(*m_node, "zurovez_eraro_battle_buff_plate.ssd", 1, {}, 0, changes);
    m_label =
        RZLabelTTF::createNormalFont(signedFullWidth(m_level) + "Lv", FontCodes::FONT_PATTERN_8);
    m_label->setVisible(false);
    m_node->addChild(m_label, 1);
    for (const CharacterChip* const chip : m_view.all<CharacterChip>()) {
        if (m_player && chip->id() != NOBODY && m_targets.contains(chip->id())) {
            m_view.add<LightBall>(m_node->convertToWorldSpace({}), chip->place());
        }
    }
}

void EffectPlate::move() {
    constexpr int kTurn = 21;
    if (!m_hasBegun) {
        int before = 0;
        for (const EffectPlate* const plate : m_view.all<EffectPlate>()) {
            if (plate == this) {
                break;
            }
            before += plate->id() == m_id ? 1 : 0;
        }
        if (m_ticks++ >= before * kTurn) {
            begin();
        }
        return;
    }
    if (!m_player || m_player->isEndOfAnimation()) {
        end();
        return;
    }
    m_player->next();
    LTSSPartState place;
    const bool hasPlace =
        m_player->getPartState(place, "buff_value_Null") && (place.x != 0 || place.y != 0);
    m_label->setVisible(hasPlace);
    m_label->setPosition({place.x, place.y});
}

LightBall::LightBall(FightView& view, const engine::Point& from, const engine::Point& to)
    : FightElement(view), m_from(from), m_way(to - from) {
    constexpr int kDepth = 350;
    placeOnPanel(engine::Node::create(), kDepth);
    m_node->setPosition(from);
    m_player = addAnimation(*m_node, "zurovez_eraro_battle_buff_ball.ssd", 1, {}, 0);
}

void LightBall::move() {
    constexpr int kSteps = 20;
    constexpr float kAside = -50;
    constexpr float kRise = 0.125f;
    if (!m_player || ++m_step > kSteps) {
        end();
        return;
    }
    const float t = static_cast<float>(m_step) / kSteps;
    m_node->setPosition(m_from + engine::Point{bezier(t, 0, 0, kAside, m_way.x),
                                               bezier(t, 0, 0, m_way.y * kRise, m_way.y)});
    m_player->next();
}

}  // namespace arenafight
