/*
 * Translates the kind of an effect into what the player sees and reads: the way it hits, its
 * animation files, its icon and its label. Two tables carry most of this, kRaises for the kinds
 * that raise a value and kRows for the others; kindLook and kindLabel both try the raises first
 * and then the rows. File names are put together from parts, with the user's team and type and the
 * effect's range mixed in. skillWords prefers the texts of the master data and builds a
 * description from kindLabel when there is none.
 */
#include "scenes/arenafight/KindLook.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "arenafight/data/SkillKinds.h"
#include "arenafight/rules/Cut.h"
#include "arenafight/rules/HarmKinds.h"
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
    // Has to stay first: places left out of a row become zero, which is this value, and kindLabel
    // takes it as the end of the numbers.
    Nothing,
    // Recognised in the first place of a row only, since it is printed as a fraction and does not
    // pass through shownNumber.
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

// One kind of effect with its look and label. Rows are found by their kind, so their order is
// free, but of two with the same kind only the first would be used.
struct Row {
    int kind;
    HitLook hit;
    // Stays empty where the file comes from elsewhere, as for the attacks, whose animation depends
    // on the user.
    const char* effect;
    // Unlike the effect and the icon, this name gets no "zurovez_eraro_" before it; groundOf only
    // adds shape and size.
    const char* ground;
    // The ground is shown only where the effect has a range.
    bool needsRange;
    const char* icon;
    // Null for kinds without a label; kindLabel then gives an empty string.
    const Text* text;
    // The numbers in the order in which the format takes them: Poison gives a count and then
    // seconds.
    std::array<Shown, 3> shown{};
};

using H = HitLook;
namespace K = SkillKinds;
// fileOf and groundOf turn this into an empty file name instead of a bare prefix or ending.
constexpr const char* kNone = "";
constexpr const char* kAttack = "lite_attack";
constexpr const char* kCure = "lite_cure";
constexpr const char* kBuff = "lite_buff";
constexpr const char* kDebuff = "lite_debuff";

