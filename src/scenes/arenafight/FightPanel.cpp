#include "scenes/arenafight/FightPanel.h"

#include <algorithm>

#include "arenafight/rules/Skills.h"
#include "arenafight/rules/Triggers.h"
#include "db/models/user/UserConfigModel.h"
#include "engine/Sprite.h"
#include "scenes/arenafight/Faces.h"
#include "scenes/arenafight/FightView.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/NumberText.h"

namespace arenafight {
namespace {

constexpr int kDepth = 210;
constexpr float kTop = 480;

RZLabelTTF* addText(engine::Node& parent, const engine::Point& place,
                    FontCodes::FONT_PATTERN pattern) {
    RZLabelTTF* const label = RZLabelTTF::createNormalFont("", pattern);
    label->setPosition(place);
    parent.addChild(label, 2);
    return label;
}

}  // namespace

// ---- how many are left ----

TeamCounts::TeamCounts(FightView& view) : FightElement(view) {
    constexpr float kAside = 32;
    constexpr engine::Point kPlace{160, 472};
    placeOnPanel(engine::Node::create(), kDepth - 1);
    engine::Sprite* const header = addPicture(*m_node, "pbattle_header_base.png", {}, 0);
    header->setPosition({kPlace.x, kTop - header->getContentSize().height / 2});
    for (const Team team : kTeams) {
        const float x = team == Team::Own ? -kAside : kAside;
        m_labels[team] = addText(*m_node, kPlace + engine::Point{x, 0}, FontCodes::FONT_PATTERN_12);
    }
}

void TeamCounts::move() {
    for (const Team team : kTeams) {
        m_labels[team]->setString(std::to_string(m_view.fight().shown[team]));
    }
}

// ---- the clock ----

FightClock::FightClock(FightView& view) : FightElement(view) {
    constexpr engine::Point kPlace{161, 462};
    constexpr engine::Point kHarm{60, 235};
    placeOnPanel(engine::Node::create(), kDepth);
    m_seconds = addText(*m_node, kPlace, FontCodes::FONT_PATTERN_16);
    if (view.fight().mode.game == GameMode::ArenaEvent) {
        addPicture(*m_node, "pbattle_label_ar_damage_score.png", kHarm, 0);
        m_harm = addText(*m_node, kHarm + engine::Point{110, 0}, FontCodes::FONT_PATTERN_12);
    }
}

void FightClock::move() {
    const FightState& fight = m_view.fight();
    m_seconds->setVisible(fight.hasLimit);
    m_seconds->setString(std::to_string(fight.secondsLeft()));
    if (fight.isWarned) {
        m_seconds->setColor(RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_RED));
    }
    if (m_harm) {
        m_harm->setString(UtilityForKorvel::delimit(std::to_string(fight.totalDamage.other)));
    }
}

// ---- who acts next ----

ActionOrder::ActionOrder(FightView& view)
    : FightElement(view),
      m_isShown(UserConfigModel::loadSetting("user_config_action_order", "action_order", false)) {
    constexpr engine::Point kBase{28, 446};
    placeOnPanel(engine::Node::create(), kDepth);
    addPicture(*m_node, "pbattle_action_order_base.png", kBase, 0)->setAnchorPoint({0.5f, 1});
    m_plates = engine::Node::create();
    m_node->addChild(m_plates, 1);
}

void ActionOrder::move() {
    constexpr size_t kShown = 5;
    m_node->setVisible(m_isShown);
    if (!m_isShown) {
        return;
    }
    const FightState& fight = m_view.fight();
    std::vector<int> order;
    for (const Turn& turn : fight.order) {
        const Fighter& fighter = fight[turn.who];
        const bool isActing = order.empty() && fighter.isLocked;
        if (order.size() < kShown && !fighter.isCaptain && fighter.stands() &&
            !fighter.has(State::Bound) && !isActing) {
            order.push_back(turn.who);
        }
    }
    if (order != m_order) {
        m_order = order;
        showOrder();
    }
    for (size_t i = 0; i < order.size(); ++i) {
        const Fighter& fighter = fight[order[i]];
        if (RZSSPlayer* const mark = m_superMarks[i]) {
            mark->setVisible(fighter.isGaugeFull() && !fighter.has(State::SkillBound) &&
                             canUseSuperSkill(fight, fighter));
            mark->next();
        }
    }
}

void ActionOrder::showOrder() {
    constexpr float kStep = 28;
    constexpr engine::Point kFirst{30, 430};
    constexpr engine::Point kMark{22, -10};
    constexpr float kFace = 0.4f;
    const FightState& fight = m_view.fight();
    const std::vector<int>& order = m_order;
    m_plates->removeAllChildren();
    m_superMarks.clear();
    for (size_t i = 0; i < order.size(); ++i) {
        const Fighter& fighter = fight[order[i]];
        const engine::Point place = kFirst - engine::Point{0, kStep * static_cast<float>(i)};
        addPicture(*m_plates,
                   fighter.isBoss              ? "pbattle_action_order_ar_boss.png"
                   : fighter.team == Team::Own ? "pbattle_action_order_self.png"
                                               : "pbattle_action_order_enemy.png",
                   place, 0);
        engine::Node* const face = createFace("pbattle_thumbnail_battle_chara_alpha.png",
                                              fighter.description->characterId, 1, 10);
        face->setScale(kFace);
        face->setPosition(place);
        m_plates->addChild(face, 1);
        m_superMarks.push_back(addAnimation(*m_plates, "zurovez_eraro_superskill_order_STANDBY.ssd",
                                            0, place + kMark, 2));
    }
}

