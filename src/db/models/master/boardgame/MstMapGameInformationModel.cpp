/*
 * Finds the information of a map and turns its three JSON texts of drops into lists of Drop. The
 * getters share readDrops and parse their text again at each call.
 */
#include "db/models/master/boardgame/MstMapGameInformationModel.h"

#include "db/models/Rows.h"
#include "db/models/TextCode.h"
#include "framework/json/JsonTree.h"
#include "framework/json/ServerObject.h"

using Model = MstMapGameInformationModel;

// The order must follow CONTENT_TYPE from CONTENT_TYPE_SHIP_ENHANCE on, because a text's place
// gives its code: "Jewel" at index 4 becomes 1 + 4 = 5, which is CONTENT_TYPE_JEWEL.
static constexpr const char* kContentTypes[] = {
    "Item::ShipEnhance",
    "Item::LimitBreak",
    "Item::Proficiency",
    "GiftItem::Money",
    "Jewel",
    "Item::TreasureTicket",
    "Item::VinclaBossTicket",
    "Item::VinclaEventGachaTicket",
    "Item::LimitBreakExtension",
    "Item::EffectPencil",
    "Item::VinclaProof",
};

static std::vector<Model::Drop> readDrops(const std::string& json) {
    const JsonTree tree(json);
    std::vector<Model::Drop> drops;
    for (const yajl_val item : arrayItems(tree)) {
        const ServerObject drop(item);
        // An entry with an unlisted type is kept as CONTENT_TYPE_UNKNOWN. Without a content_id it
        // gets -1, and without a display flag it counts as shown.
        drops.push_back({codeOf(drop.text("content_type"), kContentTypes,
                                Model::CONTENT_TYPE_SHIP_ENHANCE, Model::CONTENT_TYPE_UNKNOWN),
                         drop.integer("content_id", -1), drop.flag("display", true)});
    }
    return drops;
}

std::optional<Model> Model::getInformationFromMapGameId(int mapGameId) {
    return findRows<Model>(MapGameId == mapGameId).first();
}

std::vector<Model::Drop> Model::getQuestDropCharacters() const {
    return readDrops(questDropCharacters);
}

std::vector<Model::Drop> Model::getQuestDrops() const {
    return readDrops(questDrops);
}

std::vector<Model::Drop> Model::getMapDrops() const {
    return readDrops(mapDrops);
}
