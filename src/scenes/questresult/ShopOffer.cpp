/*
 * Asks the server for a purchasable offer and reads the JSON reply into a ShopOffer. The reply
 * handler fills a shared optional and the finishing handler passes it on whatever the result code,
 * so a missing offer reaches the caller as an empty optional.
 */
#include "scenes/questresult/ShopOffer.h"

#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "net/http/HttpStatus.h"

namespace {

ShopOffer readOffer(const ServerObject& goods) {
    ShopOffer offer{goods.text("name"), goods.text("popup_message"),
                    goods.text("popup_image_file_name"), goods.time("end_at")};
    // The jewels of "point" come first as a gift of their own, ahead of the entries in "gifts",
    // even when their number is 0.
    offer.gifts.emplace_back("Jewel", static_cast<int>(goods.integer("point")));
    for (const yajl_val gift : goods.items("gifts")) {
        offer.gifts.emplace_back(ServerObject(gift));
    }
    return offer;
}

}  // namespace

// Nobody is held up for the sake of an offer.
void ShopOffer::ask(RZHttpAgent& agent, Callback done) {
    // Both lambdas share ownership, so it lives however late they run. It stays empty unless
    // "goods" is an object.
    const auto offer = std::make_shared<std::optional<ShopOffer>>();
    callServer(
        agent,
        {.path = "/dpoint/goods/purchasable",
         .errorHandling = HTTPERROR_HANDLING_CALLBACK,
         .statusHandling = {{HTTP_STATUS_MAINTENANCE, HTTPERROR_HANDLING_CALLBACK}},
         .communicationHandling = HTTPERROR_HANDLING_CALLBACK},
        [offer](yajl_val reply) {
            const ServerObject root(reply);
            if (rizud::alt_json::ValueMediator::asObject(root.member("goods"))) {
                *offer = readOffer(root.object("goods"));
            }
        },
        [offer, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT) { done(same, *offer); });
}
