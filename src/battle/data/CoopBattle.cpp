/*
 * Fills a CoopBattle from the server's replies, of which the match has to be read before the
 * partner's crew, because readPartnerDeck() asks hasPartner() and that goes by the id readMatch()
 * stores.
 */
#include "battle/data/CoopBattle.h"

#include "framework/json/ServerObject.h"

namespace Quest {

namespace {

constexpr int kTicketTimeoutSec = 5;

}  // namespace

void CoopBattle::readTicket(yajl_val reply) {
    const ServerObject json(reply);
    realtimeDatabaseUrl = json.text("realtime_database_url");
    ticketId = json.text("ticket_id");
    timeoutSec = kTicketTimeoutSec;
}

void CoopBattle::readMatch(yajl_val reply) {
    const ServerObject json(reply);
    if (const ServerObject partner = json.object("coop_user"); json.has("coop_user")) {
        partnerUserId = partner.integer("id");
        partnerNickname = partner.text("nickname");
    }
    realtimeDatabaseUrl = json.text("realtime_database_url");
    userCoopRoomId = json.id("user_coop_room_id");
    isHostUser = json.flag("is_host_user");
    // The host begins unless the reply says otherwise, so isHostUser has to be read first.
    isTurnFirst = json.flag("is_turn_first", isHostUser);
    timeoutSec = static_cast<int>(json.integer("timeout_sec", timeoutSec));
}

void CoopBattle::readPartnerDeck(yajl_val reply) {
    const ServerObject json(reply);
    // Deck::read() appends, so an earlier crew has to go first.
    partnerDeck = {};
    partnerDeck.read(json.member("coop_allies"), nullptr, hasPartner());
    partnerDeck.shipId = static_cast<int>(json.object("ship").integer("id"));
    partnerDeck.shipId = partnerDeck.shipId == 0 ? 1 : partnerDeck.shipId;
}

}  // namespace Quest
