/*
 * Finds the bonus of a colosseum quest and sorts it into a KIND by its content type.
 */
#include "db/models/master/colosseum/MstColosseumQuestBonusModel.h"

#include "db/models/Rows.h"

using Model = MstColosseumQuestBonusModel;

std::optional<Model> Model::getQuestBonusInfoFromQuestId(int questId) {
    return findRows<Model>(QuestId == questId).first();
}

// The text must match exactly; a type that is not in the list becomes KIND_OTHER.
Model::KIND Model::getKind() const {
    return contentType == "character"           ? KIND_CHARACTER
           : contentType == "gift_item_money"   ? KIND_MONEY
           : contentType == "jewel"             ? KIND_JEWEL
           : contentType == "item_ship_enhance" ? KIND_SHIP_ENHANCE
                                                : KIND_OTHER;
}
