/*
 * Chooses the animation that tells of a lowered or raised harm, and the picture put into it.
 * changeLook takes one trait out of the changes, lets iconOf turn it into a picture name and picks
 * the animation by the direction of the change and the sort of trait. The picture goes along as a
 * texture change, which is left out when the trait has none.
 */
#include "scenes/arenafight/HarmLook.h"

#include <array>

namespace arenafight {
namespace {

constexpr int kAttributes = 5;

// Empty for traits without a picture.
std::string iconOf(int trait, const char* attributeStart) {
    constexpr std::array<const char*, kAttributes> kNames{"power", "technical", "speed", "heart",
                                                          "intellect"};
    const std::string type = "zurovez_eraro_typeicon_";
    // Attributes count from 1, hence the minus 1: trait 3 gives attributeStart + "speed.png".
    // Types count from MATCHED_TYPE, so that MATCHED_TYPE + 2 ends in "typeicon_2.png".
    return trait >= 1 && trait <= kAttributes
               ? attributeStart + std::string(kNames[static_cast<size_t>(trait - 1)]) + ".png"
           : trait > MATCHED_TYPE && trait < MATCHED_TAG
               ? type + std::to_string(trait - MATCHED_TYPE) + ".png"
           : trait == MATCHED_TAG   ? type + "charatag.png"
           : trait == MATCHED_GROUP ? type + "charagroup.png"
                                    : std::string();
}

}  // namespace

ChangeLook changeLook(int changes, HarmChange change) {
    const int trait = traitOf(changes, change);
    const bool isReduction = change == HARM_REDUCED;
    const bool isByAttribute = isReduction && trait > 0 && trait < MATCHED_TYPE;
    const std::string icon = iconOf(
        trait, isReduction ? "zurovez_eraro_effect_damage_resistance_" : "zurovez_eraro_typeicon_");
    // The trait decides the file only for reductions; one with trait 0 gets the skill's file.
    const std::string file = change == HARM_RAISED
                                 ? "zurovez_eraro_battle_word_advantage_normal_anim"
                             : !isReduction  ? "zurovez_eraro_effect_damage_increase_type"
                             : isByAttribute ? "zurovez_eraro_effect_damage_resistance_attribute"
                             : trait != 0    ? "zurovez_eraro_effect_damage_resistance_type"
                                             : "zurovez_eraro_effect_damage_resistance_skill";
    ChangeLook look{file + ".ssd", {}};
    if (!icon.empty()) {
        look.icon.emplace_back(isByAttribute ? "zurovez_eraro_effect_damage_resistance.png"
                                             : "zurovez_eraro_typeicon_dummy.png",
                               icon);
    }
    return look;
}

}  // namespace arenafight