// ---- super skills ----

SuperLamps::SuperLamps(FightView& view) : FightElement(view) {
    constexpr float kPlaces[]{123, 198.5f};
    constexpr float kHigh = kTop - 16;
    constexpr int kLamps = 3;
    placeOnPanel(engine::Node::create(), kDepth);
    for (const Team team : kTeams) {
        const bool isOwn = team == Team::Own;
        engine::Sprite* const base = addPicture(*m_node, "pbatte_superskill_stock_base.png", {}, 0);
        const engine::Point place{kPlaces[isOwn ? 0 : 1],
                                  kHigh - base->getContentSize().height / 2};
        base->setPosition(place);
        for (int i = 0; i < kLamps; ++i) {
            engine::Sprite* const lamp = addPicture(
                *m_node,
                isOwn ? "pbatte_superskill_stock_self.png" : "pbatte_superskill_stock_enemy.png",
                place, 1);
            const float step = (lamp->getContentSize().width + 0.5f) * static_cast<float>(i - 1);
            lamp->setPosition(place + engine::Point{isOwn ? step : -step, 0});
            m_lamps.push_back(lamp);
        }
    }
}

void SuperLamps::move() {
    const PerTeam<int>& left = m_view.fight().superLeft;
    const size_t half = m_lamps.size() / 2;
    for (size_t i = 0; i < half; ++i) {
        m_lamps[i]->setVisible(static_cast<int>(i) < left.own);
        m_lamps[half + i]->setVisible(static_cast<int>(i) < left.other);
    }
}

// ---- captains ----

CaptainGauge::CaptainGauge(FightView& view, Team team) : FightElement(view), m_team(team) {
    const bool isOwn = team == Team::Own;
    const std::string name = isOwn ? "pbattle_battle_gp_" : "pbattle_battle_enemy_gp_";
    placeOnPanel(engine::Node::create(), kDepth);
    const auto addBar = [this](const std::string& file, const engine::Point& place, int order) {
        engine::Sprite* const bar = addPicture(*m_node, file, place, order);
        bar->setAnchorPoint({0, 0});
        return bar;
    };
    addBar(name + "gauge_bg.png", isOwn ? engine::Point{57, 208} : engine::Point{208, 441}, 0);
    m_fill = addBar(name + "gauge.png",
                    isOwn ? engine::Point{57, 208} : engine::Point{230.5f, 472.5f}, 1);
    const Fighter& captain = view.fight()[CAPTAINS[team]];
    m_face = createFace(name + "leader_mask.png",
                        captain.description ? captain.description->characterId : 0,
                        isOwn ? 0.6f : 0.5f, 5);
    const engine::Point place = isOwn ? engine::Point{36, 233.5f} : engine::Point{302.5f, 461};
    m_face->setPosition(place);
    m_node->addChild(m_face, 2);
    m_full =
        addAnimation(*m_node, isOwn ? "gp_burst_gauge_loop.ssd" : "gp_burst_enemy_gauge_loop.ssd",
                     0, {160, 240}, 3);
    if (isOwn) {
        m_waiting = addAnimation(*m_node, "gp_burst_gauge_standby.ssd", 0, {160, 240}, 3);
    }
    m_uses = addText(*m_node, place + engine::Point{isOwn ? 22.0f : -39.5f, -16},
                     FontCodes::FONT_PATTERN_12);
}

bool CaptainGauge::contains(const engine::Point& point) const {
    constexpr float kLarger = 1.25f;
    const engine::Size size = m_face->getContentSize();
    const engine::Point away = m_node->convertToNodeSpace(point) - m_face->getPosition();
    return std::abs(away.x) < size.width * kLarger / 2 &&
           std::abs(away.y) < size.height * kLarger / 2;
}

void CaptainGauge::move() {
    const FightState& fight = m_view.fight();
    const int uses = fight[CAPTAINS[m_team]].log.usesLeft;
    const auto ready = static_cast<float>(captainReadiness(fight, m_team));
    m_fill->setScaleX(uses > 0 ? std::clamp(ready, 0.0f, 1.0f) : 0);
    m_uses->setString(std::to_string(uses));
    const bool isReserved = fight.plans[m_team].isReserved;
    const bool isFull = uses > 0 && ready >= 1 && !isReserved && !fight.plans[m_team].isRunning;
    if (isFull && !m_wasFull) {
        SoundManager::playSE("se_quest_skill_max.ogg");
    }
    m_wasFull = isFull || isReserved;
    for (const auto& [player, isShown] : {std::pair(m_full, isFull), {m_waiting, isReserved}}) {
        if (player) {
            player->setVisible(isShown);
            player->next();
        }
    }
}

}  // namespace arenafight
