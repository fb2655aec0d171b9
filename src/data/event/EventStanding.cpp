/*
 * Asks the server for the ranking of a raid or of the arena's event and turns either reply into
 * one EventStanding. The two differ in path, field names and the way to tell whether the player
 * has an alliance; read() evens this out. The callback gets the result of the call along with the
 * standing.
 */
#include "data/event/EventStanding.h"

#include "data/social/UserAllianceDataManager.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

namespace {

void read(EventStanding& standing, const ServerObject& reply) {
    const bool isRaid = standing.event == AllianceRank::Event::Raid;
    const char* const alliance = isRaid ? "alliance_rank" : "alliance";
    standing.own = Standing::read(reply.object(isRaid ? "user_rank" : "user"));
    // The arena's event tells of an alliance that the player has left, and not of one without
    // figures.
    standing.isMember = isRaid ? reply.has(alliance) && !reply.isNull(alliance)
                               : UserAllianceDataManager::getInstance().getAllianceId() != 0;
    // Without an alliance its standing and rank id keep their defaults, so isMember has to be
    // asked before they mean anything.
    if (standing.isMember) {
        const ServerObject object = reply.object(alliance);
        standing.alliance = Standing::read(object);
        standing.allianceRankId =
            object.integer(isRaid ? "vincla_alliance_rank_id" : "assault_rumble_alliance_rank_id");
    }
}

}  // namespace

void EventStanding::fetch(AllianceRank::Event event, int64_t eventId, RZHttpAgent& agent,
                          Callback done) {
    // Both lambdas below hold the same standing: the first fills it, the second hands it on. If
    // nothing was read, the callback still gets the event and its id, with the rest at defaults.
    const auto standing = std::make_shared<EventStanding>(EventStanding{event, eventId});
    const std::string path = event == AllianceRank::Event::Raid
                                 ? "/vincla_battle_events/" + std::to_string(eventId) + "/rank"
                                 : "/assault_rumble_event/rank";
    ServerCall call{.path = path, .errorHandling = HTTPERROR_HANDLING_SELECT};
    // The arena's event has its own handling for two statuses, a notice for each; raids go by the
    // call's general one.
    if (event == AllianceRank::Event::Arena) {
        call.statusHandling = {{HTTP_STATUS_WRONG, HTTPERROR_HANDLING_NOTICE},
                               {HTTP_STATUS_CLOSED, HTTPERROR_HANDLING_NOTICE}};
    }
    callServer(
        agent, call, [standing](const JsonTree& reply) { read(*standing, ServerObject(reply)); },
        [standing, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *standing);
        });
}
