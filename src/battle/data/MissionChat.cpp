/*
 * Reads a chat message and settles whose id it carries: an enemy's, that of a group, or, for an
 * ally whose group id is 0, a single character's.
 */
#include "battle/data/MissionChat.h"

#include "framework/json/ServerObject.h"

namespace Quest {

void MissionMessage::read(yajl_val object) {
    readFields(*this, object);
    const ServerObject json(object);
    isAlly = json.flag("is_ally");
    id = json.integer(isAlly ? "character_group_id" : "enemy_id");
    isGroup = isAlly && id != 0;
    if (isAlly && !isGroup) {
        id = json.integer("character_id");
    }
}

}  // namespace Quest
