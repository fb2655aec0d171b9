/*
 * Joins the goods of the game server with the prices of the phone's store. A successful fetch has
 * to come first, since it fills the entries whose product ids fetchPrices asks for; getGoods shows
 * the result only after that second step. The store is asked in groups of at most 20, and build
 * then matches products by their id and further gifts by the goods' id.
 */
#include "data/shop/ShopStock.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "net/payment/PaymentProcessManager.h"

namespace {

// The store takes no longer questions.
constexpr size_t kMostProducts = 20;

}  // namespace

void ShopStock::fetch(RZHttpAgent& agent, AsyncCallback done) {
    const auto takeGifts = [this](const JsonTree& reply) {
        m_furtherGifts.clear();
        for (const yajl_val entry : ServerObject(reply).items("jewel_direct_purchase_products")) {
            const ServerObject gift(entry);
            // A gift that names no goods could never be matched, so it is dropped.
            if (const int64_t goods = gift.integer("jewel_id"); goods > 0) {
                m_furtherGifts.emplace(static_cast<int>(goods), ShopGift(gift));
            }
        }
    };
    // The goods are asked for only after the gifts have come; a failure of the first request ends
    // the whole fetch.
    const auto fetchGoods = [this, done = inOneBracket(agent, std::move(done))](
                                RZHttpAgent& same, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            done(same, result);
            return;
        }
        callServer(
            same,
            {.path = "/dpoint/points/android?device_time=" + std::to_string(Clock::wallSeconds()),
             .judge = judgeNews},
            [this](const JsonTree& reply) { take(reply); }, done);
    };
    callServer(agent, {.path = "/jewel_direct_purchase_products", .judge = judgeNews}, takeGifts,
               fetchGoods);
}

void ShopStock::take(const JsonTree& reply) {
    // The entries hold nodes of this tree, so it has to stay as long as they do.
    m_reply = reply;
    const ServerObject stock(reply);
    m_spentThisMonth = static_cast<int>(stock.integer("dpoint_purchase_this_month"));
    m_entries.clear();
    const auto add = [this](yajl_val json, bool isNextLevel) {
        // A question for a product without a name may be refused as a whole.
        if (const std::string product = ServerObject(json).text("product_id"); !product.empty()) {
            m_entries.push_back({json, product, isNextLevel});
        }
    };
    for (const yajl_val entry : stock.items("goods")) {
        add(entry, false);
    }
    // Goods of the next level are taken only beside something that is sold now.
    if (!m_entries.empty() && stock.has("next_level_goods")) {
        add(stock.member("next_level_goods"), true);
    }
}

void ShopStock::fetchPrices(std::function<void(bool)> done) {
    m_products.clear();
    askStore(0, done);
}

// Calls itself from the store's answer until no entry is left. With 45 entries it asks from 0, 20
// and 40, and the call from 45 finds nothing and builds. Without entries it succeeds at once and
// the store isn't asked.
void ShopStock::askStore(size_t first, const std::function<void(bool)>& done) {
    std::vector<std::string> products;
    for (size_t i = first; i < std::min(first + kMostProducts, m_entries.size()); ++i) {
        products.push_back(m_entries[i].productId);
    }
    if (products.empty()) {
        build();
        done(true);
        return;
    }
    using lussetBase::payment::LTPaymentProducts;
    // Counts on by what was asked, not by what was found, as the store may know fewer products.
    const auto take = [this, next = first + products.size(), done](const LTPaymentProducts* found) {
        if (!found) {
            // One failed group ends the whole; build doesn't run, and the goods built earlier
            // stay.
            done(false);
            return;
        }
        m_products.insert(m_products.end(), found->begin(), found->end());
        askStore(next, done);
    };
    dal::payment::PaymentProcessManager::getInstance().requestPaymentDetails(
        products, whileAlive(this, take));
}

void ShopStock::build() {
    m_goods.clear();
    m_nextLevelGoods.reset();
    for (const Entry& entry : m_entries) {
        const auto product = std::ranges::find_if(m_products, [&entry](const auto& known) {
            return known->productIdentifier() == entry.productId;
        });
        if (product == m_products.end()) {
            continue;
        }
        const ServerObject json(entry.json);
        ShopGoods::Gifts further;
        // Several gifts may belong to the same goods.
        const auto [from, to] =
            m_furtherGifts.equal_range(static_cast<int>(json.integer("goods_id")));
        for (auto gift = from; gift != to; ++gift) {
            further.push_back(gift->second);
        }
        ShopGoods goods(json, product->get(), further);
        // The next level's goods are kept even if incomplete, unlike those on sale.
        if (entry.isNextLevel) {
            m_nextLevelGoods = std::move(goods);
        } else if (goods.isComplete()) {
            m_goods.push_back(std::move(goods));
        }
    }
}

int ShopStock::getExcess(const ShopGoods& goods, BirthdateStatus age) const {
    constexpr int kMostUnder16 = 5'000;
    constexpr int kMostOfMinors = 20'000;
    if (age != BirthdateStatus::UNDER_15 && age != BirthdateStatus::MINOR) {
        return 0;
    }
    const int most = age == BirthdateStatus::UNDER_15 ? kMostUnder16 : kMostOfMinors;
    // Once the limit is passed, 0 is left and not less. With a limit of 20,000 and 18,000 spent, a
    // price of 3,000 is 1,000 too much; with 25,000 spent, the excess is the whole 3,000.
    return std::max(static_cast<int>(goods.price) - std::max(most - m_spentThisMonth, 0), 0);
}
