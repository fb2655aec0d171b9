/*
 * Compares start times from the user data with those the player was already told of; a start
 * counts as news only if it is set and later than the known one.
 */
#include "data/shop/ShopNews.h"

#include "db/models/user/UserShopNoticeModel.h"
#include "framework/core/UtilityForDateTime.h"

namespace {

bool isNews(int64_t start, int64_t known) {
    return start > UtilityForDateTime::getUnsetTime() && start > known;
}

}  // namespace

bool isSaleNew(const UserDataObject& user) {
    return user.getOnSale() &&
           isNews(user.getSaleStartAt(), UserShopNoticeModel::getShopNoticeSaleStartAt());
}

bool areGoodsNew(const UserDataObject& user) {
    return isNews(user.getJewelConstraintStartAt(),
                  UserShopNoticeModel::getShopNoticeJewelConstraintStartAt());
}