// Names are those between "zurovez_eraro_" and their endings.
// clang-format off
const Row kRows[] = {
    {K::Harm, H::Attack, kNone, kAttack, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK, {Shown::Factor}},
    {K::FixedHarm, H::Attack, kNone, kAttack, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_FIXED, {Shown::Harm}},
    {K::HarmByHealth, H::Attack, kNone, kAttack, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_PERCENT, {Shown::Percent}},
    {K::DrawnHarm, H::Attack, kNone, kAttack, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_RANDOM, {Shown::Least, Shown::Most}},
    {K::PaidHarm, H::Attack, kNone, kAttack, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_COEFFICIENT_CONSUMED_HP, {Shown::Harm}},
    {K::PiercingHarm, H::Attack, kNone, kAttack, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_ATTACK_WITH_ARMOR_PENETRATION, {Shown::Factor}},
    {K::DividedHarm, H::Attack, kNone, kAttack, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_DISTRIBUTED_ATTACK, {Shown::Factor}},
    {K::FixedDividedHarm, H::Attack, kNone, kAttack, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_DISTRIBUTED_ATTACK_FIXED, {Shown::Harm}},
    {K::Healing, H::Cure, "cure_single", kCure, false, "effect_icon_cure",
     &texts::SKILL_MESSAGE_FORMAT_HEALING, {Shown::Healing}},
    {K::FixedHealing, H::Cure, "cure_single", kCure, false, "effect_icon_cure",
     &texts::SKILL_MESSAGE_FORMAT_HEALING, {Shown::Healing}},
    {K::HealingByHealth, H::Cure, "cure_single", kCure, false, "effect_icon_cure",
     &texts::SKILL_MESSAGE_FORMAT_HEALING_PERCENT, {Shown::Percent}},
    {K::DrawnHealing, H::Cure, "cure_single", kCure, false, "effect_icon_cure",
     &texts::SKILL_MESSAGE_FORMAT_HEALING_RANDOM, {Shown::Healing}},
    {K::FillGauge, H::GaugeUp, "Character_special_gauge_buff", kCure, true, "effect_icon_special_cure",
     &texts::SKILL_MESSAGE_FORMAT_SKILLGAUGE_CHARGE, {Shown::Percent}},
    {K::Bind, H::Plain, "Character_effect_action_cancel_in", kDebuff, true, "effect_icon_action_cancel",
     &texts::SKILL_MESSAGE_FORMAT_ACTBIND, {Shown::Seconds}},
    {K::BindSkill, H::Plain, "Character_effect_lite_contain", kDebuff, true, "effect_icon_special_cancel",
     &texts::SKILL_MESSAGE_FORMAT_ACTIVESKILLBIND, {Shown::Seconds}},
    {K::Paralyse, H::Plain, "attack_paralysis", kDebuff, true, "effect_icon_paralysis",
     &texts::SKILL_MESSAGE_FORMAT_PARALYZE, {Shown::Seconds}},
    {K::Taunt, H::Taunt, kNone, kDebuff, true, "effect_icon_taunt",
     &texts::SKILL_MESSAGE_FORMAT_PROVOCATION, {Shown::Seconds}},
    {K::EndParalysis, H::Relief, kNone, kCure, true, "effect_icon_paralysis",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_PARALYZE, {Shown::Seconds}},
    {K::EndBind, H::Relief, kNone, kCure, true, "effect_icon_action_cancel",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_ACTBIND, {Shown::Seconds}},
    {K::EndSkillBind, H::Relief, kNone, kCure, true, "effect_icon_special_cancel",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_ACTIVESKILLBIND, {Shown::Seconds}},
    {K::EndTaunt, H::Relief, kNone, kCure, true, "effect_icon_taunt",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_PROVOCATION, {Shown::Seconds}},
    {K::Poison, H::Plain, "Character_effect_continue_damage", kDebuff, true, "effect_icon_continue_damage",
     &texts::SKILL_MESSAGE_FORMAT_DOT, {Shown::Count, Shown::Seconds}},
    {K::EndPoison, H::Relief, kNone, kCure, true, "effect_icon_continue_damage",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_DOT, {Shown::Seconds}},
    {K::DrainGauge, H::GaugeDown, "Character_special_gauge_debuff", kDebuff, true, "effect_icon_special_cure",
     &texts::SKILL_MESSAGE_FORMAT_SKILLGAUGE_CHARGE_DISCHARGE, {Shown::Percent}},
    {K::ActFirst, H::Buff, kNone, kBuff, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_ACTION_ORDER_TO_FIRST},
    {K::HalveValues, H::Debuff, "effect_icon_half_status", kDebuff, true, "effect_icon_half_status",
     &texts::SKILL_MESSAGE_FORMAT_STATUS_TO_HALF, {Shown::Seconds}},
    {K::Stance, H::Plain, "Character_effect_counter", kBuff, true, "effect_icon_counter",
     &texts::SKILL_MESSAGE_FORMAT_COUNTER, {Shown::Seconds}},
    {K::HealingOverTime, H::HealingOverTime, kNone, kCure, false, "effect_icon_continue_heal",
     nullptr},
    {K::FixedHealingOverTime, H::HealingOverTime, kNone, kCure, false, "effect_icon_continue_heal",
     &texts::SKILL_MESSAGE_FORMAT_HEALING_PERIOD, {Shown::Healing, Shown::Period, Shown::Seconds}},
    {K::HealingOverTimeByHealth, H::HealingOverTime, kNone, kCure, false, "effect_icon_continue_heal",
     nullptr},
    {K::DrawnHealingOverTime, H::HealingOverTime, kNone, kCure, false, "effect_icon_continue_heal",
     nullptr},
    {K::CancelGains, H::Cancelling, "Character_effect_cancel", kNone, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_BUFF},
    {K::CancelLosses, H::Cancelling, "Character_effect_cancel", kNone, false, kNone,
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_DEBUFF},
    {K::Confuse, H::Confusion, "Character_effect_confusion", kBuff, true, "effect_icon_confusion",
     &texts::SKILL_MESSAGE_FORMAT_CONFUSION, {Shown::Seconds}},
    {K::EndHalving, H::Relief, kNone, kCure, true, "effect_icon_half_status",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_STATUS_TO_HALF, {Shown::Seconds}},
    {K::Shield, H::Shield, kNone, kBuff, true, "effect_icon_barrier",
     &texts::SKILL_MESSAGE_FORMAT_SHIELD, {Shown::Level, Shown::Seconds}},
    {K::ThrowOut, H::Attack, "blow_single", kDebuff, true, "effect_icon_exit",
     &texts::SKILL_MESSAGE_FORMAT_FORCEDEXIT, {Shown::Seconds}},
    {K::BindHealing, H::Plain, "Character_effect_cure_waste", kDebuff, true, "effect_icon_cure_waste",
     &texts::SKILL_MESSAGE_FORMAT_HEALING_BIND, {Shown::Seconds}},
    {K::EndHealingBind, H::Relief, kNone, kCure, true, "effect_icon_cure_waste",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_HEALING_BIND, {Shown::Seconds}},
    {K::FirstAvoidance, H::Buff, "effect_icon_avoid_ratio_damage", kBuff, false, "effect_icon_avoid_ratio_damage",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_PERCENT_DAMAGE, {Shown::Seconds}},
    {K::FirstAvoidance + 1, H::Buff, "effect_icon_avoid_fixed_damage", kBuff, false, "effect_icon_avoid_fixed_damage",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_FIXED_DAMAGE, {Shown::Seconds}},
    {K::FirstAvoidance + 2, H::Buff, "effect_icon_avoid_penetration_damage", kBuff, false, "effect_icon_avoid_penetration_damage",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_ARMOR_PENETRATION_DAMAGE, {Shown::Seconds}},
    {K::FirstAvoidance + 3, H::Buff, "effect_icon_avoid_action_cancel", kBuff, false, "effect_icon_avoid_action_cancel",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_ACTBIND, {Shown::Seconds}},
    {K::FirstAvoidance + 4, H::Buff, "effect_icon_avoid_special_cancel", kBuff, false, "effect_icon_avoid_special_cancel",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_ACTIVESKILLBIND, {Shown::Seconds}},
    {K::FirstAvoidance + 5, H::Buff, "effect_icon_avoid_paralysis", kBuff, false, "effect_icon_avoid_paralysis",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_PARALYZE, {Shown::Seconds}},
    {K::FirstAvoidance + 6, H::Buff, "effect_icon_avoid_half_status", kBuff, false, "effect_icon_avoid_half_status",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_STATUS_TO_HALF, {Shown::Seconds}},
    {K::FirstAvoidance + 7, H::Buff, "effect_icon_avoid_exit", kBuff, false, "effect_icon_avoid_exit",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_FORCEDEXIT, {Shown::Seconds}},
    {K::FirstAvoidance + 8, H::Buff, "effect_icon_avoid_continue_damage", kBuff, false, "effect_icon_avoid_continue_damage",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_DAMAGE_ON_TIME, {Shown::Seconds}},
    {K::FirstAvoidance + 9, H::Buff, "effect_icon_avoid_confusion", kBuff, false, "effect_icon_avoid_confusion",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_CONFUSION, {Shown::Seconds}},
    {K::FirstAvoidance + 10, H::Buff, "effect_icon_avoid_cure_waste", kBuff, false, "effect_icon_avoid_cure_waste",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_HEALING_BIND, {Shown::Seconds}},
    {K::FirstAvoidance + 11, H::Buff, "effect_icon_avoid_delay_ct", kBuff, false, "effect_icon_avoid_delay_ct",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_SKILLGAUGE_DISCHARGE, {Shown::Seconds}},
    {K::LastAvoidance, H::Buff, "effect_icon_avoid_debuff", kBuff, false, "effect_icon_avoid_debuff",
     &texts::SKILL_MESSAGE_FORMAT_AVOID_DEBUFF, {Shown::Seconds}},
    {K::EndConfusion, H::Relief, kNone, kCure, true, "effect_icon_confusion",
     &texts::SKILL_MESSAGE_FORMAT_OBLITERATE_CONFUSION, {Shown::Seconds}},
};
// clang-format on

