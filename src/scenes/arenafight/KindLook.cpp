#include "scenes/arenafight/KindLook.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "arenafight/rules/Cut.h"
#include "arenafight/rules/Kinds.h"
#include "arenafight/rules/Values.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/SkillInfo.h"
#include "db/models/master/arena/MstPiratesSuperActiveSkillModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/arenafight/RaiseLook.h"
#include "text/zurovez_eraro_battle_scene.h"

namespace arenafight {
namespace {

namespace texts = rzresource::zurovez_eraro_battle_scene;

// The numbers that labels show.
enum class Shown {
    Nothing,
    Factor,
    Percent,
    Harm,
    Least,
    Most,
    Healing,
    Seconds,
    Count,
    Period,
    Level
};

using Text = rzresource::Resource;

struct Row {
    int kind;
    HitLook hit;
    const char* effect;
    const char* ground;
    // The ground is shown only where the effect has a range.
    bool needsRange;
    const char* icon;
    const Text* text;
    std::array<Shown, 3> shown{};
};

using H = HitLook;
constexpr const char* kNone = "";
constexpr const char* kAttack = "lite_attack";
constexpr const char* kCure = "lite_cure";
constexpr const char* kBuff = "lite_buff";
constexpr const char* kDebuff = "lite_debuff";

// Names are those between "zurovez_eraro_" and their endings.
const Row kRows[] = {
    {1,
     H::Attack,
     kNone,
     kAttack,
     false,
     kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK,
     {Shown::Factor}},
    {2,
     H::Attack,
     kNone,
     kAttack,
     false,
     kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_FIXED,
     {Shown::Harm}},
    {3,
     H::Attack,
     kNone,
     kAttack,
     false,
     kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_PERCENT,
     {Shown::Percent}},
    {4,
     H::Attack,
     kNone,
     kAttack,
     false,
     kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_RANDOM,
     {Shown::Least, Shown::Most}},
    {5,
     H::Attack,
     kNone,
     kAttack,
     false,
     kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_COEFFICIENT_CONSUMED_HP,
     {Shown::Harm}},
    {38,
     H::Attack,
     kNone,
     kAttack,
     false,
     kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_WITH_ARMOR_PENETRATION,
     {Shown::Factor}},
    {69,
     H::Attack,
     kNone,
     kAttack,
     false,
     kNone,
     &texts::SKILL_MESSAGE_FORMAT_DISTRIBUTED_ATTACK,
     {Shown::Factor}},
    {70,
     H::Attack,
     kNone,
     kAttack,
     false,
     kNone,
     &texts::SKILL_MESSAGE_FORMAT_DISTRIBUTED_ATTACK_FIXED,
     {Shown::Harm}},
    {6,
     H::Cure,
     "cure_single",
     kCure,
     false,
     "effect_icon_cure",
     &texts::SKILL_MESSAGE_FORMAT_HEALING,
     {Shown::Healing}},
    {7,
     H::Cure,
     "cure_single",
     kCure,
     false,
     "effect_icon_cure",
     &texts::SKILL_MESSAGE_FORMAT_HEALING,
     {Shown::Healing}},
    {8,
     H::Cure,
     "cure_single",
     kCure,
     false,
     "effect_icon_cure",
     &texts::SKILL_MESSAGE_FORMAT_HEALING_PERCENT,
     {Shown::Percent}},
    {9,
     H::Cure,
     "cure_single",
     kCure,
     false,
     "effect_icon_cure",
     &texts::SKILL_MESSAGE_FORMAT_HEALING_RANDOM,
     {Shown::Healing}},
    {10,
     H::GaugeUp,
     "Character_special_gauge_buff",
     kCure,
     true,
     "effect_icon_special_cure",
     &texts::SKILL_MESSAGE_FORMAT_SKILLGAUGE_CHARGE,
     {Shown::Percent}},
    {22,
     H::Plain,
     "Character_effect_action_cancel_in",
     kDebuff,
     true,
     "effect_icon_action_cancel",
     &texts::SKILL_MESSAGE_FORMAT_ACTBIND,
     {Shown::Seconds}},
    {23,
     H::Plain,
     "Character_effect_lite_contain",
     kDebuff,
     true,
     "effect_icon_special_cancel",
     &texts::SKILL_MESSAGE_FORMAT_ACTIVESKILLBIND,
     {Shown::Seconds}},
    {25,
     H::Plain,
     "attack_paralysis",
     kDebuff,
     true,
     "effect_icon_paralysis",
     &texts::SKILL_MESSAGE_FORMAT_PARALYZE,
     {Shown::Seconds}},
    {28,
     H::Taunt,
     kNone,
     kDebuff,
     true,
     "effect_icon_taunt",
     &texts::SKILL_MESSAGE_FORMAT_PROVOCATION,
     {Shown::Seconds}},
    {30,
     H::Relief,
     kNone,
     kCure,
     true,
     "effect_icon_paralysis",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_PARALYZE,
     {Shown::Seconds}},
    {31,
     H::Relief,
     kNone,
     kCure,
     true,
     "effect_icon_action_cancel",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_ACTBIND,
     {Shown::Seconds}},
    {32,
     H::Relief,
     kNone,
     kCure,
     true,
     "effect_icon_special_cancel",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_ACTIVESKILLBIND,
     {Shown::Seconds}},
    {33,
     H::Relief,
     kNone,
     kCure,
     true,
     "effect_icon_taunt",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_PROVOCATION,
     {Shown::Seconds}},
    {34,
     H::Plain,
     "Character_effect_continue_damage",
     kDebuff,
     true,
     "effect_icon_continue_damage",
     &texts::SKILL_MESSAGE_FORMAT_DOT,
     {Shown::Count, Shown::Seconds}},
    {35,
     H::Relief,
     kNone,
     kCure,
     true,
     "effect_icon_continue_damage",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_DOT,
     {Shown::Seconds}},
    {36,
     H::GaugeDown,
     "Character_special_gauge_debuff",
     kDebuff,
     true,
     "effect_icon_special_cure",
     &texts::SKILL_MESSAGE_FORMAT_SKILLGAUGE_CHARGE_DISCHARGE,
     {Shown::Percent}},
    {37, H::Buff, kNone, kBuff, false, kNone, &texts::SKILL_MESSAGE_FORMAT_ACTION_ORDER_TO_FIRST},
    {41,
     H::Debuff,
     "effect_icon_half_status",
     kDebuff,
     true,
     "effect_icon_half_status",
     &texts::SKILL_MESSAGE_FORMAT_STATUS_TO_HALF,
     {Shown::Seconds}},
    {42,
     H::Plain,
     "Character_effect_counter",
     kBuff,
     true,
     "effect_icon_counter",
     &texts::SKILL_MESSAGE_FORMAT_COUNTER,
     {Shown::Seconds}},
    {43, H::HealingOverTime, kNone, kCure, false, "effect_icon_continue_heal", nullptr},
    {44,
     H::HealingOverTime,
     kNone,
     kCure,
     false,
     "effect_icon_continue_heal",
     &texts::SKILL_MESSAGE_FORMAT_HEALING_PERIOD,
     {Shown::Healing, Shown::Period, Shown::Seconds}},
    {45, H::HealingOverTime, kNone, kCure, false, "effect_icon_continue_heal", nullptr},
    {46, H::HealingOverTime, kNone, kCure, false, "effect_icon_continue_heal", nullptr},
    {47, H::Cancelling, "Character_effect_cancel", kNone, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_BUFF},
    {48, H::Cancelling, "Character_effect_cancel", kNone, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_DEBUFF},
    {49,
     H::Confusion,
     "Character_effect_confusion",
     kBuff,
     true,
     "effect_icon_confusion",
     &texts::SKILL_MESSAGE_FORMAT_CONFUSION,
     {Shown::Seconds}},
    {50,
     H::Relief,
     kNone,
     kCure,
     true,
     "effect_icon_half_status",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_STATUS_TO_HALF,
     {Shown::Seconds}},
    {51,
     H::Shield,
     kNone,
     kBuff,
     true,
     "effect_icon_barrier",
     &texts::SKILL_MESSAGE_FORMAT_SHIELD,
     {Shown::Level, Shown::Seconds}},
    {52,
     H::Attack,
     "blow_single",
     kDebuff,
     true,
     "effect_icon_exit",
     &texts::SKILL_MESSAGE_FORMAT_FORCEDEXIT,
     {Shown::Seconds}},
    {53,
     H::Plain,
     "Character_effect_cure_waste",
     kDebuff,
     true,
     "effect_icon_cure_waste",
     &texts::SKILL_MESSAGE_FORMAT_HEALING_BIND,
     {Shown::Seconds}},
    {54,
     H::Relief,
     kNone,
     kCure,
     true,
     "effect_icon_cure_waste",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_HEALING_BIND,
     {Shown::Seconds}},
    {55,
     H::Buff,
     "effect_icon_avoid_ratio_damage",
     kBuff,
     false,
     "effect_icon_avoid_ratio_damage",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_PERCENT_DAMAGE,
     {Shown::Seconds}},
    {56,
     H::Buff,
     "effect_icon_avoid_fixed_damage",
     kBuff,
     false,
     "effect_icon_avoid_fixed_damage",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_FIXED_DAMAGE,
     {Shown::Seconds}},
    {57,
     H::Buff,
     "effect_icon_avoid_penetration_damage",
     kBuff,
     false,
     "effect_icon_avoid_penetration_damage",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_ARMOR_PENETRATION_DAMAGE,
     {Shown::Seconds}},
    {58,
     H::Buff,
     "effect_icon_avoid_action_cancel",
     kBuff,
     false,
     "effect_icon_avoid_action_cancel",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_ACTBIND,
     {Shown::Seconds}},
    {59,
     H::Buff,
     "effect_icon_avoid_special_cancel",
     kBuff,
     false,
     "effect_icon_avoid_special_cancel",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_ACTIVESKILLBIND,
     {Shown::Seconds}},
    {60,
     H::Buff,
     "effect_icon_avoid_paralysis",
     kBuff,
     false,
     "effect_icon_avoid_paralysis",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_PARALYZE,
     {Shown::Seconds}},
    {61,
     H::Buff,
     "effect_icon_avoid_half_status",
     kBuff,
     false,
     "effect_icon_avoid_half_status",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_STATUS_TO_HALF,
     {Shown::Seconds}},
    {62,
     H::Buff,
     "effect_icon_avoid_exit",
     kBuff,
     false,
     "effect_icon_avoid_exit",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_FORCEDEXIT,
     {Shown::Seconds}},
    {63,
     H::Buff,
     "effect_icon_avoid_continue_damage",
     kBuff,
     false,
     "effect_icon_avoid_continue_damage",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_DAMAGE_ON_TIME,
     {Shown::Seconds}},
    {64,
     H::Buff,
     "effect_icon_avoid_confusion",
     kBuff,
     false,
     "effect_icon_avoid_confusion",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_CONFUSION,
     {Shown::Seconds}},
    {65,
     H::Buff,
     "effect_icon_avoid_cure_waste",
     kBuff,
     false,
     "effect_icon_avoid_cure_waste",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_HEALING_BIND,
     {Shown::Seconds}},
    {66,
     H::Buff,
     "effect_icon_avoid_delay_ct",
     kBuff,
     false,
     "effect_icon_avoid_delay_ct",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_SKILLGAUGE_DISCHARGE,
     {Shown::Seconds}},
    {67,
     H::Buff,
     "effect_icon_avoid_debuff",
     kBuff,
     false,
     "effect_icon_avoid_debuff",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_DEBUFF,
     {Shown::Seconds}},
    {68,
     H::Relief,
     kNone,
     kCure,
     true,
     "effect_icon_confusion",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_CONFUSION,
     {Shown::Seconds}},
};

// What the kinds from 11 to 21 raise, and how that is called.
struct RaiseRow {
    int raise;
    const Text* name;
    const char* plainName = "";
};

const RaiseRow kRaises[] = {{1, &texts::FLUCTUATION_ATTACK},
                            {2, &texts::FLUCTUATION_HEALING},
                            {4, &texts::FLUCTUATION_DEFENSE},
                            {5, &texts::FLUCTUATION_SPEED},
                            {6, &texts::FLUCTUATION_KNOCKBACK},
                            {7, &texts::FLUCTUATION_MISS},
                            {8, nullptr, "回避率"},
                            {9, &texts::FLUCTUATION_GUARD},
                            {10, &texts::FLUCTUATION_CRITICAL},
                            {11, nullptr, "属性相性"},
                            {12, &texts::FLUCTUATION_SKILLGAUGE_SPEED}};

constexpr int kFirstRaise = 11;
constexpr int kLastRaise = 21;

const RaiseRow* raiseRow(int kind) {
    return kind >= kFirstRaise && kind <= kLastRaise ? &kRaises[kind - kFirstRaise] : nullptr;
}

const Row* rowOf(int kind) {
    const Row* const row = std::ranges::find(kRows, kind, &Row::kind);
    return row == std::end(kRows) ? nullptr : row;
}

std::string fileOf(const char* name, const char* ending) {
    return *name ? std::string("zurovez_eraro_") + name + ending : std::string();
}

bool isAnimation(HitLook hit) {
    return hit != HitLook::Buff && hit != HitLook::Debuff;
}

// A single target is struck as the user's type strikes.
std::string attackFile(const Fighter& user, const Effect& effect) {
    constexpr std::array<const char*, 9> kTypes{"",        "blow",     "slash",    "pile",  "shot",
                                                "freedom", "ambition", "polymath", "strong"};
    constexpr int kShots[]{900, 910};
    const int type = effect.whom.random == 1 ? user.description->type : 1;
    const bool isShot = std::ranges::find(kShots, type) != std::end(kShots);
    const size_t index = isShot ? 4
                         : type >= 1 && type < static_cast<int>(kTypes.size())
                             ? static_cast<size_t>(type)
                             : 0;
    return index == 0 ? std::string()
                      : std::string("zurovez_eraro_") + kTypes[index] +
                            (user.team == Team::Own ? "_single.ssd" : "_reverse_single.ssd");
}

// The ground's animations come in sizes, and lines in two directions.
std::string groundOf(const std::string& base, const Fighter& user, const Effect& effect) {
    const Range& range = effect.range;
    const bool isLine = range.is(Shape::Ahead) || range.is(Shape::Aside);
    if (base.empty() || (isLine && !isHarm(effect.kind)) || effect.whom.isSelf ||
        (effect.whom.random && (*effect.whom.random == 1 || *effect.whom.random < 0))) {
        return {};
    }
    if (range.is(Shape::All)) {
        return base + "_all";
    }
    const float large = isLine ? 3.1f : 2.4f;
    const float medium = isLine ? 2.1f : 1.5f;
    const std::string shape = range.is(Shape::Ahead)   ? "_Vertical"
                              : range.is(Shape::Aside) ? "_side"
                                                       : "";
    return base + shape + (isLine && user.team == Team::Other ? "_enemy" : "") +
           (range.reach >= large    ? "_L"
            : range.reach >= medium ? "_M"
                                    : "_S");
}

int shownNumber(const FightState&, const Fighter& user, const Effect& effect, Shown shown,
                int drawn) {
    constexpr double kPercent = 100;
    constexpr int kPaidWithHealth = 5;
    switch (shown) {
    case Shown::Percent: return static_cast<int>(std::lround(effect.gaugeShare * kPercent));
    case Shown::Harm:
        return effect.kind == kPaidWithHealth
                   ? cut((user.health - (effect.healthKept != 0
                                             ? effect.healthKept
                                             : cut(effect.healthShareKept * user.health))) *
                         effect.gaugeShare)
                   : effect.value;
    case Shown::Least: return effect.span.empty() ? 0 : effect.span.front();
    case Shown::Most: return effect.span.empty() ? 0 : effect.span.back();
    case Shown::Healing:
        return effect.kind == 6 ? cut(effect.coefficient * static_cast<float>(restorationOf(user)))
               : effect.kind == 9 ? drawn
                                  : effect.value;
    case Shown::Seconds: return effect.ticks / TICKS_PER_SECOND;
    case Shown::Period: return effect.periodTicks / TICKS_PER_SECOND;
    case Shown::Count: return effect.count;
    case Shown::Level: return raiseLevel(14, effect.value);
    default: return 0;
    }
}

}  // namespace

KindLook kindLook(const FightState&, const Fighter& user, const Effect& effect) {
    if (const RaiseRow* const raise = raiseRow(effect.kind)) {
        const bool isLoss = isLossOf(raise->raise, effect.value);
        const std::string picture = raisePicture(raise->raise, effect.value);
        return {isLoss ? HitLook::Debuff : HitLook::Buff, picture,
                groundOf(isLoss ? kDebuff : kBuff, user, effect), picture};
    }
    const Row* const row = rowOf(effect.kind);
    if (!row) {
        return {};
    }
    const bool hasGround = !row->needsRange || !effect.range.is(Shape::All);
    return {row->hit,
            isHarm(effect.kind) ? attackFile(user, effect)
                                : fileOf(row->effect, isAnimation(row->hit) ? ".ssd" : ".png"),
            hasGround ? groundOf(row->ground, user, effect) : std::string(),
            fileOf(row->icon, ".png")};
}

std::string kindLabel(const FightState& fight, const Fighter& user, const Effect& effect,
                      int drawn) {
    if (const RaiseRow* const raise = raiseRow(effect.kind)) {
        return (std::string(raise->name ? raise->name->get() : raise->plainName)) +
               formatText(texts::SKILL_MESSAGE_FORMAT_FLUCTUATION.get(),
                          raiseLevel(raise->raise, effect.value));
    }
    const Row* const row = rowOf(effect.kind);
    if (!row || !row->text) {
        return {};
    }
    const std::string format = row->text->get();
    if (row->shown[0] == Shown::Factor) {
        return formatText(format, effect.gaugeShare);
    }
    const auto number = [&](size_t place) {
        return shownNumber(fight, user, effect, row->shown[place], drawn);
    };
    return row->shown[0] == Shown::Nothing   ? format
           : row->shown[1] == Shown::Nothing ? formatText(format, number(0))
           : row->shown[2] == Shown::Nothing ? formatText(format, number(0), number(1))
                                             : formatText(format, number(0), number(1), number(2));
}

SkillWords skillWords(const FightState& fight, const Fighter& user, const Skill& skill) {
    const FighterDescription& described = *user.description;
    // A super skill goes by the name of the usual one.
    const bool isSuper = &skill == described.superSkill.get();
    const int id = !isSuper ? skill.id : user.activeSkill() ? user.activeSkill()->id : 0;
    const auto info = user.isCaptain ? SkillInfo::piratesGpAbilityOfEffect(id)
                                     : SkillInfo::piratesActiveSkillOfEffect(id);
    SkillWords words;
    if (info) {
        words = {info->name, user.isCaptain ? info->effectDescription : info->description};
    } else if (const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
                   described.characterId)) {
        words.name = character->name;
    }
    if (isSuper) {
        const auto super = MstPiratesSuperActiveSkillModel::getModel(skill.id);
        words.text = super ? super->effectDescription.value() : "";
    }
    if (words.text.empty()) {
        for (const Effect& effect : skill.effects) {
            words.text += (words.text.empty() ? "" : "\n") + kindLabel(fight, user, effect, 0);
        }
    }
    return words;
}

std::string actIcon(const std::vector<Effect>& effects) {
    return !effects.empty() && isInstantHealing(effects.front().kind)
               ? "pbattle_SPaction_icon_cure.png"
               : std::string();
}

}  // namespace arenafight
