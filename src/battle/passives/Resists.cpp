/*
 * Works out how many turns of a hindrance are left once passive skills have resisted it. The entry
 * point finds the hindrance's row in a table, passes one running count through captains, members
 * and potential skills, and asks the crew's skill last. Each step works on what the former ones
 * have left, so once no turns remain, later skills take nothing and aren't noted. Whoever helps is
 * gathered apart and joins the outcome behind the cue for the resist. The character's own turns
 * aren't written here; the caller gets the number that is left.
 */
#include "battle/passives/Resists.h"

#include <algorithm>
#include <array>
#include <optional>

#include "battle/actors/SkillCharge.h"
#include "battle/passives/CrewSkills.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/Numbers.h"
#include "battle/rules/States.h"

// How passive skills shorten what hinders the party.
namespace Quest {
namespace {

// Ties one hindrance to the effects that work against it; 0 or None means that this family of
// skills has no such effect.
struct ResistRow {
    Hindrance hindrance;
    // The number by which captains' skills name it.
    int ofCaptains = 0;
    MemberEffect ofMembers = MemberEffect::None;
    PotentialEffect ofPotentials = PotentialEffect::None;
    // A skill that names no turns takes nothing off, not all.
    bool needsTurns = false;
    // Nor does it take off those that were there before.
    bool sparesOlder = false;
};
// A new hindrance needs a row here: without one, turnsAfterResists returns its turns unchanged,
// before even the crew's skill is asked.
constexpr std::array kRows{
    ResistRow{Hindrance::LeaderSkillBind, 1, MemberEffect::LeaderSkillBind, PotentialEffect::None,
              true},
    ResistRow{Hindrance::Bind, 2, MemberEffect::Bind},
    ResistRow{.hindrance = Hindrance::Paralysis,
              .ofCaptains = 3,
              .ofMembers = MemberEffect::Paralysis,
              .sparesOlder = true},
    ResistRow{.hindrance = Hindrance::SkillBind,
              .ofCaptains = 4,
              .ofMembers = MemberEffect::SkillBind,
              .sparesOlder = true},
    ResistRow{Hindrance::SkillTurnsUp, 5, MemberEffect::SkillTurnsUp},
    ResistRow{Hindrance::Blow, 6, MemberEffect::Blow},
    ResistRow{Hindrance::MemberSkillBind, 7, MemberEffect::None, PotentialEffect::MemberSkillBind},
    ResistRow{Hindrance::Silence, 0, MemberEffect::Silence},
    ResistRow{Hindrance::Faint, 0, MemberEffect::Faint},
    ResistRow{.hindrance = Hindrance::Blind, .ofMembers = MemberEffect::Blind, .sparesOlder = true},
    ResistRow{Hindrance::DisabledSlot, 0, MemberEffect::None, PotentialEffect::DisabledSlot},
    ResistRow{Hindrance::LockedSlot, 0, MemberEffect::None, PotentialEffect::LockedSlot},
    ResistRow{Hindrance::NoHealing, 0, MemberEffect::None, PotentialEffect::NoHealing},
    ResistRow{Hindrance::HealingJam, 0, MemberEffect::None, PotentialEffect::HealingJam},
    ResistRow{Hindrance::ShipBind, 0, MemberEffect::None, PotentialEffect::ShipBind, true},
    ResistRow{Hindrance::SkillLimit, 0, MemberEffect::None, PotentialEffect::SkillLimit},
    ResistRow{Hindrance::DamageTakenUp, 0, MemberEffect::None, PotentialEffect::AttackUpWhenHurt,
              true},
    ResistRow{Hindrance::Hunger, 0, MemberEffect::None, PotentialEffect::BaseAttackByHealing},
};

// Turns that are being taken off, and for whom.
struct Resist {
    Battle& battle;
    const Actor* actor;
    const ResistRow& row;
    Outcome& outcome;
    // Who takes them off.
    Outcome& helpers;
    int turns;
    // Those of them that have just come.
    int added;

