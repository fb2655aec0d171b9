#include "battle/bars/ChipStates.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/bars/ChipActions.h"
#include "battle/bars/ExceedFile.h"
#include "battle/data/FirstOfType.h"
#include "battle/data/PassiveEffects.h"
#include "battle/passives/Guts.h"
#include "battle/rules/Attributes.h"
#include "battle/special/ExceedSkills.h"
#include "battle/special/Revivals.h"

namespace Quest {
namespace {

constexpr engine::Point kWholeChip{70, 31.5f};
constexpr engine::Point kAura{78, 30};
constexpr engine::Point kCorner{20, 43.5f};
constexpr engine::Point kFormation{73, 32};
constexpr engine::Point kExceed{100, 30};
constexpr const char* kCaptainActs = "leaderskill_captainattack_gauge.ssd";

// A captain's skill that saves the party once in a battle.
template <Rescue::Kind kind>
bool canRescue(const Battle& battle, const Actor& actor) {
    return holdsRescue(battle, actor, kind);
}

bool hasZemaZema(const Battle&, const Actor& actor) {
    return actor.uniqueParameter.zemaZemaTurns > 0 && !actor.isBlownAway();
}

bool isChangedBySkill(const Battle&, const Actor& actor) {
    return actor.uniqueAbnormalState.skillTransformTurns > 0 &&
           actor.uniqueAbnormalState.toyTurns <= 0;
}

// Those that a tap would let strike together by a skill, or by one's super cooperation.
bool mayJoin(const Battle& battle, const Actor& actor) {
    return !actor.isPartners && actor.status.tapOrder < 0 && canJoin(battle, actor);
}

template <ExceedStatus... statuses>
bool hasExceed(const Battle&, const Actor& actor) {
    return mayExceed(actor) && ((actor.exceedSkill().exceedSkillStatus == statuses) || ...);
}

// His skill keeps the party's good states from being taken, so often in a battle.
bool canKeepStates(const Actor& captain) {
    return std::ranges::any_of(captain.leaderSkill.effects, [&captain](const SkillEffect& effect) {
        return effect.is(CaptainEffect::KeepStates) &&
               effect.args.integer("limit") > captain.leaderSkill.obliterateCancelValue;
    });
}

struct Kind {
    bool (*lasts)(const Battle& battle, const Actor& actor);
    LastingPlayer::Look look;
    bool isOfPlayersTurn = false;
    // This picture takes the colour of the member's attribute.
    const char* coloured = nullptr;
    // Its files are named after the exceed skill.
    bool isOfExceed = false;
    // What has caused it is seen first.
    int delay = 0;
    // Whether it goes dark with the chip.
    bool goesDark = false;
};
const Kind kKinds[]{
    {[](const Battle&, const Actor& actor) {
         return actor.hasCaptainMark() && actor.uniqueAbnormalState.jumpTurns == 1;
     },
     {.place = kWholeChip, .loop = kCaptainActs, .depth = 31},
     true},
    {[](const Battle&, const Actor& actor) {
         return actor.hasCaptainMark() && actor.uniqueParameter.stealthTurns > 0 &&
                !actor.isBlownAway();
     },
     {.place = kWholeChip, .loop = kCaptainActs, .depth = 31},
     true},
    {[](const Battle&, const Actor& actor) {
         return actor.hasCaptainMark() && actor.uniqueAbnormalState.extraLeaderSkillTurns > 0 &&
                !actor.isBlownAway();
     },
     {.place = kWholeChip, .loop = kCaptainActs, .depth = 31},
     true},
    {[](const Battle&, const Actor& actor) { return actor.hasCaptainMark() && actor.isHungry(); },
     {.place = kWholeChip, .loop = kCaptainActs, .depth = 31},
     true},
    {hasZemaZema, {.place = kAura, .loop = "ui_effect_zemazema_aura.ssd", .depth = 19}, true},
    {hasZemaZema, {.place = kAura, .loop = "ui_effect_zemazema_frame.ssd", .depth = 10}, true},
    {.lasts = isChangedBySkill,
     .look = {.place = kAura, .loop = "special_attack_gear4_frame.ssd", .depth = 10},
     .goesDark = true},
    {.lasts = isChangedBySkill,
     .look = {.place = kAura,
              .loop = "special_attack_gear4_aura.ssd",
              .beginning = "special_attack_gear4_start.ssd",
              .depth = 19},
     .goesDark = true},
    {[](const Battle&, const Actor& actor) {
         return actor.uniqueAbnormalState.toyTurns <= 0 &&
                (actor.uniqueParameter.stealthCoolingTurns > 0 ||
                 actor.uniqueAbnormalState.combineCoolingTurns > 0);
     },
     {.place = kAura, .loop = "special_attack_dorritgeneral_aura_1_anim.ssd", .depth = 19}},
    {[](const Battle&, const Actor& actor) { return actor.abnormalState.fainted; },
     {.place = {79, 32},
      .loop = "lite_faint_ui_anime.ssd",
      .beginning = "lite_faint_ui_start_anime.ssd",
      .ending = "lite_faint_ui_break_anime.ssd",
      .depth = 34},
     false,
     nullptr,
     false,
     60},
    {canRescue<Rescue::Kind::Skill>,
     {.place = kCorner, .loop = "quest_effect_stateicon_welawela_anim.ssd", .depth = 42}},
    {canRescue<Rescue::Kind::Tolu>,
     {.place = kCorner + engine::Point{0, 10},
      .loop = "quest_effect_stateicon_l94.ssd",
      .depth = 42}},
    {canStandIn, {.place = kCorner, .loop = "ui_effect_82_leaderskill.ssd", .depth = 28}},
    {[](const Battle&, const Actor& actor) {
         return actor.leaderSkillEnabled && actor.hasCaptainMark() && !actor.isBlownAway() &&
                actor.abnormalState.leaderSkillBindTurns <= 0 && canKeepStates(actor);
     },
     {.place = kCorner, .loop = "quest_effect_stateicon_obliterate_cancel.ssd", .depth = 42}},
    {.lasts = [](const Battle& battle,
                 const Actor& actor) { return isExceeding(battle.fieldOf(actor), actor); },
     .look = {.place = {111, 14},
              .loop = "attribute_supernaturalization_activate_controller_icon_loop.ssd",
              .depth = 17},
     .coloured = "attribute_supernaturalization_activate_cutin_icon_small_",
     .goesDark = true},
    {.lasts = [](const Battle&, const Actor& actor) { return mayExchangeSkills(actor); },
     .look = {.place = {5, 34},
              .loop = "quest_ui_multiplecharacter_icon_on_anime.ssd",
              .beginning = "quest_ui_multiplecharacter_icon_blink_anime.ssd",
              .depth = 12},
     .goesDark = true},
    {.lasts = hasExceed<ExceedStatus::Wait, ExceedStatus::PreReady>,
     .look = {.place = kExceed, .loop = "standby_ctrl_normal_icon_loop.ssd", .depth = 31},
     .isOfExceed = true,
     .goesDark = true},
    {.lasts = hasExceed<ExceedStatus::Ready>,
     .look = {.place = kExceed,
              .loop = "standby_ctrl_icon_loop.ssd",
              .ending = "standby_ctrl_icon_vanish.ssd",
              .depth = 31},
     .isOfExceed = true,
     .goesDark = true},
    {mayJoin, {.place = {77, 34}, .loop = "lite_cooperation_aura.ssd", .depth = 44}, true},
    {[](const Battle& battle, const Actor& actor) { return battle.fieldOf(actor).isCombined(); },
     {.place = kFormation,
      .loop = "special_attack_dorritgeneral_flash_1_anim.ssd",
      .beginning = "special_attack_dorritgeneral_open_1_anim.ssd",
      .ending = "special_attack_dorritgeneral_close_1_anim.ssd",
      .depth = 43}},
    {[](const Battle& battle, const Actor& actor) {
         return battle.fieldOf(actor).status.fortressActive;
     },
     {.place = kFormation,
      .loop = "special_attack_mossgard_flash_1_anim.ssd",
      .beginning = "special_attack_mossgard_open_anim.ssd",
      .ending = "special_attack_mossgard_close_anim.ssd",
      .depth = 43}},
};
static_assert(std::size(kKinds) == ChipStates::KINDS);

}  // namespace

bool mayExchangeSkills(const Actor& actor) {
    return actor.isMultipleCharacter() && actor.hasDifferentChildAbility && actor.hasSkill &&
           actor.skill.remainingTurns <= 0;
}

void ChipStates::setColor(const engine::Color3& color) {
    m_color = color;
    for (size_t i = 0; i < KINDS; ++i) {
        if (kKinds[i].goesDark && m_players[i]) {
            m_players[i]->setColor(color);
        }
    }
}

bool ChipStates::isTakingForm() const {
    for (size_t i = 0; i < KINDS; ++i) {
        if (kKinds[i].lasts == isChangedBySkill && m_players[i] && m_players[i]->isBeginning()) {
            return true;
        }
    }
    return false;
}

void ChipStates::update(const Battle& battle, const Actor& actor, bool isPlayersTurn) {
    const Attribute attribute = actor.attributeInForce();
    const bool isRecoloured = std::exchange(m_attribute, attribute) != attribute;
    for (size_t i = 0; i < KINDS; ++i) {
        const Kind& kind = kKinds[i];
        if (isRecoloured && kind.coloured) {
            m_players[i].reset();
        }
        const bool lasts = (isPlayersTurn || !kind.isOfPlayersTurn) && kind.lasts(battle, actor);
        m_waited[i] = lasts ? m_waited[i] + 1 : 0;
        if (m_waited[i] > kind.delay && !m_players[i]) {
            LastingPlayer::Look look = kind.look;
            if (kind.coloured) {
                const std::string picture = kind.coloured;
                look.changes = {
                    {picture + "dummy.png", picture + colourOf(actor.attributeInForce()) + ".png"}};
            }
            if (kind.isOfExceed) {
                look.loop = exceedFile(actor, look.loop);
                look.ending = look.ending.empty() ? "" : exceedFile(actor, look.ending);
            }
            m_players[i].emplace(m_chip, look);
            m_players[i]->setColor(kind.goesDark ? m_color : engine::kWhite);
        }
        if (m_players[i] && !m_players[i]->tick(lasts)) {
            m_players[i].reset();
        }
    }
}

}  // namespace Quest
