/*
 * Loads treasure cards by id: one with a plain query, several through findRowsInOrder, since a
 * plain query need not keep the caller's order.
 */
#include "db/models/master/boardgame/MstMapGameCardModel.h"

#include "db/models/Rows.h"

std::optional<MstMapGameCardModel> MstMapGameCardModel::getMapGameCardModel(int64_t cardId) {
    return findRows<MstMapGameCardModel>(ServerId == cardId).first();
}

std::vector<MstMapGameCardModel> MstMapGameCardModel::getMapGameCardModels(
    const std::vector<int64_t>& cardIds) {
    return findRowsInOrder<MstMapGameCardModel>(&MstMapGameCard::serverId, cardIds);
}
