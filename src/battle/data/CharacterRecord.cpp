#include "battle/data/CharacterRecord.h"

#include <algorithm>

#include "framework/json/ValueMediator.h"

namespace Quest {
namespace {

float numberOf(const ServerObject& json, const char* name, float fallback) {
    return static_cast<float>(
        rizud::alt_json::ValueMediator::asDouble(json.member(name), fallback));
}

}  // namespace

CharacterRecord CharacterRecord::read(const ServerObject& json) {
    CharacterRecord record;
    const auto integer = [&json](auto& field, const char* name) {
        field = static_cast<std::remove_reference_t<decltype(field)>>(json.integer(name, field));
    };
    record.isEmpty = false;
    integer(record.column, "column");
    integer(record.row, "row");
    record.x = numberOf(json, "x", record.x);
    record.y = numberOf(json, "y", record.y);
    record.scale = numberOf(json, "scale", record.scale);
    record.reverse = json.flag("reverse");
    record.userCharacterId = json.id("unique_id");
    integer(record.characterId, "character_id");
    integer(record.level, "level");
    integer(record.health, "health");
    integer(record.attack, "attack_damage");
    integer(record.attribute, "attribute");
    integer(record.characterType, "character_type");
    integer(record.unitSize, "unit_size");
    record.movementSpeed = static_cast<int>(numberOf(json, "movement_speed", record.movementSpeed));
    integer(record.combo, "combo");
    record.tapDifficulty = json.text("tap_difficulty");
    record.motionSsdPrefix = json.text("motion_ssd_prefix");
    integer(record.attackDestination, "attack_destination");
    record.attackDestinationOffset = numberOf(json, "attack_destination_offset", 0);
    record.isFellow = json.flag("fellow");
    const ServerObject ai = json.object("ai");
    record.attackInterval = static_cast<int>(ai.integer("attack_interval", record.attackInterval));
    record.startAt = static_cast<int>(std::clamp<int64_t>(ai.integer("start_at", 1), -1, 99));
    return record;
}

}  // namespace Quest