// What the kinds from 11 to 21 raise, and how that is called.
struct RaiseRow {
    int raise;
    // Null where no text resource is used; plainName is then shown instead.
    const Text* name;
    const char* plainName = "";
};

// Found by position, not by search, so there must be one row for each kind, in order. Raise 3 is
// missing, so the raise is not simply the kind less a constant: kind 12 has raise 2, but kind 13
// has raise 4.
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

// Null means that the kind raises nothing and belongs to kRows. If LastRaise grew without a new
// row, the index would run past the table.
const RaiseRow* raiseRow(int kind) {
    return kind >= K::FirstRaise && kind <= K::LastRaise ? &kRaises[kind - K::FirstRaise] : nullptr;
}

const Row* rowOf(int kind) {
    const Row* const row = std::ranges::find(kRows, kind, &Row::kind);
    return row == std::end(kRows) ? nullptr : row;
}

// With "effect_icon_cure" and ".png" this gives "zurovez_eraro_effect_icon_cure.png"; an empty
// name stays empty, so callers can test for it.
std::string fileOf(const char* name, const char* ending) {
    return *name ? std::string("zurovez_eraro_") + name + ending : std::string();
}

// Gains and losses name a picture that is put into a badge, hence ".png" for them and ".ssd" for
// the rest.
bool isAnimation(HitLook hit) {
    return hit != HitLook::Buff && hit != HitLook::Debuff;
}

