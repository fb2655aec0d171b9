/*
 * Shows on chips, ship and field what happens to the characters' states. The tables kResists and
 * kReliefs tie a hindrance to its file, its offset from the chip and its timing; showResist() and
 * showRelief() look it up there and show nothing for an ally's hindrance without an entry.
 * showResist() is the most involved: it can let the chip show the full hindrance first, delay the
 * effect, and have the effect take the turns off. showPlight(), lightUpChip() and
 * showNewAttribute() pick a file and show it without delay.
 */
#include "battle/effects/StateEffects.h"

#include <algorithm>
#include <array>
#include <memory>

#include "battle/actors/Battle.h"
#include "battle/bars/ShipBind.h"
#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/HealthGuard.h"
#include "battle/effects/MapEffects.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/PartnerField.h"
#include "battle/passives/Resists.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/States.h"
#include "battle/run/BattleRun.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

constexpr const char* kCure = "lite_bindcure_ui.ssd";
constexpr const char* kSkills = "team_skill_effect_reduce_disableskill.ssd";
constexpr const char* kSlot = "potentialskill_effect_slotseal_decrease.ssd";
using Turns = int CharacterAbnormalState::*;

// How showResist() plays one hindrance. The usual file serves while turns are left, and also when
// none are if fileOfAll is null; offset and offsetOfAll go with them.
struct ResistLook {
    Hindrance hindrance;
    const char* file;
    // From the middle of the chip.
    engine::Point offset;
    // All that came shows so long before any is taken off; 0: until its number is there.
    int ticksBefore = 0;
    // Null where there are no turns to read from the ally, as with Faint; then nothing counts as
    // wholly resisted.
    Turns turns = nullptr;
    // When nothing is left of it.
    const char* fileOfAll = nullptr;
    engine::Point offsetOfAll = {};
    // The hindrance is seen to come even then.
    bool alwaysComes = false;
    // The same where older turns were there already.
    int ticksOnTop = 0;
};
// Searched from the front, so a second entry for a hindrance would never be found. Without
// alwaysComes, as for Bind, a hindrance shaken off completely isn't shown to come, and its effect
// starts at once.
constexpr ResistLook kResists[]{
    {Hindrance::Bind,
     "team_skill_effect_reduce_bind.ssd",
     {3, 0},
     60,
     &CharacterAbnormalState::bindTurns},
    {Hindrance::LeaderSkillBind,
     kSkills,
     {3, 0},
     80,
     &CharacterAbnormalState::leaderSkillBindTurns,
     "team_skill_leader_cancel.ssd",
     {9, -1.5f}},
    {Hindrance::MemberSkillBind,
     kSkills,
     {-8, 0},
     80,
     &CharacterAbnormalState::memberSkillBindTurns,
     "potential_skill_crue_cancel.ssd",
     {9, -3.5f}},
    {.hindrance = Hindrance::SkillBind,
     .file = kCure,
     .offset = {-59, -17},
     .ticksBefore = 60,
     .turns = &CharacterAbnormalState::skillBindTurns,
     .alwaysComes = true},
    {.hindrance = Hindrance::SkillTurnsUp,
     .file = kCure,
     .offset = {18, -25.5f},
     .ticksBefore = 90,
     .alwaysComes = true},
    {.hindrance = Hindrance::Paralysis,
     .file = kCure,
     .offset = {-63, 16},
     .ticksBefore = 60,
     .turns = &CharacterAbnormalState::paralyzeTurns,
     .alwaysComes = true},
    {Hindrance::Silence,
     kCure,
     {-55, 16},
     60,
     &CharacterAbnormalState::silenceTurns,
     "controller_eff_slience_resist.ssd",
     {3.3f, -1.6f},
     true},
    {Hindrance::Faint, "lite_faint_ui_break_anime.ssd", {1, -2}},
    {Hindrance::Blow, kCure, {-5, 0}},
    {.hindrance = Hindrance::DisabledSlot,
     .file = kSlot,
     .offset = {48, 5},
     .turns = &CharacterAbnormalState::slotDisabledTurns,
     .fileOfAll = "slot_seal_resistance_anim.ssd",
     .offsetOfAll = {49, 3.5f},
     .alwaysComes = true,
     .ticksOnTop = 30},
    {.hindrance = Hindrance::LockedSlot,
     .file = kSlot,
     .offset = {48, 3.5f},
     .turns = &CharacterAbnormalState::tapTimingLockSlotTurns,
     .fileOfAll = "lite_slot_fix_02_release.ssd",
     .offsetOfAll = {53, 3.5f},
     .alwaysComes = true},
};

