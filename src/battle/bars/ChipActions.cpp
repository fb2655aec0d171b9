/*
 * Shows on a member's chip which special action his tap would set off. A table pairs each action
 * with a test and its animations; update() runs these tests, keeps one action on show and passes
 * to the next offered one when its time is up or its offer ends. The cooperation and rush tests
 * read the battle's state but change nothing. Beside the icon there may be frames, rebuilt only
 * when their list of files changes, and a short animation when a member joins by his tap.
 */
#include "battle/bars/ChipActions.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/special/Cooperations.h"
#include "battle/special/Crew.h"
#include "battle/special/Rush.h"
#include "battle/special/SpecialActions.h"
#include "framework/core/TextFormat.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

constexpr int kTicksOfEach = 67;
constexpr engine::Point kActionMiddle{77, 34};
constexpr int kActionDepth = 45;
constexpr int kActionTaps = 6;

// Nobody can join where one figure stands for all: a combined party, or a fortress.
bool mayStrikeTogether(const BattleField& field) {
    return !field.isCombined() && !field.fortressActor();
}

// Shared by the two tests below, which split its members into the caster and the rest, so nobody
// is offered both icons.
bool isInSkillCooperation(const Battle& battle, const Actor& actor) {
    return mayStrikeTogether(battle.field) &&
           battle.field.status.isInForce(StateKind::SkillCooperation) &&
           !battle.taps.hasJoinedBySkill && isFree(actor);
}

// His tap lets the others strike with him.
bool completesSkillCooperation(const Battle& battle, const Actor& actor) {
    return isInSkillCooperation(battle, actor) &&
           battle.field.status.state(StateKind::SkillCooperation).casterIndex ==
               actor.originalSlotIndex;
}

bool joinsSkillCooperation(const Battle& battle, const Actor& actor) {
    return isInSkillCooperation(battle, actor) && !completesSkillCooperation(battle, actor);
}

// An owner counts as ready while at least one ally can still join him.
bool isOwnerReady(const Battle& battle, const Actor& owner) {
    return battle.field.allies.find(
        [&](const Actor& ally) { return canStillJoin(battle, owner, ally); });
}

// A skill cooperation in force takes precedence, so canJoin() never finds both kinds at once.
bool isInSuperCooperation(const Battle& battle, const Actor& actor) {
    return mayStrikeTogether(battle.field) &&
           !battle.field.status.isInForce(StateKind::SkillCooperation) &&
           battle.field.allies.find(
               [&](const Actor& owner) { return canStillJoin(battle, owner, actor); });
}

using Files = std::vector<std::string>;

// A place for each that is ready, filled where the member takes part.
Files superCooperationFrames(const Battle& battle, const Actor& actor) {
    Files files;
    // Numbers count the ready owners, not their slots. If two are ready and the member can join
    // only the second, the files are 01, 02 and the ball of 02.
    int number = 0;
    battle.field.allies.each([&](const Actor& owner) {
        if (!isOwnerReady(battle, owner)) {
            return;
        }
        files.push_back(formatText("SuperCooperation_controller_%02d.ssd", ++number));
        if (canStillJoin(battle, owner, actor)) {
            files.push_back(formatText("SuperCooperation_controller_%02d_ball.ssd", number));
        }
    });
    return files;
}

// One of the taps with which he could rush is still to come.
bool hasRushOrder(const Battle& battle, const Actor& actor) {
    // After 2 attacks this looks at taps 3 to 6; after 6 it starts at 7 and finds none.
    int order = battle.taps.attackCount + 1;
    while (order <= kActionTaps && !isRushOrder(actor, order)) {
        ++order;
    }
    return order <= kActionTaps;
}

// The turn's taps, lit where the member could rush.
Files rushFrames(const Battle&, const Actor& actor) {
    Files files;
    for (int order = 1; order <= kActionTaps; ++order) {
        files.push_back(formatText("rush_controller_base_%02d.ssd", order));
        if (isRushOrder(actor, order)) {
            files.push_back(formatText("rush_controller_on_%02d.ssd", order));
        }
    }
    return files;
}

struct Action {
    // The test of the action itself; update() also checks whether a tap is possible and whether a
    // rush is running.
    bool (*isOffered)(const Battle& battle, const Actor& actor);
    // Played once, and what follows it for as long as it is offered.
    const char* intro;
    const char* wait;
    Files (*framesOf)(const Battle& battle, const Actor& actor) = nullptr;
    // A tap goes on with the rush; nothing else is offered meanwhile.
    bool isOfRunningRush = false;
    // Who was tapped shows it until the party has struck.
    bool staysWhenTapped = false;
    // Also toys have it, which nobody taps.
    bool isAlsoOfToys = false;
};
// The order is the order of the rotation, and m_shown holds an index into it. The last two entries
// have opposite tests, so during a running rush exactly one of them can apply.
constexpr std::array kActions{
    Action{completesSkillCooperation, "lite_cooperation_finish.ssd", "lite_cooperation_finish.ssd"},
    Action{joinsSkillCooperation, "lite_cooperation_icon.ssd", "lite_cooperation_icon.ssd"},
    Action{isInSuperCooperation, "SuperCooperation_controller_txt.ssd",
           "SuperCooperation_controller_txt.ssd", superCooperationFrames, false, true},
    Action{
        [](const Battle&, const Actor& actor) { return actor.status.canDemonstrateLastTapSkill; },
        "quest_lasttapskill.ssd", "quest_lasttapskill_wait.ssd", nullptr, false, false, true},
    Action{[](const Battle& battle, const Actor& actor) {
               return actor.status.canDemonstrateRushAttack && !usedRushInTurn(battle) &&
                      canPayRush(battle, actor) && hasRushOrder(battle, actor);
           },
           "rush_controller_txt.ssd", "rush_controller_txt.ssd", rushFrames},
    Action{[](const Battle& battle, const Actor&) { return isRushGoingOn(battle); },
           "quest_rushtapskill.ssd", "quest_rushtapskill_wait.ssd", nullptr, true},
    Action{[](const Battle& battle, const Actor&) { return !isRushGoingOn(battle); },
           "quest_rushtapskillfinish.ssd", "quest_rushtapskillfinish_wait.ssd", nullptr, true},
};

}  // namespace

