/*
 * Writes the party's health and its greatest health as tilted numbers, and lets losses and gains
 * float up over the bar. The steady numbers are polled from the battle's status in tick and
 * redrawn when they differ from those last shown, while the floating ones are started by events.
 * Losses and gains share one label, so each event stops what the label was doing and sets it up
 * afresh. The running sum of losses lasts until a healing or the end of the turn clears it. A
 * healing also holds a wait, which tick releases after a countdown.
 */
#include "battle/bars/PartyNumbers.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

// A limit for the digits on the screen; the health itself isn't touched.
constexpr int64_t kMostHealth = 999'999;
constexpr int64_t kMostChange = 99'999'999;

engine::Point placeOfChange() {
    return rzlayout::quest_ui::QUEST_GAUGE_HP_BG.getCenterPoint() + engine::Point{0, 16};
}

RZLabelAtlas* addDigits(engine::Node& parent, const engine::Point& place, float anchor) {
    // The label can be null, so callers check before they use it. An anchor of 1 fixes its right
    // edge, 0 its left edge and 0.5 its middle.
    RZLabelAtlas* number = addNumber(parent, RZLabelAtlas::FONT_TYPE_NUMBER_16, place, 0);
    if (number) {
        number->setAnchorPoint({anchor, 0.5f});
    }
    return number;
}

}  // namespace

HealthNumbers::HealthNumbers() : m_node(engine::Node::create()) {
    constexpr float kTilt = 4.32f;
    m_node->setPosition(rzlayout::quest_ui::QUEST_HP_TEXT.getPoint());
    m_node->setRotation(kTilt);
    // The health ends left of the line and the whole begins right of it, so both grow outwards
    // however many digits they have.
    m_health = addDigits(*m_node, {-4, 0}, 1);
    m_whole = addDigits(*m_node, {4, 0}, 0);
    // The present health lies nearly level, the greatest one goes with the bar.
    if (m_health && m_whole) {
        // These add to the tilt of the node: 4.32 - 3.6 leaves 0.72 for the health, and 4.32 +
        // 0.72 gives 5.04 for the whole.
        m_health->setRotation(-3.6f);
        m_whole->setRotation(0.72f);
    }
    if (RZLabelAtlas* line = addDigits(*m_node, {}, 0.5f)) {
        line->setString("/");
    }
}

HealthNumbers::~HealthNumbers() = default;

void HealthNumbers::show(int64_t health, int64_t whole, bool isOverhealed, int64_t raised) {
    constexpr engine::Color3 kOverhealed{255, 127, 0};
    constexpr engine::Color3 kRaised{255, 106, 138};
    constexpr engine::Color3 kLowered{70, 170, 255};
    if (m_health && m_whole) {
        m_health->setString(std::to_string(std::clamp<int64_t>(health, 0, kMostHealth)));
        m_health->setColor(isOverhealed ? kOverhealed : engine::kWhite);
        m_whole->setString(std::to_string(std::clamp<int64_t>(whole, 0, kMostHealth)));
        m_whole->setColor(raised > 0 ? kRaised : raised < 0 ? kLowered : engine::kWhite);
    }
}

PartyNumbers::PartyNumbers(BattleRun& run) : BaseScreenElement(run) {
    auto* node = engine::Node::create();
    node->addChild(m_numbers.node());
    m_change = addDigits(*node, placeOfChange(), 0.5f);
    // It has no place yet, because that depends on the widths of both texts; showExtraGain sets
    // it.
    m_extra = addDigits(*node, {}, 0.5f);
    if (m_extra) {
        // The icon is a child of the number and moves and grows with it. It stays invisible until
        // showExtraGain fades it in.
        m_extraIcon = addPicture(*m_extra, "quest_ui_memberskill_cure.png", {}, 0);
        m_extraIcon->setScale(0.5f);
        m_extraIcon->setOpacity(0);
    }
    place(node, ScreenDepth::PartyHealth);
    run.events->addListener<CommitDamage>(this);
    run.events->addListener<FinishSkill>(this);
    run.events->addListener<Healing>(this);
    run.events->addListener<TurnEnd>(this);
}

PartyNumbers::~PartyNumbers() = default;

void PartyNumbers::tick() {
    // This must come before the early return below, or the wait would stay held while the health
    // doesn't change.
    if (m_ticksToRead > 0 && --m_ticksToRead == 0) {
        m_wait.reset();
    }
    const TeamStatus& party = m_run.battle->field.status;
    const int64_t health = party.teamHp - healingOnItsWay(m_run);
    const int64_t whole = party.totalMaxHp;
    // Both shown values start at -1, so the first tick with real numbers gets past this.
    if (m_shownHealth == health && m_shownWhole == whole) {
        return;
    }
    // Only what raises or lowers it on purpose is shown.
    const int64_t added = std::exchange(m_addedWhole, party.addedMaxHp);
    // added and lost now hold the totals from the last redraw. A trend appears when a total has
    // grown since then; if both have, the rise wins.
    const int64_t lost = std::exchange(m_lostWhole, party.decreasedMaxHp);
    const char* const trend = party.addedMaxHp > added      ? "quest_effect_max_hp_up.ssd"
                              : party.decreasedMaxHp > lost ? "quest_effect_max_hp_down.ssd"
                                                            : nullptr;
    // The whole is still -1 at the first drawing, so bonuses that a party starts with bring no
    // animation.
    if (m_shownWhole > 0 && trend) {
        m_run.elements->add<Effect>(trend, engine::Point{220, 215}, ScreenDepth::HealthTrend);
    }
    m_shownHealth = health;
    m_shownWhole = whole;
    // The colour goes by the full health, including what is still flying in: with 1200 of 1000 and
    // 300 on its way, 900 is written in the colour of overhealing.
    m_numbers.show(health, whole, party.teamHp > whole, party.addedMaxHp - party.decreasedMaxHp);
}