// What a skill has taken off it, while some of it is left; a few are also seen to end.
struct ReliefLook {
    Hindrance hindrance;
    const char* file;
    engine::Point offset;
    bool alsoEnds = false;
};
constexpr std::array kReliefs{
    ReliefLook{Hindrance::Bind, kCure, {1.5f, 0}},
    ReliefLook{Hindrance::SkillBind, kCure, {-59, -17}, true},
    ReliefLook{Hindrance::Paralysis, kCure, {-63, 16}},
    ReliefLook{Hindrance::Silence, kCure, {-55, 16}, true},
    ReliefLook{Hindrance::Blow, kCure, {-5, 0}, true},
    ReliefLook{Hindrance::MemberSkillBind, kSkills, {-8, 0}, true},
    ReliefLook{Hindrance::DisabledSlot, kSlot, {48, 5}},
    ReliefLook{Hindrance::LockedSlot, kSlot, {48, 5}},
};

// Over the ship, or where it would be. What is left of a bind comes whole first.
void showShipResist(BattleRun& run, int turns) {
    // Copied into the callback below, so it may hold run by reference but nothing local to this
    // function.
    const auto show = [&run](const char* file, const engine::Point& offset) {
        run.elements
            ->add<Effect>(file, rzlayout::quest_ui::QUEST_SHIPICON.getCenterPoint() + offset,
                          ScreenDepth::ChipEffect)
            ->hold(Wait::Resist);
    };
    ShipBind* const bind = findShipBind(run);
    // Without a bind in force nothing is left of it: the cancel effect shows at once.
    if (!bind || !run.battle->field.status.isInForce(StateKind::ShipBind)) {
        show("potential_skill_ship_cancel.ssd", {-28, 25});
        return;
    }
    // The callback owns a copy of this, so the director goes on waiting after this function has
    // returned, until the effect is added with a hold of its own.
    const std::shared_ptr<int> wait = run.waits->hold(Wait::Resist);
    bind->keepShowing(turns, [show, wait] { show(kSkills, {-66, 2}); });
}

// The character himself lights up; the start of the animation is for others.
void lightUp(BattleRun& run, const Actor& ally) {
    constexpr int kStart = 32;
    constexpr engine::Point kOverUsualSize{0, 83 - 45};
    run.elements
        ->add<Effect>("lite_stand_light_origin.ssd", overOf(ally) + kOverUsualSize, FieldDepth::Hit)
        ->startAt(kStart);
}

// One for each character and one for the whole party; what is cut meanwhile shows it again.
class DamageCut : public Effect {
public:
    // Null stands for the party, shown at a fixed place on the field.
    DamageCut(BattleRun& run, const Actor* struck)
        : Effect(run, fileFor(struck), struck ? standOf(*struck) : engine::Point{165, 215},
                 FieldDepth::DamageCut),
          m_struck(struck) {}

    // Finds the running cut for the same target by its pointer and adds one only if there is none.
    // At frame 25 it jumps back to 10; at frame 4 it just plays on.
    static void show(BattleRun& run, const Actor* struck) {
        constexpr int kAgain = 10;
        for (DamageCut* cut : run.elements->all<DamageCut>()) {
            if (cut->m_struck == struck) {
                if (cut->player() && cut->player()->getCurrentFrame() > kAgain) {
                    cut->startAt(kAgain);
                }
                return;
            }
        }
        run.elements->add<DamageCut>(struck);
    }

private:
    // With a barrier up the guard is seen without its wave.
    static const char* fileFor(const Actor* struck) {
        // The barrier is asked once, when the cut is made; a later change doesn't swap the file.
        return !struck ? "quest_effect_leader_skill_guard_all.ssd"
               : struck->abnormalState.barrier.turns > 0
                   ? "quest_effect_leader_skill_guard_waveless.ssd"
                   : "quest_effect_leader_skill_guard.ssd";
    }

