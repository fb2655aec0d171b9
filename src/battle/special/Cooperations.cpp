/*
 * Links the taps of a turn into runs and finds out which joint strike a run completes: one by a
 * skill, an ally's super cooperation or one that the quest names. For each tap linkTap has to mark
 * the latest attack before completedBy reads the run back from those marks. findPartners stores
 * who can join each owner and in which crews; completedBy and canStillJoin rely on these lists, so
 * they must be up to date. guidedTaps looks the other way, from the quest's cooperations to the
 * taps still left for them.
 */
#include "battle/special/Cooperations.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "battle/special/SpecialConditions.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

using Members = std::vector<Actor*>;
using Link = QueuedAttack::Link;

bool hasCooperationSlot(const Battle& battle, const Actor& member) {
    // Once the taps have begun, the slot noted in hadJointSlot counts, whatever the ally holds by
    // now. Disabled slots are still checked at the moment of asking, so one disabled amid the taps
    // no longer helps.
    return battle.taps.haveBegun
               ? member.status.hadJointSlot && member.abnormalState.slotDisabledTurns <= 0
               : holdsJointSlot(battle, member);
}

// One of them has to hold it.
bool hasCooperationSlot(const Battle& battle, const Members& members) {
    return std::ranges::any_of(
        members, [&battle](const Actor* member) { return hasCooperationSlot(battle, *member); });
}

// After a joint strike by a skill there is no other in the turn.
bool canLead(const Battle& battle, const Actor& ally) {
    return !battle.taps.hasJoinedBySkill && ally.hasSuperCooperation &&
           ally.status.canDemonstrateSuperCooperation && isFree(ally) &&
           !battle.field.status.isInForce(StateKind::NoPotentialSkills);
}

// Which kind is under way; the others wait.
enum class Way { Quest, Super, Skill };
// Worked out anew at each call, so it can change within a turn: completedBy sets hasJoinedBySkill
// after a super cooperation too, then nobody can lead, and unless the skill's state is in force
// the later taps count for the quest's cooperations.
Way wayOf(const Battle& battle) {
    const auto leads = [&battle](const Actor& ally) { return canLead(battle, ally); };
    return battle.field.status.isInForce(StateKind::SkillCooperation) ? Way::Skill
           : battle.field.allies.find(leads)                          ? Way::Super
                                                                      : Way::Quest;
}

bool linksOn(Timing timing) {
    return timing == Timing::Good || timing == Timing::Great || timing == Timing::Perfect;
}

// Those whose taps follow each other up to the latest one.
Members runOf(const TapTurn& taps) {
    Members run;
    for (auto attack = taps.alliesAttacks.rbegin(); attack != taps.alliesAttacks.rend(); ++attack) {
        // A tap that completed a strike ends the search without being taken in, so no tap serves
        // two strikes. One that begins a run is still taken in. With the links Begins, GoesOn,
        // Completes, GoesOn, GoesOn, the run is the last two.
        if (attack->link == Link::None || attack->link == Link::Completes || !attack->attacker) {
            break;
        }
        run.push_back(attack->attacker.get());
        if (attack->link == Link::Begins) {
            break;
        }
    }
    std::ranges::reverse(run);
    return run;
}

bool canJoinIn(const Actor& owner, const Actor& ally) {
    return std::ranges::any_of(owner.status.superCooperationMembers,
                               [&ally](const auto& member) { return member.get() == &ally; });
}

std::optional<Joined> superCooperationOf(const Battle& battle, Actor& owner, const Members& run) {
    // Searches backwards for the latest tap of somebody who can't join; base() then points just
    // behind him. If B can't join in the run A, B, C, D, the loop tries C, D and then D alone, so
    // the first hit is the owner's largest, and it always holds the latest tap.
    const auto stranger = std::ranges::find_if_not(
        run.rbegin(), run.rend(), [&owner](const Actor* ally) { return canJoinIn(owner, *ally); });
    for (Members members(stranger.base(), run.end()); !members.empty();
         members.erase(members.begin())) {
        if (hasCooperationSlot(battle, members) &&
            isCooperationPossible(battle, owner, {members.begin(), members.end()})) {
            return Joined{&owner, members};
        }
    }
    return std::nullopt;
}

// The larger one; else the one whose owner was tapped earlier.
bool isBetter(const Joined& joined, const Joined& other) {
    const auto placeOf = [](const Joined& each) {
        return std::ranges::find(each.members, each.owner) - each.members.begin();
    };
    // Both are tails of the same run, so with equal size they have the same members, and the
    // owners' places can be compared directly. If those are equal too, the one found first stays.
    return joined.members.size() != other.members.size()
               ? joined.members.size() > other.members.size()
               : placeOf(joined) < placeOf(other);
}

