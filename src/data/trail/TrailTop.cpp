/*
 * Holds the event, its stamina and whether a run is on the way, as the server last told. fetch()
 * sets all of it, while replies to a login or a recovery refresh parts. getEventId() also works
 * before a fetch, by falling back on the clock.
 */
#include "data/trail/TrailTop.h"

#include "data/trail/TrailGuides.h"
#include "data/user/HeldTickets.h"
#include "framework/core/Clock.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

TrailTop& TrailTop::getInstance() {
    static TrailTop top;
    return top;
}

void TrailTop::fetch(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [this](yajl_val reply) {
        const ServerObject event(reply);
        // The fields are overwritten before the check at the end, so a reply with an unknown event
        // fails and still leaves its values here.
        m_eventId = event.integer("trail_event_id");
        stamina = static_cast<int>(event.integer("stamina"));
        recoveredToday = static_cast<int>(event.integer("daily_stamina_recovery_count"));
        defeatLevel = static_cast<int>(event.integer("defeat_level"));
        isOnTheWay = event.flag("on_adventure");
        HeldTickets::trailTickets().set(event.integer("adventure_ticket"));
        return m_eventId != 0 && MstTrailEventModel::createModelById(static_cast<int>(m_eventId))
                   ? ASYNC_RESULT_SUCCESS
                   : ASYNC_RESULT_FAILURE;
    };
    callServer(agent,
               {.path = "/trail_event",
                .statusHandling = {{HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK}}},
               ReplyReader(read), std::move(done));
}

void TrailTop::takeLogin(const ServerObject& json) {
    stamina = static_cast<int>(json.integer("trail_event_stamina"));
    // Steers getEventId() as long as no fetch has given an id.
    TrailGuides::getInstance().isInLesson = json.flag("trail_tutee");
}

// A field that the reply lacks keeps its present value.
void TrailTop::takeRecovery(const ServerObject& json) {
    stamina = static_cast<int>(json.integer("trail_event_stamina", stamina));
    recoveredToday = static_cast<int>(json.integer("daily_stamina_recovery_count", recoveredToday));
}

void TrailTop::executeUseTrailStaminaRecoveryMeatItem(RZHttpAgent& agent,
                                                      const UserItems::Meal& meal,
                                                      AsyncCallback done) {
    const auto read = [](const ServerObject& reply) { getInstance().takeRecovery(reply); };
    const auto ask = [](RZHttpAgent& same, AsyncCallback asked) {
        getInstance().fetch(same, std::move(asked));
    };
    UserItems::eat(agent, {"/trail_event_stamina_recoveries/execute", read, ask}, meal,
                   std::move(done));
}

// The fetched id wins. Without one, the time and the lesson's flag choose the event.
int64_t TrailTop::getEventId() const {
    return m_eventId != 0 ? m_eventId
                          : MstTrailEventModel::getTrailEventId(
                                Clock::wallSeconds(), TrailGuides::getInstance().isInLesson);
}

std::optional<MstTrailEventModel> TrailTop::findEvent() const {
    return MstTrailEventModel::createModelById(static_cast<int>(getEventId()));
}

// With the id back at 0, getEventId() looks the event up by the clock again until the next fetch.
void TrailTop::empty() {
    m_eventId = 0;
    stamina = recoveredToday = defeatLevel = 0;
    isOnTheWay = false;
}
