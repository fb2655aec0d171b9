/*
 * Fills the map records from JSON where a list of fields alone falls short. Most of the read()
 * methods run readFields() first and then work out what has no key of its own. MapEffect::read()
 * passes its map type and pieces of file names down to its two parts.
 */
#include "battle/data/MapEffects.h"

#include "framework/json/ServerObject.h"

namespace Quest {

namespace {

constexpr int kUsualSupporter = 1523;

}  // namespace

void MapShake::read(yajl_val object) {
    readFields(*this, object);
    // Comes as a number, and readValue() for a bool accepts true and false only.
    fade = ServerObject(object).integer("fade") == 1;
}

void Background::read(yajl_val object) {
    readFields(*this, object);
    scrollOpts.clear();
    for (const yajl_val item : ServerObject(object).object("scroll").items("scroll_opt")) {
        int wave = 0;
        float distance = 0;
        const FieldReader field(item);
        field(wave, "wave");
        field(distance, "scroll");
        // Where a wave is named twice, the first distance stays, as emplace() does not overwrite.
        scrollOpts.emplace(wave, distance);
    }
}

void MapEffectPart::read(yajl_val object, const char* fileNameStart, const char* fileNameMiddle) {
    const ServerObject json(object);
    const std::string animation = json.text("ssd_name");
    // A loop with ssd_name "rain" and ssd_idx "1" gives "mapeffect_rain_loop_1".
    const std::string file = fileNameStart + animation + fileNameMiddle + json.text("ssd_idx");
    ssdFileName = file + ".ssd";
    pngFileName = file + ".png";
    const FieldReader field(object);
    field(shake, "shake");
    field(effects, "effects");
    // Needs the shake read above. The file names are set even without an animation, so these flags
    // tell whether there is one.
    effectFlags = (animation.empty() ? 0 : 2) + (shake.type == 0 ? 0 : 1);
}

void MapEffect::read(yajl_val object) {
    readFields(*this, object);
    const ServerObject json(object);
    loop.mapType = turn.mapType = mapType;
    if (json.has("loop")) {
        loop.MapEffectPart::read(json.member("loop"), "mapeffect_", "_loop_");
    }
    if (json.has("turn")) {
        turn.MapEffectPart::read(json.member("turn"), "turnend_", "_");
    }
}

void SupportBuff::read(yajl_val object) {
    readFields(*this, object);
    // Covers a missing key too, since the field begins at -1.
    characterId = characterId > 0 ? characterId : kUsualSupporter;
}

}  // namespace Quest
