/*
 * Finds a captain's passive that keeps the party from falling and records that it was used.
 * saveByCaptain() spends the flag gutsUsed, which bars it until that is cleared. standIn() only
 * raises hasStoodIn; showWhoStoodIn() takes that flag back later, sets the captain's own mark and
 * lets his skill play.
 */
#include "battle/passives/Guts.h"

#include <array>
#include <utility>

#include "battle/data/FirstOfType.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveWalk.h"

namespace Quest {
namespace {

// The player's own captain, and the one whom he has brought along.
std::array<Actor*, 2> captainsOf(Battle& battle) {
    // The own captain comes first and is therefore asked first. The second place prefers a
    // friend's captain to the partner's. Either may be null, so callers have to check.
    BattleField& field = battle.field;
    Actor* const guest = field.friendCaptain();
    return {field.captain(), guest ? guest : field.partnerCaptain()};
}

void showSaved(const PassiveSkill& saving, Actor& struck, Outcome& outcome) {
    noteActed(&outcome, saving.owner.get(), SkillKind::Captain);
    outcome.entries.emplace_back(Cue{CueKind::Endured, &struck});
}

// His place among the marks of captains who have stood in.
size_t placeOf(const Actor& captain) {
    return captain.parameter.isLeader ? 0 : 1;
}

}  // namespace

bool canStandIn(const Battle& battle, const Actor& captain) {
    constexpr CaptainEffect kEffect = CaptainEffect::GutsResurrection;
    // What the partner's captains can do is known by what is told of them.
    const bool hasEffect = captain.isPartners
                               ? firstOfType(captain.leaderSkill.effects, kEffect) != nullptr
                               : has(battle, captain, kEffect);
    return captain.hasCaptainMark() && !captain.isBlownAway() && !isSilenced(captain) &&
           hasEffect && !battle.rescuesOf(captain).guts[placeOf(captain)];
}

bool saveByCaptain(Battle& battle, Actor& struck, Outcome& outcome) {
    const PassiveSkill* saving = nullptr;
    if (!battle.memory.gutsUsed) {
        eachActing(battle, CaptainEffect::Guts,
                   [&saving](const PassiveSkill& skill, const PassiveEffect&) {
                       // Keeps the first passive that acts; later ones don't displace it.
                       saving = saving ? saving : &skill;
                   });
    }
    if (saving) {
        battle.memory.gutsUsed = true;
        showSaved(*saving, struck, outcome);
    }
    return saving != nullptr;
}

bool standIn(Battle& battle, Actor& struck, Outcome& outcome) {
    // Ends with the first captain who can, so one blow uses up one captain at most. His mark isn't
    // set yet, only the flag.
    for (const Actor* const captain : captainsOf(battle)) {
        if (captain && canStandIn(battle, *captain) &&
            acts(battle, captain->originalSlotIndex, CaptainTrigger::GutsResurrection)) {
            battle.memory.hasStoodIn = true;
            showSaved(battle.evaluators.captains[captain->originalSlotIndex], struck, outcome);
            return true;
        }
    }
    return false;
}

void showWhoStoodIn(Battle& battle, Outcome& outcome) {
    // Reads and clears the flag in one step, so a second call does nothing.
    if (!std::exchange(battle.memory.hasStoodIn, false)) {
        return;
    }
    // Only the flag was kept, not who it was, so the captain is looked for again in the order that
    // standIn() used.
    for (Actor* const captain : captainsOf(battle)) {
        if (captain && canStandIn(battle, *captain)) {
            battle.marks.guts[placeOf(*captain)] = true;
            outcome.entries.emplace_back(Play{captain, SkillKind::Captain});
            return;
        }
    }
}

}  // namespace Quest
