/*
 * Draws a round gauge on a member's chip for one of two charges, chosen when it is built. The
 * update reads the charge from the actor, derives a stage from it and, when the stage has changed,
 * has enter() replace the logo, shine, frame and number. After that it sets the arc and the number
 * and moves the animations on by a frame. Colours go through paint(), which has to run again
 * whenever a part is replaced, since a new part does not have the chip's colour yet.
 */
#include "battle/bars/SpecialGauge.h"

#include <algorithm>
#include <string>

#include "battle/actors/Actor.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr engine::Point kSpecialMiddle{30, 31};
// The percentages of the circle at which the gauge is empty and full.
constexpr float kEmpty = 64.2f;
constexpr float kWholeSpecial = 94.0f;

struct Charge {
    float value;
    float all;
    // Turns until it can be charged again.
    int cooling;
};

// A versus skill counts its cooling upwards, so a time of 5 with a count of 2 leaves 3 turns. The
// other kind has no cooling and reports 0.
Charge chargeOf(const Actor& actor, SpecialGauge::Of kind) {
    if (kind == SpecialGauge::Of::Versus) {
        const VersusSkill& skill = actor.versusSkill;
        return {skill.gauge, skill.gaugeMax,
                skill.isCooling() ? std::max(0, skill.coolTime - skill.coolTimeCount) : 0};
    }
    return {static_cast<float>(actor.superChangeSkill.superChangeGauge),
            static_cast<float>(actor.superChangeSkill.superChangeGaugeMax), 0};
}

std::string fileOf(SpecialGauge::Of kind, const char* ofVersus, const char* ofChange) {
    return kind == SpecialGauge::Of::Versus ? ofVersus : ofChange;
}

}  // namespace

SpecialGauge::SpecialGauge(engine::Node& chip, Of kind) : m_chip(chip), m_kind(kind) {
    m_base = addPicture(chip,
                        fileOf(kind, "quest_gauge_vs_base.png", "quest_gauge_superchange_base.png"),
                        kSpecialMiddle, 19);
    m_gauge = engine::ProgressTimer::create(UtilityForLayout::safeCreateForCCSprite(
        fileOf(kind, "quest_gauge_vs_01.png", "quest_gauge_superchange_01.png")));
    m_gauge->setType(engine::ProgressTimer::Type::Radial);
    m_gauge->setPosition(kSpecialMiddle);
    chip.addChild(m_gauge, 20);
    m_full =
        addPicture(chip, fileOf(kind, "quest_skill_vs_max.png", "quest_skill_superchange_max.png"),
                   {49, 59}, 21);
    // Called directly because m_stage starts as Charging, so update() would see no change and the
    // logo and number would be missing. It needs m_full, which therefore comes first.
    enter(Stage::Charging);
}

SpecialGauge::~SpecialGauge() = default;

void SpecialGauge::enter(Stage stage) {
    m_stage = stage;
    if (m_logo) {
        m_logo->removeFromParent();
    }
    const bool isVersus = m_kind == Of::Versus;
    // Cooling needs no second file, as chargeOf() reports it for versus skills alone.
    const char* const file = stage == Stage::Cooling ? "quest_vs_character_logo_active.ssd"
                             : stage == Stage::Full  ? (isVersus ? "quest_vs_character_logo_max.ssd"
                                                                 : "quest_superchange_logo_max.ssd")
                             : isVersus              ? "quest_vs_character_logo_normal.ssd"
                                                     : "quest_superchange_logo_normal.ssd";
    m_logo = addAnimation(m_chip, file, 0, kSpecialMiddle, 21);
    removePart(m_shine);
    if (stage == Stage::Full) {
        m_shine = addAnimation(
            m_chip,
            fileOf(m_kind, "quest_vs_character_gauge_max.ssd", "quest_superchange_gauge_max.ssd"),
            0, kSpecialMiddle, 20);
    }
    // The full picture and the count with its frame take turns: one is hidden while the other
    // shows.
    m_full->setVisible(stage == Stage::Full);
    removePart(m_frame);
    removePart(m_number);
    const bool isCooling = stage == Stage::Cooling;
    m_frame = addPicture(m_chip, isCooling ? "quest_frame_count_red.png" : "quest_frame_count.png",
                         {46, 59}, 21);
    m_frame->setVisible(stage != Stage::Full);
    m_number = addNumber(
        m_chip,
        isCooling ? RZLabelAtlas::FONT_TYPE_NUMBER_12_RED : RZLabelAtlas::FONT_TYPE_NUMBER_12,
        {54, 55}, 21);
    if (m_number) {
        m_number->setAnchorPoint({});
        m_number->setVisible(stage != Stage::Full);
    }
    paint();
}

// Takes the place of a change that is still playing. The paint() afterwards lights up the gauge
// for as long as m_change is set.
void SpecialGauge::showChange(const std::string& file) {
    removePart(m_change);
    m_change = addAnimation(m_chip, file, 1, kSpecialMiddle, 22);
    paint();
}

void SpecialGauge::update(const Actor& actor) {
    const auto [value, all, cooling] = chargeOf(actor, m_kind);
    const bool isFull = all > 0 && value >= all;
    // Cooling goes before a full gauge. A maximum of 0 never counts as full.
    const Stage stage = cooling > 0 ? Stage::Cooling : isFull ? Stage::Full : Stage::Charging;
    if (stage != m_stage) {
        enter(stage);
    }
    // m_shown is -1 until the first update, so the charge that a member starts with sets off no
    // animation. A rise does not restart one that is playing, nor cut off a rewinding.
    if (value > m_shown && m_shown >= 0 && !m_change) {
        showChange(
            fileOf(m_kind, "quest_vs_character_gauge_up.ssd", "quest_superchange_gauge_up.ssd"));
    }
    m_shown = value;
    const float share = all > 0 ? std::clamp(value / all, 0.0f, 1.0f) : 0;
    // The share is spread over the visible arc: half a charge gives 64.2 + 29.8 * 0.5 = 79.1
    // percent.
    m_gauge->setPercentage(kEmpty + (kWholeSpecial - kEmpty) * share);
    if (m_number) {
        // Turns while it cools, otherwise the missing charge without its fraction: 2.5 is shown as
        // 2.
        const int missing = cooling > 0 ? cooling : static_cast<int>(std::max(0.0f, all - value));
        m_number->setString(std::to_string(missing));
    }
    for (RZSSPlayer* const loop : {m_logo.get(), m_shine.get()}) {
        if (loop) {
            loop->next();
        }
    }
    if (m_change) {
        m_change->next();
        if (m_change->isEndOfAnimation()) {
            removePart(m_change);
            // With m_change gone, the parts that it had lit take the chip's colour again.
            paint();
        }
    }
}

void SpecialGauge::setColor(const engine::Color3& color) {
    m_color = color;
    paint();
}

// A change of the charge is seen on a dark chip, too.
void SpecialGauge::paint() {
    const auto set = [](std::initializer_list<engine::Tintable*> parts,
                        const engine::Color3& color) {
        for (engine::Tintable* const part : parts) {
            if (part) {
                part->setColor(color);
            }
        }
    };
    set({m_frame.get(), m_full.get(), m_number.get(), m_shine.get()}, m_color);
    set({m_base.get(), m_gauge.get(), m_logo.get(), m_change.get()},
        m_change ? engine::kWhite : m_color);
}

}  // namespace Quest
