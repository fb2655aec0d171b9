/*
 * Draws the captain's picture, a gauge that fills with his readiness, the number of uses left and
 * the animated signs around them. The constructor builds all parts for one team's side of the
 * panel and hides the signs. After that move compares the fight with the share and factor it saw
 * last, and starts a sign where one has changed. The held and locked flags set from outside only
 * affect what the next move shows.
 */
#include "scenes/arenafight/CaptainGauge.h"

#include <algorithm>
#include <string>
#include <utility>

#include "arenafight/rules/Triggers.h"
#include "engine/Sprite.h"
#include "scenes/arenafight/Faces.h"
#include "scenes/arenafight/FightView.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"

namespace arenafight {

static engine::Color3 colorOfUses(int look) {
    constexpr engine::Color3 kGold{247, 200, 100};
    constexpr engine::Color3 kBlue{92, 188, 255};
    // Without a skill the look is 0, which gives white.
    return look == 1 ? kGold : look == 2 ? kBlue : RZLabelAtlas::FONT_COLOR_WHITE;
}

CaptainGauge::CaptainGauge(FightView& view, Team team) : FightElement(view), m_team(team) {
    constexpr int kDepth = 210;
    constexpr engine::Point kMiddle{160, 240};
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
    // The full size has to be kept before the first cut, as fill works out each cut from it and
    // not from the last one.
    m_size = m_fill->getContentSize();
    fill(0);
    const int captain = view.fight()[CAPTAINS[team]].description->characterId;
    m_face = createFace(name + "leader_mask.png", captain, isOwn ? 0.6f : 0.5f, 5);
    const engine::Point place = isOwn ? engine::Point{36, 233.5f} : engine::Point{302.5f, 461};
    m_face->setPosition(place);
    m_node->addChild(m_face, 2);
    m_cover = addPicture(*m_node, name + "leader_grayout.png", place, 3);
    const std::string start = isOwn ? "gp_burst_gauge_" : "gp_burst_enemy_gauge_";
    const auto addSign = [&](Sign sign, const std::string& file, const engine::Point& at) {
        // These three stay for as long as their condition holds, so they loop; the others play
        // once and are hidden at their end by move.
        const bool isEndless = sign == FULL || sign == SWIPE || sign == WAITING;
        m_signs[sign] = addAnimation(*m_node, file, isEndless ? 0 : 1, at, 4);
        show(sign, false);
    };
    addSign(SHINE, start + "shine.ssd", kMiddle);
    addSign(FULL, start + "loop.ssd", kMiddle);
    addSign(CHANGE, start + "change.ssd", kMiddle);
    // The enemy's gauge leaves these three null, which start, show and the loop in move all check
    // for.
    if (isOwn) {
        addSign(CHARGE, start + "charge.ssd", kMiddle);
        addSign(WAITING, start + "standby.ssd", kMiddle);
        addSign(SWIPE, "gp_burst_swipe.ssd", place);
    }
    constexpr float kTilt = -5;
    const std::shared_ptr<const Skill>& skill =
        view.fight()[CAPTAINS[team]].description->activeSkill;
    const auto addUses = [&](int font) {
        const engine::Point aside{isOwn ? 50.0f : -39.5f, isOwn ? 3.5f : 1.5f};
        RZLabelAtlas* const number = addNumber(*m_node, font, place + aside, 5);
        if (number) {
            number->setRotation(isOwn ? kTilt : 0);
            number->setColor(colorOfUses(skill ? skill->usesLook : 0));
        }
        return number;
    };
    m_uses = addUses(RZLabelAtlas::FONT_TYPE_NUMBER_12);
    m_noUses = addUses(RZLabelAtlas::FONT_TYPE_NUMBER_12_RED);
    if (m_noUses) {
        m_noUses->setString("0");
    }
}

bool CaptainGauge::contains(const engine::Point& point) const {
    constexpr float kLarger = 1.25f;
    const engine::Size size = m_face->getContentSize();
    // Measured from the middle of the picture: with a width of 60 a point counts up to 37.5 to
    // either side.
    const engine::Point away = m_node->convertToNodeSpace(point) - m_face->getPosition();
    return std::abs(away.x) < size.width * kLarger / 2 &&
           std::abs(away.y) < size.height * kLarger / 2;
}

// The gauge is cut off at its right.
void CaptainGauge::fill(float share) {
    m_share = share;
    // A share of 0.25 leaves the left quarter. The bar is anchored at its lower left corner, so
    // that end stays in place.
    m_fill->setTextureRect({0, 0, m_size.width * share, m_size.height});
}

void CaptainGauge::start(Sign sign) {
    // A sign that is still playing isn't begun again, so this can be called on each move.
    if (m_signs[sign] && !m_signs[sign]->isVisible()) {
        m_signs[sign]->head();
        m_signs[sign]->setVisible(true);
    }
}

void CaptainGauge::show(Sign sign, bool isShown) {
    if (isShown) {
        start(sign);
    } else if (m_signs[sign]) {
        m_signs[sign]->setVisible(false);
    }
}

void CaptainGauge::move() {
    const FightState& fight = m_view.fight();
    const CaptainPlan& plan = fight.plans[m_team];
    const int uses = fight[CAPTAINS[m_team]].log.usesLeft;
    // Without uses the gauge is empty, however ready he would be.
    const float share = uses > 0 ? static_cast<float>(captainReadiness(fight, m_team)) : 0;
    const bool isCalled = plan.isReserved || plan.isRunning;
    if (m_uses) {
        m_uses->setString(std::to_string(uses));
        m_uses->setVisible(uses > 0);
    }
    if (m_noUses) {
        m_noUses->setVisible(uses < 1);
    }
    m_cover->setVisible(uses < 1 || m_isLocked);
    // Only a changed share gets here, so the sound is played when the gauge fills up and not on
    // each move while it is full. A falling share is drawn without a sign.
    if (const float before = m_share; share != before) {
        fill(share);
        if (share >= 1) {
            start(SHINE);
            SoundManager::playSE("se_quest_skill_max.ogg");
        } else if (share > before) {
            start(CHARGE);
        }
    }
    // The exchange stores the new factor in any case. The first one is compared with 1, so a fight
    // that begins with another factor shows the sign at once.
    if (const double factor = captainFactor(fight, m_team);
        std::exchange(m_factor, factor) != factor) {
        start(CHANGE);
    }
    // Once he is called the full sign goes, though the share may still be 1; a reserved call shows
    // the waiting sign instead.
    const bool isReady = share >= 1 && !isCalled;
    show(FULL, isReady);
    show(SWIPE, isReady && m_isHeld && !m_isLocked);
    show(WAITING, plan.isReserved);
    for (RZSSPlayer* const sign : m_signs) {
        if (sign && sign->isVisible()) {
            sign->next();
            // Hiding a finished sign is also what lets start play it again.
            sign->setVisible(!sign->isEndOfAnimation());
        }
    }
}

}  // namespace arenafight