// A single target is struck as the user's type strikes.
std::string attackFile(const Fighter& user, const Effect& effect) {
    // The place in this list is the type of the user; the empty first entry stands for types
    // without an animation.
    constexpr std::array<const char*, 9> kTypes{"",        "blow",     "slash",    "pile",  "shot",
                                                "freedom", "ambition", "polymath", "strong"};
    constexpr int kShots[]{900, 910};
    // An effect with more targets, or without a limit on them, is always struck as type 1. An
    // unset random is not equal to 1 either.
    const int type = effect.whom.random == 1 ? user.description->type : 1;
    // Types 900 and 910 lie far outside the list and are led to "shot" at place 4.
    const bool isShot = std::ranges::find(kShots, type) != std::end(kShots);
    const size_t index = isShot ? 4
                         : type >= 1 && type < static_cast<int>(kTypes.size())
                             ? static_cast<size_t>(type)
                             : 0;
    // Type 2 gives "zurovez_eraro_slash_single.ssd" for the own team and
    // "zurovez_eraro_slash_reverse_single.ssd" for the other. Place 0 gives no file at all.
    return index == 0 ? std::string()
                      : std::string("zurovez_eraro_") + kTypes[index] +
                            (user.team == Team::Own ? "_single.ssd" : "_reverse_single.ssd");
}

// The ground's animations come in sizes, and lines in two directions.
std::string groundOf(const std::string& base, const Fighter& user, const Effect& effect) {
    const Range& range = effect.range;
    const bool isLine = range.is(Shape::Ahead) || range.is(Shape::Aside);
    // No ground is shown for a missing name, for lines that do no harm, for effects on the user
    // himself, or where random is 1 or negative. An unset random does not stand in the way, nor
    // does one of 0 or of 2 and more.
    if (base.empty() || (isLine && !isHarm(effect.kind)) || effect.whom.isSelf ||
        (effect.whom.random && (*effect.whom.random == 1 || *effect.whom.random < 0))) {
        return {};
    }
    // The ground of the whole field has neither size nor direction, so it leaves before the reach
    // is looked at.
    if (range.is(Shape::All)) {
        return base + "_all";
    }
    // Lines need a longer reach for the same size. A reach of 2.5 is medium for a line but already
    // large for other shapes.
    const float large = isLine ? 3.1f : 2.4f;
    const float medium = isLine ? 2.1f : 1.5f;
    const std::string shape = range.is(Shape::Ahead)   ? "_Vertical"
                              : range.is(Shape::Aside) ? "_side"
                                                       : "";
    // Only lines depend on the side from which they start. A harm of the other team straight ahead
    // with a reach of 1 gives "lite_attack_Vertical_enemy_S", while showHits adds the half and the
    // ending.
    return base + shape + (isLine && user.team == Team::Other ? "_enemy" : "") +
           (range.reach >= large    ? "_L"
            : range.reach >= medium ? "_M"
                                    : "_S");
}

