/*
 * Fetches this month's purchases and the player's jewel counts. In both calls the reader fills a
 * shared value, which the end callback passes on with the result. Neither call needs a reply to
 * succeed, so a success may come with an empty list or without counts.
 */
#include "data/account/PurchaseHistory.h"

#include "framework/json/ServerObject.h"

void PurchaseHistory::fetch(RZHttpAgent& agent, Callback done) {
    // Shared because the reader and the end callback run after this function has returned. After a
    // failure the list may be empty, so the result must be looked at before "no purchases" is
    // shown.
    const auto purchases = std::make_shared<std::vector<Purchase>>();
    const auto read = [purchases](yajl_val reply) {
        for (const yajl_val entry : ServerObject(reply).items("user_currencies")) {
            const ServerObject row(entry);
            purchases->push_back({row.text("created_date"), row.text("name"),
                                  static_cast<int>(row.integer("initial")),
                                  static_cast<int>(row.integer("price"))});
        }
    };
    callServer(agent, {.path = "/dpoint/user_currencies/monthly.json", .needsReply = false}, read,
               [purchases, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                   done(same, result, *purchases);
               });
}

void PurchaseHistory::fetchJewels(RZHttpAgent& agent, JewelsCallback done) {
    const auto jewels = std::make_shared<std::optional<Jewels>>();
    const auto read = [jewels](yajl_val reply) {
        const ServerObject counts(reply);
        // Both counts must be there. With one alone the optional stays empty, so a missing number
        // isn't shown as 0 jewels.
        if (counts.has("free_point") && counts.has("paid_point")) {
            *jewels = Jewels{static_cast<int>(counts.integer("free_point")),
                             static_cast<int>(counts.integer("paid_point"))};
        }
    };
    callServer(agent, {.path = "/dpoint/user_point_details/android", .needsReply = false}, read,
               [jewels, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
                   done(same, result, *jewels);
               });
}