// Blows that follow each other add up.
void PartyNumbers::hear(const CommitDamage& event) {
    if (!m_change || !event.target || event.target->team != Team::Allies ||
        event.target->isPartners || event.amount <= 0) {
        return;
    }
    // What nobody has struck the party with stands for itself: poison takes a part for each ally.
    const bool isAttack = event.attacker && event.attacker->team == Team::Enemies;
    // The first hit of an enemy's skill sets the flag and opens a new sum; its later hits find the
    // flag set and add up. FinishSkill or TurnEnd clears it. For other damage the exchange isn't
    // reached and the flag stays as it is.
    const bool isNewSkill = isAttack && event.isSkill && !std::exchange(m_isSumOfSkill, true);
    const int now = m_run.elements->tickCount();
    // Harm without an attacker adds up within one tick: 100 for each of three allies reads -300,
    // and harm in a later tick starts again. Damage by an attacker who is no enemy also starts a
    // new sum.
    const bool goesOn =
        event.attacker ? isAttack && !isNewSkill : std::exchange(m_tickOfHarm, now) == now;
    // The stored sum is capped, not just its text, so it can't grow past the limit.
    m_lost = std::min(kMostChange, (goesOn ? m_lost : 0) + event.newAmount());
    // An earlier loss or gain may be halfway through its animation, so colour, opacity, scale and
    // place all have to be set back.
    m_change->stopAllActions();
    m_change->setString("-" + std::to_string(m_lost));
    m_change->setColor(RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_RED));
    m_change->setOpacity(255);
    m_change->setScale(1);
    m_change->setPosition(placeOfChange());
    m_change->runAction(
        engine::Sequence::create({engine::Delay::create(0.2f),
                                  engine::Parallel::create({engine::MoveBy::create(0.8f, {0, 12}),
                                                            engine::FadeTo::create(0.8f, 0)})}));
}

void PartyNumbers::hear(const Healing& event) {
    // A healing without a target counts as one for the party. An amount of 0 passes and is shown
    // as +0.
    if (event.amount < 0 || (event.target && event.target->team != Team::Allies)) {
        return;
    }
    // The next blow begins a new sum.
    m_lost = 0;
    if (event.amount > 0) {
        m_run.elements->add<Effect>("gage_cure.ssd",
                                    rzlayout::quest_ui::QUEST_GAUGE_HP_BG.getCenterPoint(),
                                    ScreenDepth::HealAllGauge);
    }
    constexpr int kTicksToRead = 35;
    m_wait = m_run.waits->hold(Wait::PartyBar);
    // Another healing during the countdown starts it again from the full time.
    m_ticksToRead = kTicksToRead;
    if (m_change) {
        // A healing of 500 with 120 of it extra shows +380 here and +120 beside it.
        showGain(std::max<int64_t>(0, event.amount - event.extra));
    }
    // Both labels are needed, since the extra gain is placed by the width of the main one.
    if (m_change && m_extra && event.extra > 0) {
        showExtraGain(event.extra);
    }
}

void PartyNumbers::showGain(int64_t amount) {
    m_change->stopAllActions();
    m_change->setString("+" + std::to_string(std::min(kMostChange, amount)));
    m_change->setColor(RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_GREEN));
    m_change->setOpacity(255);
    m_change->setScale(1);
    m_change->setPosition(placeOfChange());
    m_change->runAction(
        engine::Sequence::create({engine::Delay::create(0.2f), engine::ScaleTo::create(0.4f, 2.2f),
                                  engine::Parallel::create({engine::ScaleTo::create(0.4f, 2),
                                                            engine::FadeTo::create(0.4f, 0)})}));
}

void PartyNumbers::showExtraGain(int64_t amount) {
    constexpr float kScale = 0.8f;
    constexpr float kDelay = 0.35f;
    // Builds new actions at each call, because the number and its icon each need their own.
    const auto flash = [] {
        return engine::Sequence::create({engine::Delay::create(kDelay),
                                         engine::FadeTo::create(0.4f, 255),
                                         engine::FadeTo::create(0.4f, 0)});
    };
    m_extra->stopAllActions();
    m_extra->setString("+" + std::to_string(std::min(kMostChange, amount)));
    m_extra->setColor(RZLabelTTF::getColorFromPattern(FontCodes::FONT_COLOR_GREEN));
    m_extra->setOpacity(0);
    m_extra->setScale(kScale);
    // Read after setString, since the size depends on the text. For the same reason showGain has
    // to run first and give m_change its text.
    const engine::Size& size = m_extra->getContentSize();
    // With a main number 40 wide and an extra one 30 wide, the shift is 40 + 0.8 * 30 = 64.
    m_extra->setPosition(placeOfChange() +
                         engine::Point{m_change->getContentSize().width + kScale * size.width, 0});
    m_extra->runAction(flash());
    // Runs beside the flash and starts after the same delay; the scale goes from 0.8 to 1.76 and
    // back to 1.6.
    m_extra->runAction(engine::Sequence::create({engine::Delay::create(kDelay),
                                                 engine::ScaleTo::create(0.4f, 2.2f * kScale),
                                                 engine::ScaleTo::create(0.4f, 2 * kScale)}));
    // Measured in the number's own unscaled size, as the icon is its child.
    m_extraIcon->setPosition({size.width / 2, size.height + 4});
    m_extraIcon->stopAllActions();
    m_extraIcon->runAction(flash());
}

}  // namespace Quest