// Works out one whole number for a label. drawn is a healing that the caller has already drawn by
// lot, and matters for DrawnHealing alone.
int shownNumber(const FightState&, const Fighter& user, const Effect& effect, Shown shown,
                int drawn) {
    constexpr double kPercent = 100;
    switch (shown) {
    // Rounding is needed because a share such as 0.29f is slightly too small: times 100 it is
    // 28.999999, which a plain cast would turn into 28.
    case Shown::Percent: return static_cast<int>(std::lround(effect.gaugeShare * kPercent));
    // A harm paid for with health depends on the user and has to be worked out; the other kinds
    // carry theirs in value.
    case Shown::Harm: return effect.kind == K::PaidHarm ? paidHarm(user, effect) : effect.value;
    // The first and last entries serve as the limits, and an empty span gives 0 instead of reading
    // an entry that is not there.
    case Shown::Least: return effect.span.empty() ? 0 : effect.span.front();
    case Shown::Most: return effect.span.empty() ? 0 : effect.span.back();
    case Shown::Healing:
        // Plain healing grows with the user's restoration, so the number holds for this fighter as
        // he is now. Fixed healings show their value as it stands.
        return effect.kind == K::Healing
                   ? cut(effect.coefficient * static_cast<float>(restorationOf(user)))
               : effect.kind == K::DrawnHealing ? drawn
                                                : effect.value;
    // Parts of a second are dropped, so one and a half seconds are shown as 1.
    case Shown::Seconds: return effect.ticks / TICKS_PER_SECOND;
    case Shown::Period: return effect.periodTicks / TICKS_PER_SECOND;
    case Shown::Count: return effect.count;
    // Shield is the only row that shows a level, so the first argument can be fixed.
    case Shown::Level: return raiseLevel(14, effect.value);
    default: return 0;
    }
}

}  // namespace

// Gives the hit, the effect's file, the ground and the icon, in this order. A kind found in
// neither table gets a default look.
KindLook kindLook(const FightState&, const Fighter& user, const Effect& effect) {
    if (const RaiseRow* const raise = raiseRow(effect.kind)) {
        // The same raise can be good or bad depending on its value, so gain or loss is asked here
        // and not kept in the table. It also chooses the ground.
        const bool isLoss = isLossOf(raise->raise, effect.value);
        const std::string picture = raisePicture(raise->raise, effect.value);
        // The picture is used twice, once for the badge over the target and once as the icon.
        return {isLoss ? HitLook::Debuff : HitLook::Buff, picture,
                groundOf(isLoss ? kDebuff : kBuff, user, effect), picture};
    }
    const Row* const row = rowOf(effect.kind);
    if (!row) {
        return {};
    }
    // Where a row needs a range, an effect on the whole field has no ground: Bind on all shows
    // none, but Harm on all gives "lite_attack_all".
    const bool hasGround = !row->needsRange || !effect.range.is(Shape::All);
    return {row->hit,
            isHarm(effect.kind) ? attackFile(user, effect)
                                : fileOf(row->effect, isAnimation(row->hit) ? ".ssd" : ".png"),
            hasGround ? groundOf(row->ground, user, effect) : std::string(),
            fileOf(row->icon, ".png")};
}

