/*
 * Works out which animations and marks an icon shows for a state, as file names together with the
 * pictures to put in place of the dummies in them. lookOf() chooses the coming and staying
 * animations by kind, and marksOf() adds what lies over them: rising lines, shields, other states
 * or those whom the state concerns. Where several things are shown in turn, the step picks one,
 * and stepsOf() tells how many there are. subjectOf() sums up the fields whose change makes an
 * icon be built anew. Nothing is kept here between calls; all goes by the state and step passed
 * in.
 */
#include "battle/signs/StateLook.h"

#include <algorithm>
#include <array>
#include <initializer_list>
#include <utility>

#include "battle/actors/AbnormalState.h"
#include "battle/data/Contains.h"
#include "battle/data/StatePictures.h"
#include "battle/rules/Slots.h"
#include "battle/rules/StateEnds.h"
#include "framework/core/TextFormat.h"

namespace Quest {
namespace {

using K = StateKind;

constexpr const char* kAnyDamageCut = "state_icon_damagecut_allcolor_wait.ssd";
// Attributes count from 1 to 5, with 0 for all of them; types have ten words after the empty first
// one. whomMark() takes a list of this length to name all of them.
constexpr int kAllAttributes = 5;
constexpr int kAllTypes = 10;

bool isOneOf(K kind, std::initializer_list<K> kinds) {
    return contains(kinds, kind);
}

bool cutsDamage(K kind) {
    return isOneOf(kind, {K::DamageCut, K::EnemyDamageCut, K::CountedDamageCut});
}

// Those that name other states in their icon.
bool isAboutStates(K kind) {
    return isOneOf(kind, {K::AilmentDamageUp, K::EnemyAilmentDamageUp, K::ImmunityExcept,
                          K::SecondAilmentDamageUp});
}

// Against several states, for a whole side.
bool isImmunity(K kind) {
    return isOneOf(kind, {K::PartyImmunity, K::EnemyImmunity});
}

// mainMark() and stepsOf() both go through here, so the steps are counted on the same list that
// the mark is chosen from. The reference points into the state and lasts no longer than it.
const std::vector<int>& statesIn(const AbnormalState& state) {
    return state.abnormalState == K::Pressure ? state.targetAbnormalTypes : state.badStates;
}

// Numbers outside 0 to 5, negative ones too, come out as the word for all, since wordOf() falls
// back to its first entry.
const char* wordOfAttribute(int attribute) {
    return wordOf(static_cast<Attribute>(attribute));
}

const char* wordOfType(int type) {
    constexpr std::array<const char*, CHARACTER_TYPE_COUNT> kWords{
        "",         "fight",    "slash",  "blow",      "shoot",    "freedom",
        "ambition", "polymath", "strong", "reinforce", "evolution"};
    return kWords[static_cast<size_t>(typeIndex(static_cast<CharacterType>(type)))];
}

std::string pictureOfSlot(int code) {
    return formatText("quest_effect_slot_%s.png", wordOf(slotOf(code, Attribute::None)));
}

// ---- icons that show what they are about ----

StateLook plainLook(const std::string& name, const RZSSTextureChangeData& changes = {}) {
    // Both files share the changes, so a picture put in while the icon comes is still there when
    // it stays. The name state_icon_a stands for state_icon_a.ssd and state_icon_a_wait.ssd.
    return {{name + ".ssd", changes}, {name + "_wait.ssd", changes}};
}

// The sign of the value chooses the file, with 0 counting as favourable. The waiting file goes by
// the number of slots: three give _wait_3, and an empty list still gives _wait_1. The dummies
// count from 0 here, while the cycles below count from 1.
StateLook favouredSlots(const AbnormalState& state) {
    const std::string name =
        state.value < 0 ? "state_icon_unfavorable_other" : "state_icon_favorable_other";
    RZSSTextureChangeData changes;
    for (size_t i = 0; i < state.slots.size(); ++i) {
        changes.emplace_back(formatText("quest_effect_slot_dummy_%d.png", i),
                             pictureOfSlot(state.slots[i]));
    }
    return {{name + ".ssd", changes},
            {formatText("%s_wait_%d.ssd", name, std::max<size_t>(1, state.slots.size())), changes}};
}

RZSSTextureChangeData slotAndArrow(const AbnormalState& state, size_t step) {
    if (state.slots.empty()) {
        return {};
    }
    // The step may be past the end if the list has become shorter, and then the first slot is
    // shown.
    const int code = state.slots[step < state.slots.size() ? step : 0];
    const Slot slot = slotOf(code, Attribute::None);
    // Power to Intellect must stay next to each other in the enum, as this range tells slots of an
    // attribute from others. The two sorts fill different dummies.
    const bool isOfAttribute = slot >= Slot::Power && slot <= Slot::Intellect;
    return {{"state_icon_211_skill_arrow_dummy.png", state.isDebuff
                                                         ? "state_icon_211_skill_arrow_down.png"
                                                         : "state_icon_211_skill_arrow_up.png"},
            {isOfAttribute ? "quest_effect_slot_dummy.png" : "quest_effect_slot_empty.png",
             pictureOfSlot(code)}};
}

RZSSTextureChangeData arrowOf(const AbnormalState& state) {
    const char* const way = state.value > 0 ? "up" : state.value < 0 ? "down" : "stay";
    return {{"state_icon_211_skill_arrow_dummy.png",
             formatText("state_icon_211_skill_arrow_%s.png", way)}};
}

// A number outside 1 to 5 shows attribute 1. Without the check, wordOfAttribute() would give the
// word for all.
RZSSTextureChangeData newAttribute(const AbnormalState& state) {
    const int attribute = state.altTrademark;
    return {{"quest_effect_slot_dummy_0.png",
             formatText("quest_effect_slot_%s.png", attribute > 0 && attribute <= kAllAttributes
                                                        ? wordOfAttribute(attribute)
                                                        : wordOfAttribute(1))}};
}

// The value is held between 0 and 99, so 150 shows as 99. 42 puts 4 into dummy02 and 2 into
// dummy01; 7 fills dummy01 alone, without a leading zero.
RZSSTextureChangeData twoDigits(const AbnormalState& state) {
    const int64_t number = std::clamp<int64_t>(state.value, 0, 99);
    const auto digit = [](int64_t value) {
        return formatText("quest_effect_limit_buff_number_%d.png", value);
    };
    RZSSTextureChangeData changes;
    if (number >= 10) {
        changes.emplace_back("quest_effect_limit_buff_number_dummy02.png", digit(number / 10));
    }
    changes.emplace_back("quest_effect_limit_buff_number_dummy01.png", digit(number % 10));
    return changes;
}

// Which types become which.
StateLook gainedTypes(const AbnormalState& state) {
    RZSSTextureChangeData changes;
    // Each change takes two neighbouring places, from and to, and a target of 0 means there is
    // none. With mainFrom {3} and mainTo 5, dummy1 gets picture 03 and dummy2 picture 05. When
    // from has no entry or several, one common picture stands for them.
    const auto add = [&changes](const std::vector<int>& from, int to, int place) {
        if (to == 0) {
            return;
        }
        const auto picture = [](int type) {
            return formatText("quest_effect_attribute_0%d.png", type);
        };
        changes.emplace_back(
            formatText("quest_effect_attribute_dummy%d.png", place),
            from.size() == 1 ? picture(from[0]) : "quest_effect_attribute_other.png");
        changes.emplace_back(formatText("quest_effect_attribute_dummy%d.png", place + 1),
                             picture(to));
    };
    add(state.mainFrom, state.mainTo, 1);
    add(state.subFrom, state.subTo, 3);
    const bool isMainOnly = state.mainTo != 0 && state.subTo == 0;
    const bool isSubOnly = state.mainTo == 0 && state.subTo != 0;
    return plainLook(isMainOnly  ? "state_icon_249_skill_1"
                     : isSubOnly ? "state_icon_249_skill_2"
                                 : "state_icon_249_skill_1_2",
                     changes);
}

// ---- marks ----

// Several attributes, types or slots, one after the other in one animation.
struct Cycle {
    RZSSTextureChangeData changes;
    size_t count = 0;

