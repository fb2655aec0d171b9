/*
 * Describes the cut-ins for supporters as plain data: which animation, which pictures and words,
 * and between which marks they are seen. Nothing is played here; the functions only fill a
 * CutInLook for whoever shows it. A member's supporters take their text from messageOf, and a line
 * break in it chooses the animation for two lines. The cut-ins of another player and of an
 * alliance share raidCutIn and raidWords instead.
 */
#include "battle/presentations/SupporterCutIns.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/presentations/MaskedPortrait.h"
#include "battle/presentations/SkillFiles.h"
#include "framework/core/TextFormat.h"
#include "framework/json/UtilityForJson.h"
#include "text/TaggedName.h"
#include "text/quest.h"

namespace Quest {
namespace {

constexpr int kTapWindow = 25;

// Some have other words for certain members.
std::string messageOf(const Actor& supporter, const Actor& member) {
    // The groups are a JSON list in a string. If it is "[3,7]", a member of group 7 hears the
    // targeted text and one of group 5 the usual one.
    const auto groups = UtilityForJson::json2vector<int>(supporter.supportMessageTargetGroups);
    return contains(groups, member.parameter.characterGroupId)
               ? supporter.targetedSupportMessageText
               : supporter.supportMessageText;
}

// The dummy is the name of the picture inside the animation that the character's own picture
// replaces.
CutInLook raidCutIn(const std::string& file, int characterId) {
    return {.file = file,
            .pictures = {{"quest_vincla_support_cutin_dummy.png",
                          formatText("character_%04d_r.png", characterId)}},
            .sound = "",
            .isSkippable = false};
}

CutInWords raidWords(const std::string& text) {
    constexpr float kWidth = 320;
    return {.text = text, .y = -18, .width = kWidth};
}

}  // namespace

CutInLook supporterCutIn(const Battle& battle, const Actor& member, const Actor& supporter) {
    const std::string text = messageOf(supporter, member);
    // Animation and height of the words must be chosen together: with two lines the text starts at
    // -53 instead of -40.
    const bool isLong = contains(text, '\n');
    return {.file = isLong ? "quest_single_support_cutin_2line_anim.ssd"
                           : "quest_single_support_cutin_anim.ssd",
            .pictures = {{"chara_main.png", portraitOf(battle, member)},
                         {"chara_support.png", ownPortraitOf(battle, supporter)}},
            .words = {{.text = text,
                       .path = {.parts = {"null"}, .until = "fade_start"},
                       .y = isLong ? -53.0f : -40.0f}},
            .sound = "",
            .tapWindow = kTapWindow,
            .fadeTicks = 0,
            .skipTo = "support_sd_advent",
            .hidesWhenSkipped = true};
}

CutInLook supportersCutIn(const Battle& battle, const std::vector<const Actor*>& members) {
    // The first member gets frame 3, the next ones 2, 4, 1 and 5, so a small group keeps to the
    // middle numbers: three members fill 2 to 4.
    constexpr std::array kFrames{3, 2, 4, 1, 5};
    constexpr const char* kChange = "change_character";
    const auto supporterOf = [&battle](const Actor& member) {
        return battle.field.supports.at(member.originalSlotIndex);
    };
    // Only the first member's supporter speaks. Without members, or when he has no supporter, the
    // text is empty and the animation for one line is taken.
    const Actor* const first = members.empty() ? nullptr : supporterOf(*members.front());
    const std::string text = first ? messageOf(*first, *members.front()) : "";
    const bool isLong = contains(text, '\n');
    CutInLook look{.file = isLong ? "quest_multiple_support_cutin_2line_anim.ssd"
                                  : "quest_multiple_support_cutin_anim.ssd",
                   .layers = {{.file = "quest_multiple_support_cutin_whiteout_anim.ssd",
                               .depth = 40,
                               .from = "start_whiteout"}},
                   .words = {{.text = text,
                              .path = {.parts = {"name_master_core", "text_null"}, .from = kChange},
                              .y = isLong ? -8.0f : 2.0f,
                              .angle = 6}},
                   .field = CutInLook::Field::Darkens,
                   .sound = "",
                   .tapWindow = kTapWindow,
                   .fadeTicks = 0,
                   .skipTo = "end",
                   .skipsToEnd = true};
    // Members beyond the number of frames are left out; seven give a count of 5, which also keeps
    // kFrames[i] in range.
    const size_t count = std::min(members.size(), kFrames.size());
    for (size_t i = 0; i < count; ++i) {
        CutInPicture member = maskedPortrait(portraitOf(battle, *members[i], "r2"), kFrames[i]);
        // Member and supporter share a frame and take turns: the one is seen until the mark, the
        // other from it on. A member without a supporter adds only his own picture.
        member.path.until = kChange;
        look.masked.push_back(member);
        if (const Actor* const supporter = supporterOf(*members[i])) {
            CutInPicture other =
                maskedPortrait(ownPortraitOf(battle, *supporter, "r2"), kFrames[i]);
            other.path.from = kChange;
            look.masked.push_back(other);
        }
    }
    look.arrivals = static_cast<int>(count);
    return look;
}

CutInLook playerSupportCutIn(const PlayerSupportBuff& buff) {
    constexpr const char* kSpeaks = "vincla_support_white";
    CutInLook look = raidCutIn("quest_vinclabattle_support_cutin_2line_anim.ssd", buff.characterId);
    look.words = {raidWords(withName(rzresource::quest::VINCLA_SUPPORT_LABLE.get(), buff.userName)),
                  raidWords(buff.description)};
    // Both texts have the same place, so the first must go at the very mark where the second
    // comes; otherwise they would cover each other.
    look.words.front().path.until = kSpeaks;
    look.words.back().path.from = kSpeaks;
    return look;
}

CutInLook allianceSupportCutIn(const SupportBuff& buff) {
    CutInLook look =
        raidCutIn("quest_vinclabattle_support_cutin_alliance_anim.ssd", buff.characterId);
    look.words = {raidWords(buff.description)};
    return look;
}

}  // namespace Quest
