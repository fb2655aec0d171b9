/*
 * Shows harm and healing as numbers just below a fighter's health bar. A harm number puts digit
 * pictures into a prepared animation, whose parts and tags then say when further effects start and
 * which frames repeat. A healing number has no such animation and reckons its size and opacity
 * from a count of ticks. Both take their place once, when they are made, and don't follow a bar
 * that moves later.
 */
#include "scenes/arenafight/Numbers.h"

#include <algorithm>
#include <cmath>

#include "battle/effects/DigitPictures.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/arenafight/FightEffect.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/Figure.h"
#include "scenes/arenafight/HealthBar.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"

namespace arenafight {
namespace {

// The largest number of eight digits; greater harm is shown as this.
constexpr int64_t kMostShown = 99'999'999;

const char* sizeOf(const FightEvent& harm) {
    // Critical is asked first, so a blow that is both critical and guarded is shown large.
    return harm.detail & HARM_CRITICAL ? "l" : harm.detail & HARM_GUARDED ? "s" : "m";
}

// Harm that comes by itself has the colour of the other team's.
bool isByOwn(const FightState& fight, const FightEvent& harm) {
    return harm.by != NOBODY ? fight[harm.by].team == Team::Own
                             : fight[harm.who].team == Team::Other;
}

bool isAttacking(const FightState& fight, FighterId id) {
    const std::vector<Motion>& motions = fight[id].motions;
    return !motions.empty() && motions.front().kind == MotionKind::Attack;
}

// Without a bar, the place that the figure keeps for one is taken; without a figure either, a
// default point, so callers always get a place.
engine::Point barOf(const FightView& view, FighterId id) {
    for (const HealthBar* const bar : view.all<HealthBar>()) {
        if (bar->id() == id) {
            return bar->foot();
        }
    }
    const Figure* const figure = view.figure(id);
    return figure ? figure->barPlace() : engine::Point();
}

}  // namespace

// Whether a skill is being shown is remembered at the start: only a number made during one goes on
// during skills, and it hands the same mark to the effects that it adds.
HarmNumber::HarmNumber(FightView& view, const FightEvent& harm)
    : FightElement(view), m_attacker(harm.by), m_isOfSkill(view.isSkillShown()) {
    constexpr float kBelowBar = 17;
    constexpr int kOwnColour = 1;
    constexpr int kOtherColour = 3;
    const std::string size = sizeOf(harm);
    const bool isOwn = isByOwn(view.fight(), harm);
    const int64_t amount = std::min<int64_t>(harm.value, kMostShown);
    // Counted from the capped amount, because the count chooses both the pictures and the
    // animation file, and these have to fit each other.
    const int digits = static_cast<int>(Quest::shownDigits(amount).size());
    // The first function names the picture in the animation, the second the one that replaces it.
    // A 7 in a critical blow by the own team becomes "quest_damage_l1_07.png".
    RZSSTextureChangeData changes = Quest::digitPictures(
        amount, digits,
        [&size](int place) { return "quest_damage_" + size + "_1" + Quest::zeros(place) + ".png"; },
        [&](int, int digit) {
            return formatText("quest_damage_%s%d_%02d.png", size, isOwn ? kOwnColour : kOtherColour,
                              digit);
        });
    if (harm.detail & HARM_GUARDED) {
        changes.emplace_back("zurovez_eraro_damage_num_guard_dummy.png",
                             "zurovez_eraro_damage_num_guard.png");
    }
    // Only the names of the parts are kept here; playAt() waits until the animation shows them.
    if (harm.detail & HARM_CRITICAL) {
        m_criticalPart = isOwn ? "effect_critical_normal_pos" : "effect_critical_reverse_pos";
    }
    if (harm.detail & HARM_RAISED) {
        m_advantagePart = "effect_advantage_normal_pos";
        m_advantage = changeLook(harm.detail, HARM_RAISED);
    }
    placeOnField(engine::Node::create(), depth::HARM);
    const engine::Point bar = barOf(view, harm.who);
    m_node->setPosition({bar.x, bar.y - kBelowBar});
    m_player =
        addAnimation(*m_node, "zurovez_eraro_damage_" + size + "_" + Quest::zeros(digits) + ".ssd",
                     1, {}, 0, changes);
    // Without a player the loop frames stay at -1 and move() ends the number at once.
    if (m_player) {
        m_loopStart = m_player->getFrameNoOfTag("zurovez_eraro_damage_loop_start");
        m_loopEnd = m_player->getFrameNoOfTag("zurovez_eraro_damage_loop_end");
    }
}

// An offset of exactly 0, 0 counts as not yet seen. Clearing the name makes sure that the effect
// is added only once, and an empty name means that there is nothing to play. With the node at 100,
// 200 and the part at 12, -5, the effect appears at 112, 195. Needs m_player, which move() has
// checked before.
void HarmNumber::playAt(std::string& part, const ChangeLook& look, int depth) {
    LTSSPartState state;
    if (!part.empty() && m_player->getPartState(state, part) && (state.x != 0 || state.y != 0)) {
        part.clear();
        m_view.add<FightEffect>(
            engine::Point{m_node->getPositionX() + state.x, m_node->getPositionY() + state.y},
            EffectLook{
                .file = look.file, .depth = depth, .changes = look.icon, .isOfSkill = m_isOfSkill});
    }
}

void HarmNumber::move() {
    if (!m_player || m_player->isEndOfAnimation()) {
        end();
        return;
    }
    playAt(m_criticalPart, {"zurovez_eraro_effect_critical.ssd", {}}, depth::FLASH);
    playAt(m_advantagePart, m_advantage, depth::SIGN + 1);
    // It hovers while the attack goes on.
    if (m_attacker != NOBODY && isAttacking(m_view.fight(), m_attacker) && m_loopStart >= 0 &&
        m_loopEnd >= 0 && m_player->getCurrentFrame() > m_loopEnd) {
        m_player->specifyFrame(m_loopStart);
    }
    m_player->next();
}

HealingNumber::HealingNumber(FightView& view, const FightEvent& healing) : FightElement(view) {
    constexpr float kBelowBar = 14;
    constexpr engine::Point kIcon{-16.8f, 0};
    constexpr float kIconScale = 0.7f;
    placeOnField(engine::Node::create(), depth::HEALING);
    const engine::Point bar = barOf(view, healing.who);
    m_node->setPosition({bar.x, bar.y - kBelowBar});
    m_number = addNumber(*m_node, RZLabelAtlas::FONT_TYPE_NUMBER_16, {}, 0);
    if (m_number) {
        // The sign is always written, so 250 becomes "+250".
        m_number->setString(formatText("%+d", healing.value));
        m_number->setColor(RZLabelTTF::getColorFromPattern(RZLabelTTF::FONT_COLOR_GREEN));
    }
    if (healing.detail != 0) {
        m_icon = addPicture(*m_node, "zurovez_eraro_effect_icon_cure_waste.png", kIcon, 0);
        m_icon->setScale(kIconScale);
    }
}

// Waits a moment, swells and fades.
void HealingNumber::move() {
    constexpr int kWait = 8;
    constexpr int kGrow = 16;
    constexpr int kFade = 16;
    constexpr int kLife = 80;
    constexpr float kLargest = 2.2f;
    constexpr float kLarge = 2;
    if (++m_ticks > kLife) {
        end();
        return;
    }
    // The scale is 1 until tick 8, 1.6 at tick 16 and 2.2 at tick 24. From tick 25 on it is 2
    // while the number fades: at tick 32 the opacity is one half, or 127, and from tick 40 on it
    // is 0.
    const float grown =
        std::clamp(static_cast<float>(m_ticks - kWait) / static_cast<float>(kGrow), 0.0f, 1.0f);
    const int fading = std::max(0, m_ticks - kWait - kGrow);
    const float opacity =
        1 - static_cast<float>(std::min(fading, kFade)) / static_cast<float>(kFade);
    m_node->setScale(fading > 0 ? kLarge : 1 + (kLargest - 1) * grown);
    const auto shown = static_cast<uint8_t>(255 * opacity);
    if (m_number) {
        m_number->setOpacity(shown);
    }
    if (m_icon) {
        m_icon->setOpacity(shown);
    }
}

}  // namespace arenafight