    // Only compared.
    const Actor* m_struck;
};

}  // namespace

void showPlight(BattleRun& run, const Actor* struck, CueKind plight) {
    // The cues dropped here may read *struck below, so a new cue for the whole party must be added
    // to this check and handle null itself.
    if (!struck && plight != CueKind::Endured && plight != CueKind::DamageCut) {
        return;
    }
    const auto show = [&run](const char* file, const engine::Point& place, FieldDepth depth) {
        run.elements->add<Effect>(file, place, depth);
    };
    switch (plight) {
    case CueKind::CriticallyStruck:
        show("gion_timing_critical_perfect.ssd", overOf(*struck), FieldDepth::TapResult);
        break;
    case CueKind::Missed: show("chain_miss.ssd", overOf(*struck), FieldDepth::TapResult); break;
    case CueKind::Endured:
        if (!struck) {
            show("quest_effect_leader_skill_guts_all.ssd", {160, 230}, FieldDepth::CharacterShadow);
            show("quest_effect_leader_skill_guts_all_num.ssd", {80, 250}, FieldDepth::DamageCut);
        } else {
            show("quest_effect_leader_skill_guts.ssd", standOf(*struck), FieldDepth::Guts);
        }
        break;
    case CueKind::Repelled:
        show("quest_effect_leader_skill_repel.ssd", standOf(*struck), FieldDepth::DamageCut);
        break;
    case CueKind::DamageCut: DamageCut::show(run, struck); break;
    default: break;
    }
}

void lightUpChip(BattleRun& run, const Actor& ally, CueKind cue) {
    const StatusChip* const chip = StatusChip::at(run, ally.slotIndex);
    if (!chip) {
        return;
    }
    // Any cue but StateKept lands in the else branch.
    if (cue == CueKind::StateKept) {
        run.elements->add<Effect>("quest_effect_effect_keep_ui_effect.ssd",
                                  chip->touchPoint() + engine::Point{8, -3.5f},
                                  ScreenDepth::ChipEffect);
    } else {
        run.elements->add<Effect>("lite_super_frozen_wave_paralyze.ssd",
                                  chip->touchPoint() + engine::Point{4, -21.5f},
                                  ScreenDepth::ChipEffect);
    }
}

void showNewAttribute(BattleRun& run, const Actor& actor, const engine::Point& place) {
    // Indexed by the attribute's number, so the order must follow that enum; 1 gives
    // attribute_change_power.png. Number 0 and those past the end show nothing.
    constexpr const char* kWords[]{"", "power", "technic", "speed", "mind", "intelligence"};
    const auto attribute = static_cast<size_t>(actor.attributeInForce());
    if (attribute > 0 && attribute < std::size(kWords)) {
        run.elements->add<Effect>(
            "attribute_changes.ssd", place, FieldDepth::Hit,
            RZSSTextureChangeData{{"attribute_change_dummy_after.png",
                                   std::string("attribute_change_") + kWords[attribute] + ".png"}});
    }
}

// On each ally who is now of another type than his own.
void showNewTypes(BattleRun& run) {
    const BattleField& field = run.battle->field;
    field.allies.each([&](const Actor& ally) {
        // Compares with the ally's own types, so an ally changed by an earlier state lights up
        // again.
        const bool isChanged = typeInForce(field, ally) != ally.parameter.characterType ||
                               subTypeInForce(field, ally) != ally.parameter.subCharacterType;
        // The fields are compared by address: while another field is shown, no effect appears over
        // it.
        if (isChanged && !ally.isBlownAway() && &shownField(run) == &field) {
            run.elements->add<Effect>("lite_transform.ssd", standOf(ally), FieldDepth::Hit);
        }
    });
}

