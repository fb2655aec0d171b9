/*
 * Turns a blow, or damage that a barrier has absorbed, into a number on screen: an animation
 * picked by ink, style and number of digits, whose placeholder pictures are exchanged for coloured
 * digits. showDamage and showAbsorbed first look through the numbers already shown, end those that
 * the new one replaces and, in some cases, add their amounts to it. The number of a barrage blow
 * stands still at a certain frame until FinishSkill is heard; then a sum and a shine take its
 * place.
 */
#include "battle/effects/DamageNumber.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/DigitPictures.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/MemberValues.h"
#include "battle/presentations/Presentation.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/QuestEffects.h"
#include "battle/rules/StateValues.h"
#include "battle/rules/ValueStep.h"
#include "battle/run/BattleRun.h"
#include "battle/special/SpecialActions.h"
#include "framework/core/TextFormat.h"

namespace Quest {
namespace {

constexpr int kTrillions = 12;
// The frame in which the number of one of many blows stands still.
constexpr int kFrameOfBarrage = 19;
constexpr engine::Point kRaised{0, 30};
constexpr engine::Point kOverAlly{0, 15};
constexpr float kSizeOnEnemy = 9.0f / 13;
constexpr float kSizeOnAlly = 12.0f / 13;
constexpr float kSizeBesideBar = 1.5f;
constexpr float kSizeOnBarrier = 7.0f / 13;
constexpr engine::Point kFromGauge{10, 10};

// The set of digits: by how much the attribute counts, and in which colour.
struct Ink {
    char size = 'm';
    int colour = 0;
};

constexpr int kColourOfAll = 6;

bool hasColour(const Battle& battle, const Actor* attacker) {
    return attacker && attacker->team == Team::Allies &&
           !isWithoutAttribute(battle.fieldOf(*attacker), *attacker);
}

// Our captains change nothing about the partner's attacks.
bool hasColourOfAll(const Battle& battle, const Actor& attacker) {
    return !attacker.isPartners &&
           (influencesAll(battle, attacker) || boostInfluencesAll(battle, attacker));
}

Ink inkOf(const Battle& battle, const Blow& blow) {
    const Actor* const attacker = blow.attacker.get();
    // Plain ink for a blow without a target, without an attribute or from an attacker that has no
    // colour. If there is no attacker at all, the blow's own attribute is used further down.
    if (!blow.target || (attacker && !(blow.hasAttribute && hasColour(battle, attacker)))) {
        return {};
    }
    // Skills are passed over here and keep the colour of the attacker's attribute.
    if (attacker && !blow.isSkill && hasColourOfAll(battle, *attacker)) {
        return {'l', kColourOfAll};
    }
    const Attribute attribute = attacker ? attacker->attributeInForce() : blow.attribute;
    const int result = relation(attribute, blow.target->attributeInForce());
    return {result > 0 ? 'l' : result < 0 ? 's' : 'm', static_cast<int>(attribute)};
}

// The style's value is the index into kKinds, so the list has to keep the order of
// DamageNumber::Style.
std::string fileOf(const Ink& ink, DamageNumber::Style style, int64_t amount) {
    constexpr const char* kKinds[]{"", "equal_", "fade_"};
    return std::string("damage_") + kKinds[static_cast<size_t>(style)] + ink.size + "_" +
           zeros(static_cast<int>(shownDigits(amount).size())) + ".ssd";
}

RZSSTextureChangeData picturesOf(const Ink& ink, int64_t amount) {
    // The length has to be taken from shownDigits as in fileOf: the file chosen there and the
    // places filled here must agree.
    return digitPictures(
        amount, static_cast<int>(shownDigits(amount).size()),
        [&ink](int place) {
            return std::string("quest_damage_") + ink.size + "_1" + zeros(place) + ".png";
        },
        [&ink](int place, int digit) {
            // Size 'l', colour 3 and digit 7 give quest_damage_l3_07.png; from place 12 on the
            // name is quest_damage_l3_trillion_07.png.
            return formatText("quest_damage_%s%d_%s%02d.png", std::string(1, ink.size), ink.colour,
                              place >= kTrillions ? "trillion_" : "", digit);
        });
}

// Something adds to whatever the attack does.
bool hasMore(const Battle& battle, Actor& attacker, Actor& target) {
    // A default tap is enough, as the results merely answer whether anything is above 0. A later
    // source isn't asked once an earlier one has given something.
    const Tap tap;
    const Hit hit{.attacker = attacker, .target = target, .tap = tap};
    return specialDamage(battle, hit) > 0 ||
           stateExtraDamage(battle.field, attacker, 0, 1, 1) > 0 ||
           withMembers(battle, ValueStep::ExtraDamage, 0, {.actor = &attacker, .target = &target}) >
               0;
}

// What came with the hit besides: a ball that bounces beside the sum.
const char* ballOf(const Battle& battle, const Blow& blow) {
    Actor* const attacker = blow.attacker.get();
    if (!attacker || attacker->isPartners || !blow.target || blow.isBarrage || blow.isSkill) {
        return nullptr;
    }
    // Stealth comes first, so its ball shows whether or not something adds to the attack.
    if (attacker->uniqueParameter.stealthTurns > 0) {
        return "timing_tap_damage_plus_ball_skyblue.png";
    }
    return hasMore(battle, *attacker, *blow.target) ? "timing_tap_damage_plus_ball.png" : nullptr;
}

RZSSTextureChangeData picturesOf(const Battle& battle, const Blow& blow,
                                 DamageNumber::Style style) {
    RZSSTextureChangeData changes = picturesOf(inkOf(battle, blow), blow.amount);
    // Blow and Shine get no ball, so the one beside a sum isn't doubled by the shine shown with
    // it.
    const char* const ball = style == DamageNumber::Style::Sum ? ballOf(battle, blow) : nullptr;
    if (ball) {
        changes.emplace_back("timing_tap_damage_plus_ball_empty.png", ball);
    }
    return changes;
}

bool isOnParty(const Blow& blow) {
    return blow.target && blow.target->team == Team::Allies;
}

// What nobody of the party was struck by shows beside its bar.
bool isBesideBar(const Blow& blow) {
    return isOnParty(blow) && blow.place != NumberPlace::OnTarget &&
           blow.place != NumberPlace::Default;
}

// One figure that stands for the whole party is struck at many places.
engine::Point overAlly(const BattleField& field, const Blow& blow) {
    // A cell stands for one place in the formation. In a combined party, an ally in column 1, row
    // 1 is struck at {40, 75}. With a fortress the striker's place counts instead: column 3, row 2
    // gives {80, 45}.
    constexpr engine::Size kCell{40, 30};
    if (!blow.attacker) {
        return kOverAlly;
    }
    const auto up = [](const Actor& actor) {
        return kOverAlly.y + static_cast<float>(3 - actor.transform.row) * kCell.height;
    };
    if (field.isCombined()) {
        // The target isn't null here, because placeOf calls this after isOnParty has held.
        const Actor& struck = *blow.target;
        return {static_cast<float>(2 - struck.transform.column) * kCell.width, up(struck)};
    }
    if (field.fortressActor() && blow.amount != 0) {
        const Actor& striker = *blow.attacker;
        return {static_cast<float>(striker.transform.column - 1) * kCell.width, up(striker)};
    }
    return kOverAlly;
}

// At whom the number is seen: the fortress takes what is meant for its crew.
const Actor* figureOf(const Battle& battle, const Blow& blow) {
    // An attacker and an amount other than 0 are what overAlly asks for too before it spreads
    // numbers over the fortress, so figure and offset fit together. Keep the two alike.
    const bool mayBeSheltered =
        isOnParty(blow) && blow.place == NumberPlace::Default && blow.attacker && blow.amount != 0;
    const Actor* const fortress =
        mayBeSheltered ? battle.fieldOf(*blow.target).fortressActor() : nullptr;
    return fortress ? fortress : blow.target.get();
}

engine::Point placeOf(const Battle& battle, const Blow& blow, DamageNumber::Style style) {
    if (!isBesideBar(blow)) {
        // The sum of a barrage doesn't follow those who are still thrown back by it.
        const bool isAtHome = blow.isBarrage && style != DamageNumber::Style::Blow;
        const Actor* const figure = figureOf(battle, blow);
        // Without a target the place is the origin, moved by kRaised if the blow is raised.
        const engine::Point place = !figure    ? engine::Point()
                                    : isAtHome ? homeOf(*figure)
                                               : standOf(*figure);
        const bool isOver = isOnParty(blow) && blow.place == NumberPlace::Default;
        // A raised number takes kRaised in place of the offset from overAlly, not on top of it.
        return place + (blow.isRaised ? kRaised
                        : isOver      ? overAlly(battle.fieldOf(*blow.target), blow)
                                      : engine::Point());
    }
    constexpr float kX = 75;
    return {kX, blow.place == NumberPlace::High  ? 325.0f
                : blow.place == NumberPlace::Low ? 265.0f
                                                 : 295.0f};
}

// However much it is, a barrier's digits are of one size.
Ink inkOf(const Battle& battle, const BarrierDamage& damage) {
    const Actor* const attacker = damage.attacker.get();
    if (!hasColour(battle, attacker)) {
        return {};
    }
    return {'m', hasColourOfAll(battle, *attacker)
                     ? kColourOfAll
                     : static_cast<int>(attacker->attributeInForce())};
}

// Only attacks have something added: skills do what they say.
bool hasMore(const Battle& battle, const BarrierDamage& damage) {
    Actor* const attacker = damage.attacker.get();
    return attacker && damage.bearer && attacker->team == Team::Allies &&
           attacker->status.actionState == ActionState::Attacking &&
           hasMore(battle, *attacker, *damage.bearer);
}

// Keeps the damage it was made from, so that showAbsorbed can compare bearer and attacker and
// carry the amount over. Its shine is an element of its own, and giveWay has to end both.
class AbsorbedNumber : public Effect {
public:
    AbsorbedNumber(BattleRun& run, const BarrierDamage& damage, const engine::Point& place)
        : AbsorbedNumber(run, damage, place, inkOf(*run.battle, damage)) {
        if (hasMore(*run.battle, damage)) {
            m_shine = run.elements->add<Effect>("damage_addon_effect.ssd", place + kFromGauge,
                                                FieldDepth::DamageNumber + -1);
            m_shine->setScale(kSizeOnBarrier);
        }
    }