std::optional<Joined> superCooperationOf(Battle& battle, const Members& run) {
    std::optional<Joined> best;
    battle.field.allies.each([&](Actor& owner) {
        if (canLead(battle, owner)) {
            std::optional<Joined> joined = superCooperationOf(battle, owner, run);
            if (joined && (!best || isBetter(*joined, *best))) {
                best = std::move(joined);
            }
        }
    });
    return best;
}

// Which character stands here, whatever it has changed into.
int characterOf(const Battle& battle, const Actor& ally) {
    const auto place = static_cast<size_t>(ally.originalSlotIndex);
    const std::vector<int>& first = battle.quest.allyDeck.firstCharacters;
    // A negative place turns into a huge size_t and so falls back to the present character as
    // well.
    return place < first.size() ? first[place] : ally.parameter.characterId;
}

// The quest names characters who strike together when they are tapped in this order.
std::optional<Joined> cooperationOf(const Battle& battle, const Members& run) {
    for (size_t i = 0; i < battle.quest.cooperations.size(); ++i) {
        const std::vector<int>& ids = battle.quest.cooperations[i].members;
        if (ids.empty() || ids.size() > run.size()) {
            continue;
        }
        // Only the end of the run has to fit, so earlier taps don't hinder: after 5, 7, 9 a
        // cooperation of 7, 9 is complete. If several fit, the quest's first one counts, not the
        // longest.
        const Members last(run.end() - static_cast<std::ptrdiff_t>(ids.size()), run.end());
        const bool isSame = std::ranges::equal(
            last, ids, {}, [&battle](const Actor* ally) { return characterOf(battle, *ally); });
        if (isSame && hasCooperationSlot(battle, last)) {
            return Joined{nullptr, last, static_cast<int>(i)};
        }
    }
    return std::nullopt;
}

// A skill has let all join who are tapped well one after the other; whoever has used it is the
// last.
std::optional<Joined> skillCooperationOf(const Battle& battle, const Members& run) {
    const AbnormalState& state = battle.field.status.state(StateKind::SkillCooperation);
    // Needs a run that isn't empty, which completedBy sees to. The caster's tap closes the strike,
    // and everybody in the run joins.
    return run.back()->originalSlotIndex == state.casterIndex
               ? std::optional(Joined{.owner = run.back(), .members = run, .isBySkill = true})
               : std::nullopt;
}

}  // namespace

bool holdsJointSlot(const Battle& battle, const Actor& ally) {
    const Slot slot = ally.status.chanceSlot;
    const AbnormalState& state = battle.field.status.state(StateKind::CooperationSlots);
    return ally.abnormalState.slotDisabledTurns <= 0 &&
           (slot == Slot::Cooperation ||
            (isUnder(battle.field, ally, StateKind::CooperationSlots) &&
             listsSlot(state.slots, slot, ally.attributeInForce())));
}

void linkTap(Battle& battle, Timing timing) {
    // The tap must already be in alliesAttacks, with its attacker set.
    QueuedAttack& latest = battle.taps.alliesAttacks.back();
    const Way way = wayOf(battle);
    const bool isOver = way == Way::Skill && battle.taps.hasJoinedBySkill;
    const bool isAlone = battle.field.isCombined() || battle.field.status.fortressActive ||
                         latest.attacker->isHungry() || isParalysed(*latest.attacker.get());
    if (isOver || isAlone || (way == Way::Quest && breaksChain(timing))) {
        latest.link = Link::None;
    } else {
        // A quest's cooperation goes by the timing handed in, the other two by the one stored with
        // the attack. There a badly timed tap cuts off those before it but may itself start a new
        // run, while for the quest a breaking tap gets None and belongs to no run.
        latest.link = way == Way::Quest || linksOn(latest.timing) ? Link::GoesOn : Link::Begins;
    }
}

std::optional<Joined> completedBy(Battle& battle) {
    const Members run = runOf(battle.taps);
    if (run.empty()) {
        return std::nullopt;
    }
    const Way way = wayOf(battle);
    const std::optional<Joined> joined = way == Way::Skill   ? skillCooperationOf(battle, run)
                                         : way == Way::Super ? superCooperationOf(battle, run)
                                                             : cooperationOf(battle, run);
    if (joined) {
        // This mark makes runOf start afresh behind this tap. Both changes come after wayOf has
        // been asked, since the flag can change its answer.
        battle.taps.alliesAttacks.back().link = Link::Completes;
        battle.taps.hasJoinedBySkill |= way != Way::Quest;
    }
    return joined;
}

