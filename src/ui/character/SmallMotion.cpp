/*
 * Builds the name of a motion file, such as motion_0012_run.ssd for character 12, and returns it
 * only if the file exists.
 */
#include "ui/character/SmallMotion.h"

#include "framework/core/TextFormat.h"
#include "ui/util/UtilityForFile.h"

std::string findSmallMotion(int characterId, const char* motion) {
    const std::string file = formatText("motion_%04d_%s.ssd", characterId, motion);
    return UtilityForFile::isExistFile(file) ? file : "";
}

std::string findFacingMotion(int characterId, const char* motion) {
    // The order is the preference: the first file found wins, and the ordinary motion is the last
    // resort.
    for (const char* form : {"motion_r_p_%04d_%s.ssd", "motion_r_%04d_%s.ssd"}) {
        const std::string file = formatText(form, characterId, motion);
        if (UtilityForFile::isExistFile(file)) {
            return file;
        }
    }
    return findSmallMotion(characterId, motion);
}