    void add(const std::string& icon, const std::string& particle) {
        ++count;
        changes.emplace_back(formatText("sub_icon_dummy_%d.png", count), icon);
        changes.emplace_back(formatText("sub_particle_dummy_%d.png", count), particle);
    }
    void addAttributes(const std::vector<int>& attributes) {
        for (const int attribute : attributes) {
            add(formatText("quest_effect_sub_%s.png", wordOfAttribute(attribute)),
                formatText("quest_effect_particle_%s.png", wordOfAttribute(attribute)));
        }
    }
    void addTypes(const std::vector<int>& types) {
        for (const int type : types) {
            add(formatText("quest_effect_sub_%s.png", wordOfType(type)),
                "quest_effect_particle_all.png");
        }
    }
    // The count chooses the file made for that many entries: two attributes and a type give
    // state_icon_cycle_sub_3.ssd.
    SignFile sign() const { return {formatText("state_icon_cycle_sub_%d.ssd", count), changes}; }
};

// One picture in each of so many places of an animation.
template <class Picture>
SignFile cycleOf(const char* file, const char* place, const std::vector<int>& values,
                 const Picture& picture) {
    // Both formats take a number: file the count of values, place the position from 1. Two slots
    // with the 275 formats give state_icon_cycle_275_sub_2.ssd, with its dummies 1 and 2 replaced.
    SignFile sign{formatText(file, values.size())};
    for (size_t i = 0; i < values.size(); ++i) {
        sign.changes.emplace_back(formatText(place, i + 1), picture(values[i]));
    }
    return sign;
}

bool restrictsPlaces(const Criteria& whom) {
    return !whom.positions.empty() || !whom.characterCosts.empty() ||
           !whom.characterRarities.empty() || !whom.characterGroups.empty();
}

// There are two ways to tell whom a state concerns. By match, the conditions become entries of one
// cycle; otherwise a single sign stands for them, and the cycle is used just for several
// attributes or several types.
SignFile whomMark(const AbnormalState& state) {
    const Criteria& whom = state.whom;
    const std::vector<int>& attributes = whom.trademarks;
    const std::vector<int>& types = whom.characterTypes;
    Cycle cycle;
    if (state.isByMatch()) {
        // One full list is enough for the sign of all, even when the other list names just a few.
        // AttributeAndTypePlus is kept out of this and has its attributes and types listed one by
        // one.
        if ((attributes.size() == kAllAttributes || types.size() == kAllTypes) &&
            state.abnormalState != K::AttributeAndTypePlus) {
            return {"sub_icon_all.ssd"};
        }
        cycle.addAttributes(attributes);
        cycle.addTypes(types);
        if (!whom.positions.empty() || !whom.characterGroups.empty()) {
            cycle.add("quest_effect_sub_onesection.png", "quest_effect_particle_all.png");
        }
        if (!whom.characterTags.empty()) {
            cycle.add("type_sub_icon_charatag.png", "quest_effect_particle_all.png");
        }
        return cycle.sign();
    }
    // Counts the sorts of condition, not their entries: two attributes alone make 1, while two
    // attributes and a tag make 2 and get the common sign.
    const int restrictions =
        !whom.characterTags.empty() + !attributes.empty() + !types.empty() + restrictsPlaces(whom);
    if (restrictions >= 2) {
        return {"sub_icon_as_particular.ssd"};
    }
    if (restrictsPlaces(whom)) {
        return {"sub_icon_part_enhance.ssd"};
    }
    if (!whom.characterTags.empty()) {
        return {"sub_icon_SuperCoopBoost.ssd"};
    }
    // At most one sort is left by now, so attributes and types can't both be filled.
    if (attributes.size() > 1 || types.size() > 1) {
        types.empty() ? cycle.addAttributes(attributes) : cycle.addTypes(types);
        return cycle.sign();
    }
    // Either one entry is left or none: {1} in the attributes gives sub_icon_red.ssd, and with
    // both lists empty attribute 0 gives sub_icon_all.ssd.
    return {formatText("sub_icon_%s.ssd", !types.empty()       ? wordOfType(types[0])
                                          : attributes.empty() ? wordOfAttribute(0)
                                                               : wordOfAttribute(attributes[0]))};
}

StateMark slotsMark(const AbnormalState& state) {
    Cycle cycle;
    for (const int code : state.slots) {
        cycle.add(formatText("popuptext_slot_%s.png", wordOf(slotOf(code, Attribute::None))),
                  "quest_effect_particle_slot.png");
    }
    return {.sign = cycle.sign(), .shift = {7, -7}, .scale = 0.7f, .repeats = true};
}

std::string attributePicture(const char* format, int attribute) {
    return formatText(format, wordOfAttribute(attribute));
}

// The shield of one attribute or of all, or those of several in turn.
SignFile shieldOf(const AbnormalState& state, const char* one, const char* several) {
    // lookOf() asks for the shield that comes and addShield() for the one that stays, each with
    // its own pair of files.
    const std::vector<int>& attributes = state.whom.trademarks;
    if (attributes.size() > 1) {
        return cycleOf(several, "damagecut_shield_dummy_%d.png", attributes, [](int attribute) {
            return attributePicture("quest_effect_shield_%s.png", attribute);
        });
    }
    // No attribute, or one outside 1 to 5, gives allcolor. The files use that word, where
    // wordOfAttribute() would say all.
    const int attribute = attributes.empty() ? 0 : attributes[0];
    return {formatText(one, attribute > 0 && attribute <= kAllAttributes
                                ? wordOfAttribute(attribute)
                                : "allcolor")};
}

void addShield(const AbnormalState& state, std::vector<StateMark>& marks) {
    const std::vector<int>& attributes = state.whom.trademarks;
    SignFile shield = shieldOf(state, "state_icon_damagecut_%s_wait.ssd",
                               "state_icon_damagecut_cycle_wait_%d.ssd");
    // The aura is replaced just in the cycle; for a single attribute the loop doesn't run. The
    // numbers have to match those of the shields, which count from 1 as well.
    for (size_t i = 0; attributes.size() > 1 && i < attributes.size(); ++i) {
        shield.changes.emplace_back(
            formatText("damagecut_aura_dummy_%d.png", i + 1),
            attributePicture("quest_effect_shield_aura_%s.png", attributes[i]));
    }
    marks.push_back({.sign = std::move(shield), .repeats = true});
    if (state.abnormalState == K::CountedDamageCut) {
        marks.push_back({.sign = {"state_icon_11_times_skill_wait.ssd"}, .repeats = true});
    }
}

void addRise(const std::vector<int>& attributes, std::vector<StateMark>& marks) {
    marks.push_back(
        {.sign = attributes.size() > 1
                     ? cycleOf("state_icon_cycle_rise_%d.ssd", "rise_line_dummy_%d.png", attributes,
                               [](int attribute) {
                                   return attributePicture("quest_effect_line_%s.png", attribute);
                               })
                 : attributes.empty()
                     ? SignFile{"sub_icon_rise_white.ssd"}
                     : SignFile{attributePicture("sub_icon_rise_%s.ssd", attributes[0])},
         .depth = 11});
}

// These get a rising line in marksOf(), but hasMark() has to let them through first. It lets
// SkillCooperation and EnemyBurn through just when tags or places restrict whom they concern.
bool rises(K kind) {
    return isOneOf(kind, {K::AttackUp,
                          K::HealingUp,
                          K::Evasion,
                          K::EnemyAttackUp,
                          K::EnemyEvasion,
                          K::AilmentDamageUp,
                          K::EnemyAilmentDamageUp,
                          K::Parry,
                          K::EnemyParry,
                          K::NoDelay,
                          K::NoPoison,
                          K::NoDeadlyPoison,
                          K::NoDefenseDown,
                          K::NoDamageUpPoison,
                          K::BaseAttackUp,
                          K::SkillCooperation,
                          K::EnemyBurn,
                          K::AutoActivate,
                          K::IndividualAttackUp,
                          K::WeakTypeInfluence,
                          K::SecondAilmentDamageUp,
                          K::RushAttackUp,
                          K::LastTapBaseAttack,
                          K::SecondAttackUp,
                          K::StreakAttackUp});
}

// The order counts. CaptainExchange is refused first, so tags or places can't give it a mark. Then
// those give a mark to a state of any other kind, and a few kinds depend on whether attributes or
// types are named. The rest go by the list.
bool hasMark(const AbnormalState& state) {
    const K kind = state.abnormalState;
    if (kind == K::CaptainExchange) {
        return false;
    }
    if (!state.whom.characterTags.empty() || restrictsPlaces(state.whom)) {
        return true;
    }
    if (isOneOf(kind, {K::SlotFactorUp, K::AdditionalDamage, K::EnemyDamageTakenUp,
                       K::SlotFactorChange, K::SecondSlotFactorUp})) {
        return !state.whom.trademarks.empty() || !state.whom.characterTypes.empty();
    }
    // The last condition keeps out an immunity whose list is empty, for which mainMark() would
    // have just K::None to show.
    return cutsDamage(kind) ||
           (rises(kind) && kind != K::SkillCooperation && kind != K::EnemyBurn) ||
           isOneOf(kind, {K::HealingDown,
                          K::AttackDown,
                          K::EnemyAttackDown,
                          K::SkillPenetration,
                          K::AttackPenetration,
                          K::SlotFavour,
                          K::AttributeInfluence,
                          K::NoBadSlots,
                          K::NoAttributeInfluence,
                          K::NoBlow,
                          K::SlotRateWithDamage,
                          K::NoInstantDeath,
                          K::LowChainAttackDown,
                          K::BuffIncrease,
                          K::HighChainAttackDown,
                          K::ImmunityExcept,
                          K::ChainByTiming,
                          K::DamageCutToAttack,
                          K::Pressure,
                          K::CriticalRate,
                          K::CriticalDamage,
                          K::AttributeAndTypePlus,
                          K::IgnoreEffective,
                          K::StoredLastTap,
                          K::EnemySlotDamageCut,
                          K::SpecificIcon,
                          K::SecondAttributeInfluence,
                          K::KeptSlots,
                          K::EnemyKeptSlots,
                          K::EnemyDamageCutToAttack,
                          K::CooperationSlots}) ||
           (isImmunity(kind) && !state.badStates.empty());
}

constexpr engine::Point kCorner{6, -6};

StateMark mainMark(const AbnormalState& state, size_t step) {
    constexpr float kLarge = 1.2f;
    const auto small = [](const char* file, engine::Point shift = {}) {
        return StateMark{.sign = {file}, .shift = shift, .scale = kLarge, .repeats = true};
    };
    const std::vector<int>& others = statesIn(state);
    // Emptiness is tested first because a remainder by 0 is undefined. The remainder also keeps a
    // step valid after the list got shorter: step 4 with three states gives entry 1.
    const K other = others.empty() ? K::None : static_cast<K>(others[step % others.size()]);
    switch (state.abnormalState) {
    case K::AilmentDamageUp:
    case K::EnemyAilmentDamageUp:
    case K::ImmunityExcept:
    case K::SecondAilmentDamageUp: {
        StateMark mark = small(picturesOf(other).mark, kCorner);
        mark.rotation = 30;
        return mark;
    }
    case K::Pressure:
        // smallLookOf() may give an empty name; StateIcon then gets no player for it and leaves
        // the mark out.
        return {.sign = {smallLookOf(other)},
                .shift = {10, -8},
                .rotation = 30,
                .scale = 0.6f,
                .repeats = true};
    case K::PartyImmunity:
    case K::EnemyImmunity:
        return {.sign = {smallLookOf(other)},
                .depth = 13,
                .shift = {8, -8},
                .scale = 0.65f,
                .repeats = true};
    case K::NoDelay: return small("sub_icon_clock.ssd", kCorner);
    case K::NoPoison: return small("sub_icon_poison.ssd", kCorner);
    case K::NoDeadlyPoison: return small("sub_icon_deadlypoison.ssd", kCorner);
    case K::NoDefenseDown: return small("sub_icon_guardbreak.ssd", kCorner);
    case K::NoDamageUpPoison: return small("sub_icon_damageup_poison.ssd", kCorner);
    case K::NoInstantDeath: return small("sub_icon_death_invalid.ssd", kCorner);
    case K::SlotRateWithDamage:
        return {.sign = {"sub_icon_everyturn_damage.ssd"}, .shift = kCorner, .repeats = true};
    case K::EnemySlotDamageCut:
    case K::KeptSlots:
    case K::EnemyKeptSlots: return slotsMark(state);
    case K::WeakTypeInfluence:
        return {.sign = cycleOf("state_icon_cycle_274_sub_%d.ssd", "sub_icon_dummy_274_%d.png",
                                state.characterWeakTypes,
                                [](int type) {
                                    return type > 0 && type <= 8
                                               ? formatText("quest_effect_attribute_0%d.png", type)
                                               : "quest_effect_attribute_all_274.png";
                                }),
                .shift = {0, 4},
                .repeats = true};
    default: return {.sign = whomMark(state), .repeats = true};
    }
}

}  // namespace

// The words are indexed by the slot's value and have to stay in the enum's order. Unlike with
// attributes there is no fallback, so the slot must be below SLOT_COUNT.
const char* wordOf(Slot slot) {
    constexpr std::array<const char*, SLOT_COUNT> kWords{
        "blank",   "red",           "green",    "blue",     "yellow",      "purple",
        "palsy",   "superobstacle", "poison",   "megabomb", "wa",          "sorbel",
        "rainbow", "gigant",        "obstacle", "meat",     "cooperation", "bomb"};
    return kWords[static_cast<size_t>(slot)];
}

const char* wordOf(Attribute attribute) {
    constexpr std::array kWords{"all", "red", "green", "blue", "yellow", "purple"};
    const auto number = static_cast<size_t>(attribute);
    return kWords[number < kWords.size() ? number : 0];
}

// Here just the kind is known, not the state, so a cut of damage can't show its attributes and
// gets the shield of all. A kind without a picture gives an empty name rather than a bare
// _wait.ssd, so that callers can tell.
std::string smallLookOf(StateKind state) {
    switch (state) {
    case K::DamageCut:
    case K::EnemyDamageCut:
    case K::CountedDamageCut: return kAnyDamageCut;
    case K::EnemyParalysis: return "state_icon_206_skill_wait.ssd";
    default: {
        const std::string picture = infoOf(state).picture;
        return picture.empty() ? picture : picture + "_wait.ssd";
    }
    }
}

std::string stillLookOf(const AbnormalState& state) {
    // The only one that has another for those whom it helps.
    return state.abnormalState == K::BlankSlots && !state.isDebuff
               ? "common_icon_218_skill_buff.png"
               : picturesOf(state.abnormalState).still;
}

StateLook lookOf(const AbnormalState& state, size_t step) {
    std::string name = infoOf(state.abnormalState).picture;
    switch (state.abnormalState) {
    // It comes as a shield; later the one that lies over it is all that is seen of it.
    case K::DamageCut:
    case K::EnemyDamageCut:
    case K::CountedDamageCut:
        // The coming shield is built from the attributes, but the staying animation is the kind's
        // own and has no _wait in its name. The lasting shield is a mark, from addShield().
        return {shieldOf(state, "state_icon_damagecut_%s.ssd", "state_icon_cycle_damagecut_%d.ssd"),
                {name + ".ssd"}};
    case K::SlotFavour: return favouredSlots(state);
    case K::TurnDamage: return plainLook(state.isDuplication ? name + "_double" : name);
    case K::BlankSlots: return plainLook(name + (state.isDebuff ? "_debuff" : "_buff"));
    case K::EnemyAttributeChange: return plainLook(name, newAttribute(state));
    case K::SlotFactorChange: return plainLook(name, slotAndArrow(state, step));
    case K::BuffLimit: return plainLook(name, twoDigits(state));
    case K::GainedTypes:
    case K::EnemyGainedTypes: return gainedTypes(state);
    case K::NextTurnByPerfect:
    case K::NextTurnByGreat:
    case K::NextTurnByGood:
    case K::NextTurnByPerfectCount:
    case K::NextTurnByGreatCount:
    case K::NextTurnByGoodCount:
    case K::SpecifiedTurn: return plainLook(state.isContinued ? name + "_add_plus" : name);
    default:
        // Resistances get an arrow by the sign of their value: 20 points up, -20 down, and 0 has a
        // picture of its own. The others need no changes.
        return plainLook(
            name, isResistance(state.abnormalState) ? arrowOf(state) : RZSSTextureChangeData());
    }
}

std::vector<StateMark> marksOf(const AbnormalState& state, size_t step) {
    const K kind = state.abnormalState;
    // Has to come before hasMark(), which turns this kind down.
    if (kind == K::CaptainExchange && state.isShift) {
        return {{.sign = {"state_icon_278_skill.ssd"}, .depth = 11}};
    }
    std::vector<StateMark> marks;
    if (!hasMark(state)) {
        return marks;
    }
    if (rises(kind)) {
        addRise(state.whom.trademarks, marks);
    }
    if (isOneOf(kind, {K::AttackUp, K::SecondAttackUp}) && state.count > 0) {
        marks.push_back({.sign = {"sub_icon_combo.ssd"}, .depth = 11});
    }
    // The shield takes the place of the main mark, so these kinds leave here.
    if (cutsDamage(kind)) {
        addShield(state, marks);
        return marks;
    }
    marks.push_back(mainMark(state, step));
    if (kind == K::ImmunityExcept) {
        marks.push_back(
            {.sign = {"sub_icon_210.ssd"}, .depth = 15, .shift = kCorner, .repeats = true});
    }
    if (kind == K::CooperationSlots) {
        SignFile slots = cycleOf("state_icon_cycle_275_sub_%d.ssd", "sub_icon_dummy_275_%d.png",
                                 state.slots, pictureOfSlot);
        for (size_t i = 1; i <= state.slots.size(); ++i) {
            slots.changes.emplace_back(formatText("sub_particle_dummy_%d.png", i),
                                       "quest_effect_particle_slot.png");
        }
        marks.push_back({.sign = std::move(slots), .shift = {-10, 7}, .repeats = true});
    }
    return marks;
}

// A running icon compares this number with the one it was built for. The 7 after each list marks
// its end: starting from 0, {1} and then an empty list give 1, 38, 1185, while an empty list and
// then {1} give 7, 218, 6765. Overflow just wraps, as size_t is unsigned, and isDebuff sits in the
// lowest bit before the lists are added.
size_t subjectOf(const AbnormalState& state) {
    size_t sum = static_cast<size_t>(state.value) * 2 + state.isDebuff;
    for (const std::vector<int>* list :
         {&state.badStates, &state.targetAbnormalTypes, &state.slots, &state.characterWeakTypes,
          &state.whom.trademarks, &state.whom.characterTypes}) {
        for (const int entry : *list) {
            sum = sum * 31 + static_cast<size_t>(entry);
        }
        sum = sum * 31 + 7;
    }
    return sum;
}

// An empty list gives 0, which StateIcon treats like 1, since it moves on just for more than one
// step. Three states in an immunity give 3 steps, so a full round takes 3 * 61 = 183 updates.
size_t stepsOf(const AbnormalState& state) {
    const K kind = state.abnormalState;
    return kind == K::SlotFactorChange                                      ? state.slots.size()
           : isAboutStates(kind) || isImmunity(kind) || kind == K::Pressure ? statesIn(state).size()
                                                                            : 1;
}

}  // namespace Quest