void showNewState(BattleRun& run, StateKind state) {
    // Both kinds run the same check of the allies, whichever of them has come; states without a
    // branch here show nothing.
    if (state == StateKind::GainedTypes || state == StateKind::EnemyGainedTypes) {
        showNewTypes(run);
    } else if (state == StateKind::TurnDamageMap) {
        showMapState(run);
    } else if (state == StateKind::DamageOverTimeCut) {
        run.elements->add<HealthGuard>();
    }
}

void showRelief(BattleRun& run, const Actor& ally, Hindrance hindrance, bool isLeft) {
    const auto* const look = std::ranges::find(kReliefs, hindrance, &ReliefLook::hindrance);
    const StatusChip* const chip = StatusChip::at(run, ally.slotIndex);
    // With no turns left only entries with alsoEnds show: a Bind wholly lifted has no effect, a
    // Silence has one.
    if (chip && look != std::end(kReliefs) && (isLeft || look->alsoEnds)) {
        run.elements->add<Effect>(look->file, chip->touchPoint() + look->offset,
                                  ScreenDepth::ChipEffect);
    }
}

// Must be called after the resistance has been applied, since it reads from the ally how many
// turns are left; turns is the part he has shaken off, for the chip to show. Returns the ticks
// before the effect starts: 0 for the ship, whose delay isn't told, and where no chip or no entry
// is found.
int showResist(BattleRun& run, const Actor* ally, Hindrance hindrance, int turns) {
    if (!ally) {
        showShipResist(run, turns);
        return 0;
    }
    const auto* const look = std::ranges::find(kResists, hindrance, &ResistLook::hindrance);
    StatusChip* const chip = StatusChip::at(run, ally->slotIndex);
    if (look == std::end(kResists) || !chip) {
        return 0;
    }
    // Nothing is left. If a Bind of 3 turns was resisted by 3, the ally holds 0, so this is true
    // and hasCome false; with 1 turn left it is the other way round.
    const bool isWhole = look->turns && ally->abnormalState.*look->turns <= 0;
    const bool hasCome = look->alwaysComes || (look->turns && !isWhole);
    // A whole resistance without a fileOfAll, as for Paralysis, uses the usual file and offset.
    const bool isOther = isWhole && look->fileOfAll;
    auto* const effect = run.elements->add<Effect>(
        isOther ? look->fileOfAll : look->file,
        chip->touchPoint() + (isOther ? look->offsetOfAll : look->offset), ScreenDepth::ChipEffect);
    effect->hold(Wait::Resist);
    int ticksBefore = 0;
    if (hasCome) {
        const int untilNumber = chip->keepShowing(look->turns, turns);
        // A time from the table goes first. DisabledSlot has none there, so it waits 12 ticks if
        // keepShowing() answers 12, and 30 if it answers 0.
        ticksBefore = look->ticksBefore > 0 ? look->ticksBefore
                      : untilNumber > 0     ? untilNumber
                                            : look->ticksOnTop;
        effect->setDelay(ticksBefore);
        // Runs later, so the chip is looked up anew: it may be gone by then. look points into the
        // static table and stays valid.
        const auto takeOff = [&run, look, ally = engine::Ref<const Actor>(ally)] {
            if (StatusChip* const resisting = StatusChip::at(run, ally->slotIndex)) {
                resisting->keepShowing(look->turns, 0);
            }
        };
        // The turns come off with the first frame. What remains for the other branch is a
        // DisabledSlot or LockedSlot with turns left; these play kSlot and wait for its mark.
        if (look->ticksBefore > 0 || isWhole) {
            effect->atFrame(0, takeOff);
        } else {
            effect->onMark("slotseal_turn_decrease", takeOff);
        }
    }
    if (hindrance == Hindrance::Blow || hindrance == Hindrance::Faint) {
        lightUp(run, *ally);
    }
    if (hindrance == Hindrance::Blow) {
        // He stands firm.
        run.elements->add<Effect>("lite_stand_reverse.ssd", standOf(*ally), FieldDepth::Hit);
        if (CharacterScElm* const character = run.elements->character(*ally)) {
            constexpr int kTicks = 20;
            character->order(orders::KnockBack{.ticks = kTicks});
        }
    }
    return ticksBefore;
}

}  // namespace Quest
