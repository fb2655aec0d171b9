/*
 * Turns the two JSON lists of a guide into one vector of places. Each object among the quests
 * becomes a quest place, and after them each location becomes a shop or event place, a friend
 * gacha, or nothing.
 */
#include "scenes/growth/MaterialGuideData.h"

#include <algorithm>

#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"
#include "scenes/growth/EventStates.h"

namespace {

using Data = MaterialGuideData;

// Searched from the top, so a location with several of these flags set yields one place, the first
// that matches.
constexpr struct {
    const char* member;
    Data::TRANSITION_TYPE type;
} kPlaces[] = {
    {"prize_exchange", Data::TRANSITION_TYPE_PRIZE_EXCHANGE},
    {"map_game_prize_exchange", Data::TRANSITION_TYPE_MAP_GAME_EXCHANGE},
    {"map_game", Data::TRANSITION_TYPE_MAP_GAME},
    {"vincla_battle_event", Data::TRANSITION_TYPE_VINCLA_BATTLE},
    {"zurovez_eraro", Data::TRANSITION_TYPE_ZUROVEZ_ERARO},
    {"zurovez_eraro_shop", Data::TRANSITION_TYPE_ZUROVEZ_ERARO_SHOP},
};

}  // namespace

std::vector<Data> Data::createGuideDatas(const std::string& locationsJson,
                                         const std::string& questsJson) {
    std::vector<Data> guides;
    const JsonTree quests(questsJson);
    std::optional<EventStates> events;
    for (const yajl_val item : arrayItems(quests)) {
        if (YAJL_IS_OBJECT(item)) {
            // Made at the first quest and shared by the later ones, so a guide without quests
            // builds no EventStates.
            if (!events) {
                events.emplace();
            }
            guides.push_back(
                {TRANSITION_TYPE_QUEST, {}, QuestGuideData(ServerObject(item), *events)});
        }
    }
    const JsonTree locations(locationsJson);
    for (const yajl_val item : arrayItems(locations)) {
        const ServerObject location(item);
        const auto* const place = std::ranges::find_if(
            kPlaces, [&](const auto& known) { return location.flag(known.member); });
        const int gachaId = static_cast<int>(location.integer("friendship_gacha_id"));
        // A known flag wins over a gacha id; a location with neither is dropped.
        if (place != std::end(kPlaces)) {
            guides.push_back({place->type, {}, {}});
        } else if (gachaId > 0) {
            guides.push_back({TRANSITION_TYPE_FRIEND_GASHA,
                              FriendGashaGuideData{location.text("display_name"), gachaId},
                              {}});
        }
    }
    return guides;
}