    // Both numbers stop at 0. Of 5 turns with 2 new ones, a count of 3 leaves 2 turns and none
    // that are new. A helper is noted only if there was still something to take.
    void take(int count, const PassiveSkill& skill, SkillKind kind) {
        if (turns > 0 && count > 0) {
            turns = std::max(0, turns - count);
            added = std::max(0, added - count);
            noteActed(&helpers, skill.owner.get(), kind);
        }
    }
    // Without an actor the hindrance lies on the whole party, so it doesn't matter whom the effect
    // is for.
    bool reached(const PassiveSkill& skill, const PassiveEffect& effect) const {
        return !actor || reaches(battle, skill, effect, *actor);
    }
};

// Paralysis that somebody takes upon himself charges his own skill.
template <class Effect>
void absorb(Resist& resist, Effect type, SkillKind kind) {
    if (resist.row.hindrance != Hindrance::Paralysis) {
        return;
    }
    eachActing(resist.battle, type, [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        // The share is of the new turns that are still left. With 4 new turns and two skills of
        // coefficient 0.5, the first takes 2 and the second 1.
        const auto part = static_cast<int>(scaled(resist.added, effect.coefficient.value_or(0)));
        if (skill.owner && part > 0 && resist.reached(skill, effect)) {
            resist.take(part, skill, kind);
            // The turns are gone even if the owner has no skill to charge; only the charge and its
            // cue fall away.
            if (skill.owner->hasSkill) {
                chargeSkill(skill.owner->skill, part);
                resist.outcome.entries.push_back(Cue{CueKind::TurnCounterDown, skill.owner.get()});
            }
        }
    });
}

void askCaptains(Resist& resist) {
    absorb(resist, CaptainEffect::ParalysisAccumulation, SkillKind::Captain);
    if (resist.row.ofCaptains == 0) {
        return;
    }
    eachActing(resist.battle, CaptainEffect::ResistState,
               [&resist](const PassiveSkill& skill, const PassiveEffect& effect) {
                   // A hindrance may stand in the list more than once, and each time counts: named
                   // twice with 3 turns, it takes off 6.
                   const auto count = static_cast<int>(
                       std::ranges::count(effect.hindrances, resist.row.ofCaptains));
                   // Who resists being blown away protects the whole party; quests are balanced
                   // with that.
                   if (count > 0 && resist.row.hindrance == Hindrance::Blow) {
                       resist.take(resist.turns, skill, SkillKind::Captain);
                   } else if (resist.reached(skill, effect)) {
                       resist.take(count * effect.turns.value_or(0), skill, SkillKind::Captain);
                   }
               });
}

// Gives the turns that one effect of a member or a potential skill takes off, before take() limits
// them to what is left.
int takenBy(const Resist& resist, const PassiveEffect& effect) {
    const bool isCounted =
        resist.row.hindrance == Hindrance::LockedSlot || resist.row.hindrance == Hindrance::Hunger;
    // Against these two hindrances the effect's number stands in `count`, and its `turns` are
    // ignored.
    const std::optional<int>& turns = isCounted ? effect.count : effect.turns;
    // Without a number, such a row loses just its new turns: of 5 turns with 2 new ones, 3 stay.
    if (!turns && resist.row.sparesOlder && !effect.endsStates) {
        return resist.added;
    }
    // A missing number otherwise ends the hindrance, unless the row needs turns; then it counts as
    // 0. Being blown away and fainting end wholly even when the effect does name a number.
    const bool endsIt = effect.endsStates || (!turns && !resist.row.needsTurns) ||
                        resist.row.hindrance == Hindrance::Blow ||
                        resist.row.hindrance == Hindrance::Faint;
    return endsIt ? resist.turns : turns.value_or(0);
}

void askMembers(Resist& resist) {
    absorb(resist, MemberEffect::ParalysisAccumulation, SkillKind::Member);
    if (resist.row.ofMembers != MemberEffect::None) {
        eachActing(resist.battle, resist.row.ofMembers,
                   [&resist](const PassiveSkill& skill, const PassiveEffect& effect) {
                       if (resist.reached(skill, effect)) {
                           resist.take(takenBy(resist, effect), skill, SkillKind::Member);
                       }
                   });
    }
}

void askPotentials(Resist& resist) {
    const PotentialEffect type = resist.row.ofPotentials;
    if (type == PotentialEffect::None) {
        return;
    }
    // The walk is written out because eachActing would ask isActing, and a potential skill may
    // resist without the occasion which that demands.
    for (const PassiveSkill& skill : resist.battle.evaluators.potentials) {
        for (const PassiveEffect& effect : skill.effects) {
            // Resisting the bind of a member's skill asks for no luck.
            if (effect.type == static_cast<int>(type) && canResist(resist.battle, skill, effect) &&
                resist.reached(skill, effect) &&
                (type == PotentialEffect::MemberSkillBind ||
                 isLucky(resist.battle, skill, effect))) {
                resist.take(takenBy(resist, effect), skill, SkillKind::Potential);
            }
        }
    }
}

}  // namespace

int turnsAfterResists(Battle& battle, Actor* actor, Hindrance hindrance, int turns,
                      Outcome& outcome, int before) {
    const auto* const row = std::ranges::find(kRows, hindrance, &ResistRow::hindrance);
    // Turns of 0 or less and those of anyone outside the party go back as they came. A null actor
    // goes on, since the party itself is meant.
    if (row == kRows.end() || turns <= 0 || (actor && actor->team != Team::Allies)) {
        return turns;
    }
    // This state settles the matter before any skill is asked, so nobody is noted as a helper.
    if (hindrance == Hindrance::Blow && actor && isUnder(battle.field, *actor, StateKind::NoBlow)) {
        outcome.entries.push_back(Cue{CueKind::Resisted, actor, turns, hindrance});
        return 0;
    }
    Outcome helpers;
    // Only what exceeds `before` counts as new: 6 turns with 4 from earlier make 2 new ones.
    Resist resist{battle, actor, *row, outcome, helpers, turns, turns - before};
    askCaptains(resist);
    askMembers(resist);
    askPotentials(resist);
    // Bind and LeaderSkillBind are the hindrances here with a crew skill of their own.
    const TEAM_SKILL_TYPE common = hindrance == Hindrance::Bind ? TEAM_SKILL_RESIST_BIND
                                   : hindrance == Hindrance::LeaderSkillBind
                                       ? TEAM_SKILL_RESIST_CAPTAIN_BIND
                                       : TEAM_SKILL_NONE;
    const auto taken = static_cast<int>(crewSkill(battle, common));
    // A number below 0 takes off all of them.
    const int left = taken < 0 ? 0 : std::max(0, resist.turns - taken);
    // The crew is noted only if it took off turns that all the others had left.
    if (left < resist.turns) {
        noteCrewActed(battle, common, helpers);
    }
    // What lies on the party gives no cue of its own, except a bound ship; the helpers are noted
    // in either case.
    if ((actor || hindrance == Hindrance::ShipBind) && left < turns) {
        outcome.entries.push_back(Cue{.kind = CueKind::Resisted,
                                      .actor = actor,
                                      .amount = turns - left,
                                      .hindrance = hindrance});
    }
    // The helpers come behind the resist, since they are seen with it.
    for (const Outcome::Entry& helper : helpers.entries) {
        // Nothing but Acted entries may get into `helpers`, since std::get throws on any other
        // kind.
        const auto& acted = std::get<Acted>(helper);
        noteActed(&outcome, acted.actor.get(), acted.kind);
    }
    return left;
}

}  // namespace Quest
