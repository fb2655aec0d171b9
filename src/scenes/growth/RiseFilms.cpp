/*
 * Picks the films for a rise and works out which pictures replace the placeholders in them.
 * RiseFilms::of() takes the film names and marks for the kind of step from filmsOf(), then adds
 * one set of replacements for each entry in step.rises, in the same order, with changesFor()
 * choosing the pictures. Nothing is played here; the scene does that with the result.
 */
#include "scenes/growth/RiseFilms.h"

#include <algorithm>

#include "data/character/LevelLimitBreak.h"
#include "framework/core/TextFormat.h"

namespace {

using Kind = ResultStep::Kind;
using Rise = ResultStep::Rise;

RZSSTextureChangeData changesFor(const Rise& rise, const char* beforePart, const char* before,
                                 const char* afterPart, const char* after) {
    // The old and the new value get one picture each: for PencilPrice, a before of 3 puts in
    // "LevelUpperLimit_effectpen_num_sil_03.png".
    return {{beforePart, formatText(before, rise.before)},
            {afterPart, formatText(after, rise.after)}};
}

// Each digit has a place of its own, by how many there are.
RZSSTextureChangeData luckDigits(const Rise& rise) {
    RZSSTextureChangeData changes;
    const auto addDigits = [&changes](const char* name, int value, int most) {
        // The cap bounds the number of digits: a before value of 120 is shown as 99.
        const std::string digits = std::to_string(std::min(value, most));
        int unit = 1;
        // Runs from the last digit to the first, with unit 1, 10, 100. For an after value of 105,
        // the pictures of 5, 0 and 1 go to the places "after_3_1", "after_3_10" and "after_3_100".
        for (size_t i = digits.size(); i-- > 0; unit *= 10) {
            changes.emplace_back(
                formatText("support_levelup_number_%s_%zu_%d.png", name, digits.size(), unit),
                formatText("support_levelup_number_%d_gold.png", digits[i] - '0'));
        }
    };
    addDigits("before", rise.before, 99);
    addDigits("after", rise.after, 999);
    return changes;
}

RZSSTextureChangeData changesFor(const ResultStep& step, const Rise& rise) {
    constexpr const char* kSilver = "support_levelup_number_%d_silver.png";
    constexpr const char* kGold = "support_levelup_number_%d_gold.png";
    switch (step.kind) {
    case Kind::LevelLimitBreak:
        // Here step.state decides about gold, so it must be set for this kind; the skills ask the
        // rise itself.
        return changesFor(rise, "LevelUpperLimit_levelup_number_before.png", kSilver,
                          "LevelUpperLimit_levelup_number_after.png",
                          isLevelLimitBreakMax(*step.state) ? kGold : kSilver);
    case Kind::PencilPrice:
        return changesFor(rise, "LevelUpperLimit_effectpen_num_sil.png",
                          "LevelUpperLimit_effectpen_num_sil_%02d.png",
                          "LevelUpperLimit_effectpen_num_gold.png",
                          "LevelUpperLimit_effectpen_num_gold_%02d.png");
    case Kind::PotentialSkill: {
        constexpr const char* kUsual = "potential_levelup_number_%02d.png";
        constexpr const char* kMost = "potential_levelup_max_number_%02d.png";
        RZSSTextureChangeData changes =
            changesFor(rise, "potential_levelup_number_dummy_01.png", kUsual,
                       "potential_levelup_number_dummy_02.png", rise.isAtMost() ? kMost : kUsual);
        changes.emplace_back("potentialskill_icon_l_dummy.png",
                             formatText("potentialskill_icon_l_%03d.png", rise.id));
        return changes;
    }
    case Kind::SupportSkill:
        return changesFor(rise, "support_levelup_number_before.png", kSilver,
                          "support_levelup_number_after.png", rise.isAtMost() ? kGold : kSilver);
    default: return luckDigits(rise);
    }
}

// Where a fourth value is given, it is the lastMark that makes the text wait for the last number
// in playRise(). The numbers stay empty until of() fills them.
RiseFilms filmsOf(Kind kind) {
    switch (kind) {
    case Kind::LevelLimitBreak:
        return {"levelupperlimit_levelup_txt.ssd", "play_number_ssd",
                "levelupperlimit_levelup_number.ssd"};
    case Kind::PencilPrice:
        return {"LevelUpperLimit_effectpen.ssd", "play_num_ssd",
                "LevelUpperLimit_effectpen_num.ssd"};
    case Kind::PotentialSkill:
        return {"limitbreak_potential_levelup_txt_anim.ssd", "potential_icon_print",
                "limitbreak_potential_levelup_icon_anim.ssd", "potential_levelup_txt_fade"};
    case Kind::SupportSkill:
        return {"learning_support_skill_level_text_anim.ssd", "support_lv_num_display",
                "learning_support_skill_level_up_anim.ssd", "support_levelup_txt_fade"};
    // Takes in luck and any kind not named above, like the default in changesFor().
    default:
        return {"fight_together_luck_levelup_txt.ssd", "luck_num_display",
                "fight_together_luck_levelup_number.ssd"};
    }
}

}  // namespace

RiseFilms RiseFilms::of(const ResultStep& step) {
    RiseFilms films = filmsOf(step.kind);
    for (const Rise& rise : step.rises) {
        films.numbers.push_back(changesFor(step, rise));
    }
    return films;
}
