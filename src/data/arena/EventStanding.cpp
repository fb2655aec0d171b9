/*
 * Turns the server's reply into the standing of the player and his alliance, and a place into the
 * text for it. Both halves of the reply use the same keys and are read alike, but only the
 * alliance has a rank to load.
 */
#include "data/arena/EventStanding.h"

#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "text/paar_ranking.h"

namespace {

std::string readPercentage(const ServerObject& object) {
    // A rate that is missing or no number gives "0.00"; 12.5 gives "12.50".
    const yajl_val rate = object.member("rank_rate");
    return formatText("%.2f", YAJL_IS_NUMBER(rate) ? YAJL_GET_DOUBLE(rate) : 0.0);
}

}  // namespace

EventStanding EventStanding::read(yajl_val reply, int64_t eventId) {
    const ServerObject user = ServerObject(reply).object("user");
    const ServerObject alliance = ServerObject(reply).object("alliance");
    return {.place = static_cast<int>(user.integer("rank")),
            .percentage = readPercentage(user),
            .alliancePlace = static_cast<int>(alliance.integer("rank")),
            .alliancePercentage = readPercentage(alliance),
            .allianceRank =
                AllianceRank::load(AllianceRank::Event::Arena,
                                   alliance.integer("assault_rumble_alliance_rank_id"), eventId)};
}

// The two special values must be sorted out before the format, which is for real places.
std::string EventStanding::describe(int place) {
    using namespace rzresource::paar_ranking;
    return place == 0              ? RANKING_NOT_PARTICIPATED.get()
           : place == OUT_OF_RANGE ? RANKING_OUT_OF_RANGE.get()
                                   : formatText(CAPTION_RANK_FORMAT.get(), place);
}
