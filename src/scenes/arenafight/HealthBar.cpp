/*
 * Draws a fighter's health as two stacked bars, with the gauge of his skill beneath, and keeps
 * them over his figure. The constructor builds the sprites under one node; after that move() runs
 * the show, placing the node, passing the fighter to followHealth and scaling the bars through
 * fill. m_health holds the health seen in the last visible tick, so a change is noticed by
 * comparing with it.
 */
#include "scenes/arenafight/HealthBar.h"

#include <algorithm>

#include "db/models/user/PlayerOptions.h"
#include "engine/Sprite.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/Figure.h"
#include "ui/elements/Parts.h"

namespace arenafight {
namespace {

constexpr int kBack = 10;
constexpr int kTrail = 20;
constexpr int kFront = 30;
constexpr int kBreak = 40;
constexpr uint8_t kHalf = 127;

}  // namespace

// m_healthBeforeSkill and m_trailing are set from m_health, so m_health has to stay declared
// before them in the class.
HealthBar::HealthBar(FightView& view, FighterId id)
    : FightElement(view),
      m_id(id),
      m_width(view.fight()[id].isBoss ? 74 : 35),
      m_health(view.fight()[id].health),
      m_healthBeforeSkill(m_health),
      m_trailing(static_cast<float>(m_health)) {
    followOptions();
    const Fighter& fighter = view.fight()[id];
    placeOnField(engine::Node::create(), depth::BAR);
    engine::Sprite* const back = addPicture(
        *m_node,
        fighter.isBoss ? "pbattle_SD_charaHP_gauge_ar_boss.png" : "pbattle_SD_charaHP_gauge.png",
        {}, kBack);
    if (fighter.isBoss) {
        constexpr float kScale = 0.7f;
        engine::Sprite* const label = addPicture(*back, "pbattle_label_ar_boss.png",
                                                 {0, back->getContentSize().height / 2}, kBack);
        label->setScale(kScale);
        label->setAnchorPoint({1, 0.5f});
    }
    const char* const picture = fighter.team == Team::Own ? "pbattle_SD_chara_HP_self.png"
                                                          : "pbattle_SD_chara_HP_enemy.png";
    m_bar = addBar(picture, 0, kFront);
    m_trail = addBar(picture, 0, kTrail);
    m_trail->setOpacity(kHalf);
    // The gauge lies one bar's height under the health, so m_bar must exist before this.
    const float below = -m_bar->getContentSize().height;
    m_gaugeBack = addPicture(
        *m_node,
        fighter.isBoss ? "pbattle_SD_charaSP_gauge_ar_boss.png" : "pbattle_SD_charaSP_gauge.png",
        {0, below}, kBack);
    m_gauge = addBar("pbattle_SD_charaSP.png", below, kFront);
    m_break = addAnimation(*m_node, "zurovez_eraro_ar_effect_break.ssd", 0, {}, kBreak);
    if (m_break) {
        m_break->setVisible(false);
    }
}

// move() stops refreshing m_healthBeforeSkill while a skill is shown, so the two differ once the
// skill has changed the health.
bool HealthBar::goesOnDuringSkills() const {
    return m_view.fight()[m_id].health != m_healthBeforeSkill;
}

void HealthBar::followOptions() {
    m_showsGauge = PlayerOptions::areSkillGaugesShown();
}

// Bars shrink towards the back of their team.
engine::Sprite* HealthBar::addBar(const char* picture, float height, int order) {
    // The anchor sits on the edge that stays put. An own bar of width 35 starts at -17.5 and loses
    // its right end; the others start at 17.5 and lose their left.
    const bool isOwn = m_view.fight()[m_id].team == Team::Own;
    engine::Sprite* const bar =
        addPicture(*m_node, picture, {isOwn ? -m_width / 2 : m_width / 2, height}, order);
    bar->setAnchorPoint({isOwn ? 0.0f : 1.0f, 0.5f});
    return bar;
}

// Scales the picture to the share of m_width, whatever its own width: half of 35 with a picture 70
// wide gives a scale of 0.25.
void HealthBar::fill(engine::Sprite* bar, float share) const {
    const float picture = bar->getContentSize().width;
    bar->setScaleX(picture > 0 ? share * m_width / picture : 0);
}

void HealthBar::followHealth(const Fighter& fighter) {
    constexpr int kPause = 20;
    const auto health = static_cast<float>(fighter.health);
    const auto greatest = static_cast<float>(fighter.greatestHealth);
    // A second loss during the pause restarts it, and the maximum keeps the trail at the higher,
    // older health.
    if (fighter.health < m_health) {
        m_trailing = std::max(m_trailing, static_cast<float>(m_health));
        m_pause = kPause;
    } else if (fighter.health > m_health) {
        m_trailing = health;
    }
    m_health = fighter.health;
    m_pause = std::max(0, m_pause - 1);
    // The tick of the loss already counts one down, so the trail begins to shrink in the twentieth
    // tick. With a greatest health of 3500 and a width of 35 it loses 100 each time, and never
    // drops below the health itself.
    if (m_pause == 0) {
        // A point of the bar in each tick.
        m_trailing = std::max(health, m_trailing - greatest / m_width);
    }
    fill(m_bar, health / greatest);
    fill(m_trail, std::min(1.0f, m_trailing / greatest));
}

engine::Point HealthBar::foot() const {
    const engine::Point below =
        m_gaugeBack->isVisible() ? m_gaugeBack->getPosition() : engine::Point();
    return m_node->getPosition() + below;
}

void HealthBar::move() {
    const Fighter& fighter = m_view.fight()[m_id];
    const Figure* const figure = m_view.figure(m_id);
    // end() does not leave the method, so the checks below still run in this tick.
    if (!m_view.fight().isOnField(m_id) || fighter.hasFallen()) {
        end();
    }
    // While hidden, followHealth is skipped; a loss in that time starts its trail when the bar is
    // seen again.
    if (!figure || !fighter.stands() || !figure->hasArrived()) {
        m_node->setVisible(false);
        return;
    }
    m_node->setPosition(figure->barPlace());
    followHealth(fighter);
    if (!m_view.isSkillShown()) {
        m_healthBeforeSkill = m_health;
    }
    const bool hasGauge = m_showsGauge && fighter.activeSkill();
    m_gauge->setVisible(hasGauge);
    m_gaugeBack->setVisible(hasGauge);
    if (hasGauge) {
        // A size below 1 counts as full, which also avoids dividing by zero.
        const int size = fighter.gaugeSize();
        fill(m_gauge, size < 1 ? 1 : static_cast<float>(fighter.gauge) / static_cast<float>(size));
    }
    if (m_break && fighter.isOverkilled) {
        m_break->setVisible(true);
        m_break->next();
    }
}

}  // namespace arenafight
