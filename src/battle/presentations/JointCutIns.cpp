/*
 * Describes the cut-ins of joint attacks without playing anything: each public function turns a
 * list of members into one or more CutInLooks, which name files, pictures, words and the marks at
 * which they appear. Where somebody completes the attack or owns the skill, he is the last of the
 * list, and the functions move him to the front or treat him apart. Those three functions need at
 * least one member; fellowCutIns also takes an empty list. The animation files must contain the
 * marks, parts and dummy pictures named here, since they are tied together by name alone.
 */
#include "battle/presentations/JointCutIns.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/presentations/MaskedPortrait.h"
#include "battle/presentations/SkillFiles.h"
#include "framework/core/TextFormat.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {
namespace {

constexpr int kBehindPictures = -20;
constexpr const char* kBackEffect = "quest_combination_cutin_05_back_effect.ssd";

// Two digits: 03.
std::string countDigits(size_t number) {
    return formatText("%02d", static_cast<int>(number));
}

// One animation for each number of characters, into which their pictures are put.
CutInLook joined(const Battle& battle, const std::string& name, const std::string& pictures,
                 const Joining& members) {
    // The number of members chooses the file, and their order chooses the places: three members
    // give an ending of _cutin_03.ssd, and the first of them replaces the picture with 01 in its
    // name.
    CutInLook look{.file = name + "_cutin_" + countDigits(members.size()) + ".ssd",
                   .field = CutInLook::Field::Darkens,
                   .sound = "",
                   .fadeTicks = 0,
                   .skipTo = "end",
                   .skipsToEnd = true};
    for (size_t i = 0; i < members.size(); ++i) {
        look.pictures.emplace_back(pictures + "_cutin_r_" + countDigits(i + 1) + "_dummy.png",
                                   portraitOf(battle, *members[i]));
    }
    return look;
}

// Whether the actor has an animation of his own, which then takes the place of all pictures.
bool takeOwn(CutInLook& look, const Actor& actor, const char* what) {
    const std::string own = "motion_" + actor.skillFileKey() + "_" + what + ".ssd";
    if (!UtilityForFile::isExistFile(own)) {
        return false;
    }
    look.file = own;
    look.pictures.clear();
    return true;
}

// By how much the attack is multiplied, with two decimal places; the last one only if it counts.
RZSSTextureChangeData digitsOf(double factor) {
    // The cast to float evens out tiny errors of the double: 1.005 * 100 comes out just under
    // 100.5, becomes 100.5 as a float and is rounded up to 101. A factor of 1.25 shows 1, 2 and 5;
    // 1.5 shows 1 and 5 and leaves the last place empty.
    const long shown = std::clamp(std::lround(static_cast<float>(factor * 100)), 0L, 9999L);
    const auto digit = [](long number) {
        return "quest_skill_cooperation_num_" + std::to_string(number % 10) + ".png";
    };
    return {{"quest_skill_cooperation_num_dummy_1.png", digit(shown / 100)},
            {"quest_skill_cooperation_num_dummy_01.png", digit(shown / 10)},
            {"quest_skill_cooperation_num_dummy_001.png",
             shown % 10 == 0 ? "empty_rate.png" : digit(shown)}};
}

// Adds what the one says whom all follow, in a balloon beside him.
void addSpeech(CutInLook& look, const std::string& text, bool isOnRight) {
    if (text.empty()) {
        return;
    }
    const std::string side = isOnRight ? "_b" : "_a";
    const auto path = [&side](const char* part) {
        return CutInPath{.parts = {std::string("quest_skill_cooperation_") + part + side},
                         .copiesPart = true,
                         .followsGuide = true,
                         .from = "cooperation_balloon"};
    };
    // This layer is the guide. The balloon's picture and its words name parts of it and follow
    // them, so all three begin at the same mark and move together.
    look.layers.push_back({.file = "quest_skill_cooperation_balloon_anim.ssd",
                           .from = "cooperation_balloon",
                           .isGuide = true});
    look.masked.push_back(
        {.file = "quest_skill_cooperation_hukidashi.png", .path = path("baloon"), .depth = 20});
    const auto write = [&](const std::string& line, float y, FontCodes::FONT_PATTERN pattern) {
        look.words.push_back({.text = line,
                              .path = path("text"),
                              .y = y,
                              .angle = 0,
                              .pattern = pattern,
                              .color = FontCodes::FONT_COLOR_BLACK});
    };
    // Only the first line break divides the text; a further one would stay inside the second line.
    // A single line is written near the middle, at 1, and two lines at 12 and -11.
    const size_t lineEnd = text.find('\n');
    if (lineEnd == std::string::npos) {
        write(text, 1, FontCodes::FONT_PATTERN_16_B);
    } else {
        // The second line is smaller.
        write(text.substr(0, lineEnd), 12, FontCodes::FONT_PATTERN_16_B);
        write(text.substr(lineEnd + 1), -11, FontCodes::FONT_PATTERN_13);
    }
}

}  // namespace

