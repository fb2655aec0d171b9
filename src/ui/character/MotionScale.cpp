/*
 * Compares how large two animations draw the same character, using the scale of parts known by
 * name. measuredParts marks the parts that count, motionScaleOf reads one size from the frames,
 * and scaleToPlainMotion divides the plain size by the figure's own. A size of 0 stands for
 * unknown and leads to the neutral factor 1. The plain file is loaded anew on each call.
 */
#include "ui/character/MotionScale.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <vector>

#include "framework/ui/animation/LTSSBinaryLoader.h"
#include "ui/animation/LTSSPlayer.h"

namespace {

// How the files call the parts that are the character.
constexpr std::string_view kNames[] = {
    "character_scale", "master_core",    "idoling",      "idoling_1",     "idolimg_01",
    "idolimg_02",      "idolimg_03",     "idolimg_04",   "idolimg_05",    "idolimg_06",
    "idoling01",       "idoling02",      "idoling03",    "idoling04",     "idoling05",
    "idoling06",       "idoling07",      "idoling08",    "idoling09",     "idoling10",
    "idoling11",       "idoling12",      "idoling_01",   "idoling_02",    "idoling_03",
    "idoling_04",      "idoling_05",     "idoling_06",   "idoling_07",    "idoling_08",
    "idoling_01_1",    "idoling_01_a_1", "idoling_02_1", "idling",        "idling_1",
    "idling01",        "idling02",       "idling03",     "idling04",      "idling05",
    "idling06",        "idling07",       "idling08",     "idling09",      "idling10",
    "idling_01",       "idoring_01",     "idoring_02",   "idoring_03",    "idoring_04",
    "attack",          "attack_1",       "attack_01",    "attack_01_1_1", "attack_02",
    "attack_03",       "attack_04",      "attack_05",    "attack_06",     "attack_07",
    "attack_08",       "attack_09",      "attack_10",    "attack_11",     "atacck_01",
    "atacck_02",       "atacck_03",      "atacck_04",    "attack01",      "attack02",
    "attack03",        "attack04",       "attack05",     "attack06",      "attack07",
    "attack08",        "attack09",       "attak01",      "attak02",       "attak03",
    "attak04",         "attak05",        "attak06",      "attack_01_1",   "attack_02_1",
    "attack_03_1",     "attack_04_1",    "attack_05_1",  "damage",        "damage_01",
    "damage01",        "damage_1",       "damge",        "damege",        "finish",
    "ready",           "tired",          "tired_A",      "tired_B",       "tired_1",
    "tired_01",        "tired1",         "tired2",       "tired01",       "tired02",
    "hinshi_01",       "hinshi_02",      "back",         "dash",          "go"};

// The result runs parallel to animation.parts, so a frame's part number can index it directly.
// Names have to match exactly, including case. The first entry of kNames also ends the search, so
// it must stay in front when names are added.
std::vector<bool> measuredParts(const LTSSData& animation) {
    std::vector<bool> isMeasured(animation.parts.size());
    for (size_t i = 0; i < animation.parts.size(); ++i) {
        const std::string& name = animation.parts[i].name;
        isMeasured[i] = std::ranges::find(kNames, name) != std::end(kNames);
        // This part stands for all others.
        if (name == kNames[0]) {
            break;
        }
    }
    return isMeasured;
}

// The size at which an animation draws its character, 0 if it doesn't tell.
float motionScaleOf(const LTSSData& animation) {
    constexpr float kMostDifference = 0.1f;
    const std::vector<bool> isMeasured = measuredParts(animation);
    float scale = 0;
    for (const LTSSFrameData& frame : animation.frames) {
        for (const LTSSPartFrameData& part : frame.parts) {
            // Only nearly even scales tell a size. 1.2 by 1.15 counts; a part stretched to 1.2 by
            // 0.9 doesn't, nor does one mirrored to -1 by 1, as the difference there is 2. The
            // part number must lie within the animation's parts.
            if (isMeasured[static_cast<size_t>(part.part)] &&
                std::abs(part.scaleX - part.scaleY) <= kMostDifference) {
                // Later matches overwrite earlier ones, so the last one in the last frame that has
                // any decides.
                scale = part.scaleX;
            }
        }
    }
    return scale;
}

}  // namespace

float scaleToPlainMotion(const LTSSPlayer& figure, const std::string& plainFile) {
    if (plainFile.empty() || !figure.getLTSSDataHandle()) {
        return 1;
    }
    const auto plain = LTSSBinaryLoader::loadFromFile(plainFile);
    // A file that can't be loaded counts as one that tells no size.
    const float wanted = plain ? motionScaleOf(*plain->getSSData()) : 0;
    const float own = motionScaleOf(*figure.getLTSSDataHandle());
    // With a plain size of 0.6 and an own size of 0.4 the figure is scaled by 1.5. Asking for both
    // to be above zero also prevents a division by zero.
    return wanted > 0 && own > 0 ? wanted / own : 1;
}
