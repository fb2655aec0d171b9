/*
 * Reads goods and their gifts from the server's JSON and answers whether they are complete, on
 * sale or still to be shown. The constructor joins three sources: the reply, the store's product
 * for the price, and gifts from another reply. The questions about time get the current time from
 * the caller and change nothing.
 */
#include "data/shop/ShopGoods.h"

#include <algorithm>

#include "framework/core/UtilityForDateTime.h"

namespace {

int number(const ServerObject& object, const char* name, int fallback = 0) {
    return static_cast<int>(object.integer(name, fallback));
}

void addGifts(const ServerObject& from, ShopGoods::Gifts& gifts) {
    for (const yajl_val gift : from.items("gifts")) {
        gifts.emplace_back(ServerObject(gift));
    }
}

}  // namespace

ShopGift::ShopGift(const ServerObject& reply)
    : type(reply.text("type")),
      id(reply.integer("target_id")),
      quantity(number(reply, "quantity")),
      title(reply.text("displayable_name")),
      healthPlus(number(reply, "plus_stamina")),
      attackPlus(number(reply, "plus_attack")),
      restorationPlus(number(reply, "plus_healing")) {
    // Gifts come with either of two sets of names; the second is tried only where the first gives
    // nothing, and an id of 0 counts as nothing.
    if (type.empty()) {
        type = reply.text("content_type");
    }
    if (id == 0) {
        id = reply.integer("content_id");
    }
}

ShopGoods::ShopGoods(const ServerObject& reply,
                     const lussetBase::payment::LTPaymentProduct* product, const Gifts& further)
    : id(number(reply, "goods_id")),
      productId(reply.text("product_id")),
      name(reply.text("name")),
      description(reply.text("description")),
      caution(reply.text("caution_description")),
      banner(reply.text("product_banner_file_name")),
      jewels(number(reply, "point")),
      price(product ? product->price() : static_cast<float>(reply.integer("price"))),
      level(number(reply, "level")),
      end(reply.time("end_at")),
      remaining(number(reply, "rest_count", -1)),
      plateColor(number(reply, "bg_color")),
      plateSize(number(reply, "bg_size")),
      isNew(reply.flag("is_new")),
      gifts(further),
      lastReceived(number(reply, "last_received_sequence", -1)),
      days(number(reply, "daily_bonus_term", -1)),
      receivableEnd(reply.time("receivable_end_at")) {
    // For yen displayPrice stays empty, and so it does without a product.
    if (product && product->currencyCode() != "JPY") {
        displayPrice = product->displayPrice();
    }
    addGifts(reply, gifts);
    for (const yajl_val entry : reply.items("daily_gifts")) {
        // Set even if the day below can't be used. isComplete then finds hasDays without any day
        // and rejects the goods.
        hasDays = true;
        const ServerObject day(entry);
        const int sequence = number(day, "sequence");
        // Of entries with the same day the first holds; days count from 1. A day without gifts
        // still gets its place in the map.
        if (sequence > 0 && !dailyGifts.contains(sequence)) {
            addGifts(day, dailyGifts[sequence]);
        }
    }
}

bool ShopGoods::isComplete() const {
    return id > 0 && !name.empty() && !description.empty() && price > 0 && !productId.empty() &&
           hasDays == isContinuous();
}

bool ShopGoods::isEnd(int64_t time) {
    return time != 0 && time != UtilityForDateTime::getUnsetTime();
}

bool ShopGoods::isOnSale(int64_t now) const {
    // The end itself no longer belongs to the sale: with an end of 100, 99 is on sale and 100
    // isn't.
    return !isEnd(end) || now < end;
}

bool ShopGoods::isShown(int64_t now) const {
    // The first half keeps goods with daily gifts visible after the sale or with none left. In the
    // second, only 0 hides them, as -1 stands for any number.
    return (isContinuous() && isEnd(receivableEnd) && now < receivableEnd) ||
           (isOnSale(now) && remaining != 0);
}

bool ShopGoods::hasCharacter() const {
    // Looks at the immediate gifts only, not at those that come by days.
    return std::ranges::any_of(gifts, &ShopGift::isCharacter);
}
