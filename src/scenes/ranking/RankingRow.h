#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "data/event/Standing.h"
#include "engine/Geometry.h"
#include "framework/json/ServerObject.h"
#include "text/FontCodes.h"

namespace engine {
class Node;
}

// What an entry of a ranking's reply becomes. Places are counted from the row's lower left corner.
struct RankingRowLook {
    // A member is named with those that it lies in: "user/nickname".
    struct Text {
        const char* member;  // null for a text that is always the same
        engine::Point place;
        // 0 where the text begins there, 1 where it ends there.
        float anchor = 0;
        FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_10;
        FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL;
        int width = 0;  // a wider one slides
        std::string format = "%s";
        bool isTold = false;  // by the game, and may have tags; all else was written by players
        int digits = 0;       // a font of digit pictures, in place of the pattern
    };
    struct Picture {
        const char* file;
        engine::Point place;
        engine::Size size = {};  // that it has to cover
    };

    engine::Size size;
    float gap = 2;
    std::string ownGround;
    std::string ground;
    // Numbered pictures: one for each of the best places, then one for all others, with the place.
    const char* badge = nullptr;
    int64_t bestPlaces = 3;
    const char* otherBadge = nullptr;     // in place of that for all others
    const char* ownOtherBadge = nullptr;  // of the player's own entry
    // How a place below the best is told, also to who has none.
    Standing (*judge)(int64_t rank, const std::string& rate) = Standing::of;
    engine::Point badgePlace = {};
    const char* rank = "rank";
    // The member with the character that the player shows.
    const char* icon = nullptr;
    engine::Point iconPlace = {};
    float iconSize = 0;
    std::vector<Picture> pictures = {};
    std::vector<Text> texts = {};
    std::function<void(engine::Node* row, yajl_val entry, bool isOwn)> addMore = {};
    // By what the player's own entry is known.
    enum class Own { UserId, UserCode, AllianceId } own = Own::UserId;
    const char* ownMember = "id";
};

namespace RankingRow {

engine::Node* create(const RankingRowLook& look, yajl_val entry, bool isOwn);

constexpr int NONE = -1;
// Which entry is the player's own, or NONE.
int findOwn(const RankingRowLook& look, std::span<const yajl_val> entries);

// A member of objects in the entry; null when one is missing.
yajl_val find(yajl_val entry, const std::string& member);

// Pieces for addMore.
void addText(engine::Node* row, const RankingRowLook::Text& text, yajl_val entry);
void addIcon(engine::Node* row, int64_t characterId, const engine::Point& center, float size);
void addPicture(engine::Node* row, const std::string& file, const engine::Point& center,
                float scale = 1);
// For a place in the board game's highest league.
void addBoardGameBadge(engine::Node* row, const ServerObject& entry, const engine::Point& center,
                       float scale);

}  // namespace RankingRow