bool canJoin(const Battle& battle, const Actor& actor) {
    return isInSkillCooperation(battle, actor) || isInSuperCooperation(battle, actor);
}

void ChipActions::update(const Battle& battle, const Actor& actor, bool mayBeTapped,
                         bool strikesByItself) {
    const bool isRushing = battle.evaluators.rushRun.isRunning;
    // Without a possible tap, only an entry marked for toys passes, and only if the actor strikes
    // by itself.
    const auto isOffered = [&](size_t action) {
        return (mayBeTapped || (strikesByItself && kActions[action].isAlsoOfToys)) &&
               kActions[action].isOfRunningRush == isRushing &&
               kActions[action].isOffered(battle, actor);
    };
    const bool isTapped = actor.status.tapOrder >= 0;
    // The exchange stands first so that m_isTapped is kept up to date each tick. The animation
    // starts only in the tick in which tapOrder turns from negative to 0 or more.
    if (!std::exchange(m_isTapped, isTapped) && isTapped && joinsSkillCooperation(battle, actor)) {
        m_tap =
            addAnimation(m_chip, "lite_cooperation_icon_tap.ssd", 1, kActionMiddle, kActionDepth);
    }
    if (m_tap) {
        m_tap->next();
        if (m_tap->isEndOfAnimation()) {
            removePart(m_tap);
        }
    }
    // While this holds, neither a lost offer nor the time can replace the action, and its frames
    // stay as they were at the tap. It ends once the allies have all stopped.
    const bool stays = m_shown && kActions[*m_shown].staysWhenTapped && isTapped &&
                       !battle.allStopped(Team::Allies);
    // The ticks count only while the shown action is still offered; after 67 of them the next
    // update looks for another.
    if (!stays && (!m_shown || !isOffered(*m_shown) || ++m_ticks > kTicksOfEach)) {
        // Looks for the next action that is offered, round to the one that is shown now.
        const size_t first = m_shown ? *m_shown + 1 : 0;
        std::optional<size_t> next;
        for (size_t i = 0; i < kActions.size() && !next; ++i) {
            const size_t action = (first + i) % kActions.size();
            next = isOffered(action) ? std::optional(action) : std::nullopt;
        }
        show(next);
    }
    if (!stays) {
        // Most actions have no frames; the empty list then clears those of the action before.
        const bool hasFrames = m_shown && kActions[*m_shown].framesOf;
        showFrames(hasFrames ? kActions[*m_shown].framesOf(battle, actor) : Files());
    }
    if (m_icon) {
        // The intro gives way to the waiting animation here, and at each later end that one is set
        // again, so it repeats.
        if (m_icon->isEndOfAnimation()) {
            m_icon->setAnimation(kActions[*m_shown].wait, 0);
            m_icon->stop();
        }
        m_icon->next();
    }
    for (RZSSPlayer* const frame : m_frames) {
        frame->next();
    }
}

void ChipActions::show(std::optional<size_t> action) {
    // Reset even if the action stays, or the search would run again in every tick after the first
    // 67.
    m_ticks = 0;
    if (m_shown == action) {
        return;
    }
    m_shown = action;
    removePart(m_icon);
    if (action) {
        m_icon = addAnimation(m_chip, kActions[*action].intro, 1, kActionMiddle, kActionDepth);
    }
}

void ChipActions::showFrames(const std::vector<std::string>& files) {
    // Stores the new list and compares the old one with it. With equal lists the players are kept;
    // otherwise their animations would begin anew each tick.
    if (std::exchange(m_frameFiles, files) == files) {
        return;
    }
    // m_frames is emptied as the old players leave the chip, so none of them is moved on later.
    for (RZSSPlayer* const frame : std::exchange(m_frames, {})) {
        frame->removeFromParent();
    }
    int depth = kActionDepth;
    for (const std::string& file : files) {
        // Depths begin at 46, one past the icon's, and rise with the list, so a ball gets a higher
        // one than its base. A file that yields no player is left out.
        if (RZSSPlayer* const frame = addAnimation(m_chip, file, 0, kActionMiddle, ++depth)) {
            m_frames.push_back(frame);
        }
    }
}

}  // namespace Quest
