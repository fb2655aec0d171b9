#include <algorithm>

#include "battle/rules/Counters.h"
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
    return true;
}

bool switchSkillSide(EffectRun& run) {
    int& side = run.user.uniqueAbnormalState.changeSkillSwitch;
    side = run.arguments.text("max").empty()
               ? static_cast<int>(run.arguments.integer("value"))
               : std::min(side + 1, static_cast<int>(run.arguments.integer("max")));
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