// Writes one effect as a line of text. The numbers come from shownNumber, in the order given by
// the row; drawn is handed through to it.
std::string kindLabel(const FightState& fight, const Fighter& user, const Effect& effect,
                      int drawn) {
    if (const RaiseRow* const raise = raiseRow(effect.kind)) {
        // A raise is written as its name followed by its level, without a text for each kind.
        return (std::string(raise->name ? raise->name->get() : raise->plainName)) +
               formatText(texts::SKILL_MESSAGE_FORMAT_FLUCTUATION.get(),
                          raiseLevel(raise->raise, effect.value));
    }
    const Row* const row = rowOf(effect.kind);
    if (!row || !row->text) {
        return {};
    }
    const std::string format = row->text->get();
    // Handled before the rest because the factor is formatted as a fraction, whereas number()
    // gives whole numbers.
    if (row->shown[0] == Shown::Factor) {
        return formatText(format, effect.gaugeShare);
    }
    const auto number = [&](size_t place) {
        return shownNumber(fight, user, effect, row->shown[place], drawn);
    };
    // The first place with Nothing ends the list, so a row must not leave a gap. ActFirst has no
    // numbers and returns its text untouched; FixedHealingOverTime fills all three places.
    return row->shown[0] == Shown::Nothing   ? format
           : row->shown[1] == Shown::Nothing ? formatText(format, number(0))
           : row->shown[2] == Shown::Nothing ? formatText(format, number(0), number(1))
                                             : formatText(format, number(0), number(1), number(2));
}

// Lists the pictures of the raises that a cancelling effect can take away. An effect names only
// the raises, so a value of 1 or -1 is made up to get the rising or the falling picture.
std::vector<std::string> cancelledPictures(const Effect& effect) {
    std::vector<std::string> pictures;
    for (const int raise : effect.raises) {
        const bool isMiss = raise == static_cast<int>(Raise::Miss);
        // For Miss the signs are turned round. CancelGains asks for 1 with other raises and -1
        // with Miss; CancelLosses asks for -1 and 1.
        const int value = (effect.kind == K::CancelGains) == isMiss ? -1 : 1;
        // Raises without a picture are left out, so the list may be shorter than that of the
        // raises, or empty.
        if (std::string picture = raisePicture(raise, value); !picture.empty()) {
            pictures.push_back(std::move(picture));
        }
    }
    return pictures;
}

// Finds name and description of a skill in steps: the master data first, then the character's
// name, and at last a text built from the effects.
SkillWords skillWords(const FightState& fight, const Fighter& user, const Skill& skill) {
    const FighterDescription& described = *user.description;
    // A super skill goes by the name of the usual one.
    const bool isSuper = &skill == described.superSkill.get();
    // A super skill whose user has no active skill gets id 0.
    const int id = !isSuper ? skill.id : user.activeSkill() ? user.activeSkill()->id : 0;
    const auto info = user.isCaptain ? SkillInfo::piratesGpAbilityOfEffect(id)
                                     : SkillInfo::piratesActiveSkillOfEffect(id);
    SkillWords words;
    if (info) {
        // A captain's ability and a usual skill keep their description in different fields.
        words = {info->name, user.isCaptain ? info->effectDescription : info->description};
    } else if (const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
                   described.characterId)) {
        words.name = character->name;
    }
    // Has to come after the name is set, as it replaces the usual skill's description but keeps
    // the name. A missing entry clears the text, which leads to the labels below.
    if (isSuper) {
        const auto super = MstPiratesSuperActiveSkillModel::getModel(skill.id);
        words.text = super ? super->effectDescription.value() : "";
    }
    if (words.text.empty()) {
        // One line for each effect, with the break put before all but the first. Nothing has been
        // drawn yet, so 0 is passed for drawn.
        for (const Effect& effect : skill.effects) {
            words.text += (words.text.empty() ? "" : "\n") + kindLabel(fight, user, effect, 0);
        }
    }
    return words;
}

// The first effect alone decides: an act that harms first and heals afterwards gets no icon, and
// neither does one without effects.
std::string actIcon(const std::vector<Effect>& effects) {
    return !effects.empty() && isInstantHealing(effects.front().kind)
               ? "pbattle_SPaction_icon_cure.png"
               : std::string();
}

}  // namespace arenafight
