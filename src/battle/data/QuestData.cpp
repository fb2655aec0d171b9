#include "battle/data/QuestData.h"

namespace Quest {
namespace {

std::vector<CharacterRecord> readCharacters(const ServerObject& json, const char* name) {
    std::vector<CharacterRecord> characters;
    for (const yajl_val character : json.items(name)) {
        characters.push_back(CharacterRecord::read(ServerObject(character)));
    }
    return characters;
}

}  // namespace

void QuestData::read(const ServerObject& reply) {
    userQuestId = reply.id("user_quest_id");
    allyDeck = readCharacters(reply, "allies");
    waves.clear();
    for (const yajl_val item : reply.items("enemies")) {
        const ServerObject wave(item);
        waves.push_back({static_cast<int>(wave.integer("wave", 1)), wave.flag("is_boss"),
                         readCharacters(wave, "characters")});
    }
}

}  // namespace Quest
