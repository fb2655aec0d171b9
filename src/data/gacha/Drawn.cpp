/*
 * Reads from a draw's reply the file names of the animations, pictures and voices that its show
 * uses.
 */
#include "data/gacha/Drawn.h"

#include <algorithm>

#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

Drawn::Omens Drawn::readOmens(yajl_val reply) {
    const ServerObject effects = ServerObject(reply).object("reliability_effects");
    const auto read = [&effects](const char* name) {
        std::vector<std::string> files = rizud::alt_json::readTexts(effects.member(name));
        // Keeps the names before the first match and drops it with all that follow. Without a
        // match nothing is dropped.
        files.erase(std::ranges::find(files, ""), files.end());
        return files;
    };
    // Goes by position, in the order of the fields of Omens. All are lists of text, so a swap
    // would still compile.
    return {read("cutin"), read("sea"), read("sky"), read("button"), read("door")};
}

Drawn::One Drawn::readAppearance(yajl_val entry) {
    const ServerObject effect(entry);
    return {.poster = effect.text("bounties_image_file_name"),
            .wall = effect.text("with_bounty_ssd_file_name"),
            .appearance = {.animation = effect.text("get_character_ssd_file_name"),
                           .sign = effect.text("grade_ssd_file_name"),
                           .voicePlay = effect.text("get_character_voice_file_name"),
                           .cutInPicture = effect.text("cut_in_effect_image_file_name"),
                           .cutInVoice = effect.text("cut_in_effect_voice_file_name")}};
}
