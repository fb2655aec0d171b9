/*
 * Turns the outcome of effects and raises into animations over the figures. showHits looks up the
 * look of an effect once, then showHit decides for each target between a badge, a lasting mark and
 * a single animation; showRaise does the like for raises that begin by themselves. Nearly all of
 * it ends in FightEffect elements added to the view, which differ in depth, delay and height.
 * Effects outside a skill take their delay from a queue of the view, so they do not cover each
 * other.
 */
#include "scenes/arenafight/HitEffects.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>

#include "arenafight/data/SkillKinds.h"
#include "arenafight/rules/RaiseKinds.h"
#include "scenes/arenafight/ChipFlashes.h"
#include "scenes/arenafight/FightEffect.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/KindLook.h"
#include "scenes/arenafight/LastingMarks.h"
#include "scenes/arenafight/RaiseLook.h"

namespace arenafight {
namespace {

constexpr const char* kDummy = "zurovez_eraro_icon_dummy.png";
constexpr const char* kTaunt = "zurovez_eraro_Character_effect_taunt.ssd";
constexpr const char* kConfused = "zurovez_eraro_Character_effect_confusion_loop.ssd";

// What a badge shows: isLoss chooses the falling animation instead of the rising one, and isMiss
// the reversed form of its front half.
struct Badge {
    std::string picture;  // may be empty
    bool isLoss = false;
    bool isMiss = false;
    int delay = 0;
};

// A badge has one half before the figure and one behind it.
void showBadge(FightView& view, FighterId id, const Badge& badge) {
    const std::string name = badge.isLoss ? "debuff_effect" : "buff_effect";
    // The animations hold a dummy texture, which is replaced by the picture of this badge in both
    // halves.
    const RZSSTextureChangeData changes{{kDummy, badge.picture}};
    const bool isOfSkill = view.isSkillShown();
    // Only the front half has a reversed form; the back half is named by gain or loss alone. Both
    // need the same delay to stay together.
    view.add<FightEffect>(id, EffectLook{.file = name + (badge.isMiss ? "_reverse.ssd" : ".ssd"),
                                         .depth = depth::EFFECT,
                                         .delay = badge.delay,
                                         .changes = changes,
                                         .isOfSkill = isOfSkill});
    view.add<FightEffect>(id, EffectLook{.file = name + "_back.ssd",
                                         .depth = depth::BEHIND_FIGURES + 1,
                                         .delay = badge.delay,
                                         .changes = changes,
                                         .isOfSkill = isOfSkill});
}

// Keeps to one mark for each pair of fighter and state. Without the search a renewed taunt would
// lay a second loop over the first.
void addMark(FightView& view, FighterId id, State state, const char* file) {
    for (const StateMark* const mark : view.all<StateMark>()) {
        if (mark->id() == id && mark->state() == state) {
            return;
        }
    }
    view.add<StateMark>(id, state, file);
}

// Nobody who has nothing to lose shows that he loses it.
void showCancelling(FightView& view, FighterId id, const Effect& effect) {
    constexpr int kDelay = 30;
    const FightState& fight = view.fight();
    // The run under way must be one that cancels, and this fighter must have a raise that the
    // effect can take; otherwise no badge appears.
    if (fight.run && fight.run->cancels && hasRaiseToCancel(fight, fight[id], effect)) {
        // Losing gains is a loss for the target, while losing losses is shown as a gain. The delay
        // lets the user's own animation, which showHits starts without one, begin first.
        showBadge(view, id, {.isLoss = effect.kind == SkillKinds::CancelGains, .delay = kDelay});
    }
}

// Shows an effect on one target. Cases that return have shown all they need; those that break go
// on to the shared animation at the end, as do the kinds without a case of their own, such as
// attacks and cures.
void showHit(FightView& view, FighterId id, const Effect& effect, const KindLook& look, int delay) {
    constexpr const char* kRelief = "zurovez_eraro_Character_effect_status_cure.ssd";
    constexpr int kMissRaise = 16;
    const bool isLoss = look.hit == HitLook::Debuff;
    switch (look.hit) {
    case HitLook::Buff:
    case HitLook::Debuff:
        showBadge(view, id, {look.effect, isLoss, effect.kind == kMissRaise, delay});
        return;
    case HitLook::Taunt: addMark(view, id, State::Taunting, kTaunt); return;
    case HitLook::HealingOverTime: showHealingOverTime(view, id, delay); return;
    case HitLook::Cancelling: showCancelling(view, id, effect); return;
    case HitLook::Shield: return;
    case HitLook::GaugeUp:
    case HitLook::GaugeDown:
        // A fighter without an active skill has no gauge to change, so neither the flash nor the
        // animation is shown.
        if (!view.fight()[id].activeSkill()) {
            return;
        }
        flashGauge(view, id, look.hit == HitLook::GaugeUp);
        break;
    // Confusion gets both: a mark that lasts and the single animation below.
    case HitLook::Confusion: addMark(view, id, State::Confused, kConfused); break;
    default: break;
    }
    const bool isAttack = look.hit == HitLook::Attack;
    // An attack strikes the middle of the figure and stays where it struck. The others start at
    // the feet and move along with him. Relief has a file of its own here because its rows in the
    // table of kinds name no effect.
    view.add<FightEffect>(
        id, EffectLook{.file = look.hit == HitLook::Relief ? kRelief : look.effect,
                       .depth = depth::EFFECT,
                       .delay = delay,
                       .height = isAttack ? EffectLook::Height::Middle : EffectLook::Height::Feet,
                       .isOfSkill = view.isSkillShown(),
                       .follows = !isAttack});
}

// The parts of picture names for one kind of effect, used by showResistance and showAvoidance; the
// latter puts "avoid_" before its part.
struct Sign {
    int kind;
    const char* resistance;
    const char* avoidance;
};

// What stands on the signs, by the kind of the effect.
namespace K = SkillKinds;
// A resisted Bind shows "zurovez_eraro_effect_icon_action_cancel.png", an avoided one
// "zurovez_eraro_effect_icon_avoid_action_cancel.png".
constexpr Sign kSigns[]{{K::FixedHarm, "", "fixed_damage"},
                        {K::FixedDividedHarm, "", "fixed_damage"},
                        {K::HarmByHealth, "", "ratio_damage"},
                        {K::PiercingHarm, "", "penetration_damage"},
                        {K::Bind, "action_cancel", "action_cancel"},
                        {K::BindSkill, "special_cancel", "special_cancel"},
                        {K::Paralyse, "paralysis", "paralysis"},
                        {K::Poison, "continue_damage", "continue_damage"},
                        {K::DrainGauge, "", "delay_ct"},
                        {K::HalveValues, "half_status", "half_status"},
                        {K::Confuse, "confusion", "confusion"},
                        {K::ThrowOut, "exit", "exit"},
                        {K::BindHealing, "cure_waste", "cure_waste"}};

// Gives null for a kind without a row, and both callers have to deal with that.
const Sign* signOf(int kind) {
    const Sign* const sign = std::ranges::find(kSigns, kind, &Sign::kind);
    return sign == std::end(kSigns) ? nullptr : sign;
}

void showSign(FightView& view, FighterId id, const char* file, const std::string& icon) {
    // Signs are marked as part of a skill whether or not one is shown, unlike the effects above,
    // which ask the view.
    view.add<FightEffect>(
        id, EffectLook{.file = file,
                       .depth = depth::SIGN,
                       .height = EffectLook::Height::Middle,
                       .changes = {{kDummy, "zurovez_eraro_effect_icon_" + icon + ".png"}},
                       .isOfSkill = true});
}

}  // namespace

void showHealingOverTime(FightView& view, FighterId id, int delay) {
    const std::string name = "zurovez_eraro_Continued_recovery_chara_";
    // The back half lies at + 2 because the back halves of badges and grounds are at + 1, so they
    // do not share a depth.
    for (const auto& [half, order] :
         {std::pair("back.ssd", depth::BEHIND_FIGURES + 2), {"front.ssd", depth::EFFECT}}) {
        view.add<FightEffect>(id, EffectLook{.file = name + half,
                                             .depth = order,
                                             .delay = delay,
                                             .isOfSkill = view.isSkillShown()});
    }
}

void showHits(FightView& view, FighterId user, const Effect& effect, const FighterList& targets) {
    // A skill's effects come one by one; those of an act all at once, so they have to queue.
    constexpr int kTicks = 41;
    const Fighter& fighter = view.fight()[user];
    const KindLook look = kindLook(view.fight(), fighter, effect);
    const bool isOfSkill = view.isSkillShown();
    // The place in the queue is taken once for the whole effect, not for each target, so that all
    // of them are hit at the same time.
    const int delay = isOfSkill ? 0 : view.acts().take(kTicks);
    for (const FighterId id : targets) {
        showHit(view, id, effect, look, delay);
    }
    // The targets of a cancelling effect get at most a badge, so its own animation is played here,
    // once and on the user.
    if (look.hit == HitLook::Cancelling) {
        view.add<FightEffect>(user, EffectLook{.file = look.effect,
                                               .depth = depth::EFFECT,
                                               .height = EffectLook::Height::Middle,
                                               .isOfSkill = isOfSkill});
    }
    // The ground is drawn in two halves, one behind the figures and one before them, and stays in
    // place even if the user moves on. A captain gets none.
    if (!look.ground.empty() && !fighter.isCaptain) {
        view.add<FightEffect>(user, EffectLook{.file = look.ground + "_back.ssd",
                                               .depth = depth::BEHIND_FIGURES + 1,
                                               .delay = delay,
                                               .isOfSkill = isOfSkill,
                                               .follows = false});
        view.add<FightEffect>(user, EffectLook{.file = look.ground + "_front.ssd",
                                               .depth = depth::EFFECT - 1,
                                               .delay = delay,
                                               .isOfSkill = isOfSkill,
                                               .follows = false});
    }
}

void showRaise(FightView& view, const FightEvent& raise) {
    constexpr int kTicks = 20;
    const std::string picture = raisePicture(raise.value, raise.detail);
    // Used only for raises without a picture; the empty string means that there is no animation
    // either.
    const char* const animation =
        raise.value == RunningKinds::FillGauge ? "zurovez_eraro_Character_special_gauge_buff.ssd"
        : raise.value == RunningKinds::DrainGauge
            ? "zurovez_eraro_Character_special_gauge_debuff.ssd"
        : raise.value >= RunningKinds::Healing && raise.value <= RunningKinds::LastArrival
            ? "zurovez_eraro_cure_single.ssd"
            : "";
    // Leaving before take() keeps a raise that shows nothing from using up a place in the queue.
    if (picture.empty() && !*animation) {
        return;
    }
    const bool changesGauge =
        raise.value == RunningKinds::FillGauge || raise.value == RunningKinds::DrainGauge;
    const int delay = view.raises().take(kTicks);
    for (const FighterId id : raise.targets) {
        if (!picture.empty()) {
            // A picture comes before an animation: with one, each target gets a badge and the
            // gauge is not flashed.
            showBadge(view, id,
                      {picture, isLossOf(raise.value, raise.detail),
                       raise.value == static_cast<int>(Raise::Miss), delay});
        } else if (!changesGauge || view.fight()[id].activeSkill()) {
            view.add<FightEffect>(
                id, EffectLook{.file = animation, .depth = depth::EFFECT, .delay = delay});
            if (changesGauge) {
                flashGauge(view, id, raise.value == RunningKinds::FillGauge);
            }
        }
    }
}

// Kinds without a row show nothing when resisted.
void showResistance(FightView& view, FighterId id, int kind) {
    if (const Sign* const sign = signOf(kind)) {
        showSign(view, id, "debuff_Resistance_effect.ssd", sign->resistance);
    }
}

// Unlike a resistance, an avoidance is shown for kinds without a row too, with the general
// "avoid_debuff" picture.
void showAvoidance(FightView& view, FighterId id, int kind) {
    const Sign* const sign = signOf(kind);
    showSign(view, id, "zurovez_eraro_Character_effect_avoid.ssd",
             std::string("avoid_") + (sign ? sign->avoidance : "debuff"));
}

}  // namespace arenafight
