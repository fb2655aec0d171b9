/*
 * Finds the animation file for a fighter's picture and side, and prepares the player made from it.
 * The name is put together from the fighter's description, a mark for the side and a word for the
 * picture, and counts only if the file exists. turnFigure() then needs the result of figureFile()
 * to mirror and scale the player.
 */
#include "scenes/arenafight/FigureFiles.h"

#include <initializer_list>

#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/MotionScale.h"
#include "ui/util/UtilityForFile.h"

namespace arenafight {
namespace {

const char* wordOf(Picture picture) {
    switch (picture) {
    case Picture::Tired: return "tired";
    case Picture::Go: return "go";
    case Picture::Attack: return "attack";
    case Picture::Damage:
    // Down has no word of its own and shares this one, as Finish falls through to "wait".
    case Picture::Down: return "damage";
    case Picture::Skill: return "setup";
    case Picture::AttackBack: return "attack_bg";
    default: return "wait";
    }
}

std::string nameOf(const FighterDescription& fighter, const char* side, const char* word) {
    return formatText("%s%s%s_%04d_%s.ssd", fighter.motionPrefix, fighter.formPrefix, side,
                      fighter.characterId, word);
}

FigureFile find(const FighterDescription& fighter, const char* word, bool looksLeft) {
    const std::string original = nameOf(fighter, "", word);
    if (looksLeft) {
        // Files made for the other side are preferred; the last try is the original itself.
        // Whichever is found is drawn mirrored.
        for (const char* const side : {"_r_p", "_r", ""}) {
            const std::string name = nameOf(fighter, side, word);
            if (UtilityForFile::isExistFile(name)) {
                return {name, true, original};
            }
        }
    } else if (UtilityForFile::isExistFile(original)) {
        return {original, false, original};
    }
    return {};
}

}  // namespace

void turnFigure(RZSSPlayer& player, const FigureFile& file) {
    if (file.isMirrored) {
        player.setReverse(true);
        // Files for the two sides may differ in size, so the original serves as the measure.
        player.setScale(scaleToPlainMotion(player, file.original));
    }
}

FigureFile figureFile(const FighterDescription& fighter, Picture picture, bool looksLeft) {
    FigureFile file = find(fighter, wordOf(picture), looksLeft);
    // Not everybody has a pose for skills.
    return file.name.empty() && picture == Picture::Skill
               ? find(fighter, wordOf(Picture::Wait), looksLeft)
               : file;
}

}  // namespace arenafight