    const BarrierDamage& damage() const { return m_damage; }
    void giveWay() {
        // The shine may never have been added or may be gone before the number, hence the test.
        if (m_shine) {
            m_shine->end();
        }
        end();
    }

private:
    // The ink arrives as an argument because the base class needs it twice, for the file and for
    // the pictures; the public constructor works it out once.
    AbsorbedNumber(BattleRun& run, const BarrierDamage& damage, const engine::Point& place,
                   const Ink& ink)
        : Effect(run, fileOf(ink, DamageNumber::Style::Blow, damage.amount), place + kFromGauge,
                 FieldDepth::DamageNumber, picturesOf(ink, damage.amount)),
          m_damage(damage) {
        setScale(kSizeOnBarrier);
    }

    BarrierDamage m_damage;
    // Behind the number of a blow that something adds to.
    WeakPointer<Effect> m_shine;
};

}  // namespace

DamageNumber::DamageNumber(BattleRun& run, const Blow& blow, Style style)
    : Effect(run, fileOf(inkOf(*run.battle, blow), style, blow.amount),
             placeOf(*run.battle, blow, style),
             FieldDepth::DamageNumber + (style == Style::Blow ? 0 : 1),
             picturesOf(*run.battle, blow, style)),
      m_blow(blow),
      m_style(style) {
    // Sums and shines keep the size of their files. isBesideBar is asked first because it implies
    // isOnParty, which would otherwise give such a number the smaller size.
    if (player() && style == Style::Blow) {
        player()->setScale(isBesideBar(blow) ? kSizeBesideBar
                           : isOnParty(blow) ? kSizeOnAlly
                                             : kSizeOnEnemy);
    }
    if (style == Style::Sum && ballOf(*run.battle, blow)) {
        // ballOf returns a picture only if there is an attacker, so it can be read here. The flag
        // is copied because the sound is played later, at the animation's mark, when the
        // attacker's stealth may have changed.
        const bool isHidden = blow.attacker->uniqueParameter.stealthTurns > 0;
        onEachMark("add_damage_se", [isHidden] {
            playBattleSE("se_quest_skill_max.ogg");
            if (isHidden) {
                playBattleSE("se_effect_swipe_3.awb");
            }
        });
    }
    // These are the numbers that tick holds still; without the event they would wait on.
    if (blow.isBarrage && style == Style::Blow) {
        run.events->addListener<FinishSkill>(this);
    }
}

void DamageNumber::tick() {
    // The number of a barrage blow plays up to frame 19 and stays there until hear or a further
    // blow in showDamage ends it. While isAttackCovered holds, numbers of any style pause.
    const bool waits = m_style == Style::Blow && m_blow.isBarrage && player() &&
                       player()->getCurrentFrame() >= kFrameOfBarrage;
    if (!waits && !isAttackCovered(m_run)) {
        Effect::tick();
    }
}

void DamageNumber::hear(const FinishSkill&) {
    // A number that showDamage has already ended has passed its amount on to the next one; without
    // this test it would be told twice.
    if (!hasEnded()) {
        m_run.elements->add<DamageNumber>(m_blow, Style::Sum);
        m_run.elements->add<DamageNumber>(m_blow, Style::Shine);
        end();
    }
}

void showDamage(BattleRun& run, const Blow& blow) {
    Blow shown = blow;
    for (DamageNumber* number : run.elements->all<DamageNumber>()) {
        const Blow& other = number->blow();
        // Numbers over other targets stay, and a new number beside the bar replaces none.
        if (other.target != blow.target || isBesideBar(blow)) {
            continue;
        }
        // A barrage adds up in one number: 300 on screen and a new blow of 200 give 500, up to
        // MOST_SHOWN. Numbers that are sums are left out, so a total already told isn't added
        // again.
        if (blow.isBarrage && other.isBarrage && !number->isSum()) {
            shown.amount = std::min(MOST_SHOWN, shown.amount + other.amount);
            number->end();
        } else if (!blow.isSkill && other.attacker == blow.attacker) {
            // A new attack by the same attacker replaces the earlier number without adding it.
            // Skills don't do this, and numbers of other attackers stay.
            number->end();
        }
    }
    // A committed blow goes straight to the pair that hear adds at the end of a barrage, with what
    // was added up above.
    if (blow.isCommitted) {
        run.elements->add<DamageNumber>(shown, DamageNumber::Style::Sum);
        run.elements->add<DamageNumber>(shown, DamageNumber::Style::Shine);
    } else {
        run.elements->add<DamageNumber>(shown);
    }
}

void showAbsorbed(BattleRun& run, const BarrierDamage& damage, const engine::Point& place) {
    BarrierDamage shown = damage;
    for (AbsorbedNumber* number : run.elements->all<AbsorbedNumber>()) {
        const BarrierDamage& before = number->damage();
        // An ended number may still be among the elements; its amount has been carried over before
        // and must not count twice.
        if (before.bearer == damage.bearer && !number->hasEnded()) {
            // What the fortress has taken comes added up already.
            const bool isSum = damage.bearer->team == Team::Enemies;
            // On an enemy's barrier the same attacker's damage adds up: 120 on screen and 80 more
            // give 200. After another attacker's number the new one starts from its own amount.
            // The old number goes in either case.
            shown.amount += isSum && before.attacker == damage.attacker ? before.amount : 0;
            number->giveWay();
        }
    }
    run.elements->add<AbsorbedNumber>(shown, place);
}

}  // namespace Quest
