#pragma once

#include <optional>
#include <string>
#include <vector>

#include "scenes/growth/QuestGuideData.h"

// One of the places where a material is to be had, as a button that leads there.
struct MaterialGuideData {
    enum TRANSITION_TYPE {
        TRANSITION_TYPE_PRIZE_EXCHANGE = 1,
        TRANSITION_TYPE_FRIEND_GASHA = 2,
        TRANSITION_TYPE_MAP_GAME = 3,
        TRANSITION_TYPE_MAP_GAME_EXCHANGE = 4,
        TRANSITION_TYPE_VINCLA_BATTLE = 5,
        TRANSITION_TYPE_ZUROVEZ_ERARO = 6,
        TRANSITION_TYPE_ZUROVEZ_ERARO_SHOP = 7,
        TRANSITION_TYPE_QUEST = 8,
    };
    struct FriendGashaGuideData {
        std::string displayName;
        int friendshipGachaId;
    };

    // From the two lists of a guide's row. Quests come first.
    static std::vector<MaterialGuideData> createGuideDatas(const std::string& locationsJson,
                                                           const std::string& questsJson);

    TRANSITION_TYPE transitionType;
    std::optional<FriendGashaGuideData> friendGashaGuideData;
    std::optional<QuestGuideData> questGuideData;
};
