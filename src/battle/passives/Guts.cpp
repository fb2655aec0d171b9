#include "battle/passives/Guts.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/passives/CaptainSkills.h"
#include "battle/passives/PassiveWalk.h"

namespace Quest {
namespace {

// The player's own captain, and the one whom he has brought along.
std::array<Actor*, 2> captainsOf(Battle& battle) {
    BattleField& field = battle.field;
    Actor* const guest = field.friendCaptain();
    return {field.captain(), guest ? guest : field.partnerCaptain()};
}

bool canStandIn(const Battle& battle, const Actor* captain) {
    return captain && !captain->isBlownAway() && !isSilenced(*captain) &&
           has(battle, *captain, CaptainEffect::GutsResurrection);
}

const PassiveSkill* whoStandsIn(Battle& battle) {
    const std::array<Actor*, 2> captains = captainsOf(battle);
    for (size_t i = 0; i < captains.size(); ++i) {
        if (!battle.marks.guts[i] && canStandIn(battle, captains[i]) &&
            acts(battle, captains[i]->originalSlotIndex, CaptainTrigger::GutsResurrection)) {
            return &battle.evaluators.captains[captains[i]->originalSlotIndex];
        }
    }
    return nullptr;
}

}  // namespace

int64_t afterCaptainsGuts(Battle& battle, int64_t damage, Actor& attacker, Outcome& outcome) {
    const int64_t health = battle.field.status.teamHp;
    if (damage < health || battle.memory.repelledActor.get() == &attacker) {
        return damage;
    }
    const PassiveSkill* saving = nullptr;
    if (!battle.memory.gutsUsed) {
        eachActing(battle, CaptainEffect::Guts,
                   [&saving](const PassiveSkill& skill, const PassiveEffect&) {
                       saving = saving ? saving : &skill;
                   });
        battle.memory.gutsUsed = saving != nullptr;
    }
    if (!saving) {
        saving = whoStandsIn(battle);
        battle.memory.hasStoodIn |= saving != nullptr;
    }
    if (!saving) {
        return damage;
    }
    battle.memory.repelledActor = &attacker;
    noteActed(&outcome, saving->owner.get(), SkillKind::Captain);
    outcome.entries.emplace_back(Cue{CueKind::Endured, saving->owner.get()});
    return std::max<int64_t>(0, health - 1);
}

void showWhoStoodIn(Battle& battle, Outcome& outcome) {
    if (!std::exchange(battle.memory.hasStoodIn, false)) {
        return;
    }
    const std::array<Actor*, 2> captains = captainsOf(battle);
    for (size_t i = 0; i < captains.size(); ++i) {
        if (!battle.marks.guts[i] && canStandIn(battle, captains[i])) {
            battle.marks.guts[i] = true;
            outcome.entries.emplace_back(Play{captains[i], SkillKind::Captain});
            return;
        }
    }
}

}  // namespace Quest