std::vector<Actor*> fellowsOf(Battle& battle, const Actor& owner) {
    constexpr int kOwner = 1;
    std::vector<Actor*> fellows;
    if (battle.field.status.isInForce(StateKind::NoPotentialSkills)) {
        return fellows;
    }
    battle.field.allies.each([&](Actor& ally) {
        const std::vector<SkillCondition>& conditions = ally.fellowEffect.conditions;
        const bool isMeant =
            conditions.empty() || std::ranges::any_of(conditions, [&](const auto& condition) {
                return condition.type == kOwner && isAskedFor(battle, owner, condition.args);
            });
        if (&ally != &owner && ally.hasFellowEffect && isUnhindered(ally) && isMeant) {
            fellows.push_back(&ally);
        }
    });
    return fellows;
}

void strengthenJoined(Battle& battle, const Joined& joined) {
    AbnormalState& state = battle.field.status.state(StateKind::SkillCooperation);
    // Three who join take coefficients[2]. If there are more members than entries, the coefficient
    // stays as it was. The index needs at least one member, as any strike from completedBy has.
    if (joined.isBySkill && joined.members.size() <= state.coefficients.size()) {
        state.coefficient = state.coefficients[joined.members.size() - 1];
    }
}

namespace {

// Everybody who plays each part in one of the quest's cooperations: the first who can, and of
// several the second one.
std::vector<Members> castsOf(Battle& battle, const Cooperation& cooperation) {
    // With part 4 played by A and part 8 by C and D, the casts are A, C and A, D. A third player
    // of the same part is not considered. If a part has no player there is no cast at all, and no
    // cast is ever empty, which doneOf needs.
    std::vector<Members> casts(cooperation.members.empty() ? 0 : 2);
    for (const int id : cooperation.members) {
        Members players;
        battle.field.allies.each([&](Actor& ally) {
            if (characterOf(battle, ally) == id) {
                players.push_back(&ally);
            }
        });
        if (players.empty()) {
            return {};
        }
        casts[0].push_back(players.front());
        casts[1].push_back(players[players.size() > 1 ? 1 : 0]);
    }
    if (casts.size() > 1 && casts[0] == casts[1]) {
        casts.pop_back();
    }
    return casts;
}

// So many of its taps were the latest ones of the run.
size_t doneOf(const Members& cast, const Members& run) {
    // Finds the longest end of the run that is also a start of the cast. After A, B, C the cast B,
    // C, D has 2 done. One tap of the cast is always left over, and at 0 two empty ranges are
    // equal, so the loop ends.
    size_t done = std::min(run.size(), cast.size() - 1);
    while (!std::equal(run.end() - static_cast<std::ptrdiff_t>(done), run.end(), cast.begin())) {
        --done;
    }
    return done;
}

bool isLeft(const Actor* member) {
    return isUnhindered(*member) && member->status.tapOrder < 0;
}

unsigned bitOf(const Actor& ally) {
    // The slotIndex has to be from 0 to 31 for the shift to be valid.
    return 1U << static_cast<unsigned>(ally.slotIndex);
}

// All crews that are enough for it, whatever slots they hold.
std::vector<unsigned> crewsOf(const Battle& battle, const Actor& owner,
                              const CrewMembers& candidates,
                              decltype(isCooperationPossible)* isEnough = isCooperationPossible) {
    std::vector<unsigned> crews;
    // Tries every choice but the empty one: 31 for five candidates, and twice as many for each one
    // more. The bits of choice count candidates, those of crew count slots: the second candidate,
    // in slot 4, has the choice bit 2 but the crew bit 16.
    for (unsigned choice = 1; choice < 1U << candidates.size(); ++choice) {
        CrewMembers members;
        unsigned crew = 0;
        for (size_t i = 0; i < candidates.size(); ++i) {
            if ((choice >> i & 1U) != 0) {
                members.push_back(candidates[i]);
                crew |= bitOf(*candidates[i]);
            }
        }
        if (isEnough(battle, owner, members)) {
            crews.push_back(crew);
        }
    }
    return crews;
}

}  // namespace