CutInLook cooperationCutIn(const Battle& battle, const Cooperation& cooperation,
                           const Joining& members) {
    // The one who has completed it comes last, and stands in the first frame.
    constexpr std::array kFrames{2, 3, 4, 1, 5};
    const CutInPath onStrip{{"name_master_core", "text_null"}};
    CutInLook look{.file = "quest_combination_cutin_05_front_character.ssd",
                   .layers = {{.file = kBackEffect, .depth = kBehindPictures}},
                   .words = {{.text = cooperation.name,
                              .path = onStrip,
                              .y = -4,
                              .angle = 6,
                              .pattern = FontCodes::FONT_PATTERN_13},
                             {.text = cooperation.subName,
                              .path = onStrip,
                              .y = 8,
                              .angle = 6,
                              .pattern = FontCodes::FONT_PATTERN_7}},
                   .field = CutInLook::Field::Darkens,
                   .sound = "",
                   .isSkippable = false};
    // The others stand as in the party.
    Joining shown = members;
    // Brings the last member to the front, and the sort below starts behind him so that he stays
    // there. If C completes A, B, C, he gets frame 2, and A and B get frames 3 and 4 in the order
    // of their slots.
    std::ranges::rotate(shown, shown.end() - 1);
    std::sort(shown.begin() + 1, shown.end(), [](const Actor* one, const Actor* other) {
        return one->slotIndex < other->slotIndex;
    });
    // There are five frames, so a sixth member isn't shown, and arrivals counts only those who
    // are.
    const size_t count = std::min(shown.size(), kFrames.size());
    for (size_t i = 0; i < count; ++i) {
        const Actor& member = *shown[i];
        look.masked.push_back(maskedPortrait(ownPortraitOf(battle, member, "r2"), kFrames[i]));
    }
    look.arrivals = static_cast<int>(count);
    return look;
}

