#include "battle/data/MissionChat.h"

#include "framework/json/ServerObject.h"

namespace Quest {

void MissionMessage::read(yajl_val object) {
    readFields(*this, object);
    const ServerObject json(object);
    const auto number = [&json](const char* key) { return static_cast<int>(json.integer(key)); };
    isAlly = json.flag("is_ally");
    id = isAlly ? number("character_group_id") : number("enemy_id");
    isGroup = isAlly && id != 0;
    if (isAlly && !isGroup) {
        id = number("character_id");
    }
}

}  // namespace Quest