std::vector<GuidedTap> guidedTaps(Battle& battle) {
    std::vector<GuidedTap> taps;
    if (battle.field.isCombined() || battle.field.status.fortressActive ||
        wayOf(battle) != Way::Quest) {
        return taps;
    }
    const Members run = runOf(battle.taps);
    std::vector<Members> casts;
    size_t done = 0;
    for (const Cooperation& cooperation : battle.quest.cooperations) {
        for (Members& cast : castsOf(battle, cooperation)) {
            const size_t begun = doneOf(cast, run);
            const bool isPossible =
                hasCooperationSlot(battle, cast) &&
                std::all_of(cast.begin() + static_cast<std::ptrdiff_t>(begun), cast.end(), isLeft);
            if (isPossible) {
                done = std::max(done, begun);
                casts.push_back(std::move(cast));
            }
        }
    }
    // Once one has begun, the others have to wait.
    for (const Members& cast : casts) {
        // With 2 taps done of A, B, C, D only C is given, as number 2, and casts that have got
        // less far give nothing. With none done each cast gives all its taps, numbered from 0.
        const size_t end = done == 0 ? cast.size() : done + 1;
        for (size_t i = done; i < end && doneOf(cast, run) == done; ++i) {
            const GuidedTap tap{cast[i]->slotIndex, static_cast<int>(i)};
            if (!contains(taps, tap)) {
                taps.push_back(tap);
            }
        }
    }
    return taps;
}

bool canStillJoin(const Battle& battle, const Actor& owner, const Actor& ally) {
    // Amid the taps the party may lose what he asks for.
    if (!canLead(battle, owner) || !isCooperationDue(battle, owner)) {
        return false;
    }
    unsigned free = 0;
    unsigned withSlot = 0;
    battle.field.allies.each([&](const Actor& each) {
        free |= isFree(each) && each.status.tapOrder < 0 ? bitOf(each) : 0;
        withSlot |= hasCooperationSlot(battle, each) ? bitOf(each) : 0;
    });
    // The strike may go on with the latest taps, however many of them.
    const Members run = runOf(battle.taps);
    unsigned tapped = 0;
    for (auto latest = run.rbegin();; ++latest) {
        for (const unsigned crew : owner.status.superCooperationCrews) {
            // The crew must hold all of the latest taps looked at so far, and its others must
            // still be free. With tapped 0010 and free 1100, crew 0110 will do, but 0111 won't,
            // since its lowest bit is neither.
            const bool isComplete = (crew & tapped) == tapped && (crew & ~(tapped | free)) == 0;
            if (isComplete && (crew & bitOf(ally)) != 0 && (crew & withSlot) != 0) {
                return true;
            }
        }
        // The first round asks for a crew of free allies only; each further round takes in one
        // more tap from the end of the run. Somebody who can't join this owner ends the search, as
        // a strike can't reach back past him.
        if (latest == run.rend() || !canJoinIn(owner, **latest)) {
            return false;
        }
        tapped |= bitOf(**latest);
    }
}

bool hasCrewToJoin(const Battle& battle, const Actor& owner) {
    // Tested with isCooperationsCrew instead of the default, and without the crews that
    // findPartners has stored.
    return !crewsOf(battle, owner, candidatesOf(battle, owner), isCooperationsCrew).empty();
}

void findPartners(Battle& battle) {
    battle.field.allies.each([&battle](Actor& owner) {
        CharacterStatus& status = owner.status;
        // Cleared for everybody, so that an owner who has lost his super cooperation keeps no old
        // partners. The lists have to be filled again before canStillJoin is asked below, as it
        // reads the crews.
        status.superCooperationMembers.clear();
        status.superCooperationCrews.clear();
        if (owner.hasSuperCooperation) {
            const CrewMembers candidates = candidatesOf(battle, owner);
            battle.field.allies.each([&](Actor& ally) {
                if (contains(candidates, &ally)) {
                    status.superCooperationMembers.emplace_back(&ally);
                }
            });
            // Crews are worked out only for who can lead.
            if (status.canDemonstrateSuperCooperation) {
                status.superCooperationCrews = crewsOf(battle, owner, candidates);
            }
        }
        const bool canJoin = battle.field.allies.find(
            [&](const Actor& ally) { return canStillJoin(battle, owner, ally); });
        // While the party strikes it may come to nothing without being news in the next turn.
        const bool isReady = canJoin || (status.superCooperationReady && canLead(battle, owner) &&
                                         !battle.allStopped(Team::Allies));
        const bool wasReady = std::exchange(status.superCooperationReady, isReady);
        // Attention rises only when the owner becomes ready. If it has been taken back since, it
        // stays down as long as he remains ready, and it goes down by itself once he no longer is.
        status.needSuperCooperationAttention =
            isReady && (!wasReady || status.needSuperCooperationAttention);
    });
}

}  // namespace Quest