CutInLook skillCooperationCutIn(const Battle& battle, const AbnormalState& state,
                                const Joining& members) {
    constexpr std::array kFrames{3, 4, 2, 5, 1};
    constexpr int kFactorLead = 5;
    constexpr int kBeginLead = 25;
    constexpr const char* kOwnerMark = "cooperation_skip";
    const auto arrival = [&kFrames](size_t member) {
        return "cooperation_cutin_" + std::to_string(kFrames[member]);
    };
    // The index is the number of members who have joined so far, so entry 0 is the factor of the
    // owner alone. Where the state has no entry, a factor of 1 is shown.
    const auto factor = [&state](size_t joined) {
        return digitsOf(joined < state.coefficients.size() ? state.coefficients[joined] : 1);
    };
    // The owner, who is last, isn't counted. The size is unsigned, so an empty list would wrap
    // round to a huge number here. Of more than five others, the first five are shown.
    const size_t joined = std::min(members.size() - 1, kFrames.size());

    // The start depends on how many have joined. If nobody has, the look fades in and starts right
    // at the owner's mark. With two it starts at the arrival of members[1], which is
    // cooperation_cutin_4, with a lead of 25.
    CutInLook look{.file = "quest_skill_cooperation_cutin_anim.ssd",
                   .pictures = {{"quest_skill_cooperation_main_cutin_dummy.png",
                                 ownPortraitOf(battle, *members.back(), "c1")}},
                   .layers = {{.file = kBackEffect, .depth = kBehindPictures, .isInStep = true}},
                   .field = CutInLook::Field::Darkens,
                   .fadesIn = joined == 0,
                   .arrivals = static_cast<int>(joined),
                   .sound = "",
                   .begin = joined == 0                ? kOwnerMark
                            : joined == kFrames.size() ? std::string()
                                                       : arrival(joined - 1),
                   .beginLead = joined == 0 ? 0 : kBeginLead,
                   .isSkippable = false};
    // If fewer members join, the first places of the animation stay empty.
    for (size_t i = joined; i-- > 0;) {
        // The members arrive from the highest index down to 0, and before counts those already
        // there. With two joined, members[1] arrives first and shows factor 0, then members[0]
        // shows factor 1, and the owner's mark brings factor 2.
        const size_t before = joined - 1 - i;
        look.masked.push_back(maskedPortrait(portraitOf(battle, *members[i], "r2"), kFrames[i]));
        look.layers.push_back({.file = "quest_skill_cooperation_wave_effect_sub_anim.ssd",
                               .depth = 10,
                               .from = arrival(i)});
        // Each factor ends at the mark and with the lead at which the next begins, so one takes
        // over from the other without a gap or an overlap. The last of them ends at the owner's
        // mark without a lead, just where the final factor starts.
        look.layers.push_back({.file = "quest_skill_cooperation_coefficient_anim.ssd",
                               .pictures = factor(before),
                               .depth = 15,
                               .from = arrival(i),
                               .lead = kFactorLead,
                               .until = i == 0 ? kOwnerMark : arrival(i - 1),
                               .untilLead = i == 0 ? 0 : kFactorLead,
                               .begin = before == 0 ? "" : "start_magnification"});
    }
    // This one has no end mark. It is added even if nobody has joined, and then shows the owner's
    // factor alone.
    look.layers.push_back({.file = "quest_skill_cooperation_coefficient_anim.ssd",
                           .pictures = factor(joined),
                           .depth = 15,
                           .from = kOwnerMark,
                           .begin = "last_magnification"});

    const SkillEffect& effect = state.storedEffect;
    // Only five joined members make a full chain; one to four are a middle one. The word is also
    // the beginning of the argument names, such as middle_chain_voice and middle_chain_speech.
    const std::string chain = joined == kFrames.size() ? "full_chain"
                              : joined > 0             ? "middle_chain"
                                                       : "no_chain";
    look.voice = effect.args.text((chain + "_voice").c_str());
    // Without joined members the animation starts at cooperation_skip, so the voice waits for a
    // mark of its own.
    look.voiceMark = joined > 0 ? "cooperation_cutin_voice" : "cooperation_cutin_skip_voice";
    addSpeech(look, effect.args.text((chain + "_speech").c_str()),
              effect.args.text("speech_position") == "right");
    return look;
}

CutInLook superCooperationCutIn(const Battle& battle, const Actor& owner, const Joining& members) {
    Joining shown = members;
    // The last member gets the first picture and the others keep their order, without being sorted
    // by slot: A, B, C become C, A, B.
    std::ranges::rotate(shown, shown.end() - 1);
    CutInLook look = joined(battle, "SuperCooperation", "SuperCooperation", shown);
    // The partner's super cooperation is seen in the animation that all share.
    if (!owner.isPartners) {
        takeOwn(look, owner, "sc_skill");
    }
    return look;
}

std::vector<CutInLook> fellowCutIns(const Battle& battle, const Joining& fellows) {
    if (fellows.empty()) {
        return {};
    }
    // The first fellow decides for the whole list whether the partner's animation is used.
    if (fellows.front()->isPartners) {
        return {joined(battle, "fight_together_fight_SuperCooperationBoost_skill",
                       "fight_together_action", fellows)};
    }
    const std::string name = "SuperCooperationBoost";
    std::vector looks{joined(battle, name, name, fellows)};
    CutInLook own = looks.front();
    // The search stops at the first fellow with an animation of his own, and by then takeOwn has
    // already changed the copy. If both B and C of A, B, C have one, the answer is the shared look
    // and then B's.
    if (std::ranges::any_of(fellows, [&own](const Actor* fellow) {
            return takeOwn(own, *fellow, "scBoost_skill");
        })) {
        own.field = CutInLook::Field::Dark;
        looks.push_back(own);
    }
    return looks;
}

}  // namespace Quest
