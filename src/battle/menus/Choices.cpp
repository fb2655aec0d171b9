/*
 * Hands a skill's choice to whatever will answer it. A captain already picked from the members is
 * settled at once; the other kinds are left to a screen element, which asks in its own time.
 */
#include "battle/menus/Choices.h"

#include "battle/bars/MemberChoice.h"
#include "battle/bars/SlotChoice.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/menus/CaptainChoice.h"
#include "battle/menus/KindChoice.h"
#include "battle/menus/StateChoice.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

// All effects of one skill that ask for members ask once. What is for the others comes to nothing
// where nobody can be picked.
void askForMembers(BattleRun& run, const Choice& choice) {
    // A member choice still open from before is joined; one that is over is not used again.
    MemberChoice* asked = run.elements->find<MemberChoice>();
    asked = asked && !asked->isOver() ? asked : nullptr;
    for (const SkillEffect& effect : choice.effects) {
        // The order of effects counts: if no choice is open and only the second of three effects
        // has "select", the first is passed over and the new choice gets the second and third.
        if (!asked && effect.args.has("select")) {
            asked = run.elements->add<MemberChoice>(choice.user);
        }
        if (asked) {
            asked->add(effect);
        }
    }
}

}  // namespace

void askPlayer(BattleRun& run, const Choice& choice) {
    // The cases below rely on this: they use the user and the first effect without testing them.
    if (!choice.user || choice.effects.empty()) {
        return;
    }
    switch (choice.kind) {
    case ChoiceKind::Members: askForMembers(run, choice); break;
    case ChoiceKind::Captain:
    case ChoiceKind::Shift: run.elements->add<CaptainChoice>(choice); break;
    case ChoiceKind::CaptainFromMembers: exchangeCaptain(run, choice); break;
    case ChoiceKind::CancelledStates:
    case ChoiceKind::RaisedStates:
    case ChoiceKind::Buffs:
    case ChoiceKind::KeptState: run.elements->add<StateChoice>(choice); break;
    case ChoiceKind::AttributeAndTypes: run.elements->add<KindChoice>(choice); break;
    case ChoiceKind::Slots: run.elements->add<SlotChoice>(choice.effects.front()); break;
    }
}

}  // namespace Quest
