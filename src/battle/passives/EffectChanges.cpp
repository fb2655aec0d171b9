/*
 * Rewrites skill effects as captains' passives ask: effects of certain types are swapped for
 * another one, or their limits to trademarks and character types are lifted. Both
 * changedByCaptains() give changeBy() a small function, which it runs for each acting passive that
 * reaches the user, noting the captain only if that function reports a change. For allies
 * replacing comes before lifting, so a replacement can lose its restrictions too.
 */
#include "battle/passives/EffectChanges.h"

#include <algorithm>
#include <utility>

#include "battle/data/Contains.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/States.h"

namespace Quest {
namespace {

// What was replaced once stays so.
constexpr const char* kMark = "is_replace_effect";

// Some say for each type whose skills are meant.
bool replace(const PassiveEffect& effect, Team team, std::vector<SkillEffect>& effects) {
    // The sides belong to the types by index, and 0 or a missing side means either team. With
    // types 5 and 8 and the single side 1, type 5 is replaced only for the team numbered 1, type 8
    // for both.
    const std::vector<int> sides = effect.source.args.integers("from_team");
    const std::vector<int> types = effect.source.args.integers("replace_target_types");
    std::vector<SkillEffect> replacements = effect.source.args.effects("replace_effect");
    if (replacements.empty()) {
        return false;
    }
    // Each copy made below carries the mark. Without it a later type in the list, or the next
    // captain, could replace the replacement again. Only the first replacement is used.
    replacements.front().args.set(kMark, "1");
    bool hasReplaced = false;
    for (size_t i = 0; i < types.size(); ++i) {
        const bool isOfOther =
            i < sides.size() && sides[i] != 0 && sides[i] != static_cast<int>(team);
        for (SkillEffect& each : effects) {
            if (each.type == types[i] && !each.args.has(kMark) && !isOfOther) {
                each = replacements.front();
                hasReplaced = true;
            }
        }
    }
    return hasReplaced;
}

// Effects whose restrictions can't be lifted.
bool isFixed(int type) {
    constexpr int kTypes[]{11, 14, 55, 56, 155, 163};
    return contains(kTypes, type);
}

// Overwrites a list only where the effect has one, so it brings in no new restriction.
void widen(Arguments& arguments) {
    if (arguments.has("trademarks")) {
        arguments.set("trademarks", "[1,2,3,4,5]");
    }
    if (arguments.has("character_types")) {
        arguments.set("character_types", "[1,2,3,4,5,6,7,8,900,910]");
    }
}

void liftRestrictions(SkillEffect& effect) {
    constexpr int kByMatch[]{8, 25, 109};
    constexpr const char* kCoefficients = "condition_coefficient";
    Arguments& arguments = effect.args;
    if (contains(kByMatch, effect.type) && arguments.has(kCoefficients)) {
        // Read before the argument is removed. The largest number becomes the plain coefficient:
        // 1.5, 2 and 3 give 3, while an empty list or a largest number of 0 gives 1.
        const std::vector<double> numbers = arguments.numbers(kCoefficients);
        const double most = numbers.empty() ? 0 : *std::ranges::max_element(numbers);
        widen(arguments);
        arguments.remove(kCoefficients);
        arguments.set("coefficient", std::to_string(most == 0 ? 1 : most));
    } else if (arguments.has("is_evaluate_or")) {
        // Here the lists stay present with wider contents; in the last branch they go altogether.
        widen(arguments);
    } else {
        arguments.remove("trademarks");
        arguments.remove("character_types");
    }
}

bool lift(std::vector<SkillEffect>& effects) {
    bool hasLifted = false;
    for (SkillEffect& effect : effects) {
        if (!isFixed(effect.type)) {
            liftRestrictions(effect);
            hasLifted = true;
        }
    }
    return hasLifted;
}

// The order of the two tests matters: make() changes the effects, so it may run only once the
// passive is known to reach the user.
template <class Make>
void changeBy(CaptainEffect type, const Battle& battle, const Actor& user, Outcome* outcome,
              const Make& make) {
    eachActing(battle, type, [&](const PassiveSkill& skill, const PassiveEffect& effect) {
        if (reaches(battle, skill, effect, user) && make(effect)) {
            noteActed(outcome, skill.owner.get(), SkillKind::Captain);
        }
    });
}

}  // namespace

std::vector<SkillEffect> changedByCaptains(const Battle& battle, const Actor& user,
                                           std::vector<SkillEffect> effects, Outcome* outcome) {
    // Works on the one list by reference, so each captain finds what those before him have left.
    const auto replaceBy = [&](const PassiveEffect& effect) {
        return replace(effect, user.team, effects);
    };
    // Only one kind reaches skills of the enemies, and unseen.
    if (user.team == Team::Enemies) {
        changeBy(CaptainEffect::ReplaceEffectToo, battle, user, nullptr, replaceBy);
        return effects;
    }
    changeBy(CaptainEffect::ReplaceEffect, battle, user, outcome, replaceBy);
    changeBy(CaptainEffect::ReplaceEffectToo, battle, user, outcome, replaceBy);
    changeBy(CaptainEffect::IgnoreKinds, battle, user, outcome,
             [&](const PassiveEffect&) { return lift(effects); });
    return effects;
}

SkillEffect changedByCaptains(const Battle& battle, const Actor& supporter, SkillEffect effect) {
    // Wrapped in a list to share replace(), which overwrites in place and never adds or removes,
    // so there is still a front to give back.
    std::vector effects{std::move(effect)};
    changeBy(CaptainEffect::ReplaceEffectToo, battle, supporter, nullptr,
             [&](const PassiveEffect& each) { return replace(each, supporter.team, effects); });
    return std::move(effects.front());
}

}  // namespace Quest
