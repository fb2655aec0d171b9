/*
 * Declares the stored values behind the shop's notices, each as a pair: one object names the key,
 * the default and the store, and the other writes through it. Both are compile-time constants, so
 * no instance of the class is needed.
 */
#pragma once

#include "db/models/StoredValue.h"

// What the player was told about the shop: the start of the last sale and jewel constraint, and two
// marks on icons.
class UserShopNoticeModel {
public:
    // Must stand before its updater, whose initialiser uses it. Changing the key would leave
    // values already stored under the old one unread.
    static constexpr StoredValue<int64_t> getShopNoticeSaleStartAt{"shop_notice_sale_startat", 0,
                                                                   Store::Alternate, Write::Later};
    static constexpr StoredUpdate<int64_t> updateShopNoticeSaleStartAt{getShopNoticeSaleStartAt};

    static constexpr StoredValue<int64_t> getShopNoticeJewelConstraintStartAt{
        "shop_notice_jewel_constraint_startat", 0, Store::Alternate, Write::Later};
    static constexpr StoredUpdate<int64_t> updateShopNoticeJewelConstraintStartAt{
        getShopNoticeJewelConstraintStartAt};

    // Starts as false, so the mark is off until something is written.
    static constexpr StoredValue<bool> getShopNoticeNeedsNewGoodsIcon{
        "shop_notice_needs_new_goods_icon", false, Store::Alternate, Write::Later};
    static constexpr StoredUpdate<bool> updateShopNoticeNeedsNewGoodsIcon{
        getShopNoticeNeedsNewGoodsIcon};

    static constexpr StoredValue<bool> getShopNoticeMyPageSaleIcon{
        "shop_notice_mypage_sale_icon", false, Store::Alternate, Write::Later};
    static constexpr StoredUpdate<bool> updateShopNoticeMyPageSaleIcon{getShopNoticeMyPageSaleIcon};
};
