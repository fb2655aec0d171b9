#include "battle/special/Cooperations.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/special/Crew.h"

namespace Quest {
namespace {

using Members = std::vector<Actor*>;

enum { CREW = 6, POTENTIALS = 7 };

CrewTest testOf(const SkillCondition& condition) {
    return condition.type == CREW         ? isAskedFor
           : condition.type == POTENTIALS ? hasAskedPotentials
                                          : nullptr;
}

// One of them has to hold the slot for it, or one that a state makes as good.
bool hasCooperationSlot(const Battle& battle, const Actor& member) {
    if (member.abnormalState.slotDisabledTurns > 0) {
        return false;
    }
    const Slot slot =
        member.status.hasChanceSlot ? member.status.chanceSlot : member.status.previousChanceSlot;
    const AbnormalState& state = battle.field.status.state(StateKind::CooperationSlots);
    return slot == Slot::Cooperation ||
           (isUnder(battle.field, member, StateKind::CooperationSlots) &&
            std::ranges::any_of(state.slots, [&](int code) {
                return slotOf(code, member.attributeInForce()) == slot;
            }));
}

// Enough of the members are what each condition of the skill asks for.
bool areEnough(const Battle& battle, const Actor& owner, const Members& members) {
    return !members.empty() &&
           std::ranges::all_of(owner.superCooperation.conditions, [&](const SkillCondition& each) {
               const CrewTest test = testOf(each);
               const bool countsOwner = each.args.has("target_self");
               return !test || std::ranges::count_if(members, [&](const Actor* member) {
                                   return (countsOwner || member != &owner) &&
                                          test(battle, *member, each.args);
                               }) >= each.args.integer("min", 1);
           });
}

bool isCandidate(const Actor& owner, const Actor& ally) {
    return std::ranges::any_of(owner.status.superCooperationMembers,
                               [&ally](const auto& member) { return member.get() == &ally; });
}

// All who were tapped in this turn, with the latest one at the end.
Members tappedWith(const Battle& battle, Actor& last) {
    Members tapped;
    for (const QueuedAttack& attack : battle.taps.alliesAttacks) {
        if (attack.attacker && attack.attacker.get() != &last) {
            tapped.push_back(attack.attacker.get());
        }
    }
    tapped.push_back(&last);
    return tapped;
}

std::optional<Joined> superCooperationOf(const Battle& battle, Actor& owner,
                                         const Members& tapped) {
    Members run;
    for (Actor* const each : tapped) {
        if (isCandidate(owner, *each)) {
            run.push_back(each);
        } else {
            run.clear();
        }
    }
    for (; !run.empty(); run.erase(run.begin())) {
        const bool hasSlot = std::ranges::any_of(
            run, [&](const Actor* member) { return hasCooperationSlot(battle, *member); });
        if (hasSlot && areEnough(battle, owner, run)) {
            return Joined{&owner, run};
        }
    }
    return std::nullopt;
}

// The quest names characters who strike together when they are tapped in this order.
std::optional<Joined> cooperationOf(const Battle& battle, size_t place, const Members& tapped) {
    const std::vector<int>& ids = battle.quest.cooperations[place].members;
    if (ids.empty() || ids.size() > tapped.size()) {
        return std::nullopt;
    }
    const Members last(tapped.end() - static_cast<std::ptrdiff_t>(ids.size()), tapped.end());
    const bool isSame = std::ranges::equal(
        last, ids, {}, [](const Actor* actor) { return actor->parameter.characterId; });
    const bool hasSlot = std::ranges::any_of(
        last, [&battle](const Actor* member) { return hasCooperationSlot(battle, *member); });
    return isSame && hasSlot ? std::optional(Joined{nullptr, last, static_cast<int>(place)})
                             : std::nullopt;
}

bool linksOn(Timing timing) {
    return timing == Timing::Good || timing == Timing::Great || timing == Timing::Perfect;
}

// A skill has let all join who are tapped well one after the other; whoever has used it is the
// last.
std::optional<Joined> skillCooperationOf(const Battle& battle, Actor& last, const Members& tapped) {
    const AbnormalState& state = battle.field.status.state(StateKind::SkillCooperation);
    if (!state.isInForce() || last.originalSlotIndex != state.casterIndex) {
        return std::nullopt;
    }
    // How the second and later ones were tapped.
    const std::vector<Timing>& timings = battle.taps.tapResults;
    const auto bad = std::find_if_not(timings.rbegin(), timings.rend(), linksOn);
    const auto joined = std::min<std::ptrdiff_t>(tapped.size(), bad - timings.rbegin() + 1);
    return Joined{.owner = &last, .members{tapped.end() - joined, tapped.end()}, .isBySkill = true};
}

}  // namespace

std::optional<Joined> completedBy(Battle& battle, Actor& tapped) {
    if (battle.field.isCombined() || battle.field.status.fortressActive) {
        return std::nullopt;
    }
    const Members all = tappedWith(battle, tapped);
    if (battle.field.status.isInForce(StateKind::SkillCooperation)) {
        return skillCooperationOf(battle, tapped, all);
    }
    std::optional<Joined> best;
    const auto consider = [&best](std::optional<Joined> joined) {
        if (joined && (!best || joined->members.size() > best->members.size())) {
            best = std::move(joined);
        }
    };
    battle.field.allies.each([&](Actor& owner) {
        if (owner.status.canDemonstrateSuperCooperation && isFree(owner)) {
            consider(superCooperationOf(battle, owner, all));
        }
    });
    for (size_t i = 0; i < battle.quest.cooperations.size(); ++i) {
        consider(cooperationOf(battle, i, all));
    }
    return best;
}

std::vector<Actor*> fellowsOf(Battle& battle, const Actor& owner) {
    constexpr int OWNER = 1;
    std::vector<Actor*> fellows;
    battle.field.allies.each([&](Actor& ally) {
        const std::vector<SkillCondition>& conditions = ally.fellowEffect.conditions;
        const bool isMeant =
            conditions.empty() || std::ranges::any_of(conditions, [&](const auto& condition) {
                return condition.type == OWNER && isAskedFor(battle, owner, condition.args);
            });
        if (&ally != &owner && ally.hasFellowEffect && isFree(ally) && isMeant) {
            fellows.push_back(&ally);
        }
    });
    return fellows;
}

void strengthenJoined(Battle& battle, const Joined& joined) {
    AbnormalState& state = battle.field.status.state(StateKind::SkillCooperation);
    if (joined.isBySkill && joined.members.size() <= state.coefficients.size()) {
        state.coefficient = state.coefficients[joined.members.size() - 1];
    }
}

std::vector<GuidedTap> guidedTaps(const Battle& battle) {
    std::vector<GuidedTap> taps;
    if (battle.field.isCombined() || battle.field.status.fortressActive) {
        return taps;
    }
    const auto& tapped = battle.taps.alliesAttacks;
    for (const Cooperation& cooperation : battle.quest.cooperations) {
        std::vector<const Actor*> members;
        for (const int id : cooperation.members) {
            members.push_back(battle.field.allies.find(
                [id](const Actor& ally) { return ally.parameter.characterId == id; }));
        }
        // How many of its first taps were the latest of this turn.
        size_t done = std::min(tapped.size(), members.size());
        while (done > 0 && !std::equal(tapped.end() - static_cast<std::ptrdiff_t>(done),
                                       tapped.end(), members.begin(),
                                       [](const QueuedAttack& attack, const Actor* member) {
                                           return attack.attacker.get() == member;
                                       })) {
            --done;
        }
        const auto isLeft = [](const Actor* member) {
            return member && isFree(*member) && member->status.tapOrder < 0;
        };
        const bool isPossible =
            done < members.size() &&
            std::all_of(members.begin() + static_cast<std::ptrdiff_t>(done), members.end(),
                        isLeft) &&
            std::ranges::any_of(members, [&battle](const Actor* member) {
                return hasCooperationSlot(battle, *member);
            });
        const size_t end = done == 0 ? members.size() : done + 1;
        for (size_t i = done; isPossible && i < end; ++i) {
            taps.push_back({members[i]->slotIndex, static_cast<int>(i)});
        }
    }
    return taps;
}

void findPartners(Battle& battle) {
    battle.field.allies.each([&battle](Actor& owner) {
        owner.status.superCooperationMembers.clear();
        if (!owner.hasSuperCooperation || !owner.status.canDemonstrateSuperCooperation) {
            return;
        }
        battle.field.allies.each([&](Actor& ally) {
            const auto isMeant = [&](const SkillCondition& condition) {
                const CrewTest test = testOf(condition);
                return test && (&ally != &owner || condition.args.has("target_self")) &&
                       test(battle, ally, condition.args);
            };
            if (isFree(ally) && std::ranges::any_of(owner.superCooperation.conditions, isMeant)) {
                owner.status.superCooperationMembers.emplace_back(&ally);
            }
        });
    });
}

}  // namespace Quest
