/*
 * Handles the effects that change a character's form, skill side or toy state, and those that
 * change who is captain. A handler gets an EffectRun and works in two modes: with isAsked set it
 * only tells whether the effect has something to do, otherwise it writes the new values and hands
 * the character on to takeForm, becomeToy or exchangeCaptain. The choose handlers change nothing
 * themselves; they queue a Choice in the outcome. Form fields are written before takeForm is
 * called, and candidates for captain are gathered before the exchange state is set.
 */
#include <algorithm>

#include "battle/passives/PassiveWalk.h"
#include "battle/rules/CaptainExchange.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Forms.h"
#include "battle/rules/NewState.h"
#include "battle/rules/States.h"
#include "battle/skills/Answers.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Reach.h"
#include "battle/special/Toys.h"

namespace Quest {
namespace {

// A negative number of turns counts as none, so -1 gives 0 and 3 stays 3.
int turns(const EffectRun& run) {
    return std::max(0, run.turns());
}

// Drops what transformWithEnd left behind. Without this a form set by transform or
// transformGenerically would still carry the after-effects of an earlier one.
void forgetAfterEffects(CharacterForm& form) {
    form.skillTransformTurns = 0;
    form.transformEffects.clear();
}

// The player chooses; the screen hands the answer back to the engine.
bool ask(EffectRun& run, ChoiceKind kind, bool isAny = true) {
    // The Choice is queued only when the effect is carried out, but the result is the same in both
    // modes. A question thus learns whether the choice would be offered, without anything being
    // shown.
    if (run.isAllys() && isAny && !run.isAsked) {
        run.outcome.entries.push_back(
            Choice{kind, &run.user, {run.effect}, run.battle.memory.isInOwnSkill()});
    }
    return run.isAllys() && isAny;
}

// Offers are worked out for the answer; there has to be one.
bool askForStates(EffectRun& run, ChoiceKind kind) {
    return ask(run, kind, offersOf(run.battle, Choice{kind, &run.user, {run.effect}}).most > 0);
}

// Both counters have to be exactly 0, as a form from transformWithEnd is counted apart from the
// forms of transform and transformGenerically.
bool isOneself(const CharacterForm& form) {
    return form.transformTurns == 0 && form.skillTransformTurns == 0;
}

// Nobody becomes a toy of his own, of whom he carries, or while he is elsewhere.
bool canBecomeToy(const EffectRun& run, const Actor& ally) {
    const CharacterForm& form = ally.uniqueAbnormalState;
    return &ally != &run.user && !run.field.isCombined() && !run.status.fortressActive &&
           form.toyTurns <= 0 && !isCarriedBy(run.battle, run.user, ally) && !ally.isHungry() &&
           form.jumpTurns <= 0 && ally.uniqueParameter.stealthTurns <= 0;
}

// Serves the question, the random exchange and the player's choice alike, so all of them work from
// the same candidates. An empty list means that the effect has nothing to do.
std::vector<Actor*> newCaptains(const EffectRun& run) {
    std::vector<int> places = run.arguments.integers("positions");
    // Places are a flat list with the column first: a user at column 1, row 2 gives {1, 2}. Named
    // positions win over "target_self".
    if (places.empty() && run.arguments.has("target_self")) {
        places = {run.user.transform.column, run.user.transform.row};
    }
    std::vector<Actor*> members;
    // A captain doesn't hand his own place over.
    if (run.isAllys() && run.type() == EffectType::ExchangeCaptain &&
        !run.arguments.has("fixed_replacement") && run.user.hasCaptainMark()) {
        return members;
    }
    run.field.allies.each([&](Actor& ally) {
        // While an exchange is in force nobody qualifies, so a second one can't be laid over the
        // first.
        if (!run.status.isInForce(StateKind::CaptainExchange) && run.means(ally) &&
            standsAt(places, ally) && canExchangeCaptain(run.battle, ally)) {
            members.push_back(&ally);
        }
    });
    return members;
}

}  // namespace

bool transform(EffectRun& run) {
    CharacterForm& form = run.user.uniqueAbnormalState;
    // Only the question minds a form that is still running. Carried out, the new form replaces the
    // turns and type of the old one.
    if (run.isAsked) {
        return form.transformTurns == 0;
    }
    const int asked = run.turns();
    // A negative number gives 0, but 0 itself is raised to 1: -1 becomes 0, 0 becomes 1 and 3
    // stays 3.
    form.transformTurns = asked < 0 ? 0 : std::max(asked, 1);
    form.transformType = static_cast<int>(run.arguments.integer("type"));
    // transformGenerically may have set these two for an earlier form, and they must not carry
    // over to this one.
    form.transformTurnsShown = form.transformKeepsLook = false;
    forgetAfterEffects(form);
    takeForm(run.battle, run.user, run.outcome);
    return true;
}

bool transformWithEnd(EffectRun& run) {
    CharacterForm& form = run.user.uniqueAbnormalState;
    // Refusal and question share one exit: a user who is already changed gets false in either
    // mode, and a free one gets true here only when asked.
    if (!isOneself(form) || run.isAsked) {
        return isOneself(form);
    }
    form.skillTransformTurns = turns(run);
    form.transformEffects = run.arguments.effects("after_effects");
    form.transformType = static_cast<int>(run.arguments.integer("type"));
    takeForm(run.battle, run.user, run.outcome);
    return true;
}

bool transformGenerically(EffectRun& run) {
    CharacterForm& form = run.user.uniqueAbnormalState;
    if (form.transformTurns != 0 || run.isAsked) {
        return form.transformTurns == 0;
    }
    // Unlike in transform, 0 stays 0 here.
    form.transformTurns = turns(run);
    form.transformTurnsShown = run.arguments.has("turn_display");
    form.transformResistsCure |= run.arguments.has("ignore_obliterate");
    form.transformKeepsLook = run.arguments.has("is_unuse_appearance_transform");
    form.transformType = static_cast<int>(run.arguments.integer("type"));
    form.transformLinkAbnormalStates = run.arguments.integers("link_abnormal_states");
    forgetAfterEffects(form);
    takeForm(run.battle, run.user, run.outcome);
    return true;
}

// For captains with gears, at their own place.
bool chooseForm(EffectRun& run) {
    const Actor& user = run.user;
    const bool canChoose = ownEffect(run.battle, user, CaptainEffect::Gear) &&
                           user.hasCaptainMark() && user.abnormalState.leaderSkillBindTurns <= 0 &&
                           user.slotIndex == user.originalSlotIndex;
    if (!canChoose || run.isAsked) {
        return canChoose;
    }
    CharacterForm& form = run.user.uniqueAbnormalState;
    const auto level = static_cast<int>(run.arguments.integer("sub_transform_index"));
    // Indexes from 0 up to one below transformSelectCount are kept. With a count of 3, 2 stays 2,
    // while 3 and -5 both become -1.
    form.transformLevel = level >= 0 && level < run.user.transformSelectCount ? level : -1;
    form.transformType = static_cast<int>(run.arguments.integer("type"));
    // Each choice fills the gears up to their maximum, whatever was left of them.
    run.user.uniqueParameter.gearCount = run.user.uniqueParameter.gearCountMax;
    takeForm(run.battle, run.user, run.outcome);
    return true;
}

bool changeCharacter(EffectRun& run) {
    CharacterForm& form = run.user.uniqueAbnormalState;
    const bool canChange = !run.field.isCombined() && form.changeCharacterTurns <= 0;
    if (!canChange || run.isAsked) {
        return canChange;
    }
    form.changeCharacterTurns = turns(run);
    // Noted before takeForm gets the user, so this is the group he belonged to when he used the
    // skill.
    run.battle.memory.latestSkill.lastSkillCharacterGroupId = run.user.parameter.characterGroupId;
    takeForm(run.battle, run.user, run.outcome);
    return true;
}

bool switchSkillSide(EffectRun& run) {
    int& side = run.user.uniqueAbnormalState.changeSkillSwitch;
    // With "max" the side moves up one step and stops there: with a maximum of 2, side 1 becomes 2
    // and side 2 stays, which a question reports as nothing to do. Without it "value" is the new
    // side itself.
    const int next = run.arguments.text("max").empty()
                         ? static_cast<int>(run.arguments.integer("value"))
                         : std::min(side + 1, static_cast<int>(run.arguments.integer("max")));
    if (run.isAsked) {
        return next != side;
    }
    side = next;
    return true;
}

bool makeToys(EffectRun& run) {
    const auto chain = static_cast<float>(run.arguments.number("chain"));
    if (turns(run) == 0) {
        return false;
    }
    bool isAnybody = false;
    for (Actor* const ally : reached(run, {.side = Team::Allies, .isByCriteria = true})) {
        // Tested right before each ally is changed, so whatever becoming a toy did to those before
        // him already counts.
        if (!canBecomeToy(run, *ally)) {
            continue;
        }
        isAnybody = true;
        if (run.isAsked) {
            continue;
        }
        CharacterForm& form = ally->uniqueAbnormalState;
        form.toyTurns = turns(run);
        form.transformType = static_cast<int>(run.arguments.integer("type"));
        // The toy and the user both keep the chain value, and both have it before becomeToy is
        // called.
        ally->uniqueParameter.toyChainValue = run.user.uniqueParameter.toyChainValue = chain;
        becomeToy(run.battle, *ally, run.user, run.effect, run.outcome);
    }
    return isAnybody;
}

// One of those who stand at the places it names becomes captain, by chance.
bool exchangeByEffect(EffectRun& run) {
    // Has to come before setState: once the exchange is in force, newCaptains finds nobody.
    const std::vector<Actor*> members = newCaptains(run);
    if (members.empty() || run.isAsked) {
        return !members.empty();
    }
    if (!setState(run.battle, run.user, run.effect, run.outcome)) {
        return false;
    }
    AbnormalState& exchange = run.status.state(StateKind::CaptainExchange);
    if (!exchange.isInForce()) {
        // Captains have shaken it off at once, and nothing would bring the first one back.
        return true;
    }
    exchange.isShift = run.arguments.has("shift");
    // The draw comes only after the state has held, so a question or a refused state uses up no
    // random number here.
    exchangeCaptain(
        run.battle,
        *members[static_cast<size_t>(run.battle.random.below(static_cast<int>(members.size())))],
        run.outcome);
    return true;
}

// The user himself, or the first captain again.
bool chooseCaptain(EffectRun& run) {
    const bool isExchanged = run.status.isInForce(StateKind::CaptainExchange);
    // Going back needs an exchange in force, while making the user captain needs that there is
    // none.
    const bool canChoose = run.type() == EffectType::ChooseCaptainAgain
                               ? isExchanged
                               : !isExchanged && canExchangeCaptain(run.battle, run.user);
    ask(run, ChoiceKind::Captain, canChoose);
    return run.isAsked && canChoose;  // the exchange itself counts, later
}

bool chooseCaptainFromMembers(EffectRun& run) {
    return ask(run, ChoiceKind::CaptainFromMembers, !newCaptains(run).empty());
}

bool chooseCancelled(EffectRun& run) {
    // Each of two characters can have a choice of his own.
    const bool isOthers = run.arguments.has("character_id") &&
                          run.arguments.integer("character_id") != run.user.parameter.characterId;
    // A question is answered without regard to whose choice it is. Only carrying it out is limited
    // to the character named by "character_id"; without that argument anybody's user may choose.
    if (isOthers && !run.isAsked) {
        return false;
    }
    return askForStates(run, ChoiceKind::CancelledStates);
}

bool chooseRaised(EffectRun& run) {
    return askForStates(run, ChoiceKind::RaisedStates);
}

bool chooseBuffs(EffectRun& run) {
    return askForStates(run, ChoiceKind::Buffs);
}

bool chooseAttributeAndTypes(EffectRun& run) {
    // On a combined field ask isn't even reached, so no Choice is queued.
    return !run.field.isCombined() && ask(run, ChoiceKind::AttributeAndTypes);
}

bool replaceSlots(EffectRun& run) {
    return ask(run, ChoiceKind::Slots, canMoveSlots(run.field));
}

}  // namespace Quest
