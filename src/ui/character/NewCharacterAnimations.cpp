/*
 * Chooses the animation files for a new character by building their names. What the character's
 * appearance prescribes comes first; otherwise the name follows from the mode, the grade and
 * whether it was one of many. Names for large pictures and for halves are derived by exchanging
 * endings. Only the halves are looked up on disk, with the whole animation as a fallback.
 */
#include "ui/character/NewCharacterAnimations.h"

#include <algorithm>

#include "framework/core/TextFormat.h"
#include "ui/util/UtilityForFile.h"

namespace {

using Mode = NewCharacterShow::Mode;

constexpr const char* kSuffix = ".ssd";

// 0 for common characters, 2 for the rarest.
int gradeOf(int rarity) {
    // Rarities 0 to 2 give 0, 3 gives 1, and whatever is left gives 2.
    return rarity >= 0 && rarity <= 2 ? 0 : rarity == 3 ? 1 : 2;
}

std::string withoutEnd(std::string name, const std::string& end) {
    if (name.ends_with(end)) {
        name.resize(name.size() - end.size());
    }
    return name;
}

std::string enlarge(const std::string& name) {
    // The endings come off from the outside in, so the order matters: "a_normal_anim.ssd" becomes
    // "a_anim", "a_normal" and "a" in some of these steps, and ends as "a_large". The suffix is
    // left to the caller, since halfOf puts more in between.
    const std::string stem = withoutEnd(withoutEnd(name, kSuffix), "_anim");
    return withoutEnd(stem, "_normal") + "_large";
}

// The half of an animation, which has its own for large pictures. Where there is none the whole one
// is shown.
std::string halfOf(const std::string& name, bool isLarge, const char* half) {
    const std::string stem =
        isLarge ? enlarge(name) : withoutEnd(withoutEnd(name, kSuffix), "_anim");
    // For "common_getcharacter_1_anim.ssd" the top half is "common_getcharacter_1_eff_top.ssd", or
    // "common_getcharacter_1_large_eff_top.ssd" for a large picture.
    const std::string file = stem + "_eff_" + half + kSuffix;
    return UtilityForFile::isExistFile(file) ? file : name;
}

std::string commonAnimation(int grade) {
    return formatText("common_getcharacter_%d_anim.ssd", grade);
}

std::string usualAnimation(const NewCharacterShow& show, int grade) {
    if (show.mode == Mode::SuperEvolution) {
        return "super_evolution_getcharacter.ssd";
    }
    if (show.isOfMany) {
        // Films for many start at grade 1, so common characters share that one.
        return formatText("common_getcharacter_%d_10rare_anim.ssd", std::max(grade, 1));
    }
    return show.mode == Mode::Evolution ? formatText("evolution_getcharacter_%d_anim.ssd", grade)
                                        : commonAnimation(grade);
}

// The last moment of a draw, in which it may become a better one.
bool isLastMoment(const std::string& name) {
    return name.starts_with("gasha_get_") &&
           name.find("character_upgrade_laststream") != std::string::npos;
}

}  // namespace

NewCharacterAnimations NewCharacterAnimations::choose(const NewCharacterShow& show, bool isLarge) {
    const int grade = gradeOf(show.character.rarity);
    const CharacterAppearance& wanted = show.appearance;
    const std::string name =
        wanted.animation.empty() ? usualAnimation(show, grade) : wanted.animation;
    NewCharacterAnimations files;
    // A super evolution uses the same file for both sizes of picture.
    files.whole = isLarge && show.mode != Mode::SuperEvolution ? enlarge(name) + kSuffix : name;
    // Who evolves with the effect pencil comes in as from a single draw.
    const std::string halved =
        wanted.animation.empty() && !show.isOfMany ? commonAnimation(grade) : name;
    files.top = halfOf(halved, isLarge, "top");
    files.under = halfOf(halved, isLarge, "under");
    // The test uses the name before it is enlarged, so the size of the picture makes no difference
    // to it.
    files.hasCutIn = !wanted.cutInPicture.empty() && isLastMoment(name);
    // After a super evolution the sign stays empty, even if the appearance names one.
    if (!show.before) {
        files.sign = !wanted.sign.empty() ? wanted.sign
                     : grade == 0         ? std::string()
                                  : formatText("common_getcharacter_grade_txt_%d_anim.ssd", grade);
    }
    files.voicePlay = !wanted.voicePlay.empty() ? wanted.voicePlay
                      : show.before             ? "common_getcharacter_voice_play_5_anim.ssd"
                      : grade == 0
                          ? "common_getcharacter_voice_play_anim.ssd"
                          : formatText("common_getcharacter_voice_play_%d_anim.ssd", grade);
    return files;
}
