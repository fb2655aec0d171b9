/*
 * Describes a map of the board game and the drops that it announces, each with a type, an id and
 * whether to show it. The drops are kept as JSON text in the row, and the getters parse them into
 * new lists that belong to the caller.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "db/master/MstMapGameInformation.h"

// What the player is told of a map of the board game.
class MstMapGameInformationModel : public masterdb5::MstMapGameInformation {
public:
    using MstMapGameInformation::MstMapGameInformation;

    enum CONTENT_TYPE {
        CONTENT_TYPE_UNKNOWN,
        // From here on the order is that of the type texts in the .cpp, so a new type goes into
        // both at the same place.
        CONTENT_TYPE_SHIP_ENHANCE,
        CONTENT_TYPE_LIMIT_BREAK,
        CONTENT_TYPE_PROFICIENCY,
        CONTENT_TYPE_MONEY,
        CONTENT_TYPE_JEWEL,
        CONTENT_TYPE_TREASURE_TICKET,
        CONTENT_TYPE_VINCLA_BOSS_TICKET,
        CONTENT_TYPE_VINCLA_GACHA_TICKET,
        CONTENT_TYPE_LIMIT_BREAK_EXTENSION,
        CONTENT_TYPE_EFFECT_PENCIL,
        CONTENT_TYPE_VINCLA_PROOF,
    };

    struct Drop {
        CONTENT_TYPE contentType;
        int64_t contentId;  // -1 for none
        bool isDisplayed;
    };

    static std::optional<MstMapGameInformationModel> getInformationFromMapGameId(int mapGameId);

    std::vector<Drop> getQuestDropCharacters() const;
    std::vector<Drop> getQuestDrops() const;
    std::vector<Drop> getMapDrops() const;
};
