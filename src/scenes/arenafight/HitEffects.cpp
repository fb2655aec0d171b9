#include "scenes/arenafight/HitEffects.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "arenafight/data/SkillKinds.h"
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

// A picture on a badge, which has a half behind the figure.
void showBadge(FightView& view, FighterId id, const std::string& picture, bool isLoss, bool isMiss,
               bool isOfSkill) {
    const std::string name = isLoss ? "debuff_effect" : "buff_effect";
    const RZSSTextureChangeData changes{{kDummy, picture}};
    view.add<FightEffect>(id, EffectLook{.file = name + (isMiss ? "_reverse.ssd" : ".ssd"),
                                         .depth = depth::EFFECT,
                                         .changes = changes,
                                         .isOfSkill = isOfSkill});
    view.add<FightEffect>(id, EffectLook{.file = name + "_back.ssd",
                                         .depth = depth::BEHIND_FIGURES + 1,
                                         .changes = changes,
                                         .isOfSkill = isOfSkill});
}

void addMark(FightView& view, FighterId id, State state, const char* file) {
    for (const StateMark* const mark : view.all<StateMark>()) {
        if (mark->id() == id && mark->state() == state) {
            return;
        }
    }
    view.add<StateMark>(id, state, file);
}

void showHealingOverTime(FightView& view, FighterId id) {
    const std::string name = "zurovez_eraro_Continued_recovery_chara_";
    view.add<FightEffect>(
        id, EffectLook{
                .file = name + "back.ssd", .depth = depth::BEHIND_FIGURES + 2, .isOfSkill = true});
    view.add<FightEffect>(
        id, EffectLook{.file = name + "front.ssd", .depth = depth::EFFECT, .isOfSkill = true});
}

void showHit(FightView& view, FighterId id, const KindLook& look, bool isMiss) {
    constexpr const char* kRelief = "zurovez_eraro_Character_effect_status_cure.ssd";
    const bool isLoss = look.hit == HitLook::Debuff;
    switch (look.hit) {
    case HitLook::Buff:
    case HitLook::Debuff: showBadge(view, id, look.effect, isLoss, isMiss, true); return;
    case HitLook::Taunt: addMark(view, id, State::Taunting, kTaunt); return;
    case HitLook::HealingOverTime: showHealingOverTime(view, id); return;
    case HitLook::Cancelling:
    case HitLook::Shield: return;
    case HitLook::Confusion: addMark(view, id, State::Confused, kConfused); break;
    default: break;
    }
    const bool isAttack = look.hit == HitLook::Attack;
    view.add<FightEffect>(
        id, EffectLook{.file = look.hit == HitLook::Relief ? kRelief : look.effect,
                       .depth = depth::EFFECT,
                       .height = isAttack ? EffectLook::Height::Middle : EffectLook::Height::Feet,
                       .isOfSkill = true,
                       .follows = !isAttack});
}

struct Sign {
    int kind;
    const char* resistance;
    const char* avoidance;
};

// What stands on the signs, by the kind of the effect.
namespace K = SkillKinds;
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

const Sign* signOf(int kind) {
    const Sign* const sign = std::ranges::find(kSigns, kind, &Sign::kind);
    return sign == std::end(kSigns) ? nullptr : sign;
}

void showSign(FightView& view, FighterId id, const char* file, const std::string& icon) {
    view.add<FightEffect>(
        id, EffectLook{.file = file,
                       .depth = depth::SIGN,
                       .height = EffectLook::Height::Middle,
                       .changes = {{kDummy, "zurovez_eraro_effect_icon_" + icon + ".png"}},
                       .isOfSkill = true});
}

}  // namespace

void showHits(FightView& view, FighterId user, const Effect& effect, const FighterList& targets) {
    constexpr int kMissRaise = 16;
    const Fighter& fighter = view.fight()[user];
    const KindLook look = kindLook(view.fight(), fighter, effect);
    for (const FighterId id : targets) {
        showHit(view, id, look, effect.kind == kMissRaise);
    }
    if (look.hit == HitLook::Cancelling) {
        view.add<FightEffect>(user, EffectLook{.file = look.effect,
                                               .depth = depth::EFFECT,
                                               .height = EffectLook::Height::Middle,
                                               .isOfSkill = true});
    }
    if (!look.ground.empty() && !fighter.isCaptain) {
        view.add<FightEffect>(user, EffectLook{.file = look.ground + "_back.ssd",
                                               .depth = depth::BEHIND_FIGURES + 1,
                                               .isOfSkill = true,
                                               .follows = false});
        view.add<FightEffect>(user, EffectLook{.file = look.ground + "_front.ssd",
                                               .depth = depth::EFFECT - 1,
                                               .isOfSkill = true,
                                               .follows = false});
    }
}

void showRaise(FightView& view, const FightEvent& raise) {
    constexpr int kFillsGauge = 19;
    constexpr int kDrainsGauge = 20;
    constexpr int kFirstHealing = 21;
    constexpr int kLastHealing = 24;
    const std::string picture = raisePicture(raise.value, raise.detail);
    const char* const animation =
        raise.value == kFillsGauge    ? "zurovez_eraro_Character_special_gauge_buff.ssd"
        : raise.value == kDrainsGauge ? "zurovez_eraro_Character_special_gauge_debuff.ssd"
        : raise.value >= kFirstHealing && raise.value <= kLastHealing
            ? "zurovez_eraro_cure_single.ssd"
            : "";
    for (const FighterId id : raise.targets) {
        if (!picture.empty()) {
            showBadge(view, id, picture, isLossOf(raise.value, raise.detail),
                      raise.value == static_cast<int>(Raise::Miss), false);
        } else if (*animation) {
            view.add<FightEffect>(id, EffectLook{.file = animation, .depth = depth::EFFECT});
        }
    }
}

void showResistance(FightView& view, FighterId id, int kind) {
    if (const Sign* const sign = signOf(kind)) {
        showSign(view, id, "debuff_Resistance_effect.ssd", sign->resistance);
    }
}

void showAvoidance(FightView& view, FighterId id, int kind) {
    const Sign* const sign = signOf(kind);
    showSign(view, id, "zurovez_eraro_Character_effect_avoid.ssd",
             std::string("avoid_") + (sign ? sign->avoidance : "debuff"));
}

}  // namespace arenafight
