/*
 * Checks when goods put together from a server reply and a store product count as complete.
 */
#include "data/shop/ShopGoods.h"

#include <gtest/gtest.h>

#include "tests/kit/Json.h"

namespace {

using lussetBase::payment::LTPaymentProduct;

// What the store tells of the price counts, in any currency.
TEST(ShopGoods, AreSoldOnceAllOfThemIsKnown) {
    const struct {
        const char* what;
        // 0.99 would turn into 0 if it were cut to a whole number, and then look like no price at
        // all.
        float price;
        // Goes into the reply as its daily_gifts. An empty list is fine, but an entry without its
        // sequence leaves the goods incomplete, even with a good price.
        const char* days;
        bool isComplete;
    } cases[] = {{"yen", 120, "[]", true},
                 {"less than one dollar", 0.99F, "[]", true},
                 {"no price", 0, "[]", false},
                 {"gifts by days", 120, "[{'sequence':1,'gifts':[]}]", true},
                 {"gifts of no day", 120, "[{'gifts':[]}]", false}};
    for (const auto& row : cases) {
        LTPaymentProduct product("a");
        product.setPrice(row.price);
        const Json reply(std::string("{'goods_id':1,'product_id':'a','name':'b','description':'c',"
                                     "'daily_gifts':") +
                         row.days + "}");
        EXPECT_EQ(ShopGoods(ServerObject(reply), &product, {}).isComplete(), row.isComplete)
            << row.what;
    }
}

}  // namespace
