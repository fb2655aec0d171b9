#include <algorithm>

#include "battle/rules/CaptainExchange.h"
#include "battle/rules/Counters.h"
#include "battle/rules/Forms.h"
#include "battle/rules/States.h"
#include "battle/skills/EffectHandlers.h"
#include "battle/skills/Reach.h"

namespace Quest {
namespace {

int turns(const EffectRun& run) {
    return std::max(0, static_cast<int>(run.arguments.number("turn")));
}

void forgetAfterEffects(CharacterForm& form) {
    form.skillTransformTurns = 0;
    form.transformEffects.clear();
}

// The player chooses; the screen hands the answer back to the engine.
bool ask(EffectRun& run, ChoiceKind kind) {
    if (!run.isAllys()) {
        return false;
    }
    run.outcome.entries.push_back(Choice{kind, &run.user, {run.effect}});
    return true;
}

}  // namespace

bool transform(EffectRun& run) {
    CharacterForm& form = run.user.uniqueAbnormalState;
    const int asked = static_cast<int>(run.arguments.number("turn"));
    form.transformTurns = asked < 0 ? 0 : std::max(asked, 1);
    form.transformType = static_cast<int>(run.arguments.integer("type"));
    form.transformGeneric = false;
    forgetAfterEffects(form);
    takeForm(run.battle, run.user, run.outcome);
    return true;
}

bool transformWithEnd(EffectRun& run) {
    CharacterForm& form = run.user.uniqueAbnormalState;
    if (form.skillTransformTurns != 0 || form.transformTurns != 0) {
        return false;
    }
    form.skillTransformTurns = turns(run);
    form.transformEffects = run.arguments.effects("after_effects");
    form.transformType = static_cast<int>(run.arguments.integer("type"));
    return true;
}

bool transformGenerically(EffectRun& run) {
    CharacterForm& form = run.user.uniqueAbnormalState;
    if (form.transformTurns != 0) {
        return false;
    }
    form.transformTurns = turns(run);
    form.transformGeneric = true;
    form.transformType = static_cast<int>(run.arguments.integer("type"));
    form.transformLinkAbnormalStates = run.arguments.integers("link_abnormal_states");
    forgetAfterEffects(form);
    if (!run.arguments.has("is_unuse_appearance_transform")) {
        takeForm(run.battle, run.user, run.outcome);
    }
    return true;
}

bool chooseForm(EffectRun& run) {
    if (run.user.abnormalState.leaderSkillBindTurns > 0) {
        return false;
    }
    CharacterForm& form = run.user.uniqueAbnormalState;
    const auto level = static_cast<int>(run.arguments.integer("sub_transform_index"));
    form.transformLevel = level >= 0 && level < run.user.transformSelectCount ? level : -1;
    form.transformType = static_cast<int>(run.arguments.integer("type"));
    return true;
}

bool changeCharacter(EffectRun& run) {
    CharacterForm& form = run.user.uniqueAbnormalState;
    if (run.field.isCombined() || form.changeCharacterTurns > 0) {
        return false;
    }
    form.changeCharacterTurns = turns(run);
    takeForm(run.battle, run.user, run.outcome);
    return true;
}

bool switchSkillSide(EffectRun& run) {
    int& side = run.user.uniqueAbnormalState.changeSkillSwitch;
    side = run.arguments.text("max").empty()
               ? static_cast<int>(run.arguments.integer("value"))
               : std::min(side + 1, static_cast<int>(run.arguments.integer("max")));
    return true;
}

// Nobody becomes a toy of his own, or of a toy.
bool makeToys(EffectRun& run) {
    const auto chain = static_cast<float>(run.arguments.number("chain"));
    bool isAnybody = false;
    for (Actor* const ally : reached(run, {.side = Team::Allies, .isByCriteria = true})) {
        CharacterForm& form = ally->uniqueAbnormalState;
        if (ally == &run.user || form.toyTurns > 0 || run.user.uniqueAbnormalState.toyTurns > 0 ||
            ally->avoidsStates()) {
            continue;
        }
        form.toyTurns = turns(run);
        form.transformType = static_cast<int>(run.arguments.integer("type"));
        ally->uniqueParameter.toyOwner = run.user.originalSlotIndex;
        ally->uniqueParameter.toyChainValue = run.user.uniqueParameter.toyChainValue = chain;
        run.outcome.entries.push_back(Order{ally, orders::Change{}});
        isAnybody = true;
    }
    return isAnybody;
}

// One of those who stand at the places it names becomes captain, by chance.
bool exchangeByEffect(EffectRun& run) {
    std::vector<int> places = run.arguments.integers("positions");
    if (places.empty() && run.arguments.has("target_self")) {
        places = {run.user.transform.column, run.user.transform.row};
    }
    std::vector<Actor*> members;
    run.field.allies.each([&](Actor& ally) {
        if (standsAt(places, ally) && canExchangeCaptain(run.battle, ally)) {
            members.push_back(&ally);
        }
    });
    if (members.empty() || !setState(run.battle, run.user, run.effect, run.outcome)) {
        return false;
    }
    run.status.state(StateKind::CaptainExchange).isShift = run.arguments.has("shift");
    exchangeCaptain(run.battle,
                    *members[static_cast<size_t>(
                        run.battle.random.below(static_cast<int>(members.size())))],
                    run.outcome);
    return true;
}

bool chooseCaptain(EffectRun& run) {
    ask(run, ChoiceKind::Captain);
    return false;  // the exchange itself counts, later
}

bool chooseCaptainFromMembers(EffectRun& run) {
    return ask(run, ChoiceKind::CaptainFromMembers);
}

bool chooseCancelled(EffectRun& run) {
    return ask(run, ChoiceKind::CancelledStates);
}

bool chooseRaised(EffectRun& run) {
    return ask(run, ChoiceKind::RaisedStates);
}

bool chooseBuffs(EffectRun& run) {
    return ask(run, ChoiceKind::Buffs);
}

bool chooseAttributeAndTypes(EffectRun& run) {
    return !run.field.isCombined() && ask(run, ChoiceKind::AttributeAndTypes);
}

bool replaceSlots(EffectRun& run) {
    return ask(run, ChoiceKind::Slots);
}

}  // namespace Quest
